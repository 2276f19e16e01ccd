/*
 * Runs the main HUD: which parts show, the currency bar's place above other panels, boss and area
 * tips and the first-kill effect. OnCreate makes the panel known as UIRoot::MainPanel and puts the
 * tips and the effect to rest; Init then fills the bars and subscribes to feature and combat power
 * news. SetVisible and HideOther take parts away, and stop the slow HP progress as they do so.
 */
#include "game/screens/hud/MainPanel.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "game/core/tables/WorldRows.h"
#include "game/growth/PASystem.h"
#include "game/ui/TipPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(MainPanel)

constexpr int RaisedOrder = 999;                         // above all panels but loading and consent

void MainPanel::OnCreate() {
    // Set first, so that the set-up below can already find the panel there.
    UIRoot::MainPanel = this;
    CurrencyBarTra = GetNode().Get("CurrencyBar");
    InitStatus();
    InitButtons();
    for (const char* hidden : {"Root/Tips/BossTip", "Root/Tips/AreaTip"}) GetNode().Get(hidden).SetActive(false);
    StopBossFirstKillEffect();
}

void MainPanel::Init() {
    BasePanel::Init();
    InitCurrencyBar();
    InitTask();
    RefreshExp();
    RefreshInfoTip();
    EvtDispatcher::AddListener(Events::OnFeatureStateChanged, Bind<&MainPanel::OnFeatureStateChanged>(this));
    PASystem::Inst().CombatPowerChanged.Add(Bind<&MainPanel::OnCombatPowerChanged>(this));
}

void MainPanel::OnCombatPowerChanged(float before, float now) { UIRoot::Add<TipPanel>().ShowPowerChange(before, now); }

void MainPanel::OnFeatureStateChanged(const EvtArgs& args) {
    // The first argument names the feature; only AutoAttack changes something here.
    if (args.Get<FeatureId>(0) == FeatureId::AutoAttack) RefreshAutoAttackAbilityState();
}

void MainPanel::Close() {
    IShowResources.Stop();
    // Taken off before the base closes the panel, so UIRoot keeps no toggle of a closed panel.
    UIRoot::Inst()->UnregisterPopupToggle(&At<Button>("CurrencyBar/CurrencyExpandButton"));
    BasePanel::Close();
}

void MainPanel::OnEnable() {
    BasePanel::OnEnable();
    RefreshInfoTip();
}

void MainPanel::OnDisable() {
    StopHPSlowProgress(true);
    StopInfoTip();
    BasePanel::OnDisable();
}

void MainPanel::OnDestroy() { IShowResources.Stop(); }

// ---- what shows

void MainPanel::SetVisible(MainPanelHideType hideType, bool visible) {
    switch (hideType) {
    case MainPanelHideType::Middle: Middle->SetActive(visible); break;
    case MainPanelHideType::All: GetNode().SetActive(visible); break;
    case MainPanelHideType::BossEncounter:
        // These parts are hidden by name instead of the whole Root, so the tips under Root/Tips
        // can still announce the boss.
        for (const char* part : {"Root/Middle", "CurrencyBar", "Root/Top"}) GetNode().Get(part).SetActive(visible);
        if (visible) HideBossTip();                      // also when his entrance was cut short
        break;
    default: throw ArgumentOutOfRange(fmt::format("hideType {0}", int(hideType)));
    }
    if (!visible) StopHPSlowProgress(true);
}

void MainPanel::HideOther() {
    StopHPSlowProgress(true);
    // Only Root goes; the currency bar hangs beside it and isn't touched.
    GetNode().Get("Root").SetActive(false);
}

void MainPanel::ShowOther() { GetNode().Get("Root").SetActive(true); }

static void Raise(Node& bar, bool isRaised) {
    Canvas& canvas = bar.Need<Canvas>();
    canvas.overridesSorting = isRaised;
    canvas.order = isRaised ? RaisedOrder : 1;
}

void MainPanel::ShowCurrency() { Raise(*CurrencyBarTra, true); }
void MainPanel::HideCurrency() { Raise(*CurrencyBarTra, false); }

// ---- news of the land

void MainPanel::ShowBossTip(const std::string& bossName) {
    At<Label>("Root/Tips/BossTip/BossName").SetText(bossName);
    GetNode().Get("Root/Tips/BossTip").SetActive(true);
}

void MainPanel::HideBossTip() { GetNode().Get("Root/Tips/BossTip").SetActive(false); }

std::string MainPanel::GetAreaChapterTitle(int areaIndex) {
    static constexpr const char* numbers[]{"一", "二", "三", "四", "五", "六", "七", "八"};
    // Index 0 gives 第一回; outside 0 to 7 digits are used, so 8 gives 第9回.
    const bool isNamed = areaIndex >= 0 && areaIndex < int(std::size(numbers));
    return fmt::format("第{0}回", isNamed ? numbers[areaIndex] : std::to_string(areaIndex + 1));
}

void MainPanel::ShowAreaTip(const AreaData& areaData) {
    Node& tip = GetNode().Get("Root/Tips/AreaTip");
    At<Label>("Root/Tips/AreaTip/AreaTitle").SetText(GetAreaChapterTitle(areaData.Index));
    At<Label>("Root/Tips/AreaTip/AreaName").SetText(areaData.Name);
    // The earlier tip's sequence is stopped first, or its fade and its hiding at the end would
    // strike the new tip.
    AreaTipSequence.Stop();
    tip.GetOrAdd<CanvasGroup>().alpha = 0;
    tip.SetActive(true);
    AreaTipSequence = Sequence();
    // In all 0.25 + 2 + 0.35 = 2.6 s, then the completion hides the tip.
    AreaTipSequence.Append(Tweens::Fade(tip, 1, 0.25f)).AppendInterval(2).Append(Tweens::Fade(tip, 0, 0.35f));
    AreaTipSequence.OnComplete({this, [this] { GetNode().Get("Root/Tips/AreaTip").SetActive(false); }});
}

void MainPanel::PlayBossFirstKillEffect() {
    Node& effect = GetNode().Get("UI_BossFirstKill");
    effect.SetActive(true);
    // The node is switched on before its particles play; StopBossFirstKillEffect goes the other
    // way round.
    for (Particles* each : effect.GetAllInChildren<Particles>()) each->Play();
}

void MainPanel::StopBossFirstKillEffect() {
    Node& effect = GetNode().Get("UI_BossFirstKill");
    for (Particles* each : effect.GetAllInChildren<Particles>()) each->Stop();
    effect.SetActive(false);
}
