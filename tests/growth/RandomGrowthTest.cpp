// Thousands of things that a player may do, in any order, with the game closed now and then.
// Each action pays exactly what it costs, or says no and changes nothing.
#include "game/core/Const.h"
#include "game/growth/BaseItemModel.h"
#include "game/growth/EvolveModel.h"
#include "game/growth/ExpItemModel.h"
#include "game/growth/SkinItemModel.h"
#include "game/growth/SkinModel.h"
#include "game/growth/StudyItemModel.h"
#include "game/growth/StudyModel.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/growth/WeaponMergeResult.h"
#include "tests/goals/GoalActions.h"
#include "tests/growth/GrowthTest.h"

using GoalActions::Any;

// The actions are static and return bool, so they fit into one table with the shared goal actions.
// False promises that nothing has changed, which the test checks against State. Where an action
// knows its price, it checks the payment itself.
class RandomGrowthTest : public GrowthTest {
public:
    using Purse = std::map<CurrencyType, float>;
    // Currencies with nothing in them are entered as well, so two purses have the same keys and
    // compare as whole maps.
    static Purse Count() {
        Purse purse;
        for (int type = 0; type <= int(CurrencyType::GoldKey); type++) purse[CurrencyType(type)] = Money(CurrencyType(type));
        return purse;
    }
    // What was there, less the cost. Amounts stay within what a float can count.
    static void ExpectPaid(Purse before, const std::vector<int>& types, const std::vector<float>& nums, float sign = -1) {
        // Both lists run in step, and a currency named twice is taken twice. With 500 gold and a
        // cost of 100 exactly 400 must remain, and every other currency must be untouched. A
        // refund passes 1 as the sign.
        for (size_t i = 0; i < types.size(); i++) before[CurrencyType(types[i])] += sign * nums[i];
        EXPECT_EQ(Count(), before);
    }

    static WeaponModel& Weapons() { return DataContral::Weapon(); }

    // ---- actions: true when something happened

    static bool Loot() {
        // The upper bound is not drawn itself, hence the + 1 that lets the last currency come up.
        Give(CurrencyType(Random().Int(0, int(CurrencyType::GoldKey) + 1)), float(Random().Int(1, 20000)));
        return true;
    }
    static bool Fight() {
        ExpItemModel& exp = DataContral::EXP();
        exp.AddExp(Random().Int(1, 2000));
        // At most one rank for each fight; what experience is left over waits for a later call.
        if (exp.CanAdvanced()) exp.Advanced();
        return true;
    }
    static bool Forge() {
        WeaponForgeModel& forge = *Weapons().Forge;
        const float stones = Money(CurrencyType::WeaponStone), cost = float(forge.ForgeConsume());
        ItemDisplayInfo reward;
        if (!forge.TryForge(reward)) return false;
        // Only stones are compared, not the whole purse, because the reward may itself add to
        // another currency.
        EXPECT_EQ(Money(CurrencyType::WeaponStone), stones - cost);
        return true;
    }
    static bool RaiseForge() {
        WeaponForgeModel& forge = *Weapons().Forge;
        // Prices are copied before Upgrade, as a higher rank has other ones. Upgrade returns
        // nothing, so the rank tells whether it went through.
        const auto types = forge.UpgradeConsumeTypes();
        const auto nums = forge.UpgradeConsumeNums();
        const Purse before = Count();
        const int rank = forge.Rank();
        forge.Upgrade();
        if (forge.Rank() == rank) return false;
        ExpectPaid(before, types, nums);
        return true;
    }
    // Works for weapons and both kinds of upgrades. Paying and raising are two separate calls that
    // belong together, and the price has to be read before them, because it changes with the
    // level.
    template <class Item> static bool Raise(Item& item) {
        if (!item.CanUp()) return false;
        const auto types = item.ConsumeTypes();
        const auto nums = item.ConsumeNums();
        const Purse before = Count();
        const int level = item.LV();
        item.PayConsume();
        item.AddLV();
        EXPECT_EQ(item.LV(), level + 1);
        ExpectPaid(before, types, nums);
        return true;
    }
    // The check for an empty list must come first, as there would be nothing to pick from.
    static bool RaiseWeapon() { return !Weapons().ItemList().empty() && Raise(*Any(Weapons().ItemList())); }
    static bool RaiseUpgrade() { return Raise(*Any(DataContral::EvolveSystem().ItemModels())); }
    static bool RaiseAdvancedUpgrade() { return Raise(*Any(DataContral::EvolveSystem().AdvancedItemModels())); }
    static bool ResetWeapon() {
        if (Weapons().ItemList().empty()) return false;
        const auto weapon = Any(Weapons().ItemList());
        // At level 0 nothing was paid, so a reset would change nothing and counts as refused.
        if (weapon->LV() == 0) return false;
        const Purse before = Count();
        const CurrencyCost refund = weapon->ResetLevelAndRefund(true);
        ExpectPaid(before, refund.Types, refund.Nums, 1);
        return true;
    }
    static bool Equip() {
        if (Weapons().ItemList().empty()) return false;
        const auto weapon = Any(Weapons().ItemList());
        // Only open seats are drawn, from 0 up to one below the number unlocked. The weapon may
        // already sit elsewhere, so this also covers moves between seats.
        const int seat = Random().Int(0, Weapons().UnlockFightIndex());
        if (weapon->SeatIndex() == seat) return false;
        Weapons().Equip(seat, weapon->ID());
        return true;
    }
    static bool EquipBest() { return Weapons().TryEquipBestWeapons(); }
    static bool Merge() {
        WeaponModel::Items three;
        const std::vector<WeaponModel::Items> fitting = Weapons().GetQuickMergeMaterialGroups();
        // Half of the time a fitting group is used, if there is one. Otherwise three are picked
        // blindly and may differ or be the same weapon twice, which the merge has to refuse
        // without a trace.
        if (!fitting.empty() && Random().Int(0, 2) == 0) three = Any(fitting);
        else for (int i = 0; i < 3 && !Weapons().ItemList().empty(); i++) three.push_back(Any(Weapons().ItemList()));
        WeaponMergeResult result;
        return Weapons().TryMergeWeapons(three, result);
    }
    static bool QuickMerge() {
        std::vector<WeaponMergeResult> results;
        // Goes ahead one time in four, so that material is left for the single merges.
        return Random().Int(0, 4) == 0 && Weapons().TryQuickMergeWeapons(results);
    }
    static bool Evolve() {
        EvolveModel& evolve = DataContral::EvolveSystem();
        const auto types = evolve.AdvancedConsumeTypes();
        const auto nums = evolve.AdvancedConsumeNums();
        const Purse before = Count();
        const int rank = evolve.Rank();
        evolve.Evolve();
        if (evolve.Rank() == rank) return false;
        ExpectPaid(before, types, nums);
        return true;
    }
    static bool Study() {
        StudyModel& study = DataContral::Study();
        const StudyItemModel* next = study.CurrentItem();
        // Three states in order: one that still runs is hurried along, one that has run out is
        // claimed, and only when neither holds is the next one begun.
        if (study.StudyingTime() > 0) {
            study.AccelerateStudy(float(Random().Int(1, 2000)));
            return true;
        }
        if (study.IsStudying()) {
            study.StudyFinish();
            return true;
        }
        if (!next || Money(next->ConsumeType()) < float(next->Consume())) return false;
        // StartStudy takes no payment, so the caller must check and pay the price before it.
        Give(next->ConsumeType(), -float(next->Consume()));
        study.StartStudy(next->ID());
        return true;
    }
    static bool Skins() {
        SkinModel& skins = DataContral::Skin();
        const int skin = Any(skins.GetItems())->ID();
        // Draws 0 to 4, so equipping is the default with one chance in five. The character may be
        // locked and the number of cards may be zero; refusals are part of the test.
        switch (Random().Int(0, 5)) {
        case 0: return skins.TryAddCards(skin, Random().Int(0, 20));
        case 1: return skins.TryUnlock(skin);
        case 2: return skins.TryAdvance(skin);
        case 3: return skins.TryLevelUp(skin);
        default: return skins.TryEquip(skin);
        }
    }

    // What must hold after every action, done or refused: amounts within their range, each seated
    // weapon knowing its own seat, and no weapon in two seats.
    static void ExpectSound() {
        for (const auto& [type, amount] : Count()) EXPECT_TRUE(amount >= 0 && amount <= WorldModel::MaxCurrencyAmount) << EnumName(type);
        // A copy, since it is sorted below and the order of the real list is the seating.
        std::vector<int> seated = Weapons().CurrentWeaponList();
        for (int seat = 0; seat < Const::AllWeaponNum; seat++) {
            const WeaponItemModel* weapon = Weapons().GetCurrentWeapon(seat);
            EXPECT_TRUE(!weapon || weapon->SeatIndex() == seat);
        }
        // Empty seats are -1 and would otherwise look like one weapon sitting several times.
        // Sorting then brings equal IDs side by side, where adjacent_find sees them.
        std::erase(seated, -1);
        std::ranges::sort(seated);
        EXPECT_EQ(std::ranges::adjacent_find(seated), seated.end()) << "a weapon in two seats";
    }
};

TEST_F(RandomGrowthTest, AnyOrderOfActionsKeepsTheGameSound) {
    std::vector<GoalActions::Action> actions{
        {"Loot", Loot}, {"Fight", Fight}, {"Forge", Forge}, {"RaiseForge", RaiseForge},
        {"RaiseWeapon", RaiseWeapon}, {"ResetWeapon", ResetWeapon}, {"Equip", Equip}, {"EquipBest", EquipBest},
        {"Merge", Merge}, {"QuickMerge", QuickMerge},
        {"RaiseUpgrade", RaiseUpgrade}, {"RaiseAdvancedUpgrade", RaiseAdvancedUpgrade}, {"Evolve", Evolve},
        {"Study", Study}, {"Skins", Skins}};
    actions.insert(actions.end(), std::begin(GoalActions::All), std::end(GoalActions::All));
    GoalActions::Begin();
    Log::SetConsole(false);
    // With a fixed seed a failure comes back at the same step, and the trace below names that step
    // and its action.
    Random().Seed(20'260'000);
    std::map<std::string, int> done;
    int day = 0;
    // Stops at the first failing step, since the steps after it would build on a broken state.
    for (int i = 0; i < 10'000 && !HasFailure(); i++) {
        const auto& [name, act] = Any(actions);
        SCOPED_TRACE(std::to_string(i) + " " + name);
        // Written at every eighth step only, so a refusal is compared in full there; at the other
        // steps ExpectSound alone looks for damage.
        const std::string before = i % 8 == 0 ? State() : "";
        const bool isDone = act();
        done[name] += isDone;
        if (!isDone && !before.empty()) { EXPECT_EQ(State(), before); }
        ExpectSound();
        if (i % 500 != 0) continue;
        DataContral::SaveData();
        const std::string saved = State();
        // First opened on the same day, where nothing may differ from what was saved. The second
        // opening is a day later and isn't compared, as time may rightly change things.
        Restart(Noon + day * 86400);
        EXPECT_EQ(State(), saved);
        Restart(Noon + ++day * 86400);
    }
    Log::SetConsole(true);
    // An action that never succeeded would have been tested only in its refusals, so each must
    // have worked at least once.
    for (const auto& [name, act] : actions) EXPECT_GT(done[name], 0) << name;
}
