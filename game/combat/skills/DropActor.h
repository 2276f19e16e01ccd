// What falls out of the sky in a skill. It circles until it is let go, and falls to its place; when it strikes is told elsewhere.
#pragma once

#include "engine/time/Tween.h"
#include "game/combat/skills/SkillCastContext.h"

struct DropActorContext {
    const SkillDefinition* Definition = nullptr;
    SkillContextRef CastContext;
    int Index = 0, Count = 1;                            // of all that fall together
    Vec3 SpawnPosition, ImpactPosition;
    float FallDuration = 0;                              // seconds
};

class DropActor : public Component {
    COMPONENT(DropActor, Component, fallEase, faceFallDirection, spinDegreesPerSecond, orbitBeforeRelease, orbitRadius, orbitSpeed,
              orbitBobAmplitude, orbitBobSpeed, arcHeight, isHiddenBeforeRelease)
public:
    DropActorContext Context;

    virtual void Init(const DropActorContext& context);
    virtual void Release();
    virtual void Cancel();                               // it is gone without having landed

    void OnFrame() override;

private:
    void Orbit();
    void Fall(float share);
    void ShowLooks(bool isShown);

    Curve fallEase{{{0, 0, 0, 0}, {1, 1, 2, 2}}};        // time 0 to 1, way 0 to 1
    bool faceFallDirection = true;
    float spinDegreesPerSecond = 360;
    bool orbitBeforeRelease = true;                      // else it waits where it appeared
    float orbitRadius = 1.2f, orbitSpeed = 180;          // degrees a second
    float orbitBobAmplitude = 0.15f, orbitBobSpeed = 3;
    float arcHeight = 0;                                 // thrown instead of dropped: how far above the straight way
    bool isHiddenBeforeRelease = false;                  // it is thrown by somebody whose body shows it until then

    Tween fallTween;
    Vec3 fallStart;
    bool released = false, orbitAroundCaster = false;
    float orbitAngle = 0, orbitHeight = 0, spin = 0;
    Quat facing;
};
