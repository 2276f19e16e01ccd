#pragma once

#include "engine/object/Node.h"

class RenderTexture;
class Texture;

// Looks along its node's forward axis. Cameras draw in the order of their depth, those with a target texture first.
class Camera : public Component {
    COMPONENT(Camera, Component, fieldOfView, orthographicSize, isOrthographic, near, far, depth, layers, background, area)
public:
    float fieldOfView = 30, orthographicSize = 5;        // vertical degrees; half the height in metres
    bool isOrthographic = false;
    float near = 1, far = 120, depth = 0;
    uint32_t layers = ~0u;                               // bits
    Colour background{0, 0, 0, 0};                       // alpha 0: what is behind shows through
    std::string area = "plains";                         // light and ground colours, of content/areas.txt
    std::shared_ptr<RenderTexture> target;               // none: the window

    static Camera* Main();                               // the first running one without a target
    Mat4 Projection() const;
    Affine View() const;
    // x and y in pixels from the lower left (or 0 to 1), z the depth in metres: negative behind the camera.
    Vec3 WorldToScreen(Vec3 point) const;
    Vec3 WorldToViewport(Vec3 point) const;
    struct Ray { Vec3 from, direction; };
    Ray ScreenRay(Vec2 pixel) const;
    bool Sees(const Box3& box) const;

    void OnEnable() override;
    void OnDisable() override;
};

// What a camera draws for a RawImage.
class RenderTexture {
public:
    RenderTexture(std::string name, int width, int height) : name(std::move(name)), width(width), height(height) {}
    std::string name;
    const int width, height;
    std::shared_ptr<Texture> picture;                    // its lower edge is at 0; none until it is first drawn
};
