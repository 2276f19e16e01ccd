// One offer of the daily shop. It stands in its seat until the next day, or until the seats are drawn anew.
#pragma once

#include "engine/object/Callback.h"
#include "game/core/ItemDisplayInfo.h"
#include "game/core/ItemRewardInfo.h"

class ShopModel;
struct ShopDayRewardData;
struct ShopDayRewardSlotInfo;

class ShopItemModel : public Object {
public:
    ShopItemModel(ShopModel& owner, int seat, ShopDayRewardSlotInfo& slot) : owner(owner), seat(seat), slot(slot) {}

    Listeners<> StateChanged{"ShopItem.StateChanged"};

    int SeatID() const { return seat; }                  // from 1
    int DataID() const;
    int RewardID() const;
    BaseItemType RewardType() const;
    ShopBuyType BuyType() const;
    float BuyConsume() const;
    bool IsSold() const;
    std::string Name() const;
    std::string AmountText() const;
    int GetRewardAmount() const;                         // currencies grow with the player's level

    bool CanBuy() const;
    bool CanClaimFree() const { return !IsSold() && BuyType() == ShopBuyType::Free; }
    bool CanClaimAfterAdvertisement() const { return !IsSold() && BuyType() == ShopBuyType::Advertisement; }
    bool TryBuy(ItemDisplayInfo& reward) { return TryPurchase(ShopBuyType::Diamond, reward); }
    bool TryClaimFree(ItemDisplayInfo& reward) { return TryPurchase(ShopBuyType::Free, reward); }
    bool TryClaimAfterAdvertisement(ItemDisplayInfo& reward) { return TryPurchase(ShopBuyType::Advertisement, reward); }

    // ---- for the daily shop
    bool IsValid() const;                                // a saved offer that the tables still know
    void DrawAnew();

private:
    const ShopDayRewardData* Row() const;                // none when it is gone
    const ShopDayRewardData& Data() const;
    bool TryPurchase(ShopBuyType expected, ItemDisplayInfo& reward);

    ShopModel& owner;
    const int seat;
    ShopDayRewardSlotInfo& slot;
};
