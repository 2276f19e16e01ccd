// The walkable mesh, in square tiles. What changes renews only the tiles below it.
#pragma once

#include "engine/base/Maths.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <array>
#include <memory>
#include <set>
#include <vector>

// The four lower corners of a box on the map, and its height.
struct Footprint {
    std::array<Vec3, 4> corners;
    float low = 0, high = 0;

    static Footprint Of(const Affine& at, Vec3 centre, Vec3 size);
    bool operator==(const Footprint&) const = default;
    bool Touches(const float* low, const float* high) const;                 // across; arrays of x, y, z
};

struct WalkableGround { Footprint place; int area; };

class NavMesh {
public:
    static constexpr float TileSize = 32, AgentRadius = 0.4f, AgentHeight = 1.6f, Climb = 0.4f;

    NavMesh();
    void MarkChanged(const Footprint& place);
    bool HasChanges() const { return !changed.empty(); }
    void Renew(const std::vector<WalkableGround>& grounds, const std::vector<Footprint>& obstacles);

    dtNavMesh& Mesh() { return *mesh; }
    dtNavMeshQuery& Query() { return *query; }
    // The nearest point of the mesh within a box of that half size; 0 when there is none.
    dtPolyRef Nearest(Vec3 at, Vec3 reach, uint32_t mask, Vec3& found) const;

private:
    void BuildTile(int x, int z, const std::vector<WalkableGround>& grounds, const std::vector<Footprint>& obstacles);

    std::unique_ptr<dtNavMesh, void (*)(dtNavMesh*)> mesh;
    std::unique_ptr<dtNavMeshQuery, void (*)(dtNavMeshQuery*)> query;
    std::set<std::pair<int, int>> changed;
};

dtQueryFilter FilterFor(uint32_t mask);
