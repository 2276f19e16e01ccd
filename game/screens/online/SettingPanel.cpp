#include "game/screens/online/SettingPanel.h"

#include "engine/time/Tween.h"
#include "engine/ui/Controls.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/online/RemoteConfigHandler.h"
#include "game/online/SDKManager.h"
#include "game/screens/PrivacyPagePanel.h"
#include "game/screens/RewardPanel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/screens/online/ConfirmPanel.h"
#include "game/screens/online/WaitPanel.h"
#include "game/ui/TipPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(SettingPanel)

constexpr int TapsForSecrets = 5;
constexpr float KnobTravel = 45.2f;

void SettingPanel::Tell(const std::string& text) { UIRoot::Add<TipPanel>().ShowNormalTip(text); }

void SettingPanel::Init() {
    PopUpPanel::Init();
    isOpen = true;
    InitSound();
    InitHabits();
    At<Label>("Root/LV").SetText("V " + SDKManager::Version());
    code = At<Input>("Root/InputField (Legacy)");
    getReward = At<Button>("Root/GetReward");
    getReward->onClick.Add(Bind<&SettingPanel::GetReward>(this));
    At<Button>("Root/Other/Privacy").onClick.Add(Bind<&SettingPanel::Privacy>(this));
    At<Button>("Root/Debug1").onClick.Add(Bind<&SettingPanel::Debug1>(this));
    At<Button>("Root/Debug2").onClick.Add(Bind<&SettingPanel::Debug2>(this));
    InitCloud();
}

void SettingPanel::Close() {
    isOpen = false;
    PopUpPanel::Close();
}

void SettingPanel::Privacy() { PrivacyPagePanel::Open(); }

// ---- sound

void SettingPanel::InitSound() {
    Slider &music = At<Slider>("Root/Music/SettingSlider"), &sounds = At<Slider>("Root/SFX/SettingSlider");
    music.SetValueWithoutNotice(DataContral::PlayerData().MusicScale);
    sounds.SetValueWithoutNotice(DataContral::PlayerData().SFXScale);
    music.onChange.Add(Bind<&SettingPanel::SetMusic>(this));
    sounds.onChange.Add(Bind<&SettingPanel::SetSFX>(this));
}

void SettingPanel::SetMusic(float value) {
    DataContral::PlayerData().MusicScale = value;
    if (AudioControl::inst) AudioControl::inst->RefreshMusicScale();
}

void SettingPanel::SetSFX(float value) {
    DataContral::PlayerData().SFXScale = value;
    if (AudioControl::inst) AudioControl::inst->RefreshSFXScale();
}

// ---- habits

static void SetButtonOnOff(Node& button, bool isOn, float time) {
    for (const char* const part : {"Icon", "On", "Off", "Icon/On", "Icon/Off"}) Tweens::StopAll(button.Get(part));
    Tweens::AnchoredMoveAxis(button.Get("Icon"), 0, isOn ? KnobTravel : -KnobTravel, time).SetRealTime();
    for (const char* const lit : {"On", "Icon/On"}) Tweens::Fade(button.Get(lit), isOn ? 1 : 0, time).SetRealTime();
    for (const char* const dark : {"Off", "Icon/Off"}) Tweens::Fade(button.Get(dark), isOn ? 0 : 1, time).SetRealTime();
}

void SettingPanel::InitHabits() {
    const auto bind = [this](const char* place, bool PlayerInfo::*habit, void (*then)()) {
        Node& button = GetNode().Get(place);
        SetButtonOnOff(button, DataContral::PlayerData().*habit, 0);
        button.Need<Button>().onClick.Add({this, [&button, habit, then] {
            bool& isOn = DataContral::PlayerData().*habit;
            isOn = !isOn;
            SetButtonOnOff(button, isOn, 0.5f);
            then();
        }});
    };
    bind("Root/VibrationBtn/Btn", &PlayerInfo::HasVibrations, [] {});
    bind("Root/FightTipBtn/Btn", &PlayerInfo::HasFightTips, [] {});
    bind("Root/MultipleForgeBtn/Btn", &PlayerInfo::HasMultipleForge, [] {
        DataContral::SaveData();
        if (UIRoot::MainPanel) UIRoot::MainPanel->RefreshForge();
    });
}

// ---- hidden places

void SettingPanel::Debug1() {
    if (++time1 < TapsForSecrets) return;
    time1 = 0;
    UIRoot::Add<ConfirmPanel>().ShowConfirmation("要放弃全部进度，从头开始吗？\n现在的存档会另外保留。", Bind<&SettingPanel::BeginAnew>(this));
}

// The models still hold the old game, and whatever went on would mark things as done in the new one.
void SettingPanel::BeginAnew() {
    try {
        DataContral::CleanData();
    } catch (const InvalidOperation& error) {
        return Tell(error.what());
    }
    UIRoot::Add<WaitPanel>().ShowRestartRequired("数据重置成功！请重启游戏！");
}

void SettingPanel::Debug2() {
    if (++time2 < TapsForSecrets) return;
    time2 = 0;
    bool& isShown = DataContral::PlayerData().HasFPSCounter;
    isShown = !isShown;
    DataContral::SaveData();
    Tell(isShown ? "FPS 显示已开启" : "FPS 显示已关闭");
}

// ---- gift codes

void SettingPanel::GetReward() {
    if (_redeemPending) return;
    const std::string typed = RedeemCodeData::Normalised(code->GetText());
    RemoteConfigHandler* const publisher = RemoteConfigHandler::Inst();
    if (typed.empty()) return Tell("请输入兑换码");
    if (DataContral::Player->HasRedeemedCode(typed)) return Tell("该兑换码已领取");
    if (!publisher) return Tell("配置获取失败，请稍后重试");
    if (publisher->IsRedeemConfigLoading()) return Tell("兑换码配置加载中，请稍后重试");
    if (publisher->RedeemConfig()) return Redeem(typed);
    _redeemPending = true;
    getReward->SetInteractable(false);
    publisher->LoadRedeemConfig({this, [this, typed](bool isLoaded) { OnRedeemConfig(typed, isLoaded); }});
}

// Who has closed the settings meanwhile redeems nothing.
void SettingPanel::OnRedeemConfig(const std::string& typed, bool isLoaded) {
    if (!isOpen) return;
    _redeemPending = false;
    getReward->SetInteractable(true);
    if (isLoaded) Redeem(typed);
    else Tell("配置获取失败，请稍后重试");
}

void SettingPanel::Redeem(const std::string& typed) {
    std::vector<ItemDisplayInfo> displays;
    std::string message;
    if (!DataContral::Player->TryRedeemCode(typed, RemoteConfigHandler::Inst()->RedeemConfig(), displays, message)) return Tell(message);
    code->SetText("");
    UIRoot::Add<RewardPanel>().ShowRewards(displays);
}
