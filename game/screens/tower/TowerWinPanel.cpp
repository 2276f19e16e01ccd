/*
 * Lists the rewards of the active floor and lets the player take them once or, after an advert,
 * double. Both buttons end in CompleteReward, which asks the tower model to create the reward and,
 * on success, calls the callback given to Bind. That callback has to be set before a button is
 * pressed.
 */
#include "game/screens/tower/TowerWinPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/growth/RewardBundle.h"
#include "game/tower/TowerModel.h"
#include "game/ui/ADButton.h"
#include "game/ui/BaseItemUI.h"

COMPONENT_TYPE(TowerWinPanel)

void TowerWinPanel::Init() {
    BasePanel::Init();
    AudioControl::ShowSFX("获得弹窗");
    At<Button>("Root/Get").onClick.Add(::Bind<&TowerWinPanel::GetBtnCB>(this));
    At<Button>("Root/ADButton").onClick.Add(::Bind<&TowerWinPanel::ADButtonBtnCB>(this));
    const TowerModel& tower = DataContral::Tower();
    const std::vector<ItemDisplayInfo> rewards = RewardBundle::Displays(TowerModel::GetFloorRewards(tower.ActiveFloor()));
    BaseItemUI::ShowList(GetNode().Get("Root/RewardList/BaseItemUI"), rewards, true);
    const int left = tower.RemainingWinRewardAdCount();
    At<Label>("Root/ADScale").SetText(left > 0 ? fmt::format("今日剩余次数:{0}", left) : "今日剩余次数:<color=#eb4d4e>0</color>");
    SetButtonsEnabled(true);
}

void TowerWinPanel::Bind(Callback<> onRewardReady) { rewardReadyCallback = std::move(onRewardReady); }

void TowerWinPanel::SetButtonsEnabled(bool enabled) {
    At<Button>("Root/Get").SetInteractable(enabled);
    // This button also needs an advert left today, so it can stay off while the other is on.
    At<ADButton>("Root/ADButton").SetBusinessInteractable(enabled && DataContral::Tower().RemainingWinRewardAdCount() > 0);
}

void TowerWinPanel::ADButtonBtnCB() {
    At<ADButton>("Root/ADButton").ShowRewardAD("TowerWinReward", ::Bind<&TowerWinPanel::OnAdvert>(this));
    if (ADButton::IsAnswerDue()) SetButtonsEnabled(false);                   // a tap now would take it once
}

void TowerWinPanel::OnAdvert(bool hasWatched) {
    if (hasWatched) CompleteReward(2);
    else SetButtonsEnabled(true);
}

void TowerWinPanel::CompleteReward(int multiplier) {
    const bool isDone = DataContral::Tower().TryCreateActiveRunReward(multiplier);
    // On a refusal the buttons come back and the player can try again.
    SetButtonsEnabled(!isDone);
    // Taken out before the call, since the callback may close this panel and must run only once.
    if (isDone) std::exchange(rewardReadyCallback, {})();
}
