/*
 * Builds the models of one world over its saved WorldInfo, and looks after currencies, resource
 * adverts, player level rows and boss progress. Init creates the models, and LaterInit gives
 * several of them a second step and makes DayTask, which is empty until then. The world keeps only
 * a pointer to the WorldInfo, which must outlive it. Currency changes go through SetCurrency, and
 * level rows mostly through GetCurrentLevelData, which throws when the table doesn't fit.
 */
#include "game/core/models/WorldModel.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/NumberTexts.h"
#include "game/core/ToolManager.h"
#include "game/core/models/OtherModel.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/save/WorldInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AreaModel.h"
#include "game/goals/BattlePassModel.h"
#include "game/goals/BuffModel.h"
#include "game/goals/DayTaskModel.h"
#include "game/goals/EnemyCollectionModel.h"
#include "game/goals/TempAbilityModel.h"
#include "game/growth/AttributeTypes.h"
#include "game/growth/EvolveModel.h"
#include "game/growth/ExpItemModel.h"
#include "game/growth/FriendModel.h"
#include "game/growth/SkinModel.h"
#include "game/growth/StudyModel.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/growth/WeaponModel.h"
#include "game/online/SDKManager.h"
#include "game/shop/SceneBoxModel.h"
#include "game/shop/ShopModel.h"
#include "game/tower/TowerModel.h"

WorldModel::WorldModel() = default;
WorldModel::~WorldModel() = default;

// ---- building

void WorldModel::Init(int worldId, WorldInfo& saved) {
    id = worldId;
    info = &saved;
    InitData();
}

// For models that are filled by Init, with their saved part as its first argument. Those that take
// it in the constructor are made directly.
template <class Model, class Info, class... More>
static std::unique_ptr<Model> Build(Info& info, More&&... more) {
    auto model = std::make_unique<Model>();
    model->Init(info, std::forward<More>(more)...);
    return model;
}

void WorldModel::InitData() {
    const GameConfigurations& tables = DataContral::ExcleData();
    // Brings saved amounts into range before the models below are built.
    for (auto& [type, amount] : info->CurrencyAmounts) amount = std::clamp(amount, 0.f, MaxCurrencyAmount);
    TempAbilities = std::make_unique<TempAbilityModel>(info->TempAbilityRecords);
    const int areas = int(tables.m_AreaData.size());
    // Needs a saved record for each area in the table.
    for (int i = 0; i < areas; i++) AreaModels.push_back(Build<AreaModel>(info->AreaInfos.at(size_t(i)), i));
    // The inner max keeps the upper bound at 0 when there are no areas, since clamp needs bounds
    // in order.
    info->AreaUnlockIndex = std::clamp(info->AreaUnlockIndex, 0, std::max(areas - 1, 0));
    // Saves from before an area was added have beaten the last boss without a next area to open.
    const bool isFrontierBeaten = std::ranges::count(info->DefeatedAreaBossIndices, info->AreaUnlockIndex) > 0;
    // With three areas and the boss of frontier 1 beaten, the frontier moves to 2. It moves one
    // area at most per start.
    if (isFrontierBeaten && info->AreaUnlockIndex + 1 < areas) info->AreaUnlockIndex++;

    Skin = std::make_unique<SkinModel>(info->Skin);
    Study = Build<StudyModel>(info->StudyInfo);
    Other = Build<OtherModel>(info->OtherInfo);
    Friend = Build<FriendModel>(info->FriendInfo);
    Weapon = Build<WeaponModel>(info->WeaponInfo);
    info->EnsureTowerData(tables.m_DungeonData.empty() ? nullptr : &tables.m_DungeonData.front());
    Tower = std::make_unique<TowerModel>(info->NewTowerInfo, *this, tables.m_DungeonData.front());
    // Only borrows the pointer: Tower owns the model, so replacing Tower means renewing this list.
    Dungeons = {Tower.get()};
    // From here on some models receive a world that is still being built. Those created further
    // down are null at that moment, so the order of these lines matters to any Init or constructor
    // that uses them.
    SceneBox = Build<SceneBoxModel>(info->SceneBoxInfo, *this);
    EnemyCollection = Build<EnemyCollectionModel>(info->EnemyCollectionInfo, *this);
    Buff = std::make_unique<BuffModel>(info->BuffInfo);
    TempPlayerInfo.Reset();
    EvolveSystem = std::make_unique<EvolveModel>(info->EvolveInfo);
    Exp = Build<ExpItemModel>(info->Exp);
    BattlePass = std::make_unique<BattlePassModel>(info->BattlePassInfo, *this);
    Shop = Build<ShopModel>(info->ShopInfo, *this);
}

void WorldModel::LaterInit() {
    Study->LaterInit();
    EvolveSystem->LaterInit();
    Friend->LaterInit();
    Weapon->LaterInit();
    Shop->LaterInit();
    Buff->LaterInit();
    DayTask = Build<DayTaskModel>(info->NewDayTaskModelInfo, *this);
}

// ---- currencies

float WorldModel::GetCurrency(CurrencyType type) const {
    const auto found = info->CurrencyAmounts.find(int(type));
    // A currency that was never stored counts as 0, and asking doesn't add it.
    return found == info->CurrencyAmounts.end() ? 0 : found->second;
}

std::string WorldModel::GetCurrencyStr(CurrencyType type) const { return EngineExtension::ToNumString(GetCurrency(type), 0); }
bool WorldModel::IsCurrencyEnough(CurrencyType type, float num) const { return num <= GetCurrency(type); }

void WorldModel::SetCurrency(CurrencyType type, float change) {
    // Clamping doesn't remove NaN, which would otherwise settle in the save and spoil later sums.
    if (std::isnan(change)) throw ArgumentOutOfRange("num", fmt::format("货币变化量不是数字：{0}", EnumName(type)));
    // `change` is added to the balance, it doesn't replace it. With 30 held, -50 leaves 0 without
    // an error, so a caller that must not overspend has to ask IsCurrencyEnough first.
    info->CurrencyAmounts[int(type)] = std::clamp(GetCurrency(type) + change, 0.f, MaxCurrencyAmount);
    EvtDispatcher::Trigger(Events::OnCurrencyChange, type);
}

void WorldModel::Earn(const std::vector<std::pair<CurrencyType, float>>& amounts) {
    // Puts several currencies into one batch, while SetCurrency still triggers its event for each
    // of them.
    DataContral::CommitSaveBatch([&] {
        for (const auto& [type, amount] : amounts) SetCurrency(type, amount);
        return true;
    });
}

const LVData& WorldModel::PlayerLevelRow(const char* without) const {
    if (!Exp) throw InvalidOperation(std::string(without) + "玩家等级数据尚未初始化。");
    // Ranks count from 0 and table levels from 1, so rank 0 reads the row of level 1. `without`
    // begins the error text.
    return GetCurrentLevelData(Exp->Rank() + 1);
}

int WorldModel::GetCurrencyBaseValue(CurrencyType type) const {
    const LVData& row = PlayerLevelRow("获取货币基准值失败：");
    // Indexed by the number of the CurrencyType, so the order must follow the enum. Types outside
    // 0 to 8 throw below.
    const int values[]{row.Currency0, row.Currency1, row.Currency2, row.Currency3, row.Currency4,
        row.Currency5, row.Currency6, row.Currency7, row.Currency8};
    if (int(type) < 0 || size_t(type) >= std::size(values)) throw ArgumentOutOfRange("currencyType", "获取货币基准值失败：未配置对应的货币类型。");
    return values[int(type)];
}

// ---- adverts for resources

int WorldModel::ADNum() const { return info->ADNum; }
void WorldModel::ResetADNum() { info->ADNum = Const::MaxADNum; }

void WorldModel::UseAD() {
    // Compares the count before lowering it: going from 1 to 0 starts the countdown, at whose end
    // PlayerModel calls ResetADNum. The caller must see to it that an advert is left.
    if (info->ADNum-- == 1) DataContral::Player->SetEventTime(Const::Key_ADRefreshTime, Const::ADRefreshTime);
}

// False has two meanings: a fault in the tables, which is logged, and no offer at this level,
// which is not. Until something is drawn the outputs hold gold and 0.
bool WorldModel::TryCreateADResourceReward(CurrencyType& type, float& amount) const {
    type = CurrencyType::Gold;
    amount = 0;
    const auto fail = [](const std::string& why) {
        Log::Error("生成资源广告奖励失败：" + why);
        return false;
    };
    if (!Exp) return fail("玩家等级数据尚未初始化。");
    const LVData& row = GetCurrentLevelData(Exp->Rank() + 1);
    if (row.ADWeights.empty()) return fail(fmt::format("LVData 等级 {0} 未配置 ADWeights。", row.LV));
    // A single 0 means that this level offers nothing. It has to be tested before the length, or
    // it would be logged as an error.
    if (row.ADWeights == std::vector{0}) return false;
    if (row.ADWeights.size() != 5) return fail(fmt::format("LVData 等级 {0} 的 ADWeights 长度必须为 5，当前为 {1}。", row.LV, row.ADWeights.size()));

    // Follows the order of ADWeights, so weight 3 belongs to ADCurrency4.
    const std::pair<CurrencyType, int> offers[]{
        {CurrencyType::Gold, row.ADCurrency0},
        {CurrencyType::Diamond, row.ADCurrency1},
        {CurrencyType::WeaponStone, row.ADCurrency2},
        {CurrencyType::UpgradeTokenA, row.ADCurrency4},
        {CurrencyType::UpgradeTokenB, row.ADCurrency5},
    };
    std::vector<int> weights = row.ADWeights;
    // Wider than the weights, so that the sum can't overflow before it is compared with the limit.
    int64_t sum = 0;
    for (size_t i = 0; i < weights.size(); i++) {
        if (weights[i] < 0 || offers[i].second < 0) return fail(fmt::format("LVData 等级 {0} 的广告奖励值和权重不能为负数，索引 {1}。", row.LV, i));
        // An offer of nothing can't be drawn: weights 5, 3, 2, 0, 0 with no diamonds to give
        // become 5, 0, 2, 0, 0, and the sum is 7.
        if (offers[i].second == 0) weights[i] = 0;
        sum += weights[i];
    }
    if (sum == 0) return false;
    if (sum >= INT32_MAX) return fail(fmt::format("LVData 等级 {0} 的广告奖励总权重超出随机方法支持范围。", row.LV));
    const int picked = ToolManager::GetIndexByWeight(weights);
    if (picked < 0) return fail(fmt::format("权重随机结果无效，等级 {0}。", row.LV));
    type = offers[picked].first;
    // Adds up to a tenth and rounds down, so 100 becomes a whole number from 100 to 110.
    amount = std::floor(float(offers[picked].second) * Random().Float(1, 1.1f));
    return amount > 0;
}

int WorldModel::GetADBoxCoinReward() const {
    const LVData& row = PlayerLevelRow("获取货币基准值失败：");
    if (row.ADBoxCoinReward < 0) throw InvalidOperation(fmt::format("广告宝箱铜钱奖励不能为负数，等级 {0}。", row.LV));
    return row.ADBoxCoinReward;
}

// ---- player level

float WorldModel::GetAttributeValue(int attribute) const {
    if (attribute != AttributeId::Attack && attribute != AttributeId::Health) return 0;
    // Reads by position, not by LV. This agrees with GetCurrentLevelData only while the rows are
    // sorted from level 1 without gaps.
    const LVData& row = DataContral::ExcleData().m_LVData.at(size_t(Exp->Rank()));
    return attribute == AttributeId::Attack ? row.DPSValue : row.HPValue;
}

const LVData& WorldModel::GetCurrentLevelData(int playerLevel) const {
    if (!DataContral::HasTables() || DataContral::ExcleData().m_LVData.empty()) throw InvalidOperation("获取货币基准值失败：LVData 尚未加载。");
    const LVData* found = nullptr;
    // Goes through the whole table even after a hit, to find duplicate levels. The returned
    // reference points into the table and lasts no longer than its rows.
    for (const LVData& row : DataContral::ExcleData().m_LVData) {
        if (row.LV != playerLevel) continue;
        if (found) throw InvalidOperation(fmt::format("获取货币基准值失败：LVData 中存在重复等级 {0}。", playerLevel));
        found = &row;
    }
    if (!found) throw InvalidOperation(fmt::format("获取货币基准值失败：LVData 中缺少玩家等级 {0} 的配置。", playerLevel));
    return *found;
}

// ---- areas and bosses

int WorldModel::CurrentAreaIndex() const { return info->AreaUnlockIndex; }
AreaModel& WorldModel::CurrentArea() const { return *AreaModels.at(size_t(info->AreaUnlockIndex)); }
const std::vector<int>& WorldModel::DefeatedAreaBossIndices() const { return info->DefeatedAreaBossIndices; }

// Counts a boss's first defeat only: a repeat returns false without saving or triggering events.
// `unlockedAreaIndex` stays -1 when no area opens.
bool WorldModel::TryCompleteAreaBoss(int defeatedAreaIndex, int& unlockedAreaIndex) {
    unlockedAreaIndex = -1;
    if (defeatedAreaIndex < 0 || size_t(defeatedAreaIndex) >= AreaModels.size())
        throw ArgumentOutOfRange("defeatedAreaIndex", "区域索引超出世界区域范围。");
    if (std::ranges::count(info->DefeatedAreaBossIndices, defeatedAreaIndex) > 0) return false;
    info->DefeatedAreaBossIndices.push_back(defeatedAreaIndex);
    // Only the boss of the frontier opens an area. With three areas and frontier 1, beating boss 1
    // opens area 2, while beating boss 0 opens nothing; boss 2 has no area after it.
    const bool opensNext = defeatedAreaIndex == info->AreaUnlockIndex && size_t(defeatedAreaIndex) + 1 < AreaModels.size();
    if (opensNext) unlockedAreaIndex = ++info->AreaUnlockIndex;
    // Comes before the events, so a listener that throws can't prevent the save.
    DataContral::SaveData();
    EvtDispatcher::Trigger(Events::OnAreaBossFirstDefeated, defeatedAreaIndex, unlockedAreaIndex);
    if (opensNext) {
        // The event numbers areas from 1, the code from 0.
        SDKManager::SendEvent("UnlockArea", {{"ID", std::to_string(unlockedAreaIndex + 1)}});
        EvtDispatcher::Trigger(Events::OnNewAreaUnlock, unlockedAreaIndex);
    }
    return true;
}

bool WorldModel::HasEncounteredBoss(int bossID) const { return std::ranges::count(info->EncounteredBossIDs, bossID) > 0; }

void WorldModel::MarkBossEncountered(int bossID) {
    // Keeps the list free of duplicates and saves only at the first meeting.
    if (HasEncounteredBoss(bossID)) return;
    info->EncounteredBossIDs.push_back(bossID);
    DataContral::SaveData();
}
