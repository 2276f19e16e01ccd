/*
 * Moves the effect's node to its target's position plus an offset at frame end.
 */
#include "game/ui/world/FollowEffect.h"

void FollowEffect::OnFrameEnd() { if (target) GetNode().SetPosition(target->Position() + offset); }
