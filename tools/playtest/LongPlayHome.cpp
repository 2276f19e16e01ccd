// What he does at home, or wherever he can pay for it.
#include "game/growth/BaseItemModel.h"
#include "game/growth/EvolveModel.h"
#include "game/growth/PASystem.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/shop/SceneBoxModel.h"
#include "game/shop/SceneBoxRefreshModel.h"
#include "game/shop/ShopModel.h"
#include "game/tower/TowerModel.h"
#include "game/ui/RedPoint.h"
#include "game/world/pickups/SceneBoxRefreshPoint.h"
#include "tools/playtest/LongPlayView.h"

#include <ranges>

namespace {
constexpr int Soon = 1000;                               // seconds until a box opens
// In seconds of play: gifts and blessings at most every 10 minutes, the tower every 30.
constexpr double CollectEvery = 600, ClimbEvery = 1800, BlessEvery = 600;
const Vec3 TreasureHouse{-14, 0, 4.7f};
// Grows by 8.6 % a floor from 60: floor 10 asks for about 137. Climb wants a tenth more before he
// sets out, so about 151.
float FloorDps(int floor) { return 60 * std::pow(1.086f, float(floor)); }   // clears it in time

// "Item", "Item (1)", "Item (2)": how templates call nodes that are alike.
std::string Numbered(const std::string& name, int index) { return index ? fmt::format("{0} ({1})", name, index) : name; }

// Pads marked IsAD are left out, so neither his savings nor Build ever count on them.
bool IsForSale(const Ref<Unlock>& pad) { return pad && pad->GetNode().IsActive() && !pad->IsAD && !pad->IsUnlock(); }
}

// What he saves for: a full forge, and for the ground that he wants to build on (the one that he is asked for, and once he has seen
// a bit of the world, the tower).
static float PriceOfHisGoal() {
    // Without a task left, or with one after 31, the ground counts even if nobody asks for it.
    const bool isAsked = AskedFor() == TaskKind::Build, seeksTower = !CurrentTask() || CurrentTask()->Id > 31;
    float price = 0;
    const WeaponForgeModel& forge = *DataContral::Weapon().Forge;
    // The forge counts just while it can't be completed yet and has ranks left; of its costs only
    // the coins matter here.
    if (!forge.CanCompleteForge() && !forge.IsMaxRank())
        for (size_t i = 0; i < forge.UpgradeConsumeTypes().size(); i++)
            if (forge.UpgradeConsumeTypes()[i] == int(CurrencyType::Gold)) price = forge.UpgradeConsumeNums()[i];
    const EvolveModel& growth = DataContral::EvolveSystem();
    if (growth.CanAdvanced()) {                          // once he has the seals for it
        float coins = 0;
        bool hasRest = true;
        for (size_t i = 0; i < growth.AdvancedConsumeTypes().size(); i++) {
            const auto type = CurrencyType(growth.AdvancedConsumeTypes()[i]);
            // This is one cost of the step and hides the outer price, which is raised only after
            // the loop.
            const float price = growth.AdvancedConsumeNums()[i];
            if (type == CurrencyType::Gold) coins = price;
            else hasRest = hasRest && Money(type) >= price;
        }
        // Coins are saved for this only when everything else it costs is there already; until then
        // they would lie idle. The goal is the dearest of his wishes, not their sum: 500 for the
        // forge and 2000 for a pad make 2000.
        if (hasRest) price = std::max(price, coins);
    }
    if (!isAsked && !seeksTower) return price;
    for (const Ref<Unlock>& pad : World()->UnlockList) if (IsForSale(pad)) price = std::max(price, float(pad->RemainingNum()));
    return price;
}

void LongPlay::Spend() {
    // Half of what he brings home goes into his savings, all of it where he is asked to build.
    const float goal = PriceOfHisGoal(), coins = Money(CurrencyType::Gold);
    // With a goal of 1000, 600 coins and 200 saved, half of the 400 above the savings is added:
    // reserve becomes 400 and 200 may be spent. Asked to build, he keeps all 600. It never exceeds
    // the goal or what he has, so it shrinks when coins were spent elsewhere. The huge first value
    // makes him keep all he has, up to the goal.
    reserve = std::min({goal, coins, AskedFor() == TaskKind::Build ? goal : reserve + std::max(0.f, coins - reserve) * 0.5f});
    struct Errand { const char* name; void (LongPlay::*run)(); };
    std::vector<Errand> errands{
        {"forge", &LongPlay::Forge}, {"arm himself", &LongPlay::Arm}, {"grow", &LongPlay::Grow}, {"collect", &LongPlay::Collect},
        {"draw", &LongPlay::Draw}, {"open boxes", &LongPlay::OpenBoxes}, {"climb", &LongPlay::Climb}};
    // Added at the end, because the swap below counts on arming and growing at places 1 and 2.
    if (adverts > 0) errands.push_back({"bless himself", &LongPlay::Bless});
    // Blades and body take turns with his coins, unless he is asked for one of them.
    const int asked = AskedFor();
    const bool isAskedToGrow = asked == TaskKind::BodyLevel || asked == TaskKind::PointLevel || asked == TaskKind::RaiseAny;
    // Unasked, the flag flips with every call, so whoever came second now picks first from the
    // coins above the reserve. A task for blades sets it and a task for the body clears it, for as
    // long as the task lasts.
    armsFirst = asked == TaskKind::Strengthen || (!armsFirst && !isAskedToGrow);
    if (!armsFirst) std::swap(errands[1], errands[2]);
    for (const auto& [name, errand] : errands) {
        // If something gets in the way, the remaining errands are dropped until the next time he
        // spends.
        if (!IsAlone()) return;
        doing = name;
        (this->*errand)();
        // The next errand mostly begins with a button of the main panel, which an open screen
        // would cover.
        for (int i = 0; i < 3 && !IsOnHud(); i++) {
            player.Pass(0.4);
            LeaveScreens();
        }
        // Booked after each errand; otherwise the whole round would be counted under the name of
        // the last one.
        Count();
    }
}

// Upgrades come before forging, and the model is asked anew in each round, as both change it. At
// most 20 rounds, and the coins spent here are not held back by reserve.
void LongPlay::Forge() {
    if (!IsOpen(FeatureId::Forge)) return;
    const WeaponForgeModel& forge = *DataContral::Weapon().Forge;
    for (int i = 0; i < 20 && IsAlone(); i++) {
        if (forge.CanUpgrade()) {
            if (!Tap("MainPanel/Root/Middle/BottomBtns/Forge/ForgeFull")) return;
            player.Pass(0.7);
            Tap("ForgeUpgradePanel/Root/UpgradeRoot/BaseBuyButton");
            player.Pass(0.3);
            LeaveScreens();
        } else if (!forge.CanForge() || !Tap("MainPanel/Root/Middle/BottomBtns/Forge/ForgeBuy")) return;
        // Waits for the animation before the next tap, but no longer than 6 seconds.
        for (int wait = 0; wait < 20 && UIRoot::MainPanel->IsForgeAnimationPlaying(); wait++) player.Pass(0.3);
    }
}

// What adds most to his strength for the money. The bag and the legs get their share as the way home grows longer.
static int BestUpgrade(const EvolveModel::Items& items, float reserve) {
    const bool isAsked = AskedFor() == TaskKind::BodyLevel || AskedFor() == TaskKind::PointLevel;
    // For these two tasks CustomValue is the ID of the item to raise; for others there is no
    // favourite.
    const BaseItemModel* const asked = isAsked ? DataContral::EvolveSystem().GetItemModel(CurrentTask()->CustomValue) : nullptr;
    const std::map<int, float> weights{{1001, 1}, {1002, 1.1f}, {1003, 0.5f}, {1004, 0.25f}, {1005, 0.1f}, {1006, 0.3f}};
    int best = 0;
    float highest = 0;
    for (const auto& item : items) {
        // The price is a divisor below, so items that cost nothing are left out here.
        if (!item->CanUp() || item->Consume() <= 0) continue;
        // What he is asked for wins at once, whatever its worth and even if it eats into the
        // reserve.
        if (item.get() == asked) return asked->ID();
        const float left = Money(CurrencyType(item->ConsumeType())) - item->Consume();
        // Other items may not push the asked one out of reach: with 500 coins, one for 250 is
        // passed over if the asked one costs 300, since only 250 would be left.
        if (asked && item->ConsumeType() == asked->ConsumeType() && left < asked->Consume()) continue;
        if (item->ConsumeType() == int(CurrencyType::Gold) && left < reserve) continue;
        const auto weight = weights.find(item->ID());
        // IDs from 10000 on are treated as fractions on top of a whole: going from 0.10 to 0.15 is
        // then a gain of 0.05 / 1.10, about 5 %, and not the 50 % that the bare numbers suggest.
        const float whole = item->AttributeID() >= 10000 ? 1 : 0;            // that a fraction adds to
        const float has = PASystem::Inst().GetAttribute(item->AttributeID()) + whole;
        // The lower bound keeps an attribute that is still 0 from dividing by zero.
        const float gain = (item->NextValue() - item->Value()) / std::max(has, 0.01f);
        // Relative gain times weight per coin: +10 on 100 for 50 coins is worth 0.002 at weight 1,
        // and half of that at weight 0.5.
        const float worth = gain * (weight == weights.end() ? 1 : weight->second) / item->Consume();
        // Equal worth keeps the earlier item, and one without gain is never taken. If nothing
        // qualifies, the result stays 0, which callers read as "buy nothing".
        if (worth > highest) {
            highest = worth;
            best = item->ID();
        }
    }
    return best;
}

void LongPlay::Grow() {
    if (!IsOpen(FeatureId::Upgrade)) return;
    EvolveModel& growth = DataContral::EvolveSystem();
    const auto canEvolve = [&] { return growth.CanAdvanced() && growth.CanPayAdvanced(); };
    // Both lists and the evolution are checked before the panel opens, so a round without a
    // purchase costs no play time.
    if (!BestUpgrade(growth.ItemModels(), reserve) && !BestUpgrade(growth.AdvancedItemModels(), reserve) && !canEvolve()) return;
    if (!Tap("MainPanel/Root/Middle/BottomBtns/Player")) return;
    player.Pass(0.7);
    const auto buy = [&](const EvolveModel::Items& items, const std::string& page) {
        for (int i = 0; i < 60; i++) {
            // Chosen anew after each purchase, because prices, values and coins have changed.
            const int id = BestUpgrade(items, reserve);
            if (!id) return;
            // Rows are named by their place in the list, counted from 1: the first item is
            // "MainItemCom#1". BestUpgrade took the ID from this same list, so the search finds
            // it.
            const auto place = std::ranges::find_if(items, [&](const auto& each) { return each->ID() == id; }) - items.begin();
            const std::string row = fmt::format("UpGradePanel/Root/{0}/Scroll View/Viewport/Content/MainItemCom#{1}/Show", page, place + 1);
            // A row outside the visible part can't be tapped. He drags up to three times towards
            // the lower rows, then up to three times back.
            for (int drag = 0; drag < 6 && !Tap(row); drag++)
                player.Do(drag < 3 ? "drag (540, 700) to (540, 350) 0.2" : "drag (540, 350) to (540, 900) 0.2");
            player.Pass(0.1);
        }
    };
    buy(growth.ItemModels(), "BasicUpgradeRoot");
    if (IsOpen(FeatureId::AdvancedUpgrade) && Tap("UpGradePanel/Root/Bottom/RootToggleList/Advanced")) {
        player.Pass(0.3);
        buy(growth.AdvancedItemModels(), "AdvancedUpgradeRoot");
        // Asked again, since the purchases just made may have used up what the evolution costs.
        if (canEvolve()) {
            Tap("UpGradePanel/Root/AdvancedUpgradeRoot/Advanced");
            player.Pass(2);
        }
    }
    LeaveScreens();
}

void LongPlay::Arm() {
    if (!IsOpen(FeatureId::Equipment)) return;
    WeaponModel& weapons = DataContral::Weapon();
    // The coins must exceed the reserve by a fifth: with 1000 saved he raises blades only above
    // 1200. While he is asked to raise his body, blades get nothing.
    const auto canRaise = [&](int seat) {
        const WeaponItemModel* const weapon = weapons.GetCurrentWeapon(seat);
        return weapon && weapon->CanUp() && Money(CurrencyType::Gold) > reserve * 1.2f && AskedFor() != TaskKind::BodyLevel;
    };
    const bool merges = weapons.HasQuickMergeWeapons() && IsOpen(FeatureId::Merge);
    // Without a merge, a better set or a seat worth raising, the panel stays closed.
    if (!merges && !weapons.HasBetterWeaponLoadout() && std::ranges::none_of(std::views::iota(0, 6), canRaise)) return;
    if (!Tap("MainPanel/Root/Middle/BottomBtns/Equip")) return;
    player.Pass(0.6);
    if (merges && Tap("WeaponPanel/Root/EquipRoot/WeaponRoot/FastMerge")) {
        player.Pass(4);
        // Taps near the top until the merge panel has gone, at most six times, because it covers
        // the buttons needed next.
        for (int i = 0; i < 6 && IsShown("WeaponMergePanel"); i++) {
            player.Do("tap (540, 100)");
            player.Pass(0.5);
        }
    }
    // Comes after the merge, which may have made a better blade, and before the raising, so that
    // coins go into the blades he will carry.
    if (weapons.HasBetterWeaponLoadout()) {
        Tap("WeaponPanel/Root/EquipRoot/WeaponRoot/EquipBast");
        player.Pass(0.3);
    }
    for (int seat = 0; seat < 6; seat++) {
        if (!canRaise(seat)) continue;
        if (!Tap("WeaponPanel/Root/EquipRoot/Top/ShowList/" + Numbered("ShowWeaponItem", seat) + "/BaseWeaponItem")) continue;
        player.Pass(0.7);
        // Each level asks canRaise again, so it stops once the coins come near the reserve; 30
        // levels are the most in one visit.
        for (int i = 0; i < 30 && canRaise(seat) && Tap("WeaponInfoPanel/Root/Bottom/LevelUp"); i++) player.Pass(0.1);
        Tap("WeaponInfoPanel/Root/Close");
        player.Pass(0.5);
    }
    LeaveScreens();
}

// Gifts that lie ready: where a badge says so, in the list that it opens.
void LongPlay::Collect() {
    if (player.Played() - collectedAt < CollectEvery) return;
    // Set before looking, so that a round that finds nothing also waits its 10 minutes.
    collectedAt = player.Played();
    // For each shelf: the button on the main panel, the panel it opens, and the names of the gift
    // and of the node right above it. Daily tasks stand here twice because their panel holds two
    // kinds of gifts.
    constexpr struct { const char *entry, *panel, *holder, *gift; } shelves[]{
        {"DayTask", "DayTaskPanel", "DayTaskItem", "Get"},
        {"DayTask", "DayTaskPanel", "RewardBoxItem", "Reward"},
        {"BattlePass", "BattlePassPanel", "NormalReward", "NormalGet"},
        {"Collection", "EnemyCollectionPanel", "Root", "Get"}};
    const auto take = [&](const Ref<Node>& gift) { return gift && (gift->name == "ADGet" ? Watch(gift.Get()) : Tap(gift.Get())); };
    for (const auto& shelf : shelves) {
        const std::string button = fmt::format("MainPanel/Root/Middle/OtherBtns/{0}", shelf.entry);
        Node* const node = Playtest::Find(button);
        const RedPoint* const badge = node ? node->GetInChildren<RedPoint>() : nullptr;
        if (!badge || !badge->State() || !Tap(button)) continue;
        player.Pass(0.7);
        for (int i = 0; i < 30; i++) {
            Node* const list = Playtest::Find(shelf.panel);
            std::vector<Ref<Node>> gifts;
            if (list) list->ForEachBelow([&](Node& each) {
                // Gifts for an advert are taken wherever they lie in the panel; the others need
                // the right parent, as names like "Get" are too common alone.
                if (each.name == "ADGet" || (each.name == shelf.gift && each.Parent()->name == shelf.holder)) gifts.emplace_back(each);
            });
            // Stops at the first gift that could be taken. The list is then gathered afresh,
            // because taking one may change the panel; a round that takes none ends the shelf.
            if (std::ranges::none_of(gifts, take)) break;
            player.Pass(1.2);
            if (Tap("RewardPanel/Root/Close")) player.Pass(0.4);
        }
        LeaveScreens();
    }
}

void LongPlay::Draw() {
    if (!IsOpen(FeatureId::Shop)) return;
    // In order of preference: keys go before diamonds, and gold keys before silver ones.
    constexpr struct { CurrencyType money; float price; const char* button; } offers[]{
        {CurrencyType::GoldKey, 1, "GoldBox/KeyOnce"},
        {CurrencyType::SilverKey, 1, "SilverBox/KeyOnce"},
        {CurrencyType::Diamond, 300, "GoldBox/Once"}};
    const auto canPay = [](const auto& offer) { return Money(offer.money) >= offer.price; };
    const bool isPresentReady = DataContral::Shop().FreeDiamondRewardIndex() == 0;
    const bool isAdvertReady = adverts > 0 && DataContral::Shop().CanClaimFreeDiamondAfterAdvertisement();
    if (!isPresentReady && !isAdvertReady && std::ranges::none_of(offers, canPay)) return;
    if (!Tap("MainPanel/Root/Middle/BottomBtns/Shop")) return;
    player.Pass(0.5);
    const std::string sections = "ShopPanel/Root/Scroll View/Viewport/Content/";
    if (Tap(sections + "ShopDiamondSection/Get/Free")) {
        player.Pass(1.2);
        Tap("RewardPanel/Root/Close");
        player.Pass(0.5);
    }
    // Ends by itself: each advert watched lowers adverts, and Watch is false when the button is
    // gone or he has seen enough.
    while (Watch(sections + "ShopDiamondSection/Get/ADButton")) {
        Tap("RewardPanel/Root/Close");
        player.Pass(0.5);
    }
    for (const auto& offer : offers)
        for (int i = 0; i < 20 && canPay(offer) && Tap(sections + "ShopWeaponSection/" + offer.button); i++) {
            player.Pass(0.8);
            Tap("ShopExtractCardsPanel/Root/Start");
            // The button back is tried until it can be reached, for 12 seconds at most; it doesn't
            // have to be there at once.
            for (int wait = 0; wait < 30 && !Tap("ShopExtractCardsPanel/Root/Back"); wait++) player.Pass(0.4);
            player.Pass(0.5);
        }
    LeaveScreens();
}

// ---- boxes, pads, the tower

void LongPlay::OpenBoxes() {
    if (!DataContral::Player->IsBuilt(UnlockBuildType::BoxShop)) return;
    const auto isReady = [](int slot) { return DataContral::SceneBox().GetSlotState(slot) == SceneBoxSlotState::Ready; };
    if (std::ranges::none_of(std::views::iota(0, SceneBoxModel::SlotCount), isReady)) return;
    // The way is too long for a box alone, but GoHome calls this too, when he is near anyway.
    if (Distance(Me().Pos(), TreasureHouse) > 30 && AskedFor() != TaskKind::OpenBox) return;
    // First to a spot 4 before the house, then in. If he already stood inside, WalkTo would end at
    // once and he wouldn't walk in anew. The second walk is over when a screen opens.
    WalkTo(TreasureHouse + Vec3{0, 0, -4}, 0.5f, 60);
    WalkTo(TreasureHouse, 0.3f, 5, [] { return !IsOnHud(); });
    player.Pass(0.7);
    for (int slot = 0; slot < SceneBoxModel::SlotCount; slot++) {
        if (!isReady(slot)) continue;
        Tap("SceneBoxPanel/Root/List/" + Numbered("SceneBoxItem", slot) + "/Show/Open");
        player.Pass(1.5);
        Tap("RewardPanel/Root/Close");
        player.Pass(0.5);
    }
    LeaveScreens();
}

// False means that there was nothing to fetch, so Act goes on to something else. With a box
// already in his arms the search is skipped and he only carries it home.
bool LongPlay::FetchBox() {
    if (!DataContral::Player->IsBuilt(UnlockBuildType::BoxShop) || !DataContral::SceneBox().HasEmptyUnlockedSlot()) return false;
    if (!Me().HasSceneBox()) {
        Ref<SceneBoxRefreshPoint> nearest;               // a slow one would only block his shelf
        float least = 1e9f;
        for (SceneBoxRefreshPoint* spot : World()->GetNode().GetAllInChildren<SceneBoxRefreshPoint>()) {
            // AreaID counts lands from 1 and CurrentAreaIndex from 0, hence the 1: spots in lands
            // not open yet are left out.
            if (!spot->HasSceneBox() || spot->AreaID > Mine().CurrentAreaIndex() + 1) continue;
            const int id = DataContral::SceneBox().GetRefreshModel(spot->RefreshDataID).GetCurrentBoxDataID();
            const SceneBoxData* const box = FindRow(DataContral::ExcleData().m_SceneBoxData, &SceneBoxData::ID, id);
            const float far = Distance(spot->GetNode().Position(), Me().Pos());
            if (box && box->OpenTime <= Soon && far < least) {
                least = far;
                nearest = spot;
            }
        }
        if (!nearest) return false;
        doing = "fetch a box";
        const Vec3 at = nearest->GetNode().Position();
        WalkTo(at, 0.3f, 120, [] { return Me().HasSceneBox(); });
        // Told only when nothing interrupted him; a hand or a screen on the way is no sign that
        // the box is out of reach.
        if (IsAlone() && !Me().HasSceneBox())
            Tell(fmt::format("can't take the box at {0:.0f} {1:.0f}, stands at {2:.0f} {3:.0f}", at.x, at.z, Me().Pos().x, Me().Pos().z));
        if (!Me().HasSceneBox()) return IsOnHud();
    }
    doing = "carry a box home";
    WalkTo(TreasureHouse, 0.3f, 150, [] { return !Me().HasSceneBox(); });
    player.Pass(0.5);
    LeaveScreens();
    if (Me().HasSceneBox()) Tell(fmt::format("can't leave his box, stands at {0:.0f} {1:.0f}", Me().Pos().x, Me().Pos().z));
    WalkTo(TreasureHouse + Vec3{0, 0, -4}, 0.5f, 10);
    return true;
}

bool LongPlay::Build() {
    for (const Ref<Unlock>& pad : World()->UnlockList) {
        // Takes the first pad that he can pay in full, in the order of the list, not the cheapest
        // or nearest. His savings may be spent here; that is what they are for.
        if (!IsForSale(pad) || Money(CurrencyType::Gold) < float(pad->RemainingNum())) continue;
        doing = "build";
        WalkTo(pad->GetNode().Position(), 0.3f, 90, [&] { return pad->IsUnlock(); });
        // Gives the pad up to 15 seconds more to be paid off while he stands on it. The result is
        // true even if that fails, since the step is used up.
        for (int i = 0; i < 30 && IsAlone() && !pad->IsUnlock(); i++) player.Pass(0.5);
        return true;
    }
    return false;
}

void LongPlay::Climb() {
    if (!DataContral::Player->IsBuilt(UnlockBuildType::Tower) || player.Played() - climbedAt < ClimbEvery) return;
    const TowerModel& tower = DataContral::Tower();
    const int floor = tower.HighestClearedFloor() + 1;
    const bool hasTicket = Money(CurrencyType::TowerTicket) >= 1 || (adverts > 0 && tower.TicketADRemainingCount() > 0);
    if (!hasTicket || floor > 100) return;
    if (Dps() < FloorDps(floor) * 1.1f || !Tap("MainPanel/Root/Middle/BottomBtns/Challenge")) return;
    // Set only once the panel opens: if he is too weak or has no ticket, he looks again the next
    // time he spends.
    climbedAt = player.Played();
    player.Pass(1);
    Tap("DungeonPanel/Root/Scroll View/Viewport/Content/DungeonItem");
    player.Pass(1.2);
    while ((Money(CurrencyType::TowerTicket) >= 1 || BuyTicket()) && Tap("TowerEnterPanel/Root/EnemyLayer/BtnList/Enter")) {
        // Waits up to a minute for the end of the fight; if neither panel shows by then, it counts
        // as not won.
        for (int i = 0; i < 150 && !IsShown("TowerWinPanel") && !IsShown("TowerFailPanel"); i++) player.Pass(0.4);
        // Noted before more time passes, because the panel may be gone later, while the result is
        // needed down to the end of the round.
        const bool hasWon = IsShown("TowerWinPanel");
        player.Pass(1);
        if (hasWon) Tap("TowerWinPanel/Root/Get");
        else LeaveScreens();
        for (int i = 0; i < 20 && !World(); i++) player.Pass(0.4);
        player.Pass(2);
        Tap("RewardPanel/Root/Close");
        player.Pass(1);
        if (Tap("TowerEnterPanel/Root/BoxLayer/BoxReward")) {
            player.Pass(1.5);
            Tap("RewardPanel/Root/Close");
            player.Pass(1);
        }
        // After a win he goes on if he just reaches what the next floor asks; the extra tenth is
        // demanded only at the start.
        if (!hasWon || Dps() < FloorDps(tower.HighestClearedFloor() + 1)) break;
    }
    LeaveScreens();
}

// The panel is left again whether or not the advert was watched; only a watched one lets Climb go
// on.
bool LongPlay::BuyTicket() {
    if (adverts <= 0 || DataContral::Tower().TicketADRemainingCount() == 0 || !Tap("TowerEnterPanel/Root/Ticket/AddTicket")) return false;
    player.Pass(0.7);
    const bool hasWatched = Watch("TowerTicketBuyPanel/Root/AD/ADBuy");
    Tap("TowerTicketBuyPanel/Root/Exit");
    player.Pass(0.5);
    return hasWatched;
}

// What only adverts give: a charm for his blade, and what is offered at the edge of the screen.
void LongPlay::Bless() {
    // This offer has no pause of its own, so it is tried at each call, before the blessing may end
    // the method.
    if (IsOpen(FeatureId::CurrencyAD)) Watch("MainPanel/Root/Middle/OtherBtns/Resources");
    if (!IsOpen(FeatureId::Blessing) || player.Played() - blessedAt < BlessEvery || !Tap("MainPanel/Root/Middle/OtherBtns/Buff")) return;
    blessedAt = player.Played();
    player.Pass(0.7);
    Watch("BuffPanel/Root/ItemList/BuffItem/ADButton");
    LeaveScreens();
}
