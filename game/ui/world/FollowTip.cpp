/*
 * Turns a sign to the camera at the end of each frame, and writes progress into a label and a fill
 * image that are found by path on creation. If one of the two is missing, the other is still
 * updated.
 */
#include "game/ui/world/FollowTip.h"

#include "engine/render/Camera.h"
#include "engine/ui/Graphics.h"
#include "game/core/EngineExtension.h"

COMPONENT_TYPE(FollowTip)

void FaceCamera(Node& sign, bool isIgnoringX) {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const Vec3 from = sign.Position(), eye = camera->GetNode().Position();
    // With the sign's own x in place of the eye's, the direction has no x part left, so the sign
    // only tilts.
    sign.SetRotation(Quat::Look(Vec3{isIgnoringX ? from.x : eye.x, eye.y, eye.z} - from));
}

void FollowTip::OnCreate() {
    scale = EngineExtension::Find<Label>(GetNode(), "Root/Num");
    progressValue = EngineExtension::Find<Image>(GetNode(), "Root/Progress/ProgressValue");
}

void FollowTip::OnFrameEnd() { FaceCamera(GetNode(), IsIgnoreX); }

void FollowTip::UpdateValue(float start, float end) {
    if (scale) scale->SetText(fmt::format("{0}/{1}", int(start), int(end)));
    if (progressValue) progressValue->SetFillAmount(start / end);
}

void FollowTip::UpdateValue(float progress) {
    // The cast cuts off: 0.999 reads "99%", and 100 appears only at the very end.
    if (scale) scale->SetText(fmt::format("{0}%", int(progress * 100)));
    if (progressValue) progressValue->SetFillAmount(progress);
}
