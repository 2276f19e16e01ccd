// A way that foes walk up and down: a line through points, as wide as twice its radius.
#pragma once

#include "engine/object/Component.h"

class EnemyPatrolPath : public Component {
    COMPONENT(EnemyPatrolPath, Component, pathName, radius, points)
public:
    static constexpr int MaxRuntimeSamples = 12;

    float Radius() const { return radius; }
    int PointCount() const { return int(points.size()); }
    Vec3 GetPoint(int index) const { return points.at(size_t(index)); }      // local
    std::string DisplayName() const;
    bool IsValid() const;

    bool TryGetRandomPatrolPoint(Vec3& point) const;     // evenly spread along the line
    bool ContainsWorldPoint(Vec3 worldPoint) const;
    static float DistanceSquaredToSegmentXZ(Vec3 point, Vec3 start, Vec3 end);

    // Each is logged once a path.
    void ReportInvalidConfigurationOnce() const;
    void ReportSamplingFailureOnce() const;

private:
    std::string pathName = "巡逻路径";
    float radius = 1.5f;
    std::vector<Vec3> points;
    mutable bool hasReportedInvalidConfiguration = false, hasReportedSamplingFailure = false;
};
