/*
 * Keeps a rig at its target's position plus an offset chosen by mode, with the camera as a child
 * inside it. A change of target or mode remembers the present view and runs scale from 0 to 1;
 * OnFrameEnd blends by it and places the rig. Shakes move only the camera, so they don't disturb
 * the following. Separately, an update from GameSupport fades obstacles between camera and target,
 * and the layer "Outside" is shown by request or by an override.
 */
#include "game/world/FreeCameraControl.h"

#include "engine/base/Log.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/time/Time.h"
#include "engine/ui/Screen.h"
#include "game/core/GameSupport.h"
#include "game/ui/BasePanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/scenery/OcclusionObstacle.h"

COMPONENT_TYPE(FreeCameraControl)

static uint32_t LayerMask(std::string_view name) {
    const int layer = Layers::Find(name);
    // An unknown layer gives an empty mask: callers can test for it, and adding or removing it
    // changes nothing.
    return layer < 0 ? 0 : Layers::Bit(layer);
}

// ---- life

void FreeCameraControl::OnCreate() {
    inst = this;
    cam = GetNode().GetInChildren<Camera>();
    playerPoint = GetNode().Find("PlayerPoint");
    // The target set up in the scene is the one RestorePlayerTarget goes back to.
    defaultTarget = Target;
    if (!Target) return;
    // Scale is still 1 here, so this is the mode's own view and not a blend.
    oldPosOffset = PosOffset();
    oldAngleOffset = AngleOffset();
    Place(SmoothCameraFollow);
    if (playerPoint) playerPoint->SetPosition(Target->Position());
}

void FreeCameraControl::OnStart() {
    hasStartedOcclusion = true;
    // Must not start empty: FindOcclusionHits doubles the size while the buffer is full, and 0
    // doubled stays 0, so its loop would not end.
    occlusionHits.resize(32);
    RegisterOcclusionUpdate();
}

void FreeCameraControl::OnEnable() { if (hasStartedOcclusion) RegisterOcclusionUpdate(); }

void FreeCameraControl::OnDisable() {
    GameSupport::RemoveListener_FreeUpdate(Bind<&FreeCameraControl::CheckOcclusion>(this));
    // With the check removed, nothing else would bring faded obstacles back.
    RestoreOcclusionImmediately();
}

// After StopFollow the rig belongs to MoveTo's tween, which placing it here would overwrite.
void FreeCameraControl::OnFrameEnd() { if (cam && Target && !isMoving) Place(SmoothCameraFollow); }

// ---- where it stands

// Beside the sheet of a screen that shows him, the hero stands in the middle of what it leaves of a wide window.
Vec3 FreeCameraControl::OffsetOfView() const {
    const Vec3 offset = PosOffsets.at(size_t(cameraType));
    if (!cam || PlayerView == FreeCameraType::Normal || !Screen::IsWide() || !UIRoot::HasSheet()) return offset;
    // Half of the height in view at the hero's distance: 20 away with a field of 60 degrees gives
    // about 11.5.
    const float distance = offset.Length(), halfHeight = distance * std::tan(cam->fieldOfView * DegreesToRadians / 2);
    // A strip as wide as the screen is high spans twice halfHeight, so this is half the width that
    // Reference.x units take up out there.
    const float aside = halfHeight * Screen::Reference.x * Screen::UnitScale() / Render::ScreenSize().y;
    // Built along the camera's own axes and then turned: stepping straight back keeps the hero at
    // half height, and the step aside moves him off the middle.
    return Quat::FromDegrees(AngleOffsets.at(size_t(cameraType))) * Vec3{aside, 0, -distance};
}

// The old offset is relative to the target, so a running blend moves along with a walking hero.
Vec3 FreeCameraControl::PosOffset() const { return Lerp(oldPosOffset, OffsetOfView(), Clamp01(scale)); }
Vec3 FreeCameraControl::AngleOffset() const { return Lerp(oldAngleOffset, AngleOffsets.at(size_t(cameraType)), Clamp01(scale)); }

void FreeCameraControl::Place(bool isSmooth) {
    Node& rig = GetNode();
    const Vec3 wanted = Target->Position() + PosOffset();
    // With strength 10 a frame of 0.02 seconds closes a fifth of the gap; the clamp keeps a long
    // frame from overshooting.
    rig.SetPosition(isSmooth ? Lerp(rig.Position(), wanted, Clamp01(Time::Delta() * SmoothCameraFollowStrength)) : wanted);
    rig.SetLocalDegrees(AngleOffset());
}

// Angles are those nearest to the new mode's, so that the way never leads once around.
void FreeCameraControl::RememberView() {
    const Node& view = cam ? cam->GetNode() : GetNode();
    oldPosOffset = view.Position() - Target->Position();
    const Vec3 to = AngleOffsets.at(size_t(cameraType)), from = view.Rotation().Degrees();
    // The remainder lies within 180 degrees either way: from 350 to a goal of 0 the way starts at
    // -10.
    const auto near = [](float angle, float goal) { return goal + std::remainder(angle - goal, 360.f); };
    oldAngleOffset = {near(from.x, to.x), near(from.y, to.y), near(from.z, to.z)};
}

void FreeCameraControl::StartCameraTransition(float time) {
    RememberView();
    // Stopped first, or the former tween would go on writing scale.
    change.Stop();
    scale = time > 0 ? 0.f : 1.f;
    if (time > 0) change = Tweens::Value(0, 1, time, [this](float value) { scale = value; }, this);
}

void FreeCameraControl::SwitchCamMode(FreeCameraType newMode, float time) {
    if (!Target) return;
    // Mode and target must be set before the transition starts, because RememberView measures the
    // old view against the new ones.
    cameraType = newMode;
    StartCameraTransition(time);
}

void FreeCameraControl::SwitchFollowTarget(Node* target, FreeCameraType newMode, float time) {
    if (!target) return;
    Target = target;
    // Ends a StopFollow too, so that the new target is really followed.
    isMoving = false;
    SwitchCamMode(newMode, time);
}

void FreeCameraControl::RestorePlayerTarget(float time) { SwitchFollowTarget(defaultTarget.Get(), PlayerView, time); }

void FreeCameraControl::SnapToPlayer() {
    RestorePlayerTarget(0);
    // With no time scale is already 1, so this lands on the final view at once, past any
    // smoothing.
    if (Target) Place(false);
}

void FreeCameraControl::MoveTo(Vec3 pos, float time, Callback<> cb) {
    // Moves the rig, so StopFollow has to come first, or OnFrameEnd pulls it back. The mode's
    // plain offset is used, without the shift for a sheet.
    Tweens::Move(GetNode(), pos + PosOffsets.at(size_t(cameraType)), time).OnComplete(std::move(cb));
}

// ---- shaking

void FreeCameraControl::ShakeCam() {
    if (!cam) return;
    // Ends the last shake before the next begins, so that the two don't pull at the same node.
    Tweens::FinishAll(cam->GetNode());
    Tweens::ShakePosition(cam->GetNode(), 1, Vec3::One() * 0.2f);
}

void FreeCameraControl::SetCamShakeState(bool state) {
    if (!cam) return;
    Node& view = cam->GetNode();
    Tweens::StopAll(view);
    // A shake stopped midway leaves the camera off its place. This also drops a distance set by
    // SetDistanceScale.
    view.SetLocalPosition({});
    if (state) Tweens::ShakePosition(view, 0.3f, Vec3::One() * 0.2f, 50, 90, false).SetLoops(-1, Loop::Incremental);
}

void FreeCameraControl::SetDistanceScale(float distance) { if (cam) Tweens::LocalMoveAxis(cam->GetNode(), 2, distance, 0.5f); }

// ---- what it sees

bool FreeCameraControl::Check_WoldPointIsVisableInMainCamera_ByBonds(Vec3 center, float size) const {
    // Size is the full edge of the box: 2 reaches 1 to each side of the centre.
    const Vec3 half = Vec3::One() * (size / 2);
    return cam && cam->Sees({center - half, center + half});
}

void FreeCameraControl::ApplyOutsideLayerVisible(bool visible) {
    const uint32_t outside = LayerMask("Outside");
    if (cam) cam->layers = visible ? cam->layers | outside : cam->layers & ~outside;
}

void FreeCameraControl::SetOutsideLayerVisible(bool visible) {
    requestedOutsideLayerVisible = visible;
    // During an override the wish is only stored; EndOutsideLayerOverride applies it.
    ApplyOutsideLayerVisible(visible || isOutsideLayerOverridden);
}

bool FreeCameraControl::TryBeginOutsideLayerOverride() {
    const uint32_t outside = LayerMask("Outside");
    if (!outside || !cam || isOutsideLayerOverridden || (cam->layers & outside)) return false;
    isOutsideLayerOverridden = true;
    // The layer was hidden until now, so hidden is what returns unless SetOutsideLayerVisible is
    // called in between.
    requestedOutsideLayerVisible = false;
    ApplyOutsideLayerVisible(true);
    return true;
}

void FreeCameraControl::EndOutsideLayerOverride() {
    if (std::exchange(isOutsideLayerOverridden, false)) ApplyOutsideLayerVisible(requestedOutsideLayerVisible);
}

// ---- what stands between it and the hero

void FreeCameraControl::RegisterOcclusionUpdate() {
    if (!GameSupport::Inst || !LayerMask("PlayerArea") || OcclusionRadius <= 0)
        return Log::Error("相机遮挡检测配置无效：需要 GameSupport、PlayerArea 层及大于零的检测半径。");
    const auto check = Bind<&FreeCameraControl::CheckOcclusion>(this);
    // Removed before it is added, so that a second call doesn't enter the check twice.
    GameSupport::RemoveListener_FreeUpdate(check);
    GameSupport::AddListener_FreeUpdate(check);
}

void FreeCameraControl::FindOcclusionHits() {
    const Vec3 from = cam->GetNode().Position(), to = Target->Position() + OcclusionTargetOffset;
    const auto find = [&] { return Physics::OverlapCapsule(from, to, OcclusionRadius, LayerMask("PlayerArea"), true, occlusionHits); };
    int count = find();
    // A full buffer may have left some out, so it grows from 32 to 64, 128 and so on until a place
    // stays free.
    for (; count == int(occlusionHits.size()); count = find()) occlusionHits.resize(occlusionHits.size() * 2);
    for (int i = 0; i < count; i++) {
        OcclusionObstacle* const obstacle = occlusionHits[size_t(i)]->GetNode().GetInParents<OcclusionObstacle>();
        if (!obstacle || !obstacle->IsActive() || obstacle->GetNode().IsBelow(*Target)) continue;    // what is looked at hides nothing
        auto known = std::ranges::find_if(occluders, [&](const Occluder& each) { return each.obstacle == obstacle; });
        if (known == occluders.end()) known = occluders.insert(occluders.end(), {obstacle, -1, false});
        // An obstacle with several colliders is handled once a pass; CheckOcclusion clears the
        // mark again.
        if (std::exchange(known->isHit, true)) continue;
        known->missingSince = -1;
        obstacle->SetOccluded(true);
    }
}

void FreeCameraControl::CheckOcclusion() {
    if (!IsActive()) return;
    if (!cam || !cam->IsActive() || !Target) return RestoreOcclusionImmediately();
    FindOcclusionHits();
    std::erase_if(occluders, [&](Occluder& each) {
        if (!each.obstacle || !each.obstacle->IsActive()) return true;
        // Hit in this pass: it stays faded, and the mark is cleared for the next one.
        if (std::exchange(each.isHit, false)) return false;
        if (each.missingSince < 0) each.missingSince = Time::Now();
        // With a delay of 0.15, an obstacle last in the way just before 10.00 is restored from
        // 10.15 on. One that returns earlier never flickers.
        if (Time::Now() - each.missingSince < OcclusionRestoreDelay) return false;
        each.obstacle->SetOccluded(false);
        // Stays listed until it is fully back, so that RestoreOcclusionImmediately can still reach
        // it.
        return each.obstacle->IsRestored();
    });
}

void FreeCameraControl::RestoreOcclusionImmediately() {
    for (const Occluder& each : occluders) if (each.obstacle) each.obstacle->RestoreImmediately();
    occluders.clear();
}
