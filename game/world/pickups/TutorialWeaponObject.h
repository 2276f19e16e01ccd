// The first weapon, lying one step away from where a new game begins.
#pragma once

#include "game/actors/PlayerInteractionOBJ.h"

class TutorialWeaponObject : public PlayerInteractionOBJ {
    COMPONENT(TutorialWeaponObject, PlayerInteractionOBJ, WeaponConfigID)
public:
    int WeaponConfigID = 101;
    PlayerInteractionType InteractionType() const override { return PlayerInteractionType::TutorialWeapon; }
    bool OnTouched(MainPlayer& player) override;
};
