// The shop: boxes to draw from, the daily offers, and free diamonds in four steps a day.
//
// Whatever is bought or claimed goes through TryCommit: the reward, the price and the shop's own record in one save, or nothing.
#pragma once

#include "engine/object/Callback.h"
#include "game/core/ItemDisplayInfo.h"

#include <functional>
#include <memory>

class RewardBundle;
class ShopBoxModel;
class ShopDayRewardModel;
class WorldModel;
struct ShopInfo;

class ShopModel : public Object {
public:
    ShopModel();
    ~ShopModel() override;
    void Init(ShopInfo& info, WorldModel& world);        // raises InvalidOperation when a table is broken
    void LaterInit();

    Listeners<> StateChanged{"Shop.StateChanged"};       // the free diamonds
    WorldModel& World() const { return *world; }

    using Boxes = std::vector<std::unique_ptr<ShopBoxModel>>;
    const Boxes& WeaponBoxes() const { return weaponBoxes; }                 // silver, gold
    const Boxes& SkinBoxes() const { return skinBoxes; }                     // one
    std::unique_ptr<ShopDayRewardModel> DayReward;

    // ---- free diamonds: the first step is free, the others are for an advert that was watched
    int FreeDiamondRewardIndex() const;
    bool HasFreeDiamondReward() const;
    bool CurrentFreeDiamondRequiresAdvertisement() const;
    int CurrentFreeDiamondAmount() const;
    bool CanClaimFreeDiamond() const { return HasFreeDiamondReward() && !CurrentFreeDiamondRequiresAdvertisement(); }
    bool CanClaimFreeDiamondAfterAdvertisement() const { return CurrentFreeDiamondRequiresAdvertisement(); }
    bool TryClaimFreeDiamond(ItemDisplayInfo& reward) { return TryClaimFreeDiamond(false, reward); }
    bool TryClaimFreeDiamondAfterAdvertisement(ItemDisplayInfo& reward) { return TryClaimFreeDiamond(true, reward); }

    // ---- for what is sold here
    bool TryCommit(CurrencyType costCurrency, float cost, const RewardBundle& rewards, const std::function<void()>& applyShopState);
    static const char* GetAdvertisementRefreshEventKey(ShopBoxType boxType, int boxId);      // the countdown of its adverts
    void ResetAdvertisementQuota(ShopBoxType boxType, int boxId);            // saves

    void RefreshRedPoints();

private:
    bool TryClaimFreeDiamond(bool afterAdvertisement, ItemDisplayInfo& reward);
    template <class Visitor> void ForEachBox(Visitor&& visit) const;

    ShopInfo* info = nullptr;
    WorldModel* world = nullptr;
    Boxes weaponBoxes, skinBoxes;
};
