/*
 * Puts the node at its target's position plus an offset at each frame's end, and leaves it alone
 * without a target.
 */
#include "game/core/effects/FollowEffect.h"

COMPONENT_TYPE(FollowEffect)

void FollowEffect::OnFrameEnd() { if (target) GetNode().SetPosition(target->Position() + offset); }
