// The cell of a weapon on the merge page: in the list, in one of the three sockets, or what will come of them.
#pragma once

#include "engine/object/Callback.h"
#include "game/screens/weapons/BaseWeaponItem.h"

class BaseMergeItem : public Component {
    COMPONENT(BaseMergeItem, Component)
public:
    void Init(WeaponItemModel& weapon, Callback<BaseMergeItem&> clicked = {});
    void SetState(bool isSelected, bool isLocked, bool canMerge);            // a locked one answers no taps
    WeaponItemModel* Model() const { return model.Get(); }
    Button& Btn() const { return *btn; }

    void OnMade() override;

private:
    void BtnCB() { if (model) clickCB(*this); }

    WeaponFace face;
    Ref<Node> Lock, Select, CanUp;
    Ref<Button> btn;
    Ref<WeaponItemModel> model;
    Callback<BaseMergeItem&> clickCB;
};
