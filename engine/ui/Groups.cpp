/*
 * Marks a group's node for arrangement in OnSettings; a node without a Rect is skipped.
 */
#include "engine/ui/Groups.h"

#include "engine/object/Node.h"
#include "engine/ui/Rect.h"

COMPONENT_TYPE(LayoutGroup)

void LayoutGroup::OnSettings() { if (Rect* rect = GetNode().GetRect()) rect->MarkArrangement(); }

namespace Groups {
COMPONENT_TYPE(Row)
COMPONENT_TYPE(Column)
COMPONENT_TYPE(Grid)
}
