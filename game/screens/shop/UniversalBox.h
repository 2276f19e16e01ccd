// The card of one draw box in the shop.
#pragma once

#include "game/screens/shop/DrawButtons.h"

#include "engine/object/Node.h"

class Button;

class UniversalBox : public Component {
    COMPONENT(UniversalBox, Component)
public:
    void Init(ShopBoxModel& boxModel);
    // Null until Init has run, so callers that walk over the cards test it first.
    const ShopBoxModel* Model() const { return model.Get(); }
    Ref<Button> OnceBtn;

    void OnMade() override;
    void OnFrame() override { draws.OnFrame(); }

private:
    void TipBtnCB();
    void RefreshState();

    Ref<ShopBoxModel> model;
    // Found in OnMade, given its box in Init, then driven by OnFrame.
    DrawButtons draws;
};
