// What the blows of a type of weapon show, sound like and shoot. "Config/WeaponShow/...".
#pragma once

#include "game/combat/CombatActionShow.h"
#include "game/core/GameTypes.h"

struct WeaponShowSet {
    BaseWeaponType WeaponType = BaseWeaponType::Empty;
    bool IsDefault = false;                              // for all grades without a set of their own
    WeaponGradeType GradeType = WeaponGradeType::Common;
    std::vector<CombatActionShow> Actions;

    const CombatActionShow* FindAction(CombatActionKey actionKey, CombatActionEventType eventType, std::string_view customEventName) const;

    // The grade's own set, else the type's default, else none.
    static const WeaponShowSet* Find(BaseWeaponType type, WeaponGradeType grade);
};
DESCRIBE(WeaponShowSet, (), (WeaponType, IsDefault, GradeType, Actions))
