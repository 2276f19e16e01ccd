/*
 * Passes on to the DiamondMachine above it, if any, whether the area still has room.
 */
#include "game/world/DiamondArea.h"

#include "game/world/DiamondMachine.h"

COMPONENT_TYPE(DiamondArea)

void DiamondArea::ChackCapacity() { if (auto* const machine = GetNode().GetInParents<DiamondMachine>()) machine->SetWorkState(!IsFull()); }
