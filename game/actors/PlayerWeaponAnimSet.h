// How the hero moves with one type of weapon. "Config/WeaponConfig/Sword" and so on, named after the type.
#pragma once

#include "game/combat/CommonAnimSet.h"
#include "game/core/GameTypes.h"

#include <map>

struct PlayerWeaponAnimSet : CommonAnimSet {
    BaseWeaponType WeaponType = BaseWeaponType::Empty;
    std::string WeaponKey;
    bool HasWeapon = true;                               // false: empty hands
    bool IsDualWield = false;                            // the same weapon in the other hand

    // All of them, read once.
    static const std::map<BaseWeaponType, PlayerWeaponAnimSet>& All();
    static const PlayerWeaponAnimSet* Find(BaseWeaponType type);
};
DESCRIBE(PlayerWeaponAnimSet, (CommonAnimSet), (WeaponType, WeaponKey, HasWeapon, IsDualWield))
