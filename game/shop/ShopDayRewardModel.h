// The daily shop: six seats with an offer each, new every day. Twice a day an advert draws them anew.
#pragma once

#include "engine/object/Callback.h"
#include "engine/time/Time.h"

#include <memory>

class ShopItemModel;
class ShopModel;
struct ShopInfo;

class ShopDayRewardModel : public Object {
public:
    static constexpr int SlotCount = 6, DailyRefreshLimit = 2;

    ShopDayRewardModel(ShopModel& owner, ShopInfo& info, bool isNewDay);
    ~ShopDayRewardModel() override;

    Listeners<> StateChanged{"ShopDayReward.StateChanged"};                  // all seats have new offers
    const std::vector<std::unique_ptr<ShopItemModel>>& Items() const { return items; }

    int RefreshADUsedCount() const;
    int RefreshADRemainingCount() const { return DailyRefreshLimit - RefreshADUsedCount(); }
    bool CanRefreshAfterAdvertisement() const { return RefreshADRemainingCount() > 0; }
    bool TryRefreshAfterAdvertisement();                 // saves
    int GetRemainingRefreshHours() const;                // begun ones count; 0 until the game is started again

private:
    ShopInfo& info;
    std::vector<std::unique_ptr<ShopItemModel>> items;
    DateTime coldStartDate;
};
