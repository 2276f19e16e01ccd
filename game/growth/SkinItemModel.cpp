/*
 * Turns the table rows of one character into a checked model and ties it to its saved record. The
 * constructor validates the limits, fills in a value row for each level and collects the effect
 * rows; any broken row ends in SkinModel::FailInit, which throws. BindInfo must run before level,
 * star or cards are read, since those getters go straight to the bound record.
 */
#include "game/growth/SkinItemModel.h"

#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/SkinModel.h"

namespace {
template <class... Places>
void Demand(bool isFine, fmt::format_string<const Places&...> why, const Places&... places) {
    if (!isFine) SkinModel::FailInit(fmt::format(why, places...));
}

void Validate(const SkinItemData& data) {
    const auto& cards = data.StarNeedCards;
    const auto& levels = data.MaxLvList;
    // StarNeedCards is indexed by the star one has now, so entry 0 is the price of unlocking and
    // there is none for the last star.
    Demand(cards.size() == SkinItemModel::MaxStar, "StarNeedCards 长度必须为5，皮肤ID:{0}", data.ID);
    for (size_t i = 0; i < cards.size(); i++) Demand(cards[i] > 0, "StarNeedCards 必须为正数，皮肤ID:{0} 索引:{1}", data.ID, i);
    // One entry more than the stars, as star 0 (locked) has a limit too. The size is checked
    // before levels[0] is read.
    Demand(levels.size() == SkinItemModel::MaxStar + 1, "MaxLvList 长度必须为6，皮肤ID:{0}", data.ID);
    Demand(levels[0] == 0, "MaxLvList[0] 必须为0，皮肤ID:{0}", data.ID);
    for (size_t i = 1; i < levels.size(); i++) Demand(levels[i] > levels[i - 1], "MaxLvList 必须严格递增，皮肤ID:{0} 索引:{1}", data.ID, i);
    Demand(!EnumName(data.WeaponSpecialization).empty(), "WeaponSpecialization 越界，皮肤ID:{0} 值:{1}", data.ID, int(data.WeaponSpecialization));
}

// The written rows by level; those between them are worked out.
std::vector<SkinValueData> BuildValueRows(const SkinItemData& data) {
    const auto& table = DataContral::ExcleData().m_SkinValueData;
    const int maxLevel = data.MaxLvList.back();
    const std::string where = fmt::format("皮肤ID:{0} ValueDataID:{1}", data.ID, data.ValueDataID);
    std::map<int, const SkinValueData*> anchors;
    Demand(!table.empty(), "SkinValueData 表为空");
    for (const SkinValueData& row : table) {
        if (row.ID != data.ValueDataID) continue;
        Demand(row.LV >= 1 && row.LV <= maxLevel, "SkinValueData.LV 越界，{0} LV:{1} 有效范围:1-{2}", where, row.LV, maxLevel);
        // The emplace does the storing as well as the test; without it there would be no anchors.
        Demand(anchors.emplace(row.LV, &row).second, "SkinValueData.LV 重复，{0} LV:{1}", where, row.LV);
        Demand(row.Consume > 0, "SkinValueData.Consume 必须为正数，皮肤ID:{0} 表格索引:{1}", data.ID, &row - table.data());
    }
    Demand(!anchors.empty(), "缺少皮肤等级数据，{0}", where);
    Demand(anchors.begin()->first == 1 && anchors.rbegin()->first == maxLevel, "SkinValueData 必须配置首尾锚点，{0} 需要等级:1和{1}", where, maxLevel);

    std::vector<SkinValueData> rows;
    for (int level = 1; level <= maxLevel; level++) {
        // Always finds one, because the last anchor is maxLevel. When it lies above the level
        // there is also one before it, because the first anchor is level 1.
        const auto next = anchors.lower_bound(level);
        const SkinValueData& right = *next->second;
        if (right.LV == level) {
            rows.push_back(right);
            continue;
        }
        const SkinValueData& left = *std::prev(next)->second;
        // Between level 1 with 100 and level 11 with 200, level 4 gets t = 0.3 and so 130, rounded
        // by NumRound.
        const float t = float(level - left.LV) / float(right.LV - left.LV);
        const auto between = [t](float from, float to) { return float(EngineExtension::NumRound(from + t * (to - from))); };
        // Rows are pushed from level 1 without gaps, so the saved level, which starts at 0, is the
        // index: level 4 is at 3.
        rows.push_back({left.ID, level,
            between(left.DPSValue, right.DPSValue), between(left.HPValue, right.HPValue), between(left.Consume, right.Consume)});
    }
    return rows;
}

std::vector<const SkinEffectData*> FindEffectRows(const SkinItemData& data) {
    std::vector<const SkinEffectData*> rows;
    for (const SkinEffectData& row : DataContral::ExcleData().m_SkinEffectData) {
        if (row.EffectID != data.EffectID) continue;
        Demand(row.TargetLV >= 1 && row.TargetLV <= data.MaxLvList.back(),
            "SkinEffectData.TargetLV 越界，皮肤ID:{0} EffectID:{1} TargetLV:{2}", data.ID, data.EffectID, row.TargetLV);
        // Points into the loaded table, which must stay in place as long as the model lives.
        rows.push_back(&row);
    }
    return rows;
}
}

SkinItemModel::SkinItemModel(const SkinModel& owner, const SkinItemData& data) : owner(owner), data(data) {
    // Has to come first: the two steps below read MaxLvList.back(), which needs a list that is not
    // empty.
    Validate(data);
    valueRows = BuildValueRows(data);
    effectRows = FindEffectRows(data);
}

// An update may have changed how far a character can go.
void SkinItemModel::BindInfo(SkinItemInfo& saved) {
    // The star is settled first because the level limit below depends on it. The default character
    // is never locked, whatever the record says.
    saved.Star = std::clamp(saved.Star, ID() == SkinModel::DefaultSkinID ? 1 : 0, MaxStar);
    // The limit is a shown level and the saved one starts at 0, so a limit of 10 allows at most 9.
    // A locked character has limit 0, which would give -1 without the max.
    saved.Level = std::clamp(saved.Level, 0, std::max(data.MaxLvList[size_t(saved.Star)] - 1, 0));
    saved.CardCount = std::max(saved.CardCount, 0);
    info = &saved;
}

bool SkinItemModel::IsEquipped() const { return owner.CurrentSkinID() == ID(); }
