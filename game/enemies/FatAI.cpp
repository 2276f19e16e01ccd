/*
 * Looks up the child "Effect" once, after the base set-up.
 */
#include "game/enemies/FatAI.h"

COMPONENT_TYPE(FatAI)

void FatAI::OnCreate() {
    AI::OnCreate();
    Effect = GetNode().Find("Effect");
}
