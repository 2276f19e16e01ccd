// Keeps an effect at something's side.
#pragma once

#include "engine/object/Component.h"

// Copies its target's position plus a fixed offset at frame end, but not its rotation; with no
// target the node stays where it is.
class FollowEffect : public Component {
    COMPONENT(FollowEffect, Component)
public:
    void SetTarget(Node* value, Vec3 by) { target = value; offset = by; }
    void OnFrameEnd() override { if (target) GetNode().SetPosition(target->Position() + offset); }

private:
    Ref<Node> target;
    Vec3 offset;
};
