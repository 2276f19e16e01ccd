/*
 * Defines how each kind of task counts, as a table of functions. An event goes to the kind's hear
 * function, which returns an amount or nothing; kinds with a current function read their count
 * from the game's models instead. The name functions fetch what the task text shows. Find turns a
 * type number from the tables into its row by position, so the order of the rows matters.
 */
#include "game/goals/TaskKinds.h"

#include "engine/base/Errors.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/GameKey.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/BaseItemModel.h"
#include "game/growth/EvolveModel.h"
#include "game/growth/ExpItemModel.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/growth/WeaponModel.h"

namespace {
using Heard = std::optional<int>;

const GameConfigurations& Tables() { return DataContral::ExcleData(); }

// An id that isn't in the table gives an empty name, not an error.
template <class Row, class Field>
std::string NameOf(const std::vector<Row>& rows, Field Row::*field, int id) {
    const Row* row = FindRow(rows, field, id);
    return row ? row->Name : "";
}

// ---- what an event adds

Heard Once(const TaskData&, const EvtArgs&) { return 1; }
Heard Amount(const TaskData&, const EvtArgs& args) { return args.Get<int>(0); }
// CustomValue names the one building, enemy or upgrade the task is about; events for others give
// nothing.
Heard IfItIsTheOne(const TaskData& task, const EvtArgs& args) { return args.Get<int>(0) == task.CustomValue ? Heard(1) : std::nullopt; }

// An enemy missing from the table raises an error instead of being passed over, since its type
// can't be told.
Heard IfBoss(const TaskData&, const EvtArgs& args) {
    const AIData* enemy = FindRow(Tables().m_AIData, &AIData::ID, args.Get<int>(0));
    if (!enemy) throw InvalidOperation(fmt::format("OnKillEnemy 找不到怪物配置，怪物ID：{0}", args.Get<int>(0)));
    return enemy->EnemyType == BaseEnemyType::Boss ? Heard(1) : std::nullopt;
}

constexpr int SilverBox = Const::SilverWeaponBoxID, GoldBox = Const::GoldWeaponBoxID;

// The event carries the box type, the box id and the number of draws, in that order. Ten draws
// from the gold box add 10 for DrawGold and nothing for DrawSilver.
template <ShopBoxType Type, int Box>
Heard Draws(const TaskData&, const EvtArgs& args) {
    const bool isThisBox = args.Get<ShopBoxType>(0) == Type && args.Get<int>(1) == Box;
    return isThisBox ? Heard(args.Get<int>(2)) : std::nullopt;
}

// ---- what is read as it is now

int AreaPlace(const TaskData& task) {
    // The place in the table, not the Index itself, is what CurrentAreaIndex is compared with.
    // With indexes 10, 20 and 30, a CustomValue of 30 gives 2. An unknown one gives the size of
    // the table, which lies past the last area.
    const auto& areas = Tables().m_AreaData;
    return int(std::ranges::find(areas, task.CustomValue, &AreaData::Index) - areas.begin());
}

// Adds 0: the event concerns the task, but the count comes from IsAreaOpen. A later area than the
// one asked for will do as well.
Heard IfAreaReached(const TaskData& task, const EvtArgs& args) { return args.Get<int>(0) >= AreaPlace(task) ? Heard(0) : std::nullopt; }
int IsAreaOpen(const TaskData& task) { return DataContral::CurrentWorld().CurrentAreaIndex() >= AreaPlace(task); }

int IsBuilt(const TaskData& task) {
    const auto building = UnlockBuildType(task.CustomValue);
    // TelFactory has a pad in each area, saved under the pad's key with the area's number
    // appended, from 0 up. One of them built is enough; other buildings have a single answer in
    // the player model.
    if (building != UnlockBuildType::TelFactory) return DataContral::Player->IsBuilt(building);
    for (size_t area = 0; area < Tables().m_AreaData.size(); area++) {
        const std::string key = GameKey::UnlockPad(building) + std::to_string(area);
        if (DataContral::Player->GetEventNum(key, 0) == GameKey::Built) return true;
    }
    return false;
}

// Covers the buildings that tasks ask for. A task for another one needs a case here, or its name
// raises an error.
std::string BuildingName(const TaskData& task) {
    switch (UnlockBuildType(task.CustomValue)) {
    case UnlockBuildType::BoxShop: return "鉴宝阁";
    case UnlockBuildType::WeaponShop: return "武器商店";
    case UnlockBuildType::HomeArea: return "神龛";
    case UnlockBuildType::TelFactory: return "传送阵";
    default: throw InvalidOperation(fmt::format("未配置建筑名称，建筑ID：{0}", task.CustomValue));
    }
}

// Returns a reference into the evolve system, so a missing item can't be passed on as null and
// raises an error that names the task.
const BaseItemModel& Upgrade(const TaskData& task) {
    if (const BaseItemModel* item = DataContral::EvolveSystem().GetItemModel(task.CustomValue)) return *item;
    throw InvalidOperation(fmt::format("升级任务找不到升级项，任务ID：{0}，升级项ID：{1}", task.Id, task.CustomValue));
}
int UpgradeLevel(const TaskData& task) { return Upgrade(task).LV(); }
std::string UpgradeName(const TaskData& task) { return Upgrade(task).Name(); }

int ForgeRank(const TaskData&) { return DataContral::Weapon().Forge->ShowRank(); }
// Ranks count from 0 and levels from 1, so rank 0 is level 1.
int PlayerLevel(const TaskData&) { return DataContral::EXP().Rank() + 1; }
int OpenSeats(const TaskData&) { return DataContral::Weapon().UnlockFightIndex(); }

std::string NoName(const TaskData&) { return {}; }
std::string EnemyName(const TaskData& task) { return NameOf(Tables().m_AIData, &AIData::ID, task.CustomValue); }
std::string AreaName(const TaskData& task) { return NameOf(Tables().m_AreaData, &AreaData::Index, task.CustomValue); }
template <int Box> std::string WeaponBoxName(const TaskData&) { return NameOf(Tables().m_ShopWeaponBoxData, &ShopWeaponBoxData::Id, Box); }
std::string SkinBoxName(const TaskData&) { return NameOf(Tables().m_ShopSkinBoxData, &ShopSkinBoxData::Id, Const::SkinBoxID); }

// Row n, counted from 0, must hold type n + 1, because Find computes the position. A new kind goes
// at the end, in the enum too: inserting one would shift the numbers that the task table uses.
constexpr TaskKind kinds[]{
    {TaskKind::Build, Events::OnBuildUnlock, IfItIsTheOne, IsBuilt, BuildingName},
    {TaskKind::KillAny, Events::OnKillEnemy, Once, nullptr, NoName},
    {TaskKind::KillOne, Events::OnKillEnemy, IfItIsTheOne, nullptr, EnemyName},
    {TaskKind::PickUpCoins, Events::OnGetMeat, Amount, nullptr, NoName},
    {TaskKind::StoreBox, Events::OnSceneBoxStored, Once, nullptr, NoName},
    {TaskKind::ChangeWeapon, Events::OnEquipChange, Once, nullptr, NoName},
    {TaskKind::OpenBox, Events::OnSceneBoxClaimed, Once, nullptr, NoName},
    {TaskKind::Forge, Events::OnWeaponForged, Once, nullptr, NoName},
    {TaskKind::ForgeRank, Events::OnWeaponForgeLevelUp, Once, ForgeRank, NoName},
    {TaskKind::PlayerLevel, Events::OnPlayerExpUP, Once, PlayerLevel, NoName},
    {TaskKind::BodyLevel, Events::OnMainItemUp, IfItIsTheOne, UpgradeLevel, UpgradeName},
    {TaskKind::PointLevel, Events::OnMainItemUp, IfItIsTheOne, UpgradeLevel, UpgradeName},
    {TaskKind::OpenArea, Events::OnNewAreaUnlock, IfAreaReached, IsAreaOpen, AreaName},
    {TaskKind::DrawSilver, Events::OnShopBoxDrawCompleted, Draws<ShopBoxType::Weapon, SilverBox>, nullptr, WeaponBoxName<SilverBox>},
    {TaskKind::DrawGold, Events::OnShopBoxDrawCompleted, Draws<ShopBoxType::Weapon, GoldBox>, nullptr, WeaponBoxName<GoldBox>},
    {TaskKind::DrawSkin, Events::OnShopBoxDrawCompleted, Draws<ShopBoxType::Skin, Const::SkinBoxID>, nullptr, SkinBoxName},
    {TaskKind::WatchAdvert, Events::OnFinishRewardVideo, Once, nullptr, NoName},
    {TaskKind::Merge, Events::OnWeaponMerged, Once, nullptr, NoName},
    {TaskKind::Strengthen, Events::OnWeaponLevelUp, Once, nullptr, NoName},
    {TaskKind::PickUpWeapon, Events::OnGetOneEquip, Once, nullptr, NoName},
    {TaskKind::KillKings, Events::OnKillEnemy, IfBoss, nullptr, NoName},
    {TaskKind::RaiseAny, Events::OnMainItemUp, Once, nullptr, NoName},
    {TaskKind::OpenSeats, Events::OnWeaponUnlockChange, Once, OpenSeats, NoName}};
// Catches a missing or extra row, as types run from 1 to Last, but not two rows that were swapped.
static_assert(std::size(kinds) == TaskKind::Last);
}

// Type 3 gives kinds[2], which is KillOne. Numbers outside the range, 0 included, give null, and
// the caller has to check for that.
const TaskKind* TaskKind::Find(int type) { return type >= First && type <= Last ? &kinds[type - First] : nullptr; }
