// Where units can walk. Ground belongs to one of eight areas; masks pick areas by bits.
#pragma once

#include "engine/object/Node.h"

#include <vector>

namespace Areas {
constexpr uint32_t Walkable = 1, NotWalkable = 2, All = ~0u;
constexpr uint32_t Area(int index) { return 8u << index; }                   // 0 to 7: bits 8, 16 ... 1024
}

struct NavPath {
    enum Status { Invalid, Partial, Complete } status = Invalid;
    std::vector<Vec3> corners;                           // the first is the start
};

// Ground that can be walked on, at the height of its node, which is its middle.
class NavGround : public Component {
    COMPONENT(NavGround, Component, size, area)
public:
    Vec3 size{10, 0, 10};
    int area = -1;                                       // -1: walkable without an area, else 0 to 7
    void OnEnable() override;
    void OnDisable() override;
};

// A box that nobody walks through while it is enabled. One that isn't `fixed` may also be moved.
class NavObstacle : public Component {
    COMPONENT(NavObstacle, Component, centre, size, fixed)
public:
    Vec3 centre, size{1, 1, 1};
    bool fixed = false;
    void OnEnable() override;
    void OnDisable() override;
};

// Moves its node over the mesh and turns it along its way. Writing the node's position warps it. Off the mesh its calls do nothing.
class NavAgent : public Component {
    COMPONENT(NavAgent, Component, radius, height, speed, acceleration, stoppingDistance, areaMask, movesNode, avoids)
public:
    float radius = 0.4f, height = 1.6f, speed = 3.5f, acceleration = 60, stoppingDistance = 0.1f;
    uint32_t areaMask = Areas::All;
    bool movesNode = true;                               // false: something else moves it; others still keep out of its way
    bool avoids = true;                                  // keeps out of others' way

    bool IsOnMesh() const;
    bool SetDestination(Vec3 target);
    void ResetPath();
    bool HasPath() const;
    float RemainingDistance() const;
    void SetStopped(bool isStopped);
    void Move(Vec3 by);                                  // along the mesh, sliding at its edge
    bool Warp(Vec3 to);
    Vec3 Velocity() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class NavigationWorld;
    int handle = -1;                                     // in the crowd; -1 off the mesh
    bool isStopped = false;
    Vec3 target;
    uint32_t moves = 0;                                  // of its node, when it was last looked at
};

namespace Navigation {
bool Sample(Vec3 near, float maxDistance, uint32_t mask, Vec3& found);       // the nearest point, by 3D distance
bool FindPath(Vec3 from, Vec3 to, uint32_t mask, NavPath& path);             // false when there is none at all
void Rebuild();                                          // at once, where grounds or obstacles came or went; otherwise when next asked
void Step(float seconds);                                // once a frame: moves agents
}
