/*
 * Turns an arrow towards its target and keeps a distance label ahead of it. From Init until
 * OnDestroy it runs on GameSupport's update with one and the same binding. The text is rewritten
 * only when the distance would read differently, while StepBack fades and shrinks the parts by
 * tweens of its own.
 */
#include "game/ui/world/LookAtArrow.h"

#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "game/core/EngineExtension.h"
#include "game/core/GameSupport.h"

COMPONENT_TYPE(LookAtArrow)

void LookAtArrow::OnCreate() {
    pointer = GetNode().Find("Pointer");
    ground = GetNode().Find("Pointer/Ground");
    sign = GetNode().Find("Pointer/Distance");
    signRoot = GetNode().Find("Pointer/Distance/Root");
    if (sign) distanceText = sign->GetInChildren<Label>();
}

void LookAtArrow::Init() { GameSupport::OnUpdate.Add(Bind<&LookAtArrow::OnUpdate>(this)); }
void LookAtArrow::OnDestroy() { GameSupport::OnUpdate.Remove(Bind<&LookAtArrow::OnUpdate>(this)); }

void LookAtArrow::StepBack(bool isBack) {
    // A repeated state returns here, so that running tweens aren't started over.
    if (std::exchange(isSteppedBack, isBack) == isBack || !ground || !signRoot) return;
    constexpr float seconds = 0.25f;
    for (Node* each : {ground.Get(), signRoot.Get()}) {
        Tweens::StopAll(*each);
        Tweens::Fade(*each, isBack ? 0.4f : 1, seconds);
    }
    Tweens::Scale(*signRoot, isBack ? 0.65f : 1, seconds);
}

int64_t LookAtArrow::GetDistanceDisplayKey(float distance) {
    // Below 1000 the key counts tenths: 12.31 and 12.34 both give 123.
    if (distance < 1000) return std::llrint(distance * 10);
    int64_t thousands = 0;
    for (; distance >= 1000; distance /= 1000) thousands++;
    // The number of divisions goes above the low 32 bits, the hundredths of the rest below: 1234
    // gives 1 and 123. So 1.23 thousand never shares a key with 12.3 metres.
    return thousands << 32 | std::llrint(distance * 100);
}

void LookAtArrow::OnUpdate() {
    if (!Target || !IsActive()) return;
    EngineExtension::LookAtXZ(GetNode(), Target->Position());
    constexpr float arrowAt = 2.6f, above = 0.65f;       // metres; above the arrow as it is seen, so that it never lies on the hero
    // Set after the turn above, since it uses the new forward direction.
    if (sign) sign->SetPosition(GetNode().Position() + GetNode().Forward() * arrowAt + Vec3{0, 0, above});
    const float distance = EngineExtension::DistanceXZ(GetNode().Position(), Target->Position());
    EngineExtension::SetActiveBetter(pointer, distance > HideDistance);
    const int64_t key = GetDistanceDisplayKey(distance);
    // The first key always differs, as the stored one starts at the lowest int64.
    if (std::exchange(lastDistanceDisplayKey, key) != key && distanceText)
        distanceText->SetText(EngineExtension::ToNumString(distance, 1) + "M");
}
