/*
 * Announces a new level with what it adds to attack and health, and pays out its rewards.
 * ShowRewards has to follow Init, because it fills the list that CompleteReward later pays.
 * Closing, pausing and quitting take a single share, a watched advert takes five, and all of them
 * end in CompleteReward, which lets only the first one through.
 */
#include "game/screens/growth/LevelUpRewardPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/AudioControl.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/models/WorldModel.h"
#include "game/growth/ExpItemModel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/ADButton.h"
#include "game/ui/BaseItemUI.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(LevelUpRewardPanel)

static constexpr int AdvertisementRewardMultiplier = 5;

void LevelUpRewardPanel::Init() {
    PopUpPanel::Init();
    AudioControl::ShowSFX("获得弹窗");
    if (UIRoot::MainPanel) UIRoot::MainPanel->ShowCurrency();
    At<Button>("Root/ADButton").onClick.Add(Bind<&LevelUpRewardPanel::ADButtonBtnCB>(this));
    At<Button>("Root/Close").onClick.Add(Bind<&LevelUpRewardPanel::CloseBtnCB>(this));
}

void LevelUpRewardPanel::ShowRewards(const std::vector<LVRewardData>& rewards) {
    if (rewards.empty()) throw InvalidOperation("升级奖励弹窗不能显示空奖励列表。");
    Rewards = rewards;
    ShowGain(rewards.front().LV);
    RewardItems.clear();
    for (Node* cell : EngineExtension::CloneRows(GetNode().Get("Root/RewardList/BaseItemUI"), int(rewards.size()))) {
        // RewardItems grows by one for each cell, so its size is also the index of the reward
        // being shown. Cell and reward keep the same index, which CompleteReward relies on to
        // start each currency effect at the right cell.
        const LVRewardData& reward = rewards[RewardItems.size()];
        const std::string amount = EngineExtension::ToNumString(reward.RewardNum);
        cell->Need<BaseItemUI>().Init({BaseItemType::Currency, int(reward.RewardType), amount}, true);
        RewardItems.emplace_back(*cell);
    }
}

void LevelUpRewardPanel::ShowGain(int level) {
    const WorldModel& world = DataContral::CurrentWorld();
    // At level 1 both names refer to the same level's data, so the gain reads 0 and level 0 is
    // never asked for.
    const LVData &now = world.GetCurrentLevelData(level), &before = world.GetCurrentLevelData(std::max(level - 1, 1));
    std::string gain = fmt::format("攻击 <color=good>+{0}</color>　气血 <color=good>+{1}</color>",
        EngineExtension::ToNumString(now.DPSValue - before.DPSValue, 1), EngineExtension::ToNumString(now.HPValue - before.HPValue));
    // The table is searched for the level just left, and the position found, plus one, is the
    // slot's number: if the third entry were 9, reaching level 10 would announce slot 3. No match
    // adds no line.
    const auto seat = std::ranges::find(Const::WeaponUnlockLV, level - 1);
    if (seat != Const::WeaponUnlockLV.end()) gain += fmt::format("\n第{0}个武器栏解锁了", seat - Const::WeaponUnlockLV.begin() + 1);
    At<Label>("Root/Title/Text").SetText(fmt::format("升到{0}级", level));
    At<Label>("Root/Gain").SetText(gain);
}

void LevelUpRewardPanel::ADButtonBtnCB() {
    if (!IsRewardClaimed) At<ADButton>("Root/ADButton").ShowRewardAD("LevelUP", Bind<&LevelUpRewardPanel::OnAdvert>(this));
}

void LevelUpRewardPanel::OnAdvert(bool hasWatched) { if (hasWatched) CompleteReward(AdvertisementRewardMultiplier); }

void LevelUpRewardPanel::CompleteReward(int multiplier) {
    // The flag is raised before anything is paid, so a close, pause or quit that comes in later,
    // even during the payment, can't pay again.
    if (std::exchange(IsRewardClaimed, true)) return;
    DataContral::EXP().PayRewards(Rewards, multiplier);
    for (size_t i = 0; i < Rewards.size(); i++) UIRoot::MainPanel->ShowCurrency(Rewards[i].RewardType, RewardItems[i]->Position());
    AudioControl::ShowSFX("回城换钱时");
    UIRoot::Close<LevelUpRewardPanel>();
}

// A tap between the advert's end and its answer would take one share instead of five.
void LevelUpRewardPanel::CloseBtnCB() { if (!ADButton::IsAnswerDue()) CompleteReward(1); }

void LevelUpRewardPanel::OnPause(bool isPaused) {
    // Going through CloseBtnCB means that a pause doesn't settle for one share while an advert's
    // answer is still due.
    if (isPaused) CloseBtnCB();
}

void LevelUpRewardPanel::Close() {
    if (UIRoot::MainPanel) UIRoot::MainPanel->HideCurrency();
    PopUpPanel::Close();
}
