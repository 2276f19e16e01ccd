#include "tools/playtest/LongPlay.h"

#include "engine/object/Scene.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Touches.h"
#include "game/actors/MainPlayer.h"
#include "game/combat/RangeWarning.h"
#include "game/core/DataContral.h"
#include "game/core/models/FeatureUnlockModel.h"
#include "game/core/models/GameModel.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AI.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/BaseEnemy.h"
#include "game/enemies/EnemySpawnArea.h"
#include "game/guidance/BaseTask.h"
#include "game/guidance/EnemyCollectionModel.h"
#include "game/guidance/TaskModel.h"
#include "game/progression/BaseItemModel.h"
#include "game/progression/CombatPowerCalculator.h"
#include "game/progression/EvolveModel.h"
#include "game/progression/ExpItemModel.h"
#include "game/progression/PASystem.h"
#include "game/progression/WeaponForgeModel.h"
#include "game/progression/WeaponItemModel.h"
#include "game/progression/WeaponModel.h"
#include "game/screens/MainPanel.h"
#include "game/shop/SceneBoxModel.h"
#include "game/shop/SceneBoxRefreshModel.h"
#include "game/shop/ShopModel.h"
#include "game/tower/TowerModel.h"
#include "game/ui/RedPoint.h"
#include "game/ui/UIRoot.h"
#include "game/world/CurrencyObj.h"
#include "game/world/FreeControl.h"
#include "game/world/SceneBoxRefreshPoint.h"
#include "game/world/Unlock.h"
#include "tools/playtest/Lessons.h"
#include "tools/playtest/Playtest.h"

#include <fmt/format.h>

#include <iostream>

namespace {
constexpr int FirstKing = 21;                            // the task
constexpr int Kings[]{1108, 2109, 3108, 4108, 5108, 6108};
enum Asked { Nothing, ToBuild, ToKill = 3, ToBringBox = 5, ToOpenBox = 7, ToRaiseBody = 11, ToRaisePoint, ToOpenLand, ToStrengthenWeapon = 19, ToKillKings = 21, ToRaiseAny };
constexpr double Reaction = 0.3;                         // seconds until he moves
constexpr double Reading = 1.8;                          // what a lesson says
constexpr int Soon = 1000;                               // seconds until a box opens
constexpr float Home = 0.9f;                             // of the bag: then he goes home
constexpr double SpendEvery = 90, BoxEvery = 600, CollectEvery = 600, ClimbEvery = 1800;         // seconds
const Vec3 Shrine{-4, 0, 3}, TreasureHouse{-14, 0, 4.7f};

FreeControl* World() { return FreeControl::Inst(); }
MainPlayer& Me() { return *World()->Player; }
WorldModel& Mine() { return DataContral::CurrentWorld(); }
float Money(CurrencyType type) { return Mine().GetCurrency(type); }
bool IsOpen(FeatureId feature) { return DataContral::Player->Features->IsOpen(feature); }
bool IsOnHud() { return UIRoot::Inst()->ChackIsMainPanel(); }
bool IsAlone() { return World() && World()->Player && IsOnHud() && !Me().IsPause && !Me().IsDeath; }
bool IsBuilt(UnlockBuildType type) { return DataContral::Player->GetEventNum(Unlock::SaveKeyOf(type), 0) == Unlock::Built; }
// As far away as his blade reaches: most foes strike from nearer.
float Reach() {
    const WeaponItemModel* const weapon = Me().Weapon();
    const auto* const row = weapon ? FindRow(DataContral::ExcleData().m_WeaponTypeData, &WeaponTypeData::WeaponType, weapon->WeaponType()) : nullptr;
    return row ? row->AttRange * 0.85f : 1.2f;
}
// What the main line asks for; none once the story is told.
const TaskData* CurrentTask() {
    const auto& tasks = DataContral::Task().Tasks();
    return tasks.empty() ? nullptr : &tasks.front()->Data();
}
int AskedFor() { return CurrentTask() ? CurrentTask()->TaskType : int(Nothing); }
const AIData* Foe(int id) { return FindRow(DataContral::ExcleData().m_AIData, &AIData::ID, id); }
}

// ---------------------------------------------------------------------------------------------------- what happens

void LongPlay::Tell(const std::string& news) {
    if (!told.insert(news).second || isRemembering) return;
    std::cout << fmt::format("{0:6.1f} min  {1:24} level {2}, power {3:.0f}, attack {4:.0f}", DataContral::Game->GameTime() / 60.0, news, Mine().Exp->Rank() + 1,
                             PASystem::Inst().GetMainlineCombatPower(), Dps()) << std::endl;
}

void LongPlay::TellMilestones() {
    if (!DataContral::HasWorld()) return;
    for (const auto& [type, name] : {std::pair{UnlockBuildType::HomeArea, "shrine built"}, {UnlockBuildType::WeaponShop, "forge built"},
                                     {UnlockBuildType::BoxShop, "treasure house built"}, {UnlockBuildType::Tower, "tower opened"}})
        if (IsBuilt(type)) Tell(name);
    for (int area = 1; area <= Mine().CurrentAreaIndex(); area++) Tell(fmt::format("area {0} opened", area + 1));
    for (int seat = 2; seat <= DataContral::Weapon().UnlockFightIndex(); seat++) Tell(fmt::format("seat {0}", seat));
    for (int rank = 1; rank <= DataContral::EvolveSystem().Rank(); rank++) Tell(fmt::format("evolution {0}", rank));
    for (int floor = 10; floor <= DataContral::Tower().HighestClearedFloor(); floor += 10) Tell(fmt::format("floor {0}", floor));
    if (!CurrentTask()) Tell("story told");
    else if (CurrentTask()->Id % 10 == 0) Tell(fmt::format("task {0}", CurrentTask()->Id));
}

static int CountKills() {
    int sum = 0;
    const EnemyCollectionModel& book = DataContral::EnemyCollection();
    for (const AIData* foe : book.Enemies()) sum += book.GetProgress(foe->ID).KillCount;
    return sum;
}

void LongPlay::Run(double minutes) {
    spent.clear();
    countedAt = player.Played();
    isRemembering = true;                                // what was so before is no news
    TellMilestones();
    isRemembering = false;
    const int killsBefore = DataContral::HasWorld() ? CountKills() : 0;
    float earned = 0;
    for (const double end = player.Played() + minutes * 60; player.Played() < end;) {
        const float had = DataContral::HasWorld() ? Money(CurrencyType::Gold) : 0;
        Step();
        if (DataContral::HasWorld()) earned += std::max(0.f, Money(CurrencyType::Gold) - had);
        Count();
        TellMilestones();
    }
    std::cout << fmt::format("{0:6.1f} min  he was about to {1}; task {2}, {3} coins, {4} iron, level {5}, attack {6:.0f}", DataContral::Game->GameTime() / 60.0, doing,
                             CurrentTask() ? CurrentTask()->Id : 0, int(Money(CurrencyType::Gold)),
                             int(Money(CurrencyType::WeaponStone)), Mine().Exp->Rank() + 1, Dps());
    std::cout << fmt::format(", {0:.0f} coins and {1:.0f} kills an hour", earned / minutes * 60, (CountKills() - killsBefore) / minutes * 60);
    for (const auto& [what, seconds] : spent) std::cout << fmt::format(", {0} {1:.0f} s", what, seconds);
    std::cout << std::endl;
}

// Adds what has passed to what he was doing.
void LongPlay::Count() {
    spent[doing.substr(0, doing.find(' '))] += player.Played() - countedAt;
    countedAt = player.Played();
}

void LongPlay::Step() {
    constexpr double blink = 0.3;
    if (!World() || !World()->Player || !UIRoot::Inst() || !UIRoot::MainPanel) return player.Pass(blink);
    if (const auto hand = PointedAt()) {
        doing = "follow the hand";
        player.Pass(Reading);
        player.Touch(PointedAt().value_or(*hand), 0.05);
        return player.Pass(blink);
    }
    if (!IsOnHud()) {
        if (Tap("NPCTaskPanel/Root/Get")) return;        // who asks for help gets it
        player.Pass(0.6);                                // perhaps it goes by itself, or a hand comes
        if (!PointedAt()) LeaveScreens();
        return;
    }
    if (!IsAlone()) return player.Pass(blink);
    const TaskModel& tasks = DataContral::Task();
    if (tasks.HasTaskFinish()) {
        doing = "take a reward";
        for (const auto& task : tasks.Tasks())
            if (Button* reward = task->IsFinish() ? UIRoot::MainPanel->GetMainTaskRewardButton(task->ID()) : nullptr; reward && Tap(&reward->GetNode())) return player.Pass(blink);
    }
    if (player.Played() - spentAt > SpendEvery) Spend(), spentAt = player.Played();
    else Act();
}

// ---------------------------------------------------------------------------------------------------- fingers

bool LongPlay::Tap(Node* control) {
    if (!control || !control->IsActive() || !control->GetRect()) return false;
    const Vec2 middle = control->GetRect()->Area().Middle();
    const Vec2 point = Screen::FromWorld(*control, control->World().Point({middle.x, middle.y, 0}));
    const std::vector<Node*> hits = Touches::AllAt(point);
    if (hits.empty() || !(hits[0]->IsBelow(*control) || control->IsBelow(*hits[0]))) return false;
    player.Touch(point, 0.05);
    return true;
}

bool LongPlay::Tap(const std::string& place) { return Tap(Playtest::Find(place)); }

void LongPlay::LeaveScreens() {
    for (int tries = 0; tries < 12 && !IsOnHud(); tries++) {
        if (const auto out = FindWayOut()) player.Touch(*out, 0.05);
        player.Pass(0.5);
        if (PointedAt()) return;
    }
}

// ---------------------------------------------------------------------------------------------------- spending

// What he saves for: a full forge, and for the ground that he wants to build on (the one that he is asked for, and once he has seen
// a bit of the world, the tower).
static float PriceOfHisGoal() {
    const bool isAsked = AskedFor() == ToBuild, seeksTower = !CurrentTask() || CurrentTask()->Id > 31;
    float price = 0;
    const WeaponForgeModel& forge = *DataContral::Weapon().Forge;
    if (!forge.CanCompleteForge() && !forge.IsMaxRank())
        for (size_t i = 0; i < forge.UpgradeConsumeTypes().size(); i++) if (forge.UpgradeConsumeTypes()[i] == int(CurrencyType::Gold)) price = forge.UpgradeConsumeNums()[i];
    const EvolveModel& growth = DataContral::EvolveSystem();
    if (growth.CanAdvanced()) {                          // once he has the seals for it
        float coins = 0;
        bool hasRest = true;
        for (size_t i = 0; i < growth.AdvancedConsumeTypes().size(); i++)
            if (const auto type = CurrencyType(growth.AdvancedConsumeTypes()[i]); type == CurrencyType::Gold) coins = growth.AdvancedConsumeNums()[i];
            else hasRest = hasRest && Money(type) >= growth.AdvancedConsumeNums()[i];
        if (hasRest) price = std::max(price, coins);
    }
    for (const Ref<Unlock>& pad : World()->UnlockList)
        if (pad && pad->GetNode().IsActive() && !pad->IsAD && !pad->IsUnlock() && (isAsked || seeksTower)) price = std::max(price, float(pad->RemainingNum()));
    return price;
}

void LongPlay::Spend() {
    // Half of what he brings home goes into his savings, all of it where he is asked to build.
    const float goal = PriceOfHisGoal(), coins = Money(CurrencyType::Gold);
    reserve = std::min({goal, coins, AskedFor() == ToBuild ? goal : reserve + std::max(0.f, coins - reserve) * 0.5f});
    struct Errand { const char* name; void (LongPlay::*run)(); };
    std::vector<Errand> errands{{"forge", &LongPlay::Forge}, {"arm himself", &LongPlay::Arm}, {"grow", &LongPlay::Grow}, {"collect", &LongPlay::Collect}, {"draw", &LongPlay::Draw},
                                {"open boxes", &LongPlay::OpenBoxes}, {"climb", &LongPlay::Climb}};
    // Blades and body take turns with his coins, unless he is asked for one of them.
    const int asked = AskedFor();
    armsFirst = asked == ToStrengthenWeapon || (!armsFirst && asked != ToRaiseBody && asked != ToRaisePoint && asked != ToRaiseAny);
    if (!armsFirst) std::swap(errands[1], errands[2]);
    for (const auto& [name, errand] : errands) {
        if (!IsAlone()) return;
        doing = name;
        (this->*errand)();
        for (int i = 0; i < 3 && !IsOnHud(); i++) player.Pass(0.4), LeaveScreens();
        Count();
    }
}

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
        for (int wait = 0; wait < 20 && UIRoot::MainPanel->IsForgeAnimationPlaying(); wait++) player.Pass(0.3);
    }
}

// What adds most to his strength for the money. The bag and the legs get their share as the way home grows longer.
static int BestUpgrade(const EvolveModel::Items& items, float reserve) {
    const BaseItemModel* const asked = AskedFor() == ToRaiseBody || AskedFor() == ToRaisePoint ? DataContral::EvolveSystem().GetItemModel(CurrentTask()->CustomValue) : nullptr;
    const std::map<int, float> weights{{1001, 1}, {1002, 1.1f}, {1003, 0.5f}, {1004, 0.25f}, {1005, 0.1f}, {1006, 0.3f}};
    int best = 0;
    float highest = 0;
    for (const auto& item : items) {
        if (!item->CanUp() || item->Consume() <= 0) continue;
        if (item.get() == asked) return asked->ID();
        if (asked && item->ConsumeType() == asked->ConsumeType() && Money(CurrencyType(asked->ConsumeType())) - item->Consume() < asked->Consume()) continue;
        if (item->ConsumeType() == int(CurrencyType::Gold) && Money(CurrencyType::Gold) - item->Consume() < reserve) continue;
        const auto weight = weights.find(item->ID());
        const float has = PASystem::Inst().GetAttribute(item->AttributeID()) + (item->AttributeID() >= 10000 ? 1 : 0);      // a fraction adds to the whole
        const float gain = (item->NextValue() - item->Value()) / std::max(has, 0.01f);
        const float worth = gain * (weight == weights.end() ? 1 : weight->second) / item->Consume();
        if (worth > highest) highest = worth, best = item->ID();
    }
    return best;
}

void LongPlay::Grow() {
    if (!IsOpen(FeatureId::Upgrade)) return;
    EvolveModel& growth = DataContral::EvolveSystem();
    if (!BestUpgrade(growth.ItemModels(), reserve) && !BestUpgrade(growth.AdvancedItemModels(), reserve) && !(growth.CanAdvanced() && growth.CanPayAdvanced())) return;
    if (!Tap("MainPanel/Root/Middle/BottomBtns/Player")) return;
    player.Pass(0.7);
    const auto buy = [&](const EvolveModel::Items& items, const std::string& page) {
        for (int i = 0; i < 60; i++) {
            const int id = BestUpgrade(items, reserve);
            if (!id) return;
            const auto place = std::ranges::find_if(items, [&](const auto& each) { return each->ID() == id; }) - items.begin();
            const std::string row = fmt::format("UpGradePanel/Root/{0}/Scroll View/Viewport/Content/MainItemCom#{1}/Show", page, place + 1);
            for (int drag = 0; drag < 6 && !Tap(row); drag++) player.Do(drag < 3 ? "drag (540, 700) to (540, 350) 0.2" : "drag (540, 350) to (540, 900) 0.2");
            player.Pass(0.1);
        }
    };
    buy(growth.ItemModels(), "BasicUpgradeRoot");
    if (IsOpen(FeatureId::AdvancedUpgrade) && Tap("UpGradePanel/Root/Bottom/RootToggleList/Advanced")) {
        player.Pass(0.3);
        buy(growth.AdvancedItemModels(), "AdvancedUpgradeRoot");
        if (growth.CanAdvanced() && growth.CanPayAdvanced()) Tap("UpGradePanel/Root/AdvancedUpgradeRoot/Advanced"), player.Pass(2);
    }
    LeaveScreens();
}

void LongPlay::Arm() {
    if (!IsOpen(FeatureId::Equipment)) return;
    WeaponModel& weapons = DataContral::Weapon();
    const auto canRaise = [&](int seat) {
        const WeaponItemModel* const weapon = weapons.GetCurrentWeapon(seat);
        return weapon && weapon->CanUp() && Money(CurrencyType::Gold) > reserve * 1.2f;
    };
    const auto anyToRaise = [&] { for (int seat = 0; seat < 6; seat++) if (canRaise(seat)) return true; return false; };
    const bool merges = weapons.HasQuickMergeWeapons() && IsOpen(FeatureId::Merge);
    if (!merges && !weapons.HasBetterWeaponLoadout() && !anyToRaise()) return;
    if (!Tap("MainPanel/Root/Middle/BottomBtns/Equip")) return;
    player.Pass(0.6);
    if (merges && Tap("WeaponPanel/Root/EquipRoot/WeaponRoot/FastMerge")) {
        player.Pass(4);
        for (int i = 0; i < 6 && Playtest::Find("WeaponMergePanel") && Playtest::Find("WeaponMergePanel")->IsActive(); i++) player.Do("tap (540, 100)"), player.Pass(0.5);
    }
    if (weapons.HasBetterWeaponLoadout()) Tap("WeaponPanel/Root/EquipRoot/WeaponRoot/EquipBast"), player.Pass(0.3);
    for (int seat = 0; seat < 6; seat++) {
        if (!canRaise(seat)) continue;
        const std::string cell = fmt::format("WeaponPanel/Root/EquipRoot/Top/ShowList/ShowWeaponItem{0}/BaseWeaponItem", seat ? fmt::format(" ({0})", seat) : "");
        if (!Tap(cell)) continue;
        player.Pass(0.7);
        for (int i = 0; i < 30 && canRaise(seat) && Tap("WeaponInfoPanel/Root/Bottom/LevelUp"); i++) player.Pass(0.1);
        Tap("WeaponInfoPanel/Root/Close");
        player.Pass(0.5);
    }
    LeaveScreens();
}

// Gifts that lie ready: where a badge says so, in the list that it opens.
void LongPlay::Collect() {
    if (player.Played() - collectedAt < CollectEvery) return;
    collectedAt = player.Played();
    struct Shelf { const char *entry, *panel, *holder, *gift; };
    for (const auto& [entry, panel, holder, gift] : {Shelf{"DayTask", "DayTaskPanel", "DayTaskItem", "Get"}, {"DayTask", "DayTaskPanel", "RewardBoxItem", "Reward"},
                                                     {"BattlePass", "BattlePassPanel", "NormalReward", "NormalGet"}, {"Collection", "EnemyCollectionPanel", "Root", "Get"}}) {
        const std::string button = fmt::format("MainPanel/Root/Middle/OtherBtns/{0}", entry);
        Node* const node = Playtest::Find(button);
        const RedPoint* const badge = node ? node->GetInChildren<RedPoint>() : nullptr;
        if (!badge || !badge->State() || !Tap(button)) continue;
        player.Pass(0.7);
        for (int i = 0; i < 30; i++) {
            Node* const list = Playtest::Find(panel);
            bool hasTaken = false;
            if (list) list->ForEachBelow([&](Node& each) { hasTaken = hasTaken || (each.name == gift && each.Parent()->name == holder && Tap(&each)); });
            if (!hasTaken) break;
            player.Pass(1.2);
            if (Tap("RewardPanel/Root/Close")) player.Pass(0.4);
        }
        LeaveScreens();
    }
}

void LongPlay::Draw() {
    if (!IsOpen(FeatureId::Shop)) return;
    const bool isPresentReady = DataContral::Shop().FreeDiamondRewardIndex() == 0;
    if (!isPresentReady && Money(CurrencyType::SilverKey) < 1 && Money(CurrencyType::GoldKey) < 1 && Money(CurrencyType::Diamond) < 300) return;
    if (!Tap("MainPanel/Root/Middle/BottomBtns/Shop")) return;
    player.Pass(0.5);
    const std::string sections = "ShopPanel/Root/Scroll View/Viewport/Content/";
    if (Tap(sections + "ShopDiamondSection/Get/Free")) player.Pass(1.2), Tap("RewardPanel/Root/Close"), player.Pass(0.5);
    for (const auto& [key, price, button] : {std::tuple{CurrencyType::GoldKey, 1, "GoldBox/KeyOnce"}, {CurrencyType::SilverKey, 1, "SilverBox/KeyOnce"}, {CurrencyType::Diamond, 300, "GoldBox/Once"}})
        for (int i = 0; i < 20 && Money(key) >= float(price) && Tap(sections + "ShopWeaponSection/" + button); i++) {
            player.Pass(0.8);
            Tap("ShopExtractCardsPanel/Root/Start");
            for (int wait = 0; wait < 30 && !Tap("ShopExtractCardsPanel/Root/Back"); wait++) player.Pass(0.4);
            player.Pass(0.5);
        }
    LeaveScreens();
}

// ---------------------------------------------------------------------------------------------------- boxes, pads, the tower

void LongPlay::OpenBoxes() {
    if (!IsBuilt(UnlockBuildType::BoxShop)) return;
    const auto isReady = [](int slot) { return DataContral::SceneBox().GetSlotState(slot) == SceneBoxSlotState::Ready; };
    const auto anyReady = [&] { for (int slot = 0; slot < SceneBoxModel::SlotCount; slot++) if (isReady(slot)) return true; return false; };
    if (!anyReady() || (Distance(Me().Pos(), TreasureHouse) > 30 && AskedFor() != ToOpenBox)) return;
    WalkTo(TreasureHouse + Vec3{0, 0, -4}, 0.5f, 60);
    WalkTo(TreasureHouse, 0.3f, 5, [] { return !IsOnHud(); });
    player.Pass(0.7);
    for (int slot = 0; slot < SceneBoxModel::SlotCount; slot++) {
        if (!isReady(slot)) continue;
        Tap(fmt::format("SceneBoxPanel/Root/List/SceneBoxItem{0}/Show/Open", slot ? fmt::format(" ({0})", slot) : ""));
        player.Pass(1.5);
        Tap("RewardPanel/Root/Close");
        player.Pass(0.5);
    }
    LeaveScreens();
}

bool LongPlay::FetchBox() {
    if (!IsBuilt(UnlockBuildType::BoxShop) || !DataContral::SceneBox().HasEmptyUnlockedSlot()) return false;
    if (!Me().HasSceneBox()) {
        SceneBoxRefreshPoint* nearest = nullptr;         // a slow one would only block his shelf
        float least = 1e9f;
        for (SceneBoxRefreshPoint* spot : World()->GetNode().GetAllInChildren<SceneBoxRefreshPoint>()) {
            if (!spot->HasSceneBox() || spot->AreaID > Mine().CurrentAreaIndex() + 1) continue;
            const SceneBoxData* const box = FindRow(DataContral::ExcleData().m_SceneBoxData, &SceneBoxData::ID, DataContral::SceneBox().GetRefreshModel(spot->RefreshDataID).GetCurrentBoxDataID());
            const float far = Distance(spot->GetNode().Position(), Me().Pos());
            if (box && box->OpenTime <= Soon && far < least) least = far, nearest = spot;
        }
        if (!nearest) return false;
        doing = "fetch a box";
        WalkTo(nearest->GetNode().Position(), 0.3f, 120, [] { return Me().HasSceneBox(); });
        if (IsAlone() && !Me().HasSceneBox()) Tell(fmt::format("can't take the box at {0:.0f} {1:.0f}, stands at {2:.0f} {3:.0f}", nearest->GetNode().Position().x, nearest->GetNode().Position().z, Me().Pos().x, Me().Pos().z));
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
        if (!pad || !pad->GetNode().IsActive() || pad->IsAD || pad->IsUnlock() || Money(CurrencyType::Gold) < float(pad->RemainingNum())) continue;
        doing = "build";
        WalkTo(pad->GetNode().Position(), 0.3f, 90, [&] { return pad->IsUnlock(); });
        for (int i = 0; i < 30 && IsAlone() && !pad->IsUnlock(); i++) player.Pass(0.5);
        return true;
    }
    return false;
}

void LongPlay::Climb() {
    const TowerModel& tower = DataContral::Tower();
    const int floor = tower.HighestClearedFloor() + 1;
    if (!IsBuilt(UnlockBuildType::Tower) || Money(CurrencyType::TowerTicket) < 1 || floor > 100 || player.Played() - climbedAt < ClimbEvery) return;
    if (Dps() < 60 * std::pow(1.086f, float(floor)) * 1.1f || !Tap("MainPanel/Root/Middle/BottomBtns/Challenge")) return;
    climbedAt = player.Played();
    player.Pass(1);
    Tap("DungeonPanel/Root/Scroll View/Viewport/Content/DungeonItem");
    player.Pass(1.2);
    while (Money(CurrencyType::TowerTicket) >= 1 && Tap("TowerEnterPanel/Root/EnemyLayer/BtnList/Enter")) {
        const auto isShown = [](const char* panel) { const Node* node = Playtest::Find(panel); return node && node->IsActive(); };
        for (int i = 0; i < 150 && !isShown("TowerWinPanel") && !isShown("TowerFailPanel"); i++) player.Pass(0.4);
        const bool hasWon = isShown("TowerWinPanel");
        player.Pass(1);
        if (hasWon) Tap("TowerWinPanel/Root/Get");
        else LeaveScreens();
        for (int i = 0; i < 20 && !World(); i++) player.Pass(0.4);
        player.Pass(2);
        Tap("RewardPanel/Root/Close");
        player.Pass(1);
        if (Tap("TowerEnterPanel/Root/BoxLayer/BoxReward")) player.Pass(1.5), Tap("RewardPanel/Root/Close"), player.Pass(1);
        if (!hasWon || Dps() < 60 * std::pow(1.086f, float(tower.HighestClearedFloor() + 1))) break;
    }
    LeaveScreens();
}

// ---------------------------------------------------------------------------------------------------- out in the lands

float LongPlay::Dps() const { return CombatPowerCalculator::GetDps(PASystem::Inst()); }
float LongPlay::Strength() const { return Dps() * Me().FullHP(); }

// The furthest land whose steady foe falls in a few seconds.
// Whoever was driven out before he had won anything comes back stronger.
bool LongPlay::IsTooHard(int area) const {
    const auto driven = drivenOutWith.find(area);
    return driven != drivenOutWith.end() && Strength() < driven->second * 1.15f;
}

int LongPlay::BestArea() const {
    for (int area = Mine().CurrentAreaIndex(); area > 0; area--)
        if (const AIData* steady = Foe((area + 1) * 1000 + 3); steady && steady->HP < Dps() * 4.5f && !IsTooHard(area)) return area;
    return 0;
}

bool LongPlay::WalkTo(Vec3 place, float near, double limit, const std::function<bool()>& hasEnough) {
    const auto isThere = [&] { return Distance(Me().Pos().XZ(), place.XZ()) <= near; };
    for (const double end = player.Played() + limit; player.Played() < end && World() && World()->Player && !Me().IsDeath && !isThere() && !(hasEnough && hasEnough());) {
        if (PointedAt()) return false;
        if (IsAlone()) {
            try {
                player.Steer(limit + 5, [&](Vec3) -> std::optional<Vec3> {
                    if (player.Played() > end || !IsAlone() || isThere() || (hasEnough && hasEnough())) return {};
                    return place;
                });
            } catch (const std::exception& error) {      // it may just be opening; anything else wants to be read
                Tell(error.what());
                player.Pass(0.5);
            }
        } else {                                         // a house or somebody on the way
            player.Pass(0.5);
            if (!IsOnHud() && !Tap("NPCTaskPanel/Root/Get")) LeaveScreens();
        }
    }
    return World() && World()->Player && isThere();
}

void LongPlay::GoHome() {
    doing = "carry home";
    WalkTo(Shrine, 0.3f, 150, [] { return std::ranges::all_of(Me().TempResources(), [](int carried) { return carried == 0; }) && Me().HP >= Me().FullHP() * 0.95f; });
    if (IsAlone()) OpenBoxes();
}

// What lies around him, nearest first; his way leads over it.
void LongPlay::PickUp() {
    constexpr float around = 7;
    const double end = player.Played() + 9;
    while (player.Played() < end && IsAlone() && !Me().IsFull()) {
        const CurrencyObj* nearest = nullptr;
        for (const Ref<CurrencyObj>& piece : CurrencyObj::All()) {
            if (!piece) continue;
            const float far = Distance(piece->GetNode().Position(), Me().Pos());
            if (piece->IsLying() && far < around && (!nearest || far < Distance(nearest->GetNode().Position(), Me().Pos()))) nearest = piece.Get();
        }
        if (!nearest) return;
        const Ref<const CurrencyObj> piece = nearest;
        WalkTo(piece->GetNode().Position(), 0.5f, 2, [&] { return !piece || !piece->IsLying(); });
    }
}

bool LongPlay::Hunt(int kind, double seconds) {
    const double end = player.Played() + seconds;
    const int area = kind ? kind / 1000 - 1 : BestArea();
    if (area > Mine().CurrentAreaIndex() || (kind && IsTooHard(area))) return false;
    const auto flee = [&] {
        if (float(Me().ResourcesWeight()) < float(Me().Capacity) * 0.1f) drivenOutWith[area] = Strength();
        GoHome();
        return true;
    };
    while (player.Played() < end && IsAlone() && float(Me().ResourcesWeight()) < float(Me().Capacity) * Home) {
        if (Me().HP < Me().FullHP() * 0.35f) return flee();
        BaseEnemy* chosen = nullptr;                     // who pays best for the time that he takes
        float best = 0;
        for (const Ref<BaseEnemy>& foe : World()->AIMaps[size_t(area)]->AIList) {
            if (!foe || foe->IsDeath || foe->IsSleep || !foe->GetNode().IsActive()) continue;
            const AIData* const row = Foe(foe->ID);
            if (kind ? foe->ID != kind : !row || row->EnemyType == BaseEnemyType::Boss || row->HP > Dps() * 25) continue;
            const float effort = Distance(foe->GetNode().Position(), Me().Pos()) / Me().Speed + row->HP / Dps() + 0.5f;
            const float worth = ((float(row->CoinNum) + 0.6f * float(row->ExpNum)) * (1 + 0.05f * float(row->RewardNum1 + 4 * row->RewardNum2))) / effort;
            if (worth > best) best = worth, chosen = foe.Get();
        }
        if (!chosen) {
            doing = "wait";
            return player.Pass(1), kind == 0;
        }
        const Ref<BaseEnemy> foe = chosen;
        doing = fmt::format("hunt {0}", foe->ID);
        const auto isDone = [&] { return !foe || foe->IsDeath || foe->IsSleep; };
        const float reach = std::max(Reach(), 0.8f + foe->BodyRadius());
        const double limit = player.Played() + 60;
        while (IsAlone() && !isDone() && player.Played() < limit) {
            if (!WalkTo(foe->GetNode().Position(), reach, 3, isDone) && isDone()) break;
            player.Pass(0.2);
            if (Me().HP < Me().FullHP() * 0.3f) return flee();
        }
        PickUp();
    }
    return true;
}

// Whether the ground there is red, or will be in a moment.
static bool IsRed(Vec3 place, const std::vector<RangeWarning*>& warnings) {
    constexpr float foot = 0.6f;
    const auto isInside = [](Vec3 at, const MeshData& mesh) {
        for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
            const Vec3 corners[]{mesh.points[mesh.triangles[i]], mesh.points[mesh.triangles[i + 1]], mesh.points[mesh.triangles[i + 2]]};
            const auto side = [&](int from) { return Cross(corners[(from + 1) % 3] - corners[from], at - corners[from]).y > 0; };
            if (side(0) == side(1) && side(1) == side(2)) return true;
        }
        return false;
    };
    return std::ranges::any_of(warnings, [&](const RangeWarning* warning) {
        const auto* const shown = warning->GetNode().Get<MeshRenderer>();
        if (!shown || !shown->Mesh()) return false;
        for (const Vec3 step : {Vec3{}, Vec3{foot, 0, 0}, Vec3{-foot, 0, 0}, Vec3{0, 0, foot}, Vec3{0, 0, -foot}})
            if (isInside(warning->GetNode().Rotation().Inverse() * (place + step - warning->GetNode().Position()), *shown->Mesh())) return true;
        return false;
    });
}

// The nearest place that is good, but rather towards the middle of the ring, which a king doesn't leave.
static Vec3 StepTo(Vec3 hero, Vec3 middle, const std::function<bool(Vec3)>& isGood) {
    if (isGood(hero)) return hero;
    constexpr float most = 9, detour = 1.5f;
    float end = most, least = 1e9f;
    Vec3 best = hero;
    for (float far = 0.5f; far <= end; far += 0.5f)
        for (int i = 0; i < 16; i++) {
            const Vec3 place = hero + Quat::AboutAxis(Vec3::Up(), float(i) * 22.5f) * Vec3{0, 0, far};
            if (!isGood(place)) continue;
            end = std::min(end, far + detour);
            if (const float cost = far + Distance(place, middle) * 0.25f; cost < least) least = cost, best = place;
        }
    return best;
}

static bool IsAwake(int id) {
    const int area = id / 1000 - 1;
    return area <= Mine().CurrentAreaIndex() && std::ranges::any_of(World()->AIMaps[size_t(area)]->AIList, [&](const Ref<BaseEnemy>& foe) { return foe && foe->ID == id && !foe->IsDeath && !foe->IsSleep; });
}

bool LongPlay::Duel(int id) {
    const AIData* const row = Foe(id);
    // Such a fight lasts a minute when one dares it; who has lost comes back stronger.
    const auto lost = failedWith.find(id);
    if (row->HP > Dps() * 85 || (lost != failedWith.end() && Strength() < lost->second * 1.15f)) return false;
    if (!IsAwake(id)) return false;
    if (Me().ResourcesWeight() > 0 || Me().HP < Me().FullHP() * 0.95f) GoHome();
    for (const Ref<BaseEnemy>& foe : World()->AIMaps[size_t(id / 1000 - 1)]->AIList) {
        if (!foe || foe->ID != id || foe->IsDeath || foe->IsSleep) continue;
        doing = fmt::format("fight {0}", foe->ID);
        const float strength = Strength();
        const auto isDone = [&] { return !foe || foe->IsDeath; };
        const Vec3 middle = foe->SpawnArea ? foe->SpawnArea->Center() : foe->GetNode().Position();
        const double limit = player.Played() + 240;
        float left = 1;
        int blows = 0;
        double began = -1;                               // the blow that he sees coming
        const auto whereTo = [&](Vec3 hero) -> std::optional<Vec3> {
            if (isDone() || !IsAlone() || Me().HP < Me().FullHP() * 0.15f || player.Played() > limit) return {};
            left = foe->HP / foe->FullHP();
            const AI* const body = dynamic_cast<const AI*>(foe.Get());
            const bool strikes = body && body->IsPlayingNormalAttack(), isAnnounced = body && body->IsCastingSkill();
            if (!strikes && !isAnnounced) began = -1;
            else if (began < 0) began = player.Played(), blows += strikes;
            // He steps out of what the ground announces, and out of two blows of three: until they have fallen.
            const double seen = began < 0 ? -1 : player.Played() - began;
            const Vec3 his = foe->GetNode().Position();
            if (seen > Reaction && isAnnounced) return StepTo(hero, middle, [warnings = Scenes::FindAll<RangeWarning>(false)](Vec3 place) { return !IsRed(place, warnings); });
            const bool stepsOut = seen > Reaction && blows % 3 != 0 && seen < row->AttackTime * 0.6f;
            if (stepsOut) return StepTo(hero, middle, [&](Vec3 place) { return Distance(place.XZ(), his.XZ()) > foe->AttackRange() + 0.2f; });
            const float range = Reach() + foe->BodyRadius();
            const bool isInRing = !foe->SpawnArea || Distance(hero.XZ(), middle.XZ()) < foe->SpawnArea->Radius() - 1;            // he heals while nobody is
            return Distance(hero.XZ(), his.XZ()) <= range && isInRing ? hero : his + (hero - his).Flat().Normalised() * (isInRing ? range : 3.f);
        };
        while (!isDone() && World() && player.Played() < limit) {
            if (!World()->Player || Me().IsDeath) { player.Pass(2), LeaveScreens(); break; }
            if (!IsAlone()) { player.Pass(0.6), LeaveScreens(); continue; }
            if (Me().HP < Me().FullHP() * 0.15f) { GoHome(); break; }
            player.Steer(300, whereTo);
        }
        if (isDone()) return true;
        failedWith[id] = strength;
        std::cout << fmt::format("{0:6.1f} min  lost to {1}, who has {2:.0f} % left; attack {3:.0f}, {4:.0f} hit points", DataContral::Game->GameTime() / 60.0,
                                 id, left * 100, Dps(), Me().FullHP()) << std::endl;
        return true;
    }
    return false;
}

void LongPlay::Act() {
    const TaskData* const task = CurrentTask();
    if (task && task->Id < FirstKing) {                  // everything is new to him
        const Wish wish = NewcomersWish();
        doing = "learn";
        if (wish.place && *wish.place == MainPlayer::BuiltHomeBirthPoint) return GoHome();
        if (wish.place) WalkTo(*wish.place, wish.near, 3, [] { return PointedAt().has_value(); });
        return player.Pass(0.3);
    }
    if (Me().HasSceneBox()) return void(FetchBox());
    if (float(Me().ResourcesWeight()) >= float(Me().Capacity) * Home) return GoHome();
    if (Build()) return;
    const int asked = AskedFor(), foe = asked == ToKill ? task->CustomValue : 0;
    if (player.Played() - boxAt > (asked == ToBringBox || asked == ToOpenBox ? SpendEvery : BoxEvery)) {
        boxAt = player.Played();
        if (FetchBox()) return;
    }
    // The next land is worth a fight, also before he is asked for it.
    if (const int next = Mine().CurrentAreaIndex(); (asked == ToOpenLand || Foe(Kings[next])->HP < Dps() * 80) && Duel(Kings[next])) return;
    if (asked == ToKillKings) for (const int king : {2108, 1108, 2109, 3108, 4108, 5108, 6108}) if (Duel(king)) return;
    if (foe && (Foe(foe)->EnemyType == BaseEnemyType::Boss ? Duel(foe) : Foe(foe)->HP < Dps() * 25 && Hunt(foe, 40))) return;
    // Old kings pay well, and he needs their seals; they come back after two hours.
    for (const int king : Kings) if (Foe(king)->HP < Dps() * 35 && IsAwake(king) && Duel(king)) return;
    Hunt(0, 30);
}
