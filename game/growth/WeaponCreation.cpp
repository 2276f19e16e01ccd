// How new weapons are made: what may be rolled, and the rolling.
#include "game/growth/WeaponModel.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/core/DataContral.h"
#include "game/core/ToolManager.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/WeaponInfo.h"

namespace {
// Affixes lie on a grid, so that what is rolled can be written down exactly.
constexpr float AffixValueTicksPerUnit = 10000;

// Decimals such as 0.05 have no exact float, so the nearest grid point only has to agree to about
// one part in a million. 0.05 is 500 ticks and passes; 0.00015 is 1.5 ticks, half a tick off, and
// doesn't.
bool IsOnGrid(float value) {
    const float onGrid = std::nearbyint(value * AffixValueTicksPerUnit) / AffixValueTicksPerUnit;
    return std::fabs(onGrid - value) < std::max(1e-6f * std::max(std::fabs(onGrid), std::fabs(value)), 1e-37f) || onGrid == value;
}

// Turns a table value into whole ticks, 0.05 into 500. Values off the grid throw, so the rounding
// here only removes float noise.
int GetAffixValueTick(float value, const WeaponAffixPoolData& row) {
    if (!IsOnGrid(value))
        throw InvalidOperation(fmt::format("WeaponAffixPoolData 词条范围必须按0.01%配置，品质:{0} 属性:{1} 数值:{2:f}",
            EnumName(row.RankID), row.AttributeList, value));
    return int(std::nearbyint(value * AffixValueTicksPerUnit));
}

// The pointers lead into the loaded table and are good only as long as it stays in place. Rows
// without weight are left out, so the pool's size is the number of affixes that can really be
// drawn.
std::vector<const WeaponAffixPoolData*> AffixPool(WeaponGradeType grade) {
    std::vector<const WeaponAffixPoolData*> pool;
    for (const WeaponAffixPoolData& row : DataContral::ExcleData().m_WeaponAffixPoolData)
        if (row.RankID == grade && row.Weight > 0) pool.push_back(&row);
    return pool;
}

const std::vector<float>& RandomKRange(WeaponGradeType grade) {
    const std::vector<float>& range = WeaponModel::GetGradeDataOrThrow(grade).RandomK;
    if (!WeaponModel::IsValidRandomKRange(range))
        throw InvalidOperation(fmt::format("WeaponGradeData.RandomK 必须配置为合法的最小值和最大值，品质:{0}", EnumName(grade)));
    return range;
}
}

const WeaponGradeData* WeaponModel::FindGradeData(WeaponGradeType grade) {
    // Null stands for both tables that aren't loaded and a grade without a row.
    return DataContral::HasTables() ? FindRow(DataContral::ExcleData().m_WeaponGradeData, &WeaponGradeData::WeaponGrade, grade) : nullptr;
}

const WeaponGradeData& WeaponModel::GetGradeDataOrThrow(WeaponGradeType grade) {
    const WeaponGradeData* row = FindGradeData(grade);
    if (!row) throw InvalidOperation(fmt::format("WeaponGradeData 缺少武器品质:{0}", EnumName(grade)));
    if (row->MaxLv <= 0) throw InvalidOperation(fmt::format("WeaponGradeData.MaxLv 必须为正数，品质:{0}", EnumName(grade)));
    if (row->AffixNum < 0) throw InvalidOperation(fmt::format("WeaponGradeData.AffixNum 不能为负数，品质:{0}", EnumName(grade)));
    return *row;
}

// Equal ends are allowed and give a fixed factor. Zero is not, since WeaponItemModel::Init refuses
// a weapon whose RandomK isn't positive.
bool WeaponModel::IsValidRandomKRange(const std::vector<float>& range) {
    return range.size() == 2 && std::isfinite(range[0]) && std::isfinite(range[1]) && range[0] > 0 && range[0] <= range[1];
}

float WeaponModel::GetPreviewRandomK(WeaponGradeType grade) {
    // A preview has no roll of its own and shows the middle of the range: 0.8 to 1.2 gives 1.
    const std::vector<float>& range = RandomKRange(grade);
    return (range[0] + range[1]) * 0.5f;
}

// Saved levels count from 0 and the table's from 1, so a MaxLv of 50 ends at 49.
int WeaponModel::GetInternalMaxLevel(WeaponGradeType grade) { return GetGradeDataOrThrow(grade).MaxLv - 1; }

void WeaponModel::InitRandomK(WeaponItemInfo& info, WeaponGradeType grade) {
    const std::vector<float>& range = RandomKRange(grade);
    info.RandomK = Random().Float(range[0], range[1]);
}

// Draws without putting back, so no pool row comes up twice on one weapon. Results are appended to
// the two lists, which have to be empty beforehand and stay paired by index.
void WeaponModel::InitRandomAffixes(WeaponItemInfo& info, WeaponGradeType grade) {
    int wanted = GetGradeDataOrThrow(grade).AffixNum;
    if (wanted <= 0) return;
    std::vector<const WeaponAffixPoolData*> pool = AffixPool(grade);
    if (pool.empty()) return Log::Error(fmt::format("武器随机词缀池为空，品质:{0}", EnumName(grade)));
    if (int(pool.size()) < wanted) {
        Log::Error(fmt::format("武器随机词缀数量超过可抽取池数量，品质:{0} 需求:{1} 可用:{2}", EnumName(grade), wanted, pool.size()));
        wanted = int(pool.size());
    }
    for (; wanted > 0; wanted--) {
        // The weights are rebuilt each round because the index drawn has to fit the shrunken pool.
        // With 70, 20 and 10, once the first is gone the others stand at two to one.
        std::vector<int> weights;
        for (const WeaponAffixPoolData* row : pool) weights.push_back(row->Weight);
        const int index = ToolManager::GetIndexByWeight(weights);
        if (index < 0) return Log::Error(fmt::format("武器随机词缀权重抽取失败，品质:{0}", EnumName(grade)));
        info.AffixAttributeList.push_back(pool[size_t(index)]->AttributeList);
        info.AffixValueList.push_back(GetRandomAffixValue(*pool[size_t(index)]));
        // Comes last, as the lines above still read the row at this index.
        pool.erase(pool.begin() + index);
    }
}

float WeaponModel::GetRandomAffixValue(const WeaponAffixPoolData& row) {
    // Rolling whole ticks keeps the result on the grid: for 0.05 to 0.1 it draws between 500 and
    // 1000, and 733 becomes 0.0733.
    const int64_t low = GetAffixValueTick(row.MinValue, row), high = GetAffixValueTick(row.MaxValue, row);
    return float(Random().Between(low, high)) / AffixValueTicksPerUnit;
}

// Checks the tables for what would throw or fall short during the rolling, and reports it as false
// with a log entry instead. It changes nothing, so a batch can be turned down before any weapon is
// made. sourceIndex only serves the log.
bool WeaponModel::CanCreateWeapon(const WeaponItemData& data, int sourceIndex) {
    const WeaponGradeType grade = data.WeaponGrade;
    const auto refuse = [](const std::string& why) {
        Log::Error("批量创建武器失败：" + why);
        return false;
    };
    const WeaponGradeData* row = FindGradeData(grade);
    if (!row || row->MaxLv <= 0) return refuse(fmt::format("缺少品质或最大等级非法，索引:{0} 品质:{1}", sourceIndex, EnumName(grade)));
    if (!IsValidRandomKRange(row->RandomK)) return refuse(fmt::format("RandomK 区间非法，品质:{0}", EnumName(grade)));
    if (row->AffixNum < 0) return refuse(fmt::format("词条数量不能为负，品质:{0}", EnumName(grade)));
    // Without affixes the pool is never drawn from, so its rows needn't be valid.
    if (row->AffixNum == 0) return true;

    const auto& affixes = DataContral::ExcleData().m_WeaponAffixPoolData;
    if (affixes.empty()) return refuse("WeaponAffixPoolData 表为空。");
    for (const WeaponAffixPoolData* affix : AffixPool(grade)) {
        // The finite test is needed beside IsOnGrid, which accepts infinity because it equals its
        // own rounding.
        const bool isRange = std::isfinite(affix->MinValue) && std::isfinite(affix->MaxValue) && affix->MinValue <= affix->MaxValue;
        // The index in the message is the row's distance from the table's start, which works
        // because the pool points into that very table.
        if (!isRange || !IsOnGrid(affix->MinValue) || !IsOnGrid(affix->MaxValue))
            return refuse(fmt::format("词条数值范围非法，品质:{0} 表索引:{1}", EnumName(grade), affix - affixes.data()));
    }
    // Stricter than InitRandomAffixes, which makes do with fewer affixes when the pool is too
    // small.
    const int available = int(AffixPool(grade).size());
    if (available >= row->AffixNum) return true;
    return refuse(fmt::format("词条候选不足，品质:{0} 需求:{1} 可用:{2}", EnumName(grade), row->AffixNum, available));
}
