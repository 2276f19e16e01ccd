/*
 * Finds the animator among the children and makes sure its node hears clip events.
 */
#include "game/actors/BaseCharacter.h"

#include "game/actors/AnimationEventHandler.h"

COMPONENT_TYPE(BaseCharacter)

void BaseCharacter::OnCreate() {
    animator = GetNode().GetInChildren<ParameterAnimator>();
    if (animator) animator->GetNode().GetOrAdd<AnimationEventHandler>();
}
