// Keeps an effect at something's side.
#pragma once

#include "engine/object/Node.h"

class FollowEffect : public Component {
    COMPONENT(FollowEffect, Component)
public:
    void SetTarget(Node* value, Vec3 by) {
        target = value;
        offset = by;
    }
    void OnFrameEnd() override;

private:
    // Tested before each use, so null simply ends the following.
    Ref<Node> target;
    // Added in world axes; it does not turn with the target.
    Vec3 offset;
};
