// Whether a finger lies on a screen, and not on the world behind it.
#pragma once

#include "engine/ui/Touches.h"

#include <string_view>

namespace InputExtension {
// What is named like the filter counts as not there, so an empty filter finds nothing.
bool Raycast(Vec2 position, std::string_view filterPrefix);
inline bool IsRaycastUI(int pointer, std::string_view filter) { return Raycast(Touches::Point(pointer), filter); }
inline bool IsMouseRaycastUI(std::string_view filter) { return IsRaycastUI(0, filter); }
}
