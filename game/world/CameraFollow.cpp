/*
 * Brings the camera to the player's position plus an offset at frame end, at once or smoothly.
 */
#include "game/world/CameraFollow.h"

#include "engine/time/Time.h"

COMPONENT_TYPE(CameraFollow)

void CameraFollow::OnFrameEnd() {
    constexpr float HalfWay = 0.02f;                     // seconds
    if (IsStop || !player) return;
    if (!smooth) return ApplyOffect();
    // The exponent gives the share of the gap that stays: half after 0.02 seconds, a quarter after
    // 0.04, whatever the frame rate.
    GetNode().SetPosition(Lerp(player->Position() + offset, GetNode().Position(), std::exp2(-Time::Delta() / HalfWay)));
}
