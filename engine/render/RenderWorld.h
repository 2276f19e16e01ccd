// Everything that can be drawn now, by kind.
#pragma once

#include "engine/render/Renderer.h"

class Camera;
class GroundPaint;
class ParticleSystem;

class RenderWorld {
public:
    static void Add(Renderer& renderer);
    static void Remove(Renderer& renderer);
    static void Add(Camera& camera);
    static void Remove(Camera& camera);

    // In the order in which they began to run.
    static const std::vector<Camera*>& Cameras();
    static const std::vector<ModelRenderer*>& Models();
    static const std::vector<MeshRenderer*>& Meshes();
    static const std::vector<SpriteRenderer*>& Sprites();
    static const std::vector<LineRenderer*>& Lines();
    static const std::vector<TrailRenderer*>& Trails();
    static const std::vector<ParticleSystem*>& Particles();
};
