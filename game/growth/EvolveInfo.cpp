/*
 * Builds a fresh save: rank 0 and one blank record for each basic and each advanced upgrade row,
 * so that records and rows can be paired by position.
 */
#include "game/growth/EvolveInfo.h"

#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/tables/GameConfigurations.h"

void EvolveInfo::InitDefault() {
    MainItems = CreateDefaultItemInfos(false);
    AdvancedItems = CreateDefaultItemInfos(true);
    Rank = 0;
}

std::vector<BaseItemInfo> EvolveInfo::CreateDefaultItemInfos(bool isAdvanced) {
    const auto belongs = isAdvanced ? Const::IsAdvancedUpgradeItemID : Const::IsBasicUpgradeItemID;
    const auto& rows = DataContral::ExcleData().m_UpgradeItemData;
    return std::vector<BaseItemInfo>(size_t(std::ranges::count_if(rows, belongs, &UpgradeItemData::ID)));
}
