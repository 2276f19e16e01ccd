/*
 * Tells whether the front node under a point lacks the given name prefix.
 */
#include "game/ui/InputExtension.h"

bool InputExtension::Raycast(Vec2 position, std::string_view filterPrefix) {
    const std::vector<Node*> hits = Touches::AllAt(position);
    return !hits.empty() && !hits.front()->name.starts_with(filterPrefix);
}
