// The cell of a weapon that the player has: frame of its grade, icon, level, a tick while it is in use, an arrow while it can rise.
// A tap tells more about it. Who owns the cell calls Refresh when something has changed.
#pragma once

#include "engine/object/Component.h"

class Button;
class Image;
class Label;
class WeaponItemModel;

// What every cell of a weapon shows.
struct WeaponFace {
    Ref<Node> TypeColorList, Equip;                      // a frame for each grade; the tick
    Ref<Image> ItemIcon;
    Ref<Label> WeaponLv;

    void Find(const Node& cell);
    void Show(const WeaponItemModel& weapon);
    void SetLevel(int displayLevel);
};

class BaseWeaponItem : public Component {
    COMPONENT(BaseWeaponItem, Component)
public:
    void Init(WeaponItemModel& weapon);
    void InitPicture(const WeaponItemModel& weapon, int displayLevel);       // only to look at: no marks, no taps
    void Refresh();
    WeaponItemModel* ItemModel() const { return model.Get(); }
    Button& Btn() const { return *btn; }

    void OnMade() override;

private:
    void BtnCB();

    WeaponFace face;
    Ref<Node> CanUp;
    Ref<Button> btn;
    Ref<WeaponItemModel> model;                          // none for a picture
};
