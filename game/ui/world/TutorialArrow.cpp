/*
 * Turns its node towards the target each frame and shows the pointer only beyond HideDistance.
 * Without a target both stay as they were.
 */
#include "game/ui/world/TutorialArrow.h"

#include "game/core/EngineExtension.h"

COMPONENT_TYPE(TutorialArrow)

void TutorialArrow::OnCreate() { pointer = GetNode().Find("Pointer"); }

void TutorialArrow::OnFrame() {
    if (!Target) return;
    EngineExtension::LookAtXZ(GetNode(), Target->Position());
    EngineExtension::SetActiveBetter(pointer, EngineExtension::DistanceXZ(GetNode().Position(), Target->Position()) > HideDistance);
}
