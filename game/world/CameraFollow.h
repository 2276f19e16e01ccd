// Keeps its node at a fixed distance from another one: the simplest camera. The main scene has FreeCameraControl.
#pragma once

#include "engine/object/Node.h"

class CameraFollow : public Component {
    COMPONENT(CameraFollow, Component, player, offset, smooth)
public:
    static CameraFollow* Inst() { return inst.Get(); }   // the last one created
    Ref<Node> player;
    Vec3 offset;
    bool smooth = true;                                  // else it is always there at once
    bool IsStop = false;

    void ApplyOffect() { GetNode().SetPosition(player->Position() + offset); }
    void OnCreate() override { inst = this; }
    void OnFrameEnd() override;

private:
    static inline Ref<CameraFollow> inst;
};
