// The hero on the stage of his screens, with the weapon and the looks that they give him.
#pragma once

#include "game/core/GameTypes.h"

class WeaponItemModel;

class ShowPlayer : public Component {
    COMPONENT(ShowPlayer, Component, WeaponGroupTra, OffHandWeaponGroupTra)
public:
    void SetWeapon(const WeaponItemModel* weapon);       // none: bare hands
    void ClearWeapon() { SetWeapon(nullptr); }
    bool SelectSkin(int skinID);

    void OnMade() override;                              // before its stage is shown for the first time

private:
    void PlayWeaponIdle(BaseWeaponType type);
    Ref<Node> WeaponGroupTra, OffHandWeaponGroupTra, model;
};
