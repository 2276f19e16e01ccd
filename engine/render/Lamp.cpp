/*
 * Lists the enabled lamps and finds the one nearest to a point.
 */
#include "engine/render/Lamp.h"

COMPONENT_TYPE(Lamp)

static std::vector<const Lamp*> lamps;

void Lamp::OnEnable() { lamps.push_back(this); }
void Lamp::OnDisable() { std::erase(lamps, this); }

const Lamp* Lamp::NearestTo(Vec3 point) {
    // Measured to the rim: 12 metres off with reach 10 beats 5 metres off with reach 2.
    const auto far = [&](const Lamp* lamp) { return Distance(lamp->GetNode().Position(), point) - lamp->reach; };
    const auto nearest = std::min_element(lamps.begin(), lamps.end(), [&](const Lamp* a, const Lamp* b) { return far(a) < far(b); });
    return nearest == lamps.end() ? nullptr : *nearest;
}
