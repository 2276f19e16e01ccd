/*
 * Passes items that enter the hero's trigger on to MainPlayer, which handles the touch.
 */
#include "game/actors/PlayerInteractionSensor.h"

#include "game/actors/MainPlayer.h"
#include "game/actors/PlayerInteractionOBJ.h"
#include "game/core/Const.h"

COMPONENT_TYPE(PlayerInteractionSensor)

void PlayerInteractionSensor::OnCreate() { player = GetNode().GetInParents<MainPlayer>(); }

void PlayerInteractionSensor::OnTriggerEnter(Collider& other) {
    if (other.GetNode().Layer() != Const::ItemLayerIndex) return;
    // Tried again here in case no MainPlayer was found above the node in OnCreate.
    if (!player) player = GetNode().GetInParents<MainPlayer>();
    auto* const item = other.GetNode().GetInParents<PlayerInteractionOBJ>();
    if (item && player) player->TryHandlePlayerInteraction(item);
}
