/*
 * Moves the tower's progress, tickets and rewards between the saved TowerInfo and one run held in
 * memory. Changes that spend or pay go through Commit, which refuses to be nested; Pay builds on
 * it and grants a checked bundle together with its bookkeeping. The Can... checks read both
 * states, so an active run or an unopened box blocks a new start. Floor rows are checked whenever
 * they are read, and a refused row gives an empty reward list, which Pay turns down.
 */
#include "game/tower/TowerModel.h"

#include "engine/base/Log.h"
#include "engine/time/Time.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/models/GameModel.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/DateStamp.h"
#include "game/core/save/GameInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/growth/RewardBundle.h"
#include "game/online/SDKManager.h"
#include "game/tower/TowerBattlePassModel.h"
#include "game/tower/TowerInfo.h"

#include <climits>

// Very large amounts can't tell one more or one less.
static bool CanStep(float amount, float step) { return amount + step - amount == step; }

static bool Refuse(const std::string& why) {
    Log::Error(why);
    return false;
}

TowerModel::TowerModel(TowerInfo& info, WorldModel& world, const DungeonData& data) : DungeonModel(info, world, data), info(info) {
    const int top = GetMaxConfiguredFloor();
    // With an empty layer table top is 0, and clamping would wipe the progress, hence the guard.
    // With 50 floors a saved 60 becomes 50.
    didClampSavedFloors = top > 0 && (info.HighestClearedFloor > top || info.SelectedFloor > top);
    if (didClampSavedFloors) {
        info.HighestClearedFloor = std::min(info.HighestClearedFloor, top);
        info.SelectedFloor = std::min(info.SelectedFloor, top);
    }
    if (DataContral::Game->IsNewDay()) BeginDay();
    // After floor 7 this picks 8; with all 50 of 50 cleared it stays at 50.
    if (info.SelectedFloor == 0) info.SelectedFloor = std::min(info.HighestClearedFloor + 1, top);
    // Built after the clamping, so the pass starts from a floor that exists.
    BattlePass = std::make_unique<TowerBattlePassModel>(info, world);
}

TowerModel::~TowerModel() = default;

void TowerModel::BeginDay() {
    info.TicketADUsedCount = info.WinRewardADUsedCount = 0;
    // SetCurrency takes a difference, not a total. With a maximum of 3 and 1 ticket left it adds
    // 2; with 5 left nothing is taken away.
    const float missing = float(Data().MaxCurrencyNum) - World().GetCurrency(Currency());
    if (missing > 0) World().SetCurrency(Currency(), missing);
}

std::string TowerModel::ProgressText() const { return fmt::format("最高层数:{0}", HighestClearedFloor()); }

bool TowerModel::IsOpen() const {
    const PlayerModel* player = DataContral::Player;
    return player && player->Features && player->Features->IsOpen(FeatureId::Challenge);
}

bool TowerModel::Commit(const std::function<bool()>& change) {
    if (isCommitting) return false;
    // Sets the flag and binds to it in one step. The destructor clears it on each way out, also
    // when change throws; otherwise every later commit would be refused.
    struct Committing { bool& flag; ~Committing() { flag = false; } } committing{isCommitting = true};
    return DataContral::CommitSaveBatch(change);
}

// ---- floors

int TowerModel::HighestClearedFloor() const { return info.HighestClearedFloor; }
int TowerModel::SelectedFloor() const { return info.SelectedFloor; }

int TowerModel::GetMaxConfiguredFloor() {
    int top = 0;
    for (const TowerLayerData& row : DataContral::ExcleData().m_TowerLayerData) top = std::max(top, row.Layer);
    return top;
}

const TowerLayerData* TowerModel::GetTowerLayerData(int floor) {
    const auto refuse = [](const std::string& why) {
        Log::Error(why);
        return nullptr;
    };
    const auto& rows = DataContral::ExcleData().m_TowerLayerData;
    // Counted before FindRow, so that a duplicated floor is refused instead of settled by
    // whichever row is found.
    const auto count = std::ranges::count(rows, floor, &TowerLayerData::Layer);
    if (count == 0) return refuse(fmt::format("爬塔楼层配置读取失败：缺少楼层 {0}。", floor));
    if (count > 1) return refuse(fmt::format("爬塔楼层配置读取失败：楼层 {0} 配置重复，共 {1} 行。", floor, count));
    const TowerLayerData* row = FindRow(rows, &TowerLayerData::Layer, floor);
    if (row->RewardNums.empty() || row->RewardNums.size() != row->RewardCurrencyIDs.size())
        return refuse(fmt::format("TowerLayerData 楼层 {0} 奖励配置无效：奖励数组不能为空且 ID 与数量必须一一对应。", floor));
    for (size_t i = 0; i < row->RewardNums.size(); i++) {
        const int type = row->RewardCurrencyIDs[i], amount = row->RewardNums[i];
        if (amount < 1) return refuse(fmt::format("TowerLayerData 楼层 {0} 奖励配置无效：下标 {1} 的奖励数量 {2} 必须大于 0。", floor, i, amount));
        if (EnumName(CurrencyType(type)).empty())
            return refuse(fmt::format("TowerLayerData 楼层 {0} 奖励配置无效：货币 ID {1} 不是有效的 CurrencyType。", floor, type));
    }
    return row;
}

TowerModel::Rewards TowerModel::GetFloorRewards(int floor) {
    Rewards rewards;
    if (const TowerLayerData* const row = GetTowerLayerData(floor))
        for (size_t i = 0; i < row->RewardNums.size(); i++)
            rewards.push_back({BaseItemType::Currency, row->RewardCurrencyIDs[i], row->RewardNums[i]});
    return rewards;
}

TowerModel::Displays TowerModel::ShowRewards() const {
    // Once everything is cleared the top floor is shown again.
    return RewardBundle::Displays(GetFloorRewards(std::min(HighestClearedFloor() + 1, GetMaxConfiguredFloor())));
}

bool TowerModel::CanChallengeFloor(int floor) const {
    if (!IsOpen() || UnclaimedTowerBoxFloor() != 0) return false;
    // GetTowerLayerData stands last because it logs an error for a bad floor; numbers outside the
    // range are turned down quietly before it.
    return floor >= 1 && floor <= GetMaxConfiguredFloor() && floor <= HighestClearedFloor() + 1 && GetTowerLayerData(floor);
}

bool TowerModel::TrySelectFloor(int floor) {
    if (!CanChallengeFloor(floor)) return false;
    info.SelectedFloor = floor;
    return true;
}

// ---- tickets

bool TowerModel::HasSpendableTicket() const { return TicketCount() >= 1 && CanStep(World().GetCurrency(Currency()), -1); }

int TowerModel::TicketADRemainingCount() const {
    // The clamp keeps the result between 0 and the limit even if the saved count is negative or
    // too high.
    return Const::TowerTicketADDailyLimit - std::clamp(info.TicketADUsedCount, 0, Const::TowerTicketADDailyLimit);
}

int TowerModel::TicketPurchaseRefreshRemainingSeconds() const {
    const int64_t start = DataContral::GameData().LastColdStartTime;
    if (start == 0) return 0;
    constexpr int64_t day = 86400;
    const int64_t now = Time::SecondsOf(Time::Local());
    // now - UtcSeconds() is the local offset, which moves the start of the game into local time.
    // The next line finds the midnight after that start: started at 22:00 and asked at 23:00 gives
    // 3600 seconds. Past that midnight the result is 0.
    const int64_t begun = DateStamp::ToUtc(start) + now - Time::UtcSeconds();
    return int(std::max<int64_t>((begun / day + 1) * day - now, 0));
}

bool TowerModel::TryClaimTicketAfterAd() {
    if (!IsOpen() || TicketADRemainingCount() == 0 || !CanStep(World().GetCurrency(Currency()), 1)) return false;
    return Commit([this] {
        // A negative saved count is taken as 0, as in TicketADRemainingCount, so the first claim
        // gives 1.
        info.TicketADUsedCount = std::max(info.TicketADUsedCount, 0) + 1;
        World().SetCurrency(Currency(), 1);
        return true;
    });
}

// Doesn't check the balance; both callers have asked HasSpendableTicket. It runs inside their
// Commit, so a listener to the event that tries to commit is refused.
void TowerModel::SpendTicket() {
    World().SetCurrency(Currency(), -1);
    EvtDispatcher::Trigger(Events::OnTowerTicketConsumed);
}

// ---- the run

bool TowerModel::TryBeginTicketRun(int floor, Vec3 returnPosition) {
    if (!CanEnterWithTicket(floor)) return false;
    run = {floor, returnPosition, false, {}};
    info.SelectedFloor = floor;
    return true;
}

bool TowerModel::TryRecordActiveRunVictory() {
    // Ticket and floor are checked again, since the ticket was only required at the start and not
    // taken. CanRequestChallenge wouldn't do here: it is false while a run is active.
    if (!HasActiveRun() || run.isWon || !HasSpendableTicket() || !CanChallengeFloor(ActiveFloor())) return false;
    const int before = HighestClearedFloor();
    const bool isDone = Commit([this] {
        run.isWon = true;
        // Winning an old floor must not lower the record: floor 5 with a record of 12 leaves 12,
        // and 13 becomes selected.
        info.HighestClearedFloor = std::max(HighestClearedFloor(), ActiveFloor());
        info.SelectedFloor = std::min(HighestClearedFloor() + 1, GetMaxConfiguredFloor());
        SpendTicket();
        return true;
    });
    if (!isDone) return false;
    // Sent after the commit has succeeded, and only if the record rose.
    if (HighestClearedFloor() > before) SDKManager::SendEvent("TowerFloorFirstClear", {{"Floor", std::to_string(HighestClearedFloor())}});
    BattlePass->RefreshProgress();
    return true;
}

int TowerModel::RemainingWinRewardAdCount() const { return std::max(0, Const::TowerWinRewardADDailyLimit - info.WinRewardADUsedCount); }

bool TowerModel::TryCreateActiveRunReward(int multiplier) {
    if (multiplier != 1 && multiplier != 2) return Refuse(fmt::format("爬塔普通奖励创建失败：倍率 {0} 无效，只允许 1 或 2。", multiplier));
    if (!run.isWon) return Refuse("爬塔普通奖励创建失败：当前不存在已胜利的 ActiveRun。");
    // A reward that is already set isn't replaced, so a second call can't count another advert for
    // the same win.
    if (HasPendingReward()) return Refuse("爬塔普通奖励创建失败：已有尚未消费的奖励快照。");
    if (multiplier == 2 && RemainingWinRewardAdCount() < 1) return false;
    Rewards rewards = GetFloorRewards(ActiveFloor());
    if (rewards.empty()) return false;
    for (ItemRewardInfo& reward : rewards) {
        // Dividing avoids the overflow it tests for: doubled, 1073741823 still fits and 1073741824
        // is refused. The loop works on a local list, so a refusal leaves the run without a
        // reward.
        if (reward.Amount > INT_MAX / multiplier)
            return Refuse(fmt::format("爬塔普通奖励创建失败：货币 ID {0} 乘以倍率后的数量超出 Int32 范围。", reward.ItemID));
        reward.Amount *= multiplier;
    }
    // The single reward touches nothing that is saved. The double one uses up an advert of the day
    // and therefore needs a commit.
    if (multiplier == 1) {
        run.reward = std::move(rewards);
        return true;
    }
    return Commit([&] {
        run.reward = std::move(rewards);
        info.WinRewardADUsedCount++;
        return true;
    });
}

// ---- rewards

bool TowerModel::Pay(const Rewards& rewards, Displays& paid, const std::function<void()>& also) {
    paid.clear();
    RewardBundle bundle;
    // The whole list is added before anything is granted, so one refused item stops the payment
    // with nothing paid.
    for (const ItemRewardInfo& reward : rewards) if (!bundle.Add(reward)) return false;
    if (rewards.empty()) return false;
    // Made before the commit because rewards may be run.reward itself, which also() empties
    // through ClearActiveRun.
    Displays displays = RewardBundle::Displays(rewards);
    const bool isDone = Commit([&] {
        // The grant goes first: if it fails, also() isn't run, and no ticket, box or run is used
        // up.
        if (!bundle.TryGrant(World())) return false;
        also();
        return true;
    });
    if (isDone) paid = std::move(displays);
    return isDone;
}

bool TowerModel::TryConsumePendingReward(Displays& rewards) {
    // A run that wasn't won is dropped, so Pay gets an empty list and returns false. A won run
    // without a reward gets the single one first.
    if (!run.isWon) ClearActiveRun();
    else if (!HasPendingReward()) TryCreateActiveRunReward(1);
    return Pay(run.reward, rewards, [this] { ClearActiveRun(); });
}

bool TowerModel::TrySweepFloor(int floor, Displays& rewards) {
    return Pay(CanSweepFloor(floor) ? GetFloorRewards(floor) : Rewards{}, rewards, [this] { SpendTicket(); });
}

// ---- boxes

bool TowerModel::HasReceivedBossReward(int floor) const { return std::ranges::count(info.RewardedBossFloors, floor) > 0; }

int TowerModel::UnclaimedTowerBoxFloor() const {
    // Returns the lowest unopened box: with floor 25 cleared and box 10 opened it is 20.
    for (int floor = FloorsPerBox; floor <= HighestClearedFloor(); floor += FloorsPerBox) if (!HasReceivedBossReward(floor)) return floor;
    return 0;
}

TowerModel::Rewards TowerModel::GetTowerBoxRewards(int floor) {
    Rewards rewards;
    for (const TowerBoxData& row : DataContral::ExcleData().m_TowerBoxData) {
        if (row.Layer != floor) continue;
        rewards.push_back({row.RewardType, row.CustomValue, row.RewardNum});
        const std::string problem = RewardBundle::Problem(rewards.back(), DataContral::ExcleData());
        if (problem.empty()) continue;
        Log::Error(fmt::format("TowerBoxData 楼层 {0} 索引 {1} 奖励配置无效：{2}", floor, rewards.size() - 1, problem));
        // One broken row voids the whole box, so it is never paid in part and stays unclaimed.
        return {};
    }
    return rewards;
}

bool TowerModel::TryClaimTowerBoxReward(Displays& rewards) {
    const int floor = UnclaimedTowerBoxFloor();
    // Recorded in the same save as the payment, so a box can't be paid without being marked.
    return Pay(GetTowerBoxRewards(floor), rewards, [&] { info.RewardedBossFloors.push_back(floor); });
}
