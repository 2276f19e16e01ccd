// The player's level rises once it can be seen, and its rewards are shown one level after the other.
#include "game/actors/MainPlayer.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/TutorialManager.h"
#include "game/growth/ExpItemModel.h"
#include "game/screens/growth/LevelUpRewardPanel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"

// Rank() is one below the player's level, which is why rewarded levels are compared with Rank() +
// 1 below.
static ExpItemModel& Experience() { return *DataContral::CurrentWorld().Exp; }

static std::vector<LVRewardData> GetLevelUpRewards(int playerLevel) {
    std::vector<LVRewardData> rewards;
    for (const LVRewardData& row : DataContral::ExcleData().m_LVRewardData) if (row.LV == playerLevel) rewards.push_back(row);
    return rewards;
}

// The pending flag stays set from here until CompletePlayerLevelUp, so experience gained during
// the effect starts no second IShow.
void FreeControl::OnPlayerExpUP() {
    if (isPlayerLevelUpPending || !Experience().CanAdvanced()) return;
    isPlayerLevelUpPending = true;
    StartRoutine(IShow());
}

Routine FreeControl::IShow() {
    Player->ShowLevelUPEffect();
    AudioControl::ShowSFX("角色等级升级");
    co_await Seconds(1.5);
    UIRoot::Inst()->AddBackEvts(Bind<&FreeControl::CompletePlayerLevelUp>(this));
}

void FreeControl::CompletePlayerLevelUp() {
    // Cleared before the check: an early return with the flag still set would keep OnPlayerExpUP
    // from ever starting another rise.
    isPlayerLevelUpPending = false;
    if (!Experience().CanAdvanced()) return;
    DataContral::Player->GetEventNum(ExpItemModel::RewardedLevel, Experience().Rank() + 1);
    Experience().Advanced();
    if (UIRoot::MainPanel) UIRoot::MainPanel->RefreshExp();
    QueueUnrewardedLevels();
}

// One routine is enough, as a running one reads the current rank on each pass and so also reaches
// levels gained meanwhile.
void FreeControl::QueueUnrewardedLevels() {
    if (!levelUpRewardRoutine.IsRunning()) levelUpRewardRoutine = StartRoutine(IShowPendingLevelUpRewards());
}

Routine FreeControl::IShowPendingLevelUpRewards() {
    constexpr const char* paid = ExpItemModel::RewardedLevel;
    PlayerModel& player = *DataContral::Player;
    // With rank 4 and 3 as the last rewarded level it goes through levels 4 and 5, then stops
    // because 5 <= 4 is false.
    while (player.GetEventNum(paid, Experience().Rank() + 1) <= Experience().Rank()) {
        co_await Until([] { return !TutorialManager::IsInteractionBlockedByTutorial(); });
        const int level = player.GetEventNum(paid, 0) + 1;
        const auto rewards = GetLevelUpRewards(level);
        // A level without rows gets no panel, so it is marked as rewarded here; otherwise the loop
        // would meet the same level forever.
        if (rewards.empty()) {
            player.SetEventNum(paid, level);
            DataContral::SaveData();
            continue;
        }
        UIRoot::Add<LevelUpRewardPanel>().ShowRewards(rewards);              // pays however it is closed
        co_await Until([] { return !UIRoot::Get<LevelUpRewardPanel>(); });
    }
}
