#include "engine/ui/Groups.h"

COMPONENT_TYPE(LayoutGroup)

namespace Groups {
COMPONENT_TYPE(Row)
COMPONENT_TYPE(Column)
COMPONENT_TYPE(Grid)
}
