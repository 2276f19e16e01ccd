/*
 * Draws a closed ring of 48 points slightly above the node, then only changes its opacity.
 * Configure must run before SetProgress, since it fetches the line that gets coloured.
 */
#include "game/tower/TowerSpawnWarningVisual.h"

#include "engine/render/Renderer.h"

#include <numbers>

COMPONENT_TYPE(TowerSpawnWarningVisual)

void TowerSpawnWarningVisual::Configure(float radius) {
    constexpr int SegmentCount = 48;
    constexpr float SmallestRadius = 0.35f, Width = 0.06f, Height = 0.05f;
    radius = std::max(radius, SmallestRadius);
    line = GetNode().GetOrAdd<LineRenderer>();
    line->isClosed = true;
    line->inWorld = false;
    line->width = Width;
    line->points.clear();
    for (int i = 0; i < SegmentCount; i++) {
        const float angle = float(i) * 2 * std::numbers::pi_v<float> / SegmentCount;
        line->points.push_back(Vec3{std::cos(angle), 0, std::sin(angle)} * radius + Vec3{0, Height, 0});
    }
    for (SpriteRenderer* light : GetNode().GetAllInChildren<SpriteRenderer>()) light->size = Vec2{2, 2} * radius;
    SetProgress(0);
}

void TowerSpawnWarningVisual::SetProgress(float progress) {
    // Alpha swings between 0.4 and 0.9: progress 0.0625 is a quarter wave and gives 0.9, 0.1875
    // gives 0.4.
    const float alpha = 0.65f + 0.25f * std::sin(progress * std::numbers::pi_v<float> * 8);
    line->startColour = line->endColour = {1, 0.12f, 0.05f, alpha};
}
