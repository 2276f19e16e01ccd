/*
 * Passes the clip events Finish and End to the DiamondMachine above; other names, or no machine,
 * have no effect.
 */
#include "game/world/pickups/MachineAnimatorCB.h"

#include "game/world/pickups/DiamondMachine.h"

COMPONENT_TYPE(MachineAnimatorCB)

void MachineAnimatorCB::OnClipEvent(std::string_view name, std::string_view) {
    DiamondMachine* const machine = GetNode().GetInParents<DiamondMachine>();
    if (!machine) return;
    if (name == "Finish") machine->AnimatorFinish();
    if (name == "End") machine->AnimatorEnd();
}
