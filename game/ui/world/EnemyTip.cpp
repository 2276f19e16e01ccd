/*
 * Keeps a tip in the world facing the camera, at a size that follows its depth within limits, and
 * moves its progress bars. Enabled tips share the list visibleTips, which one callback sorts
 * before the canvases draw, so nearer tips lie over farther ones. With fixedScreenSpace set,
 * facing, scaling and sorting are left out and only the bars work.
 */
#include "game/ui/world/EnemyTip.h"

#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "game/core/Const.h"
#include "game/core/EngineExtension.h"
#include "game/ui/CurrencyTip.h"
#include "game/ui/world/FollowTip.h"

COMPONENT_TYPE(EnemyTip)

void EnemyTip::OnCreate() {
    Node& node = GetNode();
    canvas = node.Get<Canvas>();
    scale = EngineExtension::Find<Label>(node, "Root/Num");
    progressValue = EngineExtension::Find<Image>(node, "Root/Show/Progress/ProgressValue");
    progressSlowValue = EngineExtension::Find<Image>(node, "Root/Show/Progress/ProgressSlowValue");
    currency = node.GetInChildren<CurrencyTip>();
}

void EnemyTip::OnEnable() {
    if (fixedScreenSpace) return;
    ScaleByDepth();
    FaceCamera(GetNode(), IsIgnoreX);                    // its first frame may end without it
    // The first tip to appear adds the shared callback and the last to go removes it, so the list
    // is sorted once per drawing.
    if (visibleTips.empty()) CanvasesWillDraw().Add(SortBeforeDrawing());
    visibleTips.emplace_back(this);
}

void EnemyTip::OnDisable() {
    StopSlowProgress(true);
    if (fixedScreenSpace) return;
    std::erase_if(visibleTips, [this](const Ref<EnemyTip>& each) { return !each || each == this; });
    if (visibleTips.empty()) CanvasesWillDraw().Remove(SortBeforeDrawing());
}

void EnemyTip::OnFrameEnd() {
    if (slowTime >= 0) FollowSlowly(Time::Delta());
    if (fixedScreenSpace) return;
    ScaleByDepth();
    FaceCamera(GetNode(), IsIgnoreX);
}

void EnemyTip::ScaleByDepth() {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const float depth = camera->WorldToViewport(GetNode().Position()).z;
    const float size = std::clamp(depth / Const::EnemyTipBaseCameraDepth, Const::EnemyTipMinScale, Const::EnemyTipMaxScale);
    if (!Approximately(GetNode().LocalScale().x, size)) GetNode().SetLocalScale(Vec3::One() * size);
}

const Callback<>& EnemyTip::SortBeforeDrawing() {
    // One lasting object, so that Remove is given the same callback as Add.
    static const Callback<> sort(&EnemyTip::SortVisibleTips);
    return sort;
}

void EnemyTip::SortVisibleTips() {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    for (const Ref<EnemyTip>& tip : visibleTips) {
        const Vec3 away = tip->GetNode().Position() - camera->GetNode().Position();
        // For a perspective camera this is the squared distance, which orders the tips just as
        // well without a root; for an orthographic one it is the depth along its view.
        tip->sortingDistance = Dot(away, camera->isOrthographic ? camera->GetNode().Forward() : away);
    }
    // Hardly anything changes from frame to frame: then this only looks once at each.
    for (size_t i = 1; i < visibleTips.size(); i++)
        for (size_t j = i; j > 0 && visibleTips[j - 1]->sortingDistance < visibleTips[j]->sortingDistance; j--)
            std::swap(visibleTips[j - 1], visibleTips[j]);
    // The farthest comes first: distances 4, 25 and 9 are sorted to 25, 9, 4 and get the orders 0,
    // 1, 2.
    for (size_t i = 0; i < visibleTips.size(); i++) if (Canvas* each = visibleTips[i]->canvas.Get()) each->order = int(i);
}

void EnemyTip::UpdateValue(float progress) {
    if (progressValue) progressValue->SetFillAmount(progress);
    if (!progressSlowValue) return;
    // The slow bar starts from what it shows now, even in the middle of an earlier run. From 0.8
    // to 0.5 it stands at 0.65 after a quarter of a second.
    slowFrom = progressSlowValue->FillAmount();
    slowTo = progress;
    slowTime = 0;
    // Only a loss is followed slowly. A gain, an empty bar or a hidden tip sets the slow bar to
    // its end at once.
    if (progress <= 0 || progress >= slowFrom || !GetNode().IsActive()) StopSlowProgress(true);
}

void EnemyTip::UpdateValue(float start, float end) {
    if (scale) scale->SetText(fmt::format("{0}/{1}", int(start), int(end)));
    if (progressValue) progressValue->SetFillAmount(start / end);
}

void EnemyTip::FollowSlowly(float seconds) {
    constexpr float Duration = 0.5f;
    slowTime += seconds;
    progressSlowValue->SetFillAmount(Lerp(slowFrom, slowTo, Clamp01(slowTime / Duration)));
    if (slowTime >= Duration) slowTime = -1;
}

void EnemyTip::StopSlowProgress(bool complete) {
    if (slowTime >= 0 && complete) progressSlowValue->SetFillAmount(slowTo);
    // Below zero means that no run is under way, and OnFrameEnd then leaves the slow bar alone.
    slowTime = -1;
}

void EnemyTip::SetEnemyName(const std::string& enemyName) {
    if (Label* name = EngineExtension::Find<Label>(GetNode(), "Root/Show/Name")) name->SetText(enemyName);
}
