// The tower: floors to clear one after the other, each won for a ticket.
//
// A floor is fought as a run, which isn't saved:
//     tower.TryBeginTicketRun(floor, position)          at the entry
//     tower.TryRecordActiveRunVictory()                 every foe is beaten: now the ticket is spent
//     tower.TryCreateActiveRunReward(2)                 the player has watched an advert for twice as much
//     tower.TryConsumePendingReward(rewards)            back at the entry: paid, and the run is over
// Whatever else happens ends in ClearActiveRun. On every tenth floor stands a box that must be opened before the tower goes on.
#pragma once

#include "engine/base/Maths.h"
#include "game/core/ItemRewardInfo.h"
#include "game/tower/DungeonModel.h"

#include <functional>
#include <memory>
#include <vector>

class TowerBattlePassModel;
struct TowerInfo;
struct TowerLayerData;

class TowerModel : public DungeonModel {
public:
    using Rewards = std::vector<ItemRewardInfo>;
    using Displays = std::vector<ItemDisplayInfo>;
    static constexpr int FloorsPerBox = 10;

    TowerModel(TowerInfo& info, WorldModel& world, const DungeonData& data);
    ~TowerModel() override;

    std::unique_ptr<TowerBattlePassModel> BattlePass;
    // The save spoke of floors that there no longer are: the game is saved after the load.
    bool DidClampSavedFloors() const { return didClampSavedFloors; }

    std::string ProgressText() const override;
    bool IsOpen() const override;
    Displays ShowRewards() const override;               // of the next floor
    std::string EntryPanel() const override { return "TowerEnterPanel"; }

    // ---- floors, from 1
    int HighestClearedFloor() const;
    int SelectedFloor() const;
    static int GetMaxConfiguredFloor();
    static const TowerLayerData* GetTowerLayerData(int floor);               // none, and a log line, when it can't be played
    static Rewards GetFloorRewards(int floor);           // none when it can't be played
    bool TrySelectFloor(int floor);                      // doesn't save
    bool CanChallengeFloor(int floor) const;
    bool CanRequestChallenge(int floor) const { return !HasActiveRun() && !isCommitting && CanChallengeFloor(floor); }
    bool CanRequestSweep(int floor) const { return CanRequestChallenge(floor) && floor <= HighestClearedFloor(); }
    bool CanEnterWithTicket(int floor) const { return HasSpendableTicket() && CanRequestChallenge(floor); }
    bool CanSweepFloor(int floor) const { return HasSpendableTicket() && CanRequestSweep(floor); }

    // ---- tickets. The day's are there after a start of the game.
    int TicketCount() const { return CurrentCurrencyNum(); }
    bool HasSpendableTicket() const;
    int TicketADRemainingCount() const;
    int TicketPurchaseRefreshRemainingSeconds() const;
    bool TryClaimTicketAfterAd();                        // saves

    // ---- the run
    bool TryBeginTicketRun(int floor, Vec3 returnPosition);
    bool HasActiveRun() const { return run.floor > 0; }
    int ActiveFloor() const { return run.floor; }
    Vec3 ActiveReturnPosition() const { return run.returnPosition; }
    void ClearActiveRun() { run = {}; }
    bool TryRecordActiveRunVictory();                    // saves
    int RemainingWinRewardAdCount() const;
    bool TryCreateActiveRunReward(int multiplier);       // 1, or 2 after an advert
    bool HasPendingReward() const { return !run.reward.empty(); }
    // At the entry, where no floor is being fought: pays what was won, once, also when the player was never asked how much it
    // should be. The run is over then. Saves.
    bool TryConsumePendingReward(Displays& rewards);

    // A floor that was cleared pays again for a ticket, without a fight. Saves.
    bool TrySweepFloor(int floor, Displays& rewards);

    // ---- boxes
    int UnclaimedTowerBoxFloor() const;                  // 0 = none
    bool HasReceivedBossReward(int floor) const;
    static Rewards GetTowerBoxRewards(int floor);        // none, and a log line, when a row is broken
    bool TryClaimTowerBoxReward(Displays& rewards);      // saves

private:
    struct Run {
        int floor = 0;                                   // 0 = none
        Vec3 returnPosition;
        bool isWon = false;
        Rewards reward;
    };
    bool Commit(const std::function<bool()>& change);    // one save; refused to listeners within it
    bool Pay(const Rewards& rewards, Displays& paid, const std::function<void()>& also);       // with what belongs to it, in one save
    void SpendTicket();
    void BeginDay();

    TowerInfo& info;
    Run run;
    bool isCommitting = false, didClampSavedFloors = false;
};
