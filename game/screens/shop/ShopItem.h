// One offer of the daily shop: for diamonds, for an advert, or free.
#pragma once

#include "game/core/ItemDisplayInfo.h"

#include "engine/object/Node.h"

class ShopItemModel;

class ShopItem : public Component {
    COMPONENT(ShopItem, Component)
public:
    void Init(ShopItemModel& shopItemModel);

private:
    void RefreshState();
    void BuyBtnCB();
    void FreeBtnCB();
    void ADBtnCB();

    Ref<ShopItemModel> model;
};
