/*
 * Turns the table rows of one floor into a TowerRuntimeFloorConfig and checks them on the way. A
 * single-use Reader finds the layer row, then the seats, then the spawn rows of the layer's
 * template, and last the wave numbers; each step relies on what the earlier ones stored. The first
 * broken rule throws InvalidOperation, which TryValidateStatic turns into false and an error text.
 * The result points into the tables instead of copying rows, so the tables must outlive it.
 */
#include "game/tower/TowerConfigValidator.h"

#include "engine/base/Log.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AI.h"
#include "game/enemies/EnemyMoveAreaMode.h"

#include <climits>
#include <set>

namespace {
template <class... Args> [[noreturn]] void Fail(fmt::format_string<Args...> text, Args&&... args) {
    throw InvalidOperation("爬塔配置校验失败：" + fmt::format(text, std::forward<Args>(args)...));
}

// NaN fails the comparison and infinity fails isfinite, so neither gets through from a table cell.
bool IsPositiveFinite(float value) { return value > 0 && std::isfinite(value); }
bool IsNotNegative(float value) { return value >= 0 && std::isfinite(value); }
bool IsBlank(const std::string& text) { return text.find_first_not_of(" \t\r\n") == std::string::npos; }

class Reader {
public:
    Reader(int floor, const GameConfigurations& tables, const TowerConfigValidator::FindTemplate& findTemplate)
        : floor(floor), tables(tables), findTemplate(findTemplate) {}

    // Seats come before spawn rows because AddSpawnRow looks its seat up in EnemyBySeat. The
    // config is moved out at the end, so a Reader can be read once.
    TowerRuntimeFloorConfig Read() {
        if (floor < 1) Fail("楼层 {0} 小于 1。", floor);
        FindLayer();
        CheckEach(tables.m_TowerEnemyData, [&](const TowerEnemyData& row) { if (row.Layer == floor) AddSeat(row); });
        // AddSeat has already refused seats out of range and duplicates; with this loop the map
        // holds exactly seats 1 to 4.
        for (int seat = TowerConfigValidator::MinSeat; seat <= TowerConfigValidator::MaxSeat; seat++)
            if (!config.EnemyBySeat.contains(seat)) Fail("楼层 {0} 缺少槽位 {1}。", floor, seat);
        // Spawn rows are tied to the floor by template name and not by number, so floors that name
        // the same template share its rows.
        CheckEach(tables.m_TowerTemplateData, [&](const TowerTemplateData& row) {
            if (row.EnemyTemplate == TemplateName()) AddSpawnRow(row);
        });
        CheckWaves();
        return std::move(config);
    }

private:
    const std::string& TemplateName() const { return config.LayerData->EnemyTemplate; }

    void FindLayer() {
        const auto count = std::ranges::count(tables.m_TowerLayerData, floor, &TowerLayerData::Layer);
        if (count != 1) Fail("楼层 {0} 在 TowerLayerData 中应有且仅有一行，当前为 {1} 行。", floor, count);
        config.LayerData = FindRow(tables.m_TowerLayerData, &TowerLayerData::Layer, floor);
        if (IsBlank(TemplateName())) Fail("楼层 {0} 的 EnemyTemplate 为空。", floor);
        const std::vector<float>& sizes = config.LayerData->EnemySize;
        if (sizes.size() != TowerConfigValidator::MaxSeat || !std::ranges::all_of(sizes, IsPositiveFinite))
            Fail("楼层 {0} 必须配置按槽位 1～4 排列的四项 EnemySize，且均为有限正数。", floor);
    }

    void AddSeat(const TowerEnemyData& row) {
        const int seat = row.EnemySeat, enemy = row.EnemyID;
        if (seat < TowerConfigValidator::MinSeat || seat > TowerConfigValidator::MaxSeat) Fail("楼层 {0} 槽位 {1} 越界，合法范围为 1～4。", floor, seat);
        if (config.EnemyBySeat.contains(seat)) Fail("楼层 {0} 槽位 {1} 重复。", floor, seat);
        for (const float value : {row.EnemyDPS, row.EnemyHP, row.EnemyMoveSpeed, row.EnemyScale})
            if (!IsPositiveFinite(value)) Fail("楼层 {0} 槽位 {1} 的 DPS、HP、移速和缩放必须均为有限正数。", floor, seat);
        const auto count = std::ranges::count(tables.m_AIData, enemy, &AIData::ID);
        if (count != 1) Fail("楼层 {0} 槽位 {1} 的 EnemyID {2} 在 AIData 中应有且仅有一行，当前为 {3} 行。", floor, seat, enemy, count);
        // A blank SkillID is allowed and skips the lookup. A filled one must match exactly one
        // row.
        if (!IsBlank(row.SkillID) && std::ranges::count(tables.m_SkillData, row.SkillID, &SkillData::SkillID) != 1)
            Fail("楼层 {0} 槽位 {1} 的技能 {2} 无效。", floor, seat, row.SkillID);
        // Without findTemplate the source stays null, and TemplateByEnemyID holds a null entry for
        // this enemy.
        const TemplateRef source = findTemplate ? findTemplate(row) : nullptr;
        const AIData& data = *FindRow(tables.m_AIData, &AIData::ID, enemy);
        // Only the sum has to be positive: a time of 0 with an interval of 1.5 passes, 0 with 0
        // doesn't.
        if (!IsPositiveFinite(data.AttackTime + data.AttackInterval)) Fail("楼层 {0} 槽位 {1} 的怪物 {2} 攻击周期无效。", floor, seat, enemy);
        // Stored after the checks above have passed. Seats may share an EnemyID; they then share
        // one entry in the two maps below.
        config.EnemyBySeat[seat] = &row;
        config.AIDataByEnemyID[enemy] = &data;
        config.TemplateByEnemyID[enemy] = source;
    }

    void AddSpawnRow(const TowerTemplateData& row) {
        const int wave = row.AttWave;
        const auto demand = [&](bool isFine, const std::string& rule) {
            if (!isFine) Fail("楼层 {0} 模板 {1} 波次 {2} {3}", floor, TemplateName(), wave, rule);
        };
        if (wave < 1) Fail("楼层 {0} 模板 {1} 的波次 {2} 小于 1。", floor, TemplateName(), wave);
        demand(config.EnemyBySeat.contains(row.EnemySeat), fmt::format("引用了无效槽位 {0}。", row.EnemySeat));
        demand(IsNotNegative(row.CreatTime), "的生成时间必须满足 0 ≤ CreatTime 且为有限数。");
        // Whoever comes when the time is over can't be beaten any more.
        demand(row.CreatTime + Const::TowerSpawnWarningDuration < float(Const::TowerBattleDuration), "的怪物在战斗结束前无法出现。");
        demand(row.CreatNum > 0, "的生成数量必须大于 0。");
        demand(IsNotNegative(row.CreatRadius), "的生成半径必须为有限非负数。");
        // Compared by subtraction, as the sum itself could overflow. With 2147483640 planned and
        // CreatNum 10 the limit is 2147483637, so the row is refused. CreatNum is known to be
        // positive here.
        if (config.TotalEnemyCount > INT_MAX - row.CreatNum) Fail("楼层 {0} 模板 {1} 的计划生成总数溢出。", floor, TemplateName());
        config.TotalEnemyCount += row.CreatNum;
        config.SpawnRows.push_back(&row);
        waves.insert(wave);
    }

    void CheckWaves() const {
        if (waves.empty()) Fail("楼层 {0} 的模板 {1} 没有刷怪行。", floor, TemplateName());
        // The set holds distinct numbers from 1 up, so n of them are gapless exactly when 1 to n
        // are all present. Waves {1, 2, 4} give n = 3, and 3 is found missing.
        for (int wave = 1; wave <= int(waves.size()); wave++) {
            if (waves.contains(wave)) continue;
            const auto isLater = [&](const TowerTemplateData* row) { return row->AttWave > wave; };
            // A later row must exist: if a number up to n is missing among n distinct ones,
            // another lies above n. The search therefore can't end empty, and its result can be
            // dereferenced.
            CheckRow(*std::ranges::find_if(config.SpawnRows, isLater), [&] {
                Fail("楼层 {0} 模板 {1} 的波次必须从 1 连续编号，缺少波次 {2}。", floor, TemplateName(), wave);
            });
        }
    }

    const int floor;
    const GameConfigurations& tables;
    const TowerConfigValidator::FindTemplate& findTemplate;
    TowerRuntimeFloorConfig config;
    std::set<int> waves;
};

// Fetches the template of one seat's enemy and checks that catalog key and prototype agree on the
// ID.
TemplateRef LoadedTemplate(int floor, const TowerEnemyData& row, const EnemyTemplateCatalog& catalog) {
    std::string address;
    int matches = 0;
    if (!catalog.TryGetUniqueAddress(row.EnemyID, address, matches))
        Fail("楼层 {0} 槽位 {1} 的 EnemyID {2} 在 Catalog 中必须配置唯一有效地址，当前匹配 {3} 条。", floor, row.EnemySeat, row.EnemyID, matches);
    const TemplateRef source = AssetPackageManager::Inst->GetEnemyTemplate(row.EnemyID);
    const Node& foe = source->Prototype();
    if (const int id = foe.Need<AI>().ID; id != row.EnemyID) Fail("Catalog 键 {0} 引用的 Template ID 为 {1}。", row.EnemyID, id);
    const EnemyMoveAreaMode* const mode = foe.Get<EnemyMoveAreaMode>();
    // No move mode at all is fine, as the spawn controller adds the tower's own one to each enemy
    // it creates. A mode already there must answer IsTower.
    if (mode && !mode->IsTower()) Fail("EnemyID {0} 的 Template 已挂载 {1}，会阻止塔内移动区域注入。", row.EnemyID, mode->Type().name);
    return source;
}
}

TowerRuntimeFloorConfig TowerConfigValidator::Read(int floor, const GameConfigurations& tables, const FindTemplate& findTemplate) {
    return Reader(floor, tables, findTemplate).Read();
}

bool TowerConfigValidator::TryValidateStatic(
    int floor, const EnemyTemplateCatalog* catalog, TowerRuntimeFloorConfig& config, std::string& error) {
    // Cleared first, so a refused floor leaves an empty config and never rows of an earlier call.
    config = {};
    error.clear();
    // Only InvalidOperation becomes false here; other exceptions pass on to the caller.
    try {
        if (!catalog) Fail("EnemyTemplateCatalog 不存在。");
        if (!DataContral::HasTables()) Fail("GameConfigurations 尚未加载。");
        config = Read(floor, DataContral::ExcleData(), [&](const TowerEnemyData& row) { return LoadedTemplate(floor, row, *catalog); });
        return true;
    } catch (const InvalidOperation& refusal) {
        error = refusal.what();
        Log::Error(error);
        return false;
    }
}
