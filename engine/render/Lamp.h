#pragma once

#include "engine/object/Node.h"

// A coloured light near a fire, a forge or a portal. Of all lamps the one nearest to what the camera looks at shines.
class Lamp : public Component {
    COMPONENT(Lamp, Component, colour, strength, reach)
public:
    Colour colour{1, 0.48f, 0.23f, 1};
    float strength = 1.5f, reach = 10;                   // metres

    static const Lamp* NearestTo(Vec3 point);            // none when there is none
    void OnEnable() override;
    void OnDisable() override;
};
