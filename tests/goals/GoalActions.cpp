/*
 * Plays random moves for one player straight against the game's models and checks what the player
 * owns afterwards. A move that pays or earns takes a Trade before it calls the model; if the model
 * accepts, the move tells the Trade what was paid and given, and the Trade counts the belongings
 * again. If the model refuses, the move returns false and no count is compared. The moves share
 * the current world, so they feed one another: kills, buildings and passing time make progress
 * that the claiming moves can collect. The table at the end pairs the moves with their names, and
 * Begin prepares the world for them.
 */
#include "tests/goals/GoalActions.h"

#include "game/core/GameKey.h"
#include "game/core/models/OtherModel.h"
#include "game/core/models/PlayerModel.h"
#include "game/goals/BaseTask.h"
#include "game/goals/BattlePassModel.h"
#include "game/goals/BuffModel.h"
#include "game/goals/DayTaskModel.h"
#include "game/goals/EnemyCollectionModel.h"
#include "game/goals/TaskModel.h"
#include "game/growth/SkinItemModel.h"
#include "game/growth/SkinModel.h"
#include "game/shop/SceneBoxModel.h"
#include "game/shop/SceneBoxRefreshModel.h"
#include "game/shop/ShopBoxModel.h"
#include "game/shop/ShopDayRewardModel.h"
#include "game/shop/ShopItemModel.h"
#include "game/shop/ShopModel.h"
#include "game/tower/TowerBattlePassModel.h"
#include "game/tower/TowerModel.h"
#include "tests/growth/GrowthTest.h"

namespace {
using GoalActions::Any;
using Displays = std::vector<ItemDisplayInfo>;

WorldModel& World() { return DataContral::CurrentWorld(); }
// The upper bound of Int is left out, as Any relies on for its indexes, so Chance(3) draws 0, 1 or
// 2 and is true one time in three.
bool Chance(int oneIn) { return Random().Int(0, oneIn) == 0; }

constexpr UnlockBuildType Buildings[]{
    UnlockBuildType::BoxShop, UnlockBuildType::WeaponShop, UnlockBuildType::HomeArea, UnlockBuildType::Tower};

// Currencies as 0 and up, cards from 1000 by character, weapons as -1.
using Belongings = std::map<int, float>;
// The loop runs up to and including GoldKey, so a currency placed after it in the enum would go
// unwatched. Weapons are counted as a number of pieces only, so a swap of one weapon for another
// does not show.
Belongings Count() {
    Belongings all{{-1, float(World().Weapon->ItemList().size())}};
    for (int type = 0; type <= int(CurrencyType::GoldKey); type++) all[type] = World().GetCurrency(CurrencyType(type));
    for (const auto& skin : World().Skin->GetItems()) all[skin->ID()] = float(skin->CardCount());
    return all;
}

// Notes what the player has, and then expects exactly this change.
struct Trade {
    // The count is taken when the Trade is built, so it must be declared before the model call.
    // Built later, it would already hold the change and expect it a second time.
    Belongings expected = Count();

    // A negative amount stands for income: Paid(type, -50) raises the expected sum by 50.
    Trade& Paid(CurrencyType type, float amount) {
        expected[int(type)] -= amount;
        return *this;
    }
    Trade& Given(const ItemDisplayInfo& reward, float amount) {
        // A weapon adds to the one count under -1, whichever weapon it is. An ID that Count does
        // not list gets a new entry here, and the comparison then fails, because maps are equal
        // only with the same keys.
        expected[reward.ItemType == BaseItemType::Weapon ? -1 : reward.ItemID] += amount;
        return *this;
    }
    Trade& Given(const Displays& rewards) {
        // The amount comes from the text the player would be shown, so text and real gain are
        // checked together. std::stof throws if the text does not begin with a number.
        for (const ItemDisplayInfo& reward : rewards) Given(reward, std::stof(reward.AmountText));
        return *this;
    }
    // Returns true even on a mismatch, since EXPECT_EQ has then noted the failure; this lets it
    // close an && chain whose result means that something happened.
    bool IsFair() const {
        EXPECT_EQ(Count(), expected);
        return true;
    }
    bool IsFair(const ItemDisplayInfo& reward) { return Given({reward}).IsFair(); }
};

// ---- the world

bool Kill() {
    // One kind of foe per call, killed 1 to 39 times.
    const int foe = Any(DataContral::ExcleData().m_AIData).ID;
    for (int i = Random().Int(1, 40); i > 0; i--) EvtDispatcher::Trigger(Events::OnKillEnemy, foe);
    return true;
}

bool Live() {
    for (const Events evt : {Events::OnFinishRewardVideo, Events::OnKillBoss, Events::OnSceneBoxStored}) EvtDispatcher::Trigger(evt);
    EvtDispatcher::Trigger(Events::OnGetMeat, Random().Int(1, 300));
    return true;
}

bool Build() {
    const UnlockBuildType type = Any(Buildings);
    if (DataContral::Player->IsBuilt(type)) return false;
    // The pad is marked as built before the event goes out, so a listener that asks IsBuilt finds
    // it done.
    DataContral::Player->SetEventNum(GameKey::UnlockPad(type), GameKey::Built);
    EvtDispatcher::Trigger(Events::OnBuildUnlock, int(type));
    return true;
}

bool BeatKing() {
    int opened;
    // Nine times out of ten the boss is not even tried, which keeps areas from opening too
    // quickly. The opened area is not needed here.
    return Chance(10) && World().TryCompleteAreaBoss(World().CurrentAreaIndex(), opened);
}

bool PassTime() {
    if (Chance(2)) EvtDispatcher::Trigger(Events::OnTimeChange);
    else EvtDispatcher::Trigger(Events::OnOfflineBack, Random().Float(1, 20000));
    return true;
}

// ---- tasks

bool ClaimTask() {
    TaskModel& tasks = DataContral::Task();
    if (!tasks.HasTaskFinish()) return false;
    // A copy of the shared pointer, so the task stays alive for the reading of its data below,
    // even if GetReward drops it from the list.
    const std::shared_ptr<BaseTask> task = tasks.Tasks()[0];
    Trade trade;
    EXPECT_TRUE(tasks.GetReward({}, task));
    // The same task must not pay twice. The Trade would notice as well, since it expects the
    // reward just once.
    EXPECT_FALSE(tasks.GetReward({}, task));
    return trade.Paid(task->Data().RewardType, -float(task->Data().RewardNum)).IsFair();
}

bool ClaimPoints() { return World().DayTask->TryClaimTaskPoints(Any(World().DayTask->Items()).Id); }

bool OpenChest() {
    Trade trade;
    ItemDisplayInfo reward;
    return World().DayTask->TryClaimReward(Any(World().DayTask->Rewards())->Id, reward) && trade.IsFair(reward);
}

bool ClaimTrack(RewardTrack& track) {
    Trade trade;
    ItemDisplayInfo reward;
    // Half the time the level the track points to, otherwise any level, so that claims too early
    // or repeated are tried too.
    const int level = Chance(2) ? track.GetFocusLevel() : Any(track.Rewards()).LV;
    return (Chance(2) ? track.TryClaimNormal(level, reward) : track.TryClaimAdvertisement(level, reward)) && trade.IsFair(reward);
}
bool ClaimPass() { return ClaimTrack(*World().BattlePass); }
bool ClaimTowerPass() { return ClaimTrack(*World().Tower->BattlePass); }

bool ClaimFoes() {
    EnemyCollectionModel& book = *World().EnemyCollection;
    Trade trade;
    ItemDisplayInfo reward;
    // Read before the claim, because it is the sum the claim is measured against. The single stage
    // further down goes by the amount in its reward text instead.
    const int pending = book.GetTotalPendingDiamond();
    if (Chance(8)) return book.TryClaimAll(reward) && trade.Given(reward, float(pending)).IsFair();
    return book.TryClaimNextStage(Any(book.Enemies())->ID, reward) && trade.IsFair(reward);
}

bool Bless() {
    if (!Chance(3)) return false;
    World().Buff->Activate(Random().Int(0, 3));
    return true;
}
bool AutoAttack() { return World().Other->ClaimFreeAutoAttack(); }

// ---- shop

bool Draw() {
    const ShopModel& shop = DataContral::Shop();
    ShopBoxModel& box = Chance(3) ? *shop.SkinBoxes()[0] : *Any(shop.WeaponBoxes());
    Trade trade;
    Displays rewards;
    // Counts for keys and diamonds only; the draw after an advertisement takes no count.
    const int count = Chance(2) ? 1 : 10;
    switch (Random().Int(0, 3)) {
    case 0: return box.TryDrawAfterAdvertisement(rewards) && trade.Given(rewards).IsFair();
    // KeyCurrency is dereferenced only once the key draw has succeeded, because && stops at a
    // refusal.
    case 1: return box.TryDrawWithKey(count, rewards) && trade.Paid(*box.KeyCurrency(), float(count)).Given(rewards).IsFair();
    default: break;
    }
    // Reached when the switch drew 2. A count of 10 uses TryDrawTen and expects TenConsume to be
    // gone, not ten times SingleConsume.
    if (!(count == 1 ? box.TryDrawSingle(rewards) : box.TryDrawTen(rewards))) return false;
    return trade.Paid(CurrencyType::Diamond, float(count == 1 ? box.SingleConsume() : box.TenConsume())).Given(rewards).IsFair();
}

bool Buy() {
    ShopItemModel& item = *Any(DataContral::Shop().DayReward->Items());
    Trade trade;
    ItemDisplayInfo reward;
    // Price and amount are noted before the purchase, so nothing the purchase does to the item can
    // alter the check. An item not sold for diamonds has price 0, and Paid then takes nothing off.
    const float price = item.BuyType() == ShopBuyType::Diamond ? item.BuyConsume() : 0, amount = float(item.GetRewardAmount());
    // The first way that works ends the chain, so an item is taken at most once per call.
    if (!item.TryBuy(reward) && !item.TryClaimFree(reward) && !item.TryClaimAfterAdvertisement(reward)) return false;
    return trade.Paid(CurrencyType::Diamond, price).Given(reward, amount).IsFair();
}

bool RefreshOffers() { return DataContral::Shop().DayReward->TryRefreshAfterAdvertisement(); }

bool FreeDiamonds() {
    Trade trade;
    ItemDisplayInfo reward;
    ShopModel& shop = DataContral::Shop();
    return (shop.TryClaimFreeDiamond(reward) || shop.TryClaimFreeDiamondAfterAdvertisement(reward)) && trade.IsFair(reward);
}

// ---- treasure boxes

bool CarryBox() {
    SceneBoxModel& boxes = DataContral::SceneBox();
    SceneBoxRefreshModel& spot = boxes.GetRefreshModel(Any(DataContral::ExcleData().m_SceneBoxRefreshData).ID);
    // Both are asked before anything is touched: the spot is emptied before the box is stored, so
    // a box without a free slot would be lost.
    if (!spot.CanSpawn() || !boxes.HasEmptyUnlockedSlot()) return false;
    const auto box = boxes.CreateSceneItem(spot.GetCurrentBoxDataID());
    spot.OnCollected();
    int slot;
    return boxes.TryStoreItem(box, slot);
}

bool OpenBox() {
    SceneBoxModel& boxes = DataContral::SceneBox();
    // Any slot from 0 to SlotCount - 1, also empty or locked ones, which the model has to refuse.
    const int slot = Random().Int(0, SceneBoxModel::SlotCount);
    Trade trade;
    Displays rewards;
    return (Chance(3) ? boxes.TryQuickClaimSlot(slot, rewards) : boxes.TryClaimSlot(slot, rewards)) && trade.Given(rewards).IsFair();
}

bool UnlockSlot() { return Chance(20) && DataContral::SceneBox().TryUnlockNextSlot(); }

// ---- tower

bool FightInTower() {
    TowerModel& tower = DataContral::Tower();
    // One time in four a floor from 1 to one above the highest cleared: with 7 cleared, 1 to 8.
    // Otherwise the floor that is selected.
    const int floor = Chance(4) ? Random().Int(1, tower.HighestClearedFloor() + 2) : tower.SelectedFloor();
    Trade trade;
    if (!tower.TryBeginTicketRun(floor, {})) return false;
    if (Chance(5)) {
        tower.ClearActiveRun();
        // Nothing was paid or given to the Trade, so a run that is given up must leave the ticket
        // with the player.
        return trade.IsFair();
    }
    EXPECT_TRUE(tower.TryRecordActiveRunVictory());
    // The factor 2 is tried first; if it is refused, the plain reward must work.
    if (!tower.TryCreateActiveRunReward(2)) { EXPECT_TRUE(tower.TryCreateActiveRunReward(1)); }
    Displays rewards;
    EXPECT_TRUE(tower.TryConsumePendingReward(rewards));
    // The Trade dates from before the run began, so one ticket is the price of the whole run,
    // whenever the model takes it.
    return trade.Paid(CurrencyType::TowerTicket, 1).Given(rewards).IsFair();
}

bool Sweep() {
    Trade trade;
    Displays rewards;
    // Floors 1 to 19, cleared or not; for a floor the model refuses, the Trade is dropped
    // unchecked.
    return DataContral::Tower().TrySweepFloor(Random().Int(1, 20), rewards)
        && trade.Paid(CurrencyType::TowerTicket, 1).Given(rewards).IsFair();
}

bool OpenTowerBox() {
    Trade trade;
    Displays rewards;
    return DataContral::Tower().TryClaimTowerBoxReward(rewards) && trade.Given(rewards).IsFair();
}

bool TicketForAdvert() {
    Trade trade;
    return DataContral::Tower().TryClaimTicketAfterAd() && trade.Paid(CurrencyType::TowerTicket, -1).IsFair();
}
}

// Count in the brackets is the number 24 from GoalActions, not the function above, because names
// after a qualified declarator are looked up in its namespace. A new move needs that number
// raised: too many entries do not compile, and too few leave a null function at the end.
const GoalActions::Action GoalActions::All[Count]{
    {"Kill", Kill}, {"Live", Live}, {"Build", Build}, {"BeatKing", BeatKing}, {"PassTime", PassTime},
    {"ClaimTask", ClaimTask}, {"ClaimPoints", ClaimPoints}, {"OpenChest", OpenChest}, {"ClaimPass", ClaimPass},
    {"ClaimTowerPass", ClaimTowerPass}, {"ClaimFoes", ClaimFoes}, {"Bless", Bless}, {"AutoAttack", AutoAttack},
    {"Draw", Draw}, {"Buy", Buy}, {"RefreshOffers", RefreshOffers}, {"FreeDiamonds", FreeDiamonds},
    {"CarryBox", CarryBox}, {"OpenBox", OpenBox}, {"UnlockSlot", UnlockSlot},
    {"FightInTower", FightInTower}, {"Sweep", Sweep}, {"OpenTowerBox", OpenTowerBox}, {"TicketForAdvert", TicketForAdvert}};

void GoalActions::Begin() {
    World().DayTask->Unlock();
    // The same list that Build picks from, so a building added there gets its counter here too.
    for (const UnlockBuildType type : Buildings) DataContral::Player->GetEventNum(GameKey::UnlockPad(type), 0);
    for (const char* key : {GameKey::SceneBoxRewardCountKey, GameKey::SilverBoxRewardCountKey, GameKey::GoldBoxRewardCountKey,
                            "Analytics.ShopWeaponBox.Diamond.1001", "Analytics.ShopWeaponBox.Diamond.1002"})
        DataContral::Player->GetEventNum(key, 0);
}
