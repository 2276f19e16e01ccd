// One of the six seats: its weapon, empty, locked until a level, or ready to take the weapon that was chosen.
#pragma once

#include "engine/time/Tween.h"
#include "engine/object/Component.h"

class BaseWeaponItem;
class Button;
class Label;

class ShowWeaponItem : public Component {
    COMPONENT(ShowWeaponItem, Component)
public:
    void Refresh();
    bool IsUnlcok() const;
    void ShowSelect();                                   // it shakes until HideSelect
    void HideSelect();
    Button& SelectBtn() const { return *selectBtn; }

    void OnMade() override;

private:
    int Index() const { return GetNode().SiblingIndex(); }                   // the seat
    void SelectBtnCB();

    Ref<Node> Lock, Empty;
    Ref<BaseWeaponItem> weaponItem;
    Ref<Label> LockInfo;
    Ref<Button> selectBtn;
    Tween shake;
};
