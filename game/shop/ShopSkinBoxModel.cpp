/*
 * Builds a box from one row of the skin table and pays shards of a single character with each
 * draw. The grade comes from the guarantee or from AnyIndex; the number of shards is the row's
 * CardNum, whatever the grade.
 */
#include "game/shop/ShopSkinBoxModel.h"

#include "game/core/tables/GrowthRows.h"
#include "game/core/tables/WorldRows.h"
#include "game/growth/RewardBundle.h"
#include "game/shop/ShopInfo.h"

static std::vector<int> WeightsOf(const ShopSkinBoxData& data) {
    return {data.Weight0, data.Weight1, data.Weight2, data.Weight3, data.Weight4, data.Weight5};
}

ShopSkinBoxModel::ShopSkinBoxModel(ShopModel& owner, const ShopSkinBoxData& data, ShopInfo& info)
    : ShopBoxModel(owner, ShopBoxType::Skin, {data.Id, data.Name, data.Key, WeightsOf(data), data.Consume, data.FreeADNum, data.PityInfo},
        {info.SkinBoxADUsedCounts, info.SkinBoxPityCounts, info.SkinBoxPitySignatures}), data(data) {}

bool ShopSkinBoxModel::Draw(int, std::optional<WeaponGradeType> certain, RewardBundle& bundle, Displays& rewards) {
    // The index is cast straight to a grade, so the weights in WeightsOf must stay in the order of
    // WeaponGradeType.
    const SkinItemData* skin = RewardBundle::AnySkin(certain ? *certain : WeaponGradeType(AnyIndex()));
    const ItemRewardInfo reward{BaseItemType::SkinShard, skin->ID, data.CardNum};
    rewards.push_back(RewardBundle::Display(reward));
    return bundle.Add(reward);
}
