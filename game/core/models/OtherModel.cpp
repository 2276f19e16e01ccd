/*
 * Hands out auto-attack, first for free and then for adverts, and offers neither while the ability
 * runs. The saved HasClaimedFreeAutoAttack moves the player from one to the other. Init has to
 * come before the claims.
 */
#include "game/core/models/OtherModel.h"

#include "game/core/DataContral.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/OtherInfo.h"
#include "game/goals/TempAbilityModel.h"
#include "game/online/SDKManager.h"

bool OtherModel::IsAutoAttackActive() const { return DataContral::CurrentWorld().TempAbilities->HasAbility(TempAbility::AutoAttackKey); }
bool OtherModel::CanClaimFreeAutoAttack() const { return !IsAutoAttackActive() && !info->HasClaimedFreeAutoAttack; }
bool OtherModel::CanClaimAutoAttackAD() const { return !IsAutoAttackActive() && info->HasClaimedFreeAutoAttack && !autoAttackADPending; }

bool OtherModel::ClaimFreeAutoAttack() {
    if (!CanClaimFreeAutoAttack()) return false;
    info->HasClaimedFreeAutoAttack = true;               // before the ability comes: that one saves
    try {
        return AddAbility();
    } catch (...) {
        // Gives the free claim back if adding the ability throws.
        info->HasClaimedFreeAutoAttack = false;
        throw;
    }
}

bool OtherModel::AddAbility() { return DataContral::CurrentWorld().TempAbilities->AddAbility(TempAbility::AutoAttack()); }

void OtherModel::RequestAutoAttackAD(const ShowAdvert& show, Callback<bool> completed) {
    const SDKManager* sdk = SDKManager::Inst();
    if (!CanClaimAutoAttackAD() || !sdk || !sdk->IsRewardADReady() || sdk->IsRewardADShowing()) return;
    show("AutoAttack", {this, [this, completed](bool isWatched) {
        // Cleared first, since CanClaimAutoAttackAD refuses while it is set. The claim is then
        // checked again, as the ability may have begun during the advert.
        autoAttackADPending = false;
        completed(isWatched && CanClaimAutoAttackAD() && AddAbility());
    }});
    autoAttackADPending = sdk->IsRewardADShowing();
}
