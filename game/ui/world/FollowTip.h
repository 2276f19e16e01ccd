// A bar or sign that keeps facing the camera.
#pragma once

#include "engine/object/Component.h"

class Image;
class Label;

class FollowTip : public Component {
    COMPONENT(FollowTip, Component, IsIgnoreX)
public:
    void UpdateValue(float start, float end);            // "12/30"
    void UpdateValue(float progress);                    // "40%"

    void OnCreate() override;
    void OnEnable() override { OnFrameEnd(); }
    void OnFrameEnd() override;

private:
    bool IsIgnoreX = true;
    Ref<Image> progressValue;
    Ref<Label> scale;
};

// Turns a sign's back to the camera, as its root expects. With `isIgnoringX` it doesn't turn sideways.
void FaceCamera(Node& sign, bool isIgnoringX);
