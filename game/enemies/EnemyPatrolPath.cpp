/*
 * Draws random points in a strip around a line and tests whether a world point lies in that strip.
 * Lengths and distances ignore height. Both jobs start with IsValid and walk the segments in the
 * node's local space: the draw converts its result to world space, the test converts its input to
 * local. The two reports keep a flag each, so repeated failures don't flood the log.
 */
#include "game/enemies/EnemyPatrolPath.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/object/Node.h"

COMPONENT_TYPE(EnemyPatrolPath)

namespace {
constexpr float ShortestSegment = 0.001f;
float LengthXZ(Vec3 a, Vec3 b) { return (b - a).Flat().Length(); }
}

std::string EnemyPatrolPath::DisplayName() const {
    return pathName.find_first_not_of(" \t") == std::string::npos ? GetNode().name : pathName;
}

bool EnemyPatrolPath::IsValid() const {
    if (radius <= 0) return false;
    // One segment longer than the minimum is enough; shorter ones are passed over when drawing.
    for (size_t i = 1; i < points.size(); i++) if (LengthXZ(points[i - 1], points[i]) > ShortestSegment) return true;
    return false;
}

bool EnemyPatrolPath::TryGetRandomPatrolPoint(Vec3& point) const {
    if (!IsValid()) return false;
    float total = 0;
    for (size_t i = 1; i < points.size(); i++) total += LengthXZ(points[i - 1], points[i]);

    float target = Random().Unit() * total;
    for (size_t i = 1; i < points.size(); i++) {
        const float length = LengthXZ(points[i - 1], points[i]);
        // Skipped to keep the division below away from zero.
        if (length <= ShortestSegment) continue;
        // With segments of 4 and 6 and a target of 7, the first leaves 3, which is halfway along
        // the second.
        if (target > length) {
            target -= length;
            continue;
        }
        const Vec2 side = Random().InDisc() * radius;
        point = GetNode().World().Point(Lerp(points[i - 1], points[i], Clamp01(target / length)) + Vec3{side.x, 0, side.y});
        return true;
    }
    // Reached when skipped segments or rounding leave some of the target over.
    point = GetNode().World().Point(points.back());
    return true;
}

bool EnemyPatrolPath::ContainsWorldPoint(Vec3 worldPoint) const {
    if (!IsValid()) return false;
    const Vec3 local = GetNode().ToLocal(worldPoint);
    for (size_t i = 1; i < points.size(); i++)
        if (DistanceSquaredToSegmentXZ(local, points[i - 1], points[i]) <= radius * radius) return true;
    return false;
}

float EnemyPatrolPath::DistanceSquaredToSegmentXZ(Vec3 point, Vec3 start, Vec3 end) {
    const Vec3 along = (end - start).Flat(), from = (point - start).Flat();
    const float squared = along.LengthSquared();
    // Start and end nearly coincide, so the distance to the start stands for the whole segment.
    if (squared <= 0.000001f) return from.LengthSquared();
    // For a segment from (0,0) to (4,0) and the point (6,1), the share 24/16 is clamped to 1, so
    // the end is nearest and the result is 4 + 1 = 5.
    return (from - along * Clamp01(Dot(from, along) / squared)).LengthSquared();
}

void EnemyPatrolPath::ReportInvalidConfigurationOnce() const {
    if (hasReportedInvalidConfiguration || IsValid()) return;
    hasReportedInvalidConfiguration = true;
    Log::Warning("巡逻路径 '" + GetNode().name + "' 无效：至少需要两个不同位置的节点，且半径必须大于零。");
}

void EnemyPatrolPath::ReportSamplingFailureOnce() const {
    if (hasReportedSamplingFailure) return;
    hasReportedSamplingFailure = true;
    Log::Warning("巡逻路径 '" + GetNode().name + "' 没有找到可用的 NavMesh 目标点，本次巡逻已回退到生成区域随机点。");
}
