/*
 * Heals the hero while he is inside and takes what he carries when he enters. Entering marks him
 * as in the base and starts a routine that heals him frame by frame; leaving stops it and undoes
 * the marks.
 */
#include "game/world/village/VenomBase.h"

#include "engine/animation/Animation.h"
#include "engine/physics/Physics.h"
#include "game/actors/MainPlayer.h"
#include "game/world/HeroBody.h"
#include "game/world/village/HomeArea.h"

COMPONENT_TYPE(VenomBase)

void VenomBase::OnTriggerEnter(Collider& other) {
    MainPlayer* const player = HeroOf(other);
    if (!player) return;
    player->IsInBase = true;
    player->SetRecoveryEffect(true);
    // A second entry without an exit would otherwise leave two routines healing him.
    recovery.Stop();
    recovery = StartRoutine(IRecover(player));
    HomeArea::GetAllResources(*player);
}

Routine VenomBase::IRecover(Ref<MainPlayer> player) {
    // Also ends when the hero himself is gone.
    for (co_await NextFrame(); player; co_await NextFrame()) player->Recovery();
}

void VenomBase::OnTriggerExit(Collider& other) {
    MainPlayer* const player = HeroOf(other);
    if (!player) return;
    recovery.Stop();
    if (ParameterAnimator* const egg = GetNode().GetInChildren<ParameterAnimator>()) egg->SetBool("IsPlay", false);
    player->IsInBase = false;
    player->SetRecoveryEffect(false);
}
