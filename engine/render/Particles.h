#pragma once

#include "engine/render/Renderer.h"
#include "engine/time/Ease.h"

// A cloud of small pictures or models that fly up from its node, or outwards. On a screen, below a canvas, it is drawn in
// the canvas's order, one metre being 167 units.
class ParticleSystem : public Renderer {
    COMPONENT(ParticleSystem, Renderer, picture, model, burst, rate, duration, loop, life, speed, spread, gravity, shape, radius, size,
        sizeOverLife, colour, endColour, spin, glow, playOnStart, realTime, inWorld)
public:
    enum class Shape { Point, Sphere, Disc, Cone, Ring };
    DESCRIBE_NESTED_ENUM(Shape, Point, Sphere, Disc, Cone, Ring)

    std::string picture = "particle", model;             // a picture, or a model of content/models
    int burst = 10;                                      // at once when it starts
    float rate = 0, duration = 1;                        // a second, and for how long
    bool loop = false;
    Vec2 life{0.5f, 0.8f}, speed{1, 2}, size{0.2f, 0.3f};                     // from, to
    float spread = 25, gravity = 0, radius = 0.2f, spin = 0, glow = 0;
    Shape shape = Shape::Sphere;
    Curve sizeOverLife;
    Colour colour, endColour{1, 1, 1, 0};
    bool playOnStart = true, realTime = false, inWorld = true;
    float simulationSpeed = 1, sizeFactor = 1;
    Vec3 orbit;                                          // degrees a second about its node's axes
    Ref<Renderer> source;                                // begin on the surface of this one

    void Play(bool withChildren = true);                 // from the start
    void Stop(bool withChildren = true, bool clear = false);                 // without clearing the living ones end by themselves
    bool IsPlaying() const;                              // emitting
    bool IsAlive(bool withChildren = true) const;        // emitting, or any particle left

    // As they look now; places from its node unless `inWorld`.
    struct Shown { Vec3 at; float size, turn; Colour colour; };
    template <class Visit> void ForEachShown(Visit&& visit) const {
        for (const Particle& each : particles) {
            const float t = each.age / each.life;
            visit(Shown{each.at, each.size * (sizeOverLife.keys.empty() ? 1 : sizeOverLife.At(t)), each.turn, Lerp(colour, endColour, t)});
        }
    }

    Box3 Bounds() const override;
    Box3 LocalBounds() const override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrameEnd() override;

private:
    void Emit();
    struct Particle { Vec3 at, velocity; float age, life, size, turn, spin; };
    std::vector<Particle> particles;
    float time = 0, owed = 0;
    bool isPlaying = false;
};
