#include "game/world/village/VenomBase.h"

#include "engine/animation/Animation.h"
#include "engine/physics/Physics.h"
#include "game/actors/MainPlayer.h"
#include "game/core/Const.h"
#include "game/world/village/HomeArea.h"

COMPONENT_TYPE(VenomBase)

static MainPlayer* Hero(const Collider& other) {
    return other.GetNode().Layer() == Const::PlayerLayerIndex ? other.GetNode().GetInParents<MainPlayer>() : nullptr;
}

void VenomBase::OnTriggerEnter(Collider& other) {
    MainPlayer* const player = Hero(other);
    if (!player) return;
    player->IsInBase = true;
    player->SetRecoveryEffect(true);
    recovery.Stop();
    recovery = StartRoutine(IRecover(player));
    HomeArea::GetAllResources(*player);
}

Routine VenomBase::IRecover(Ref<MainPlayer> player) {
    for (co_await NextFrame(); player; co_await NextFrame()) player->Recovery();
}

void VenomBase::OnTriggerExit(Collider& other) {
    MainPlayer* const player = Hero(other);
    if (!player) return;
    recovery.Stop();
    if (ParameterAnimator* const egg = GetNode().GetInChildren<ParameterAnimator>()) egg->SetBool("IsPlay", false);
    player->IsInBase = false;
    player->SetRecoveryEffect(false);
}
