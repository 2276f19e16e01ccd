/*
 * Moves a local point between random places, with a callback at the end of each leg that starts
 * the next. A TimeValue of 0 means at rest.
 */
#include "game/core/effects/RandomMovePoint.h"

#include "engine/base/Random.h"
#include "engine/time/Time.h"

COMPONENT_TYPE(RandomMovePoint)

void RandomMovePoint::Move() {
    const auto any = [this] { return Random().Float(-Value, Value); };
    const float x = any(), y = any(), z = any();
    SetScaleChange(TargetPos, {x, y, z}, Bind<&RandomMovePoint::Move>(this));
}

void RandomMovePoint::SetScaleChange(Vec3 from, Vec3 to, Callback<> whenThere) {
    OldPos = from;
    TargetPos = to;
    TimeValue = Random().Float(1, 2);
    TimeScale = 1 / TimeValue;
    ChangeCB = std::move(whenThere);
}

void RandomMovePoint::OnFrame() {
    constexpr float Almost = 0.01f;
    if (TimeValue == 0) return;
    TimeValue -= Time::Delta();
    // The weight falls from 1 to 0, from OldPos to TargetPos. With 2 seconds in all, 1.5 left
    // gives 0.75: a quarter of the way.
    Pos = Lerp(TargetPos, OldPos, Clamp01(TimeValue * TimeScale));
    if (TimeValue > Almost) return;
    TimeValue = 0;
    Pos = TargetPos;
    // Copied, since Move replaces ChangeCB while the call is still running. TimeValue is cleared
    // before it for the same reason: cleared afterwards, it would stop the new leg.
    const Callback<> whenThere = ChangeCB;               // it sets the next one
    whenThere();
}
