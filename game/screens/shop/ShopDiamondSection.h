// Free diamonds in four steps a day: the first is free, each of the others takes an advert.
#pragma once

#include "engine/object/Node.h"

class ShopModel;

class ShopDiamondSection : public Component {
    COMPONENT(ShopDiamondSection, Component)
public:
    void Init(ShopModel& shopModel);

private:
    void RefreshState();
    void FreeBtnCB();
    void ADButtonBtnCB();

    Ref<ShopModel> model;
};
