/*
 * Checks one skin's table data while the model is built, and prepares a value row for each level
 * and the list of its effect rows. The constructor validates first, because the later steps take
 * the last entry of MaxLvList as the top level. BindInfo comes after that and holds the saved
 * state against the same table. A broken rule ends in SkinModel::FailInit.
 */
#include "game/progression/SkinItemModel.h"

#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/progression/SkinModel.h"

namespace {
// The code after a Demand relies on its condition, such as a list's size before an index, so
// FailInit must not return. The text is put together only on failure.
template <class... Parts>
void Demand(bool isFine, const Parts&... parts) {
    if (isFine) return;
    std::string why;
    const auto text = [](const auto& part) { if constexpr (std::is_integral_v<std::decay_t<decltype(part)>>) return std::to_string(part); else return std::string(part); };
    ((why += text(parts)), ...);
    SkinModel::FailInit(why);
}

void Validate(const SkinItemData& data) {
    const auto& cards = data.StarNeedCards;
    const auto& levels = data.MaxLvList;
    Demand(cards.size() == SkinItemModel::MaxStar, "StarNeedCards 长度必须为5，皮肤ID:", data.ID);
    for (size_t i = 0; i < cards.size(); i++) Demand(cards[i] > 0, "StarNeedCards 必须为正数，皮肤ID:", data.ID, " 索引:", i);
    // One entry more than there are stars, because BindInfo uses the star itself as index and 0
    // stands for a locked skin.
    Demand(levels.size() == SkinItemModel::MaxStar + 1, "MaxLvList 长度必须为6，皮肤ID:", data.ID);
    Demand(levels[0] == 0, "MaxLvList[0] 必须为0，皮肤ID:", data.ID);
    // Strict growth from 0 makes the last entry the highest level of all, which the row checks
    // below rely on.
    for (size_t i = 1; i < levels.size(); i++) Demand(levels[i] > levels[i - 1], "MaxLvList 必须严格递增，皮肤ID:", data.ID, " 索引:", i);
    Demand(!EnumName(data.WeaponSpecialization).empty(), "WeaponSpecialization 越界，皮肤ID:", data.ID, " 值:", int(data.WeaponSpecialization));
}

// The written rows by level; those between them are worked out.
std::vector<SkinValueData> BuildValueRows(const SkinItemData& data) {
    const auto& table = DataContral::ExcleData().m_SkinValueData;
    const int maxLevel = data.MaxLvList.back();
    const std::string where = "皮肤ID:" + std::to_string(data.ID) + " ValueDataID:" + std::to_string(data.ValueDataID);
    std::map<int, const SkinValueData*> anchors;
    Demand(!table.empty(), "SkinValueData 表为空");
    for (const SkinValueData& row : table) {
        if (row.ID != data.ValueDataID) continue;
        Demand(row.LV >= 1 && row.LV <= maxLevel, "SkinValueData.LV 越界，", where, " LV:", row.LV, " 有效范围:1-", maxLevel);
        // The map sorts the written rows by level, whatever their order in the table; a second row
        // for a level is refused.
        Demand(anchors.emplace(row.LV, &row).second, "SkinValueData.LV 重复，", where, " LV:", row.LV);
        Demand(row.Consume > 0, "SkinValueData.Consume 必须为正数，皮肤ID:", data.ID, " 表格索引:", &row - table.data());
    }
    Demand(!anchors.empty(), "缺少皮肤等级数据，", where);
    // With rows at both ends, each level between them has a neighbour on either side, so the
    // search below can't run off the map.
    Demand(anchors.begin()->first == 1 && anchors.rbegin()->first == maxLevel, "SkinValueData 必须配置首尾锚点，", where, " 需要等级:1和", maxLevel);

    std::vector<SkinValueData> rows;
    for (int level = 1; level <= maxLevel; level++) {
        // The first written row at or above this level. If it lies above, it is not the first in
        // the map, so std::prev is valid.
        const auto next = anchors.lower_bound(level);
        const SkinValueData& right = *next->second;
        if (right.LV == level) { rows.push_back(right); continue; }
        const SkinValueData& left = *std::prev(next)->second;
        // The share of the way from left to right. With DPS 10 at level 1 and 30 at level 5, level
        // 2 has t = 0.25 and gets 10 + 0.25 * 20 = 15.
        const float t = float(level - left.LV) / float(right.LV - left.LV);
        const auto between = [t](float from, float to) { return float(EngineExtension::NumRound(from + t * (to - from))); };
        rows.push_back({left.ID, level, between(left.DPSValue, right.DPSValue), between(left.HPValue, right.HPValue), between(left.Consume, right.Consume)});
    }
    return rows;
}

std::vector<const SkinEffectData*> FindEffectRows(const SkinItemData& data) {
    std::vector<const SkinEffectData*> rows;
    for (const SkinEffectData& row : DataContral::ExcleData().m_SkinEffectData) {
        if (row.EffectID != data.EffectID) continue;
        Demand(row.TargetLV >= 1 && row.TargetLV <= data.MaxLvList.back(),
               "SkinEffectData.TargetLV 越界，皮肤ID:", data.ID, " EffectID:", data.EffectID, " TargetLV:", row.TargetLV);
        // These point into the loaded table, which must stay in place as long as the model uses
        // them. Finding no row is fine here, unlike with the values.
        rows.push_back(&row);
    }
    return rows;
}
}

SkinItemModel::SkinItemModel(const SkinModel& owner, const SkinItemData& data) : owner(owner), data(data) {
    Validate(data);
    valueRows = BuildValueRows(data);
    effectRows = FindEffectRows(data);
}

void SkinItemModel::BindInfo(SkinItemInfo& saved) {
    // Must come before the cap is read, since the star is the index there.
    Demand(saved.Star >= 0 && saved.Star <= MaxStar, "Star 越界，皮肤ID:", ID(), " Star:", saved.Star);
    Demand(saved.CardCount >= 0, "CardCount 不能为负数，皮肤ID:", ID(), " CardCount:", saved.CardCount);
    const int cap = data.MaxLvList[size_t(saved.Star)];
    // Saved levels count from 0, so a cap of 10 allows 0 to 9. Star 0 has the cap 0, which no
    // level could meet, hence its own rule below.
    Demand(saved.Star == 0 || (saved.Level >= 0 && saved.Level < cap),
           "已解锁皮肤 Level 越界，皮肤ID:", ID(), " Level:", saved.Level, " MaxLevel:", cap);
    Demand(saved.Star > 0 || saved.Level == 0, "锁定皮肤的 Level 必须为0，皮肤ID:", ID(), " Level:", saved.Level);
    // Bound only after the checks; the save stays the caller's and must outlive the model.
    info = &saved;
}

bool SkinItemModel::IsEquipped() const { return owner.CurrentSkinID() == ID(); }
