/*
 * Checks on creation that the target has renderers and that their materials know the fade
 * property, and from then on turns SetOccluded into fades. If the check fails, the reason is
 * logged and later calls fade nothing.
 */
#include "game/world/scenery/OcclusionObstacle.h"

#include "engine/base/Log.h"
#include "engine/render/Renderer.h"

COMPONENT_TYPE(OcclusionObstacle)

bool OcclusionObstacle::FindRenderers() {
    const auto fail = [](const std::string& reason) {
        Log::Error(reason);
        return false;
    };
    if (!Target) return fail("普通遮挡物未关联渐隐目标。");
    if (!fade.Find(Target.Get())) return fail("普通遮挡物的渐隐目标及子物体中没有 Renderer。");
    for (const Ref<Renderer>& each : fade.Renderers()) {
        if (each->Materials().empty()) return fail("普通遮挡物的 Renderer 没有材质：" + each->GetNode().name);
        for (const auto& material : each->Materials())
            if (!material || !material->HasProperty(Property("_BuildingFade")))
                return fail("普通遮挡物材质必须支持 _BuildingFade：" + each->GetNode().name);
    }
    return true;
}

void OcclusionObstacle::SetOccluded(bool occluded) {
    // The same state may be reported again and again: only a change starts a fade, so a running
    // one isn't begun anew.
    if (!isInitialized || !IsActive() || isOccluded == occluded) return;
    isOccluded = occluded;
    fade.To(occluded ? OccludedVisibility : 1, FadeDuration);
}

// Skips the tween, because it also serves OnDisable, after which SetOccluded does nothing.
void OcclusionObstacle::RestoreImmediately() {
    isOccluded = false;
    if (isInitialized) fade.Set(1);
}
