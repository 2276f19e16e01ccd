/*
 * Waits a second, switches the camera to its focus mode and then slides the hero to the target
 * point in half a second.
 */
#include "game/world/village/GeneModificationRoom.h"

#include "engine/time/Tween.h"
#include "game/actors/MainPlayer.h"
#include "game/world/FreeCameraControl.h"

COMPONENT_TYPE(GeneModificationRoom)

void GeneModificationRoom::OnMade() {
    BaseMachine::OnMade();
    TargetPoint = GetNode().Get("TargetPoint");
}

Routine GeneModificationRoom::IReleaseResources() {
    co_await Seconds(1);
    if (FreeCameraControl* const camera = FreeCameraControl::Inst()) camera->SwitchCamMode(FreeCameraType::Focus, 1);
    MainPlayer* const hero = dynamic_cast<MainPlayer*>(BasePlayer::Inst());
    if (!hero) co_return;
    // Takes only x and z from the target, so that the hero keeps his own height while he slides.
    const Vec3 from = hero->Pos(), to{TargetPoint->Position().x, from.y, TargetPoint->Position().z};
    Tweens::Value(0, 1, 0.5f, [hero, from, to](float way) { hero->TeleportTo(Lerp(from, to, way)); }, hero);
}
