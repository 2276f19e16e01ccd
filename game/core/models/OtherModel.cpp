#include "game/core/models/OtherModel.h"

#include "game/core/DataContral.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/OtherInfo.h"
#include "game/guidance/TempAbilityModel.h"

bool OtherModel::IsAutoAttackActive() const { return DataContral::CurrentWorld().TempAbilities->HasAbility("AutoAttack"); }
bool OtherModel::CanClaimFreeAutoAttack() const { return !IsAutoAttackActive() && !info->HasClaimedFreeAutoAttack; }
bool OtherModel::CanClaimAutoAttackAD() const { return !IsAutoAttackActive() && info->HasClaimedFreeAutoAttack && !autoAttackADPending; }

bool OtherModel::ClaimFreeAutoAttack() {
    if (!CanClaimFreeAutoAttack()) return false;
    info->HasClaimedFreeAutoAttack = true;               // before the ability comes: that one saves
    try {
        return AddAbility();
    } catch (...) {
        info->HasClaimedFreeAutoAttack = false;
        throw;
    }
}

bool OtherModel::AddAbility() { throw NotSupported("自动攻击能力尚未实现。"); }
