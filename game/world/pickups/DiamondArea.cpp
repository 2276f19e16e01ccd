/*
 * Lets the DiamondMachine above it work below 32 pieces and rest from there on.
 */
#include "game/world/pickups/DiamondArea.h"

#include "game/world/pickups/DiamondMachine.h"

COMPONENT_TYPE(DiamondArea)

void DiamondArea::ChackCapacity() { if (auto* const machine = GetNode().GetInParents<DiamondMachine>()) machine->SetWorkState(!IsFull()); }
