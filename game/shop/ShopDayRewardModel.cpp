/*
 * Keeps the seats of the daily shop and the count of advert refreshes on top of the save. A new
 * day clears the count and draws each seat; otherwise only offers that are no longer valid are
 * replaced.
 */
#include "game/shop/ShopDayRewardModel.h"

#include "game/core/DataContral.h"
#include "game/shop/ShopInfo.h"
#include "game/shop/ShopItemModel.h"

ShopDayRewardModel::ShopDayRewardModel(ShopModel& owner, ShopInfo& info, bool isNewDay) : info(info), coldStartDate(Time::Local()) {
    info.DayRewardRefreshADUsedCount = isNewDay ? 0 : std::clamp(info.DayRewardRefreshADUsedCount, 0, DailyRefreshLimit);
    // Must come before the items are made: they keep references to these slots, which a later
    // resize could leave dangling.
    info.DayRewardSlots.resize(SlotCount);
    for (int i = 0; i < SlotCount; i++) {
        items.push_back(std::make_unique<ShopItemModel>(owner, i + 1, info.DayRewardSlots[size_t(i)]));
        if (isNewDay || !items.back()->IsValid()) items.back()->DrawAnew();
    }
}

ShopDayRewardModel::~ShopDayRewardModel() = default;

int ShopDayRewardModel::RefreshADUsedCount() const { return info.DayRewardRefreshADUsedCount; }

bool ShopDayRewardModel::TryRefreshAfterAdvertisement() {
    if (!CanRefreshAfterAdvertisement()) return false;
    info.DayRewardRefreshADUsedCount++;
    for (const auto& item : items) item->DrawAnew();
    DataContral::SaveData();
    // Listeners are called only after all seats were drawn and saved, so none sees a mix of old
    // and new offers.
    for (const auto& item : items) item->StateChanged();
    StateChanged();
    return true;
}

int ShopDayRewardModel::GetRemainingRefreshHours() const {
    const DateTime midnight{coldStartDate.year, coldStartDate.month, coldStartDate.day};
    const int64_t left = Time::SecondsOf(midnight) + 86400 - Time::SecondsOf(Time::Local());
    // Rounds up: 3601 seconds left give 7200 / 3600 = 2 hours. Past that midnight the result stays
    // 0.
    return int(std::max<int64_t>(left + 3599, 0) / 3600);
}
