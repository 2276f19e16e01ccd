// Something that breaks: its children are the pieces.
#pragma once

#include "engine/object/Node.h"

class Fragment : public Component {
    COMPONENT(Fragment, Component)
public:
    void Explosion();                                    // they fly apart, shrink, and three seconds later nothing is left

private:
    Routine Vanish();
};
