// Floors, tickets and boxes of the tower.
#include "game/core/models/PlayerModel.h"
#include "game/core/save/WorldInfo.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/tower/TowerBattlePassModel.h"
#include "game/tower/TowerConfigValidator.h"
#include "game/tower/TowerModel.h"
#include "tests/growth/GrowthTest.h"

#include <gmock/gmock.h>

#include <climits>

// Tower() and Saved() look up their object at each call, so they stay right after a Restart(). A
// reference kept from before it should not be used any more.
class TowerTest : public GrowthTest {
protected:
    TowerTest() { DataContral::Player->Features->Unlock(FeatureId::Challenge); }

    static TowerModel& Tower() { return DataContral::Tower(); }
    static TowerInfo& Saved() { return DataContral::CurrentWorld().Info().NewTowerInfo; }
    static float Tickets() { return Money(CurrencyType::TowerTicket); }
    // Begins and wins without a battle. The ticket is spent by the second call, and the reward is
    // still unpaid afterwards.
    static bool Win(int floor) { return Tower().TryBeginTicketRun(floor, {1, 0, 2}) && Tower().TryRecordActiveRunVictory(); }
    // The first call settles how many times the reward counts, the second pays it out and fills
    // rewards.
    bool Collect(int multiplier) { return Tower().TryCreateActiveRunReward(multiplier) && Tower().TryConsumePendingReward(rewards); }

    TowerModel::Displays rewards;
    TowerModel::Displays displays;
};

TEST_F(TowerTest, ATicketIsSpentOnlyForAVictory) {
    EXPECT_EQ(Tickets(), 5);
    EXPECT_FALSE(Tower().TryBeginTicketRun(2, {}));
    EXPECT_TRUE(Tower().TryBeginTicketRun(1, {}));
    // Both must be refused: another challenge because a run is active, the reward because nothing
    // is won yet.
    EXPECT_FALSE(Tower().CanRequestChallenge(1) || Tower().TryCreateActiveRunReward(1));
    Tower().ClearActiveRun();                            // lost
    EXPECT_EQ(Tickets(), 5);
    EXPECT_TRUE(Win(1));
    // A victory counts once, and no floor can be swept while its reward is waiting.
    EXPECT_FALSE(Tower().TryRecordActiveRunVictory() || Tower().TrySweepFloor(1, displays));
    EXPECT_EQ(Tickets(), 4);
    EXPECT_TRUE(Tower().TryCreateActiveRunReward(2));
    // The first choice stands: the reward is already fixed at twice.
    EXPECT_FALSE(Tower().TryCreateActiveRunReward(1));
    EXPECT_TRUE(Tower().TryConsumePendingReward(rewards));
    const TowerLayerData& row = *TowerModel::GetTowerLayerData(1);
    EXPECT_EQ(Money(CurrencyType(row.RewardCurrencyIDs[0])), float(2 * row.RewardNums[0]));
    // Taking it twice used up one of the day's adverts.
    EXPECT_EQ(Tower().RemainingWinRewardAdCount(), 4);
    EXPECT_TRUE(Tower().TrySweepFloor(1, displays));
    EXPECT_EQ(Tickets(), 3);
    // Twice from the victory and once from the sweep, which costs a ticket but needs no battle.
    EXPECT_EQ(Money(CurrencyType(row.RewardCurrencyIDs[0])), float(3 * row.RewardNums[0]));
    Restart();
    EXPECT_EQ(Tower().HighestClearedFloor(), 1);
    EXPECT_EQ(Tower().SelectedFloor(), 2);
}

TEST_F(TowerTest, AWonFloorIsPaidOnceWhateverHappensOnTheWayBack) {
    // A copy, because the table it comes from is emptied further down.
    const ItemRewardInfo first = TowerModel::GetFloorRewards(1)[0];
    const auto iron = [&] { return Money(CurrencyType(first.ItemID)); };
    const float pays = float(first.Amount);
    EXPECT_TRUE(Win(1));                                 // nobody was asked how much it should be
    // Without a chosen multiplier it is paid once, as the amount below shows.
    EXPECT_TRUE(Tower().TryConsumePendingReward(rewards));
    EXPECT_FALSE(Tower().TryConsumePendingReward(rewards));
    EXPECT_EQ(iron(), pays);
    EXPECT_TRUE(Tower().TryBeginTicketRun(1, {}));       // left without an end
    // A run that was begun but not won owes nothing, and doesn't stand in the way of the next one.
    EXPECT_FALSE(Tower().TryConsumePendingReward(rewards));
    EXPECT_TRUE(Win(1) && Tower().TryCreateActiveRunReward(2));
    Tables().m_TowerLayerData.clear();                   // what was promised is paid
    EXPECT_TRUE(Tower().TryConsumePendingReward(rewards));
    // Once from the first victory and twice from the second. The amounts were fixed before the
    // table was emptied.
    EXPECT_EQ(iron(), 3 * pays);
    EXPECT_EQ(Tickets(), 3);
}

TEST_F(TowerTest, AFloorThatCantBeFoughtSaysWhy) {
    // Read() takes its tables as an argument, so each case can break a copy of its own and the
    // loaded ones stay as they are.
    const GameConfigurations good = Tables();
    EXPECT_EQ(TowerConfigValidator::Read(1, good).TotalEnemyCount, 31);
    const auto floor = [](GameConfigurations& t) -> TowerLayerData& { return t.m_TowerLayerData[0]; };
    const auto seat = [](GameConfigurations& t) -> TowerEnemyData& { return t.m_TowerEnemyData[0]; };
    const auto wave = [](GameConfigurations& t) -> TowerTemplateData& { return t.m_TowerTemplateData[1]; };
    // Each change breaks one rule of floor 1, and the message must name it. Moving the first enemy
    // row to layer 101 leaves seat 1 empty; giving it seat 2 collides with the row that has it
    // already. Turning wave 2 into 5 leaves a gap, and INT_MAX enemies make the total overflow.
    const struct { std::function<void(GameConfigurations&)> change; const char* reason; } cases[]{
        {[&](auto& t) { t.m_TowerLayerData.push_back(floor(t)); }, "应有且仅有一行，当前为 2 行"},
        {[&](auto& t) { floor(t).EnemyTemplate = " "; }, "EnemyTemplate 为空"},
        {[&](auto& t) { floor(t).EnemySize = {1, 1, 1}; }, "四项 EnemySize"},
        {[&](auto& t) { seat(t).EnemySeat = 5; }, "槽位 5 越界"},
        {[&](auto& t) { seat(t).EnemySeat = 2; }, "槽位 2 重复"},
        {[&](auto& t) { seat(t).Layer = 101; }, "缺少槽位 1"},
        {[&](auto& t) { seat(t).EnemyHP = 0; }, "有限正数"},
        {[&](auto& t) { seat(t).EnemyID = 7; }, "在 AIData 中应有且仅有一行，当前为 0 行"},
        {[&](auto& t) { seat(t).SkillID = "None"; }, "技能 None 无效"},
        {[&](auto& t) { wave(t).AttWave = 5; }, "缺少波次 2"},
        {[&](auto& t) { wave(t).CreatTime = 28; }, "在战斗结束前无法出现"},
        {[&](auto& t) { wave(t).CreatNum = INT_MAX; }, "溢出"},
    };
    for (const auto& [change, reason] : cases) {
        GameConfigurations broken = good;
        change(broken);
        // Checks the type as well as the text, but only a part of the text, so the rest of the
        // message may change.
        EXPECT_THAT([&] { TowerConfigValidator::Read(1, broken); }, testing::ThrowsMessage<InvalidOperation>(testing::HasSubstr(reason)));
    }
}

TEST_F(TowerTest, ABoxBarsTheWay) {
    // Written straight into the save, so that floor 10 is the next one without winning nine before
    // it.
    Saved().HighestClearedFloor = 9;
    EXPECT_TRUE(Win(10) && Collect(1));
    // An unopened box holds up everything, even sweeping a floor won long ago.
    EXPECT_FALSE(Tower().CanChallengeFloor(11) || Tower().CanSweepFloor(1));
    EXPECT_TRUE(Tower().TryClaimTowerBoxReward(displays));
    EXPECT_EQ(displays.size(), TowerModel::GetTowerBoxRewards(10).size());
    EXPECT_FALSE(Tower().TryClaimTowerBoxReward(displays));
    EXPECT_TRUE(Tower().CanChallengeFloor(11));
}

TEST_F(TowerTest, EveryFloorCanBePlayed) {
    const int top = TowerModel::GetMaxConfiguredFloor();
    for (int floor = 1; floor <= top; floor++) {
        EXPECT_TRUE(TowerModel::GetTowerLayerData(floor));
        // An empty box would be one that bars the way and gives nothing.
        if (floor % 10 == 0) { EXPECT_FALSE(TowerModel::GetTowerBoxRewards(floor).empty()) << floor; }
    }
}

TEST_F(TowerTest, ANewDayFillsUpTickets) {
    for (int i = 0; i < 5; i++) EXPECT_TRUE(Tower().TryClaimTicketAfterAd());
    EXPECT_FALSE(Tower().TryClaimTicketAfterAd());
    // The clock stands at noon, and the count starts afresh at midnight.
    EXPECT_EQ(Tower().TicketPurchaseRefreshRemainingSeconds(), 12 * 3600);
    Restart(Noon + 86400);
    // Five from the start and five from adverts. The new day fills up to five but takes nothing
    // away.
    EXPECT_EQ(Tickets(), 10);                            // more than a day's are kept
    EXPECT_EQ(Tower().TicketADRemainingCount(), 5);
    // Leaves three. The next day makes them five, not eight: it fills up and doesn't add.
    Give(CurrencyType::TowerTicket, -7);
    DataContral::SaveData();
    Restart(Noon + 2 * 86400);
    EXPECT_EQ(Tickets(), 5);
}

TEST_F(TowerTest, ASaveFromAHigherTower) {
    const int top = TowerModel::GetMaxConfiguredFloor();
    Saved().HighestClearedFloor = Saved().SelectedFloor = top + 10;
    DataContral::SaveData();
    Restart();
    EXPECT_TRUE(Tower().DidClampSavedFloors());
    EXPECT_EQ(Tower().HighestClearedFloor(), top);
    Restart();
    // The second start finds nothing to correct, so the lowered floors were saved by the first.
    EXPECT_FALSE(Tower().DidClampSavedFloors());
}

TEST_F(TowerTest, ItsPassFollowsTheFloors) {
    TowerBattlePassModel& pass = *Tower().BattlePass;
    const int first = pass.Rewards()[0].LV;
    ItemDisplayInfo reward;
    // Its level is a floor of the tower, and nothing can be claimed before that floor is cleared.
    EXPECT_FALSE(pass.TryClaimNormal(first, reward));
    Saved().HighestClearedFloor = first - 1;
    EXPECT_TRUE(Win(first));
    EXPECT_EQ(pass.GetFocusLevel(), first);
    EXPECT_TRUE(pass.TryClaimNormal(first, reward) && pass.TryClaimAdvertisement(first, reward));
    // The normal and the advertisement reward are claimed separately, and each only once.
    EXPECT_FALSE(pass.TryClaimNormal(first, reward) || pass.TryClaimAdvertisement(first, reward));
    Restart();
    // Asks the tower for its pass again, as the reference above was taken before the restart.
    EXPECT_TRUE(Tower().BattlePass->IsNormalClaimed(first) && Tower().BattlePass->IsAdvertisementClaimed(first));
}
