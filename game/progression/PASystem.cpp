/*
 * Inst makes the object at first use and never destroys it.
 */
#include "game/progression/PASystem.h"

PASystem& PASystem::Inst() {
    static PASystem& inst = *new PASystem;
    return inst;
}

void PASystem::Init() {}
void PASystem::SuspendCombatPowerTips() {}
void PASystem::ResetCombatPowerTipBaseline() {}
