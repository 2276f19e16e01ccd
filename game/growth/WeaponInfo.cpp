/*
 * Resets a save to empty seats, with one open.
 */
#include "game/growth/WeaponInfo.h"

#include "game/core/Const.h"

void WeaponInfo::InitDefault() {
    *this = {};
    CurrentWeaponList.assign(Const::AllWeaponNum, -1);
    UnlockFightIndex = 1;
}
