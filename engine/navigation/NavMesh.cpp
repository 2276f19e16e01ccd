/*
 * Builds the walkable mesh with Recast and keeps it in Detour, tile by tile. MarkChanged notes the
 * tiles that a ground or obstacle can affect, and Renew rebuilds just those from the full lists.
 * BuildTile turns grounds into height cells, cuts out obstacles, shrinks the edges by the agent's
 * radius and makes polygons of what is left. Nearest sees a change only after Renew.
 */
#include "engine/navigation/NavMesh.h"

#include "engine/base/Errors.h"
#include "engine/base/Geometry.h"
#include "engine/navigation/Navigation.h"

#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

namespace {
constexpr float Cell = 0.25f, CellHeight = 0.05f;
constexpr int TileCells = int(NavMesh::TileSize / Cell);
// The radius of 0.4 is 1.6 cells, rounded up to 2. The border of 5 cells is 1.25 units.
constexpr int RadiusCells = 2, Border = RadiusCells + 3;
// Detour packs tile, polygon and a salt of at least 10 bits into one reference. With 32 bits, 8 +
// 14 leave exactly 10, so raising either number makes init fail.
constexpr int MostTiles = 256, MostPolygons = 1 << 14;
constexpr int MostCorners = 6;

// Frees Recast's objects with their own functions, also when Check throws halfway through a tile.
template <class T, void (*Free)(T*)>
struct Freed { void operator()(T* object) const { Free(object); } };
template <class T, void (*Free)(T*)>
using Owned = std::unique_ptr<T, Freed<T, Free>>;

void Check(bool done, const char* step) { if (!done) throw InvalidOperation(std::string("[Navigation] can't build the mesh: ") + step); }

// Ground without an area is 1, area i is i + 2; 0 is nothing at all.
uint8_t CodeOf(int area) { return uint8_t(area < 0 ? 1 : area + 2); }
// Turns the code back into the bit that masks use: area 3 has code 5 and bit 64.
uint16_t BitOf(uint8_t code) { return uint16_t(code == 1 ? Areas::Walkable : Areas::Area(code - 2)); }

// Rounds down, so that -1 lies in tile -1; cutting off the fraction would put it in tile 0.
int TileOf(float at) { return int(std::floor(at / NavMesh::TileSize)); }
}

dtQueryFilter FilterFor(uint32_t mask) {
    dtQueryFilter filter;
    // A polygon passes when its flags share a bit with the mask. Flags have 16 bits, enough for
    // area 7 at 1024.
    filter.setIncludeFlags(uint16_t(mask));
    return filter;
}

Footprint Footprint::Of(const Affine& at, Vec3 centre, Vec3 size) {
    const Vec3 half = size * 0.5f;
    Footprint place;
    // In order around the box, as the triangles and the obstacle's outline in BuildTile need them.
    const Vec3 signs[] = {{-1, -1, -1}, {-1, -1, 1}, {1, -1, 1}, {1, -1, -1}};
    for (int i = 0; i < 4; i++) place.corners[i] = at.Point(centre + half * signs[i]);
    // Two opposite corners give the height, which holds for a box that turns only about the
    // upright axis. A negative scale can swap them.
    place.low = place.corners[0].y;
    place.high = at.Point(centre + half).y;
    if (place.low > place.high) std::swap(place.low, place.high);
    return place;
}

static Box3 Bounds(const Footprint& place) {
    Box3 box = NoBox;
    for (const Vec3 corner : place.corners) Grow(box, corner);
    return box;
}

bool Footprint::Touches(const float* otherLow, const float* otherHigh) const {
    // Compares upright rectangles, so a turned box may count as touching where it doesn't; that
    // costs time but cuts nothing wrong.
    const auto [low, high] = Bounds(*this);
    return low.x <= otherHigh[0] && high.x >= otherLow[0] && low.z <= otherHigh[2] && high.z >= otherLow[2];
}

NavMesh::NavMesh() : mesh(dtAllocNavMesh(), dtFreeNavMesh), query(dtAllocNavMeshQuery(), dtFreeNavMeshQuery) {
    dtNavMeshParams params{};
    params.tileWidth = params.tileHeight = TileSize;
    params.maxTiles = MostTiles;
    params.maxPolys = MostPolygons;
    Check(dtStatusSucceed(mesh->init(&params)) && dtStatusSucceed(query->init(mesh.get(), 2048)), "no memory");
}

// A thing that moves needs its old and its new place marked, or the old tile keeps its trace. A
// box from x 30 to 31 marks tiles 0 and 1, as 31 + 1.25 is past 32.
void NavMesh::MarkChanged(const Footprint& place) {
    constexpr float reach = Border * Cell;               // a tile looks this far over its edge
    const auto [low, high] = Bounds(place);
    for (int x = TileOf(low.x - reach); x <= TileOf(high.x + reach); x++)
        for (int z = TileOf(low.z - reach); z <= TileOf(high.z + reach); z++) changed.insert({x, z});
}

void NavMesh::Renew(const std::vector<WalkableGround>& grounds, const std::vector<Footprint>& obstacles) {
    for (const auto& [x, z] : std::exchange(changed, {})) BuildTile(x, z, grounds, obstacles);
}

void NavMesh::BuildTile(int tileX, int tileZ, const std::vector<WalkableGround>& grounds, const std::vector<Footprint>& obstacles) {
    // The old tile goes first, as Detour holds one at each place. If no ground or polygon is left
    // below, the place stays empty.
    if (const dtTileRef old = mesh->getTileRefAt(tileX, tileZ, 0)) mesh->removeTile(old, nullptr, nullptr);

    constexpr float margin = Border * Cell;
    // The tile is built with a margin of its neighbours' ground, so that its edge isn't taken for
    // the end of the ground and shrunk. Tile 1 covers 32 to 64 but reads 30.75 to 65.25.
    float low[3] = {tileX * TileSize - margin, 0, tileZ * TileSize - margin};
    float high[3] = {low[0] + TileSize + 2 * margin, 0, low[2] + TileSize + 2 * margin};
    std::vector<const WalkableGround*> here;
    for (const WalkableGround& ground : grounds) {
        if (!ground.place.Touches(low, high)) continue;
        // Heights start from the first ground found, not from 0, so that the grid is no taller
        // than needed.
        if (here.empty()) low[1] = high[1] = ground.place.corners[0].y;
        for (const Vec3 corner : ground.place.corners) {
            low[1] = std::min(low[1], corner.y);
            high[1] = std::max(high[1], corner.y);
        }
        here.push_back(&ground);
    }
    if (here.empty()) return;
    low[1] -= CellHeight / 2;                            // level ground lies in the middle of a cell, whatever the rounding
    high[1] += CellHeight + AgentHeight;

    rcContext context(false);
    constexpr int cells = TileCells + 2 * Border;
    const Owned<rcHeightfield, rcFreeHeightField> solid(rcAllocHeightfield());
    Check(rcCreateHeightfield(&context, *solid, cells, cells, low, high, Cell, CellHeight), "heights");
    for (const WalkableGround* ground : here) {
        const int triangles[] = {0, 1, 2, 0, 2, 3};
        // The codes are given directly, so no slope is tested. Where grounds overlap at one height
        // Recast keeps the larger code, so an area wins over plain ground.
        const uint8_t codes[] = {CodeOf(ground->area), CodeOf(ground->area)};
        Check(rcRasterizeTriangles(&context, &ground->place.corners[0].x, 4, triangles, codes, 2, *solid), "ground");
    }

    // In cells: 32 of headroom and steps of up to 8.
    constexpr int height = int(AgentHeight / CellHeight), climb = int(Climb / CellHeight);
    const Owned<rcCompactHeightfield, rcFreeCompactHeightfield> open(rcAllocCompactHeightfield());
    Check(rcBuildCompactHeightfield(&context, height, climb, *solid, *open), "open ground");
    for (const Footprint& obstacle : obstacles) {
        if (!obstacle.Touches(low, high)) continue;
        const float* corners = &obstacle.corners[0].x;
        // Marks ground instead of adding the box, so its top doesn't become walkable. Ground less
        // than an agent's height below it is closed too: a box from 2 to 3 closes 0.4 to 3.4.
        rcMarkConvexPolyArea(&context, corners, 4, obstacle.low - AgentHeight, obstacle.high + Climb, RC_NULL_AREA, *open);
    }
    // Has to follow the obstacles, so that agents keep their radius from those as well as from the
    // outer edges.
    Check(rcErodeWalkableArea(&context, RadiusCells, *open), "edges");
    Check(rcBuildDistanceField(&context, *open), "distances");
    // Regions under 16 cells, 1 square unit, are dropped unless they reach the tile's border;
    // those under 400 are merged where possible.
    Check(rcBuildRegions(&context, *open, Border, 16, 400), "regions");

    const Owned<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
    Check(rcBuildContours(&context, *open, 1.0f, int(12 / Cell), *contours), "outlines");
    const Owned<rcPolyMesh, rcFreePolyMesh> polygons(rcAllocPolyMesh());
    Check(rcBuildPolyMesh(&context, *contours, MostCorners, *polygons), "polygons");
    if (polygons->npolys == 0) return;
    // Recast leaves the flags at 0, which no filter would let through.
    for (int i = 0; i < polygons->npolys; i++) polygons->flags[i] = BitOf(polygons->areas[i]);

    dtNavMeshCreateParams params{};
    params.verts = polygons->verts, params.vertCount = polygons->nverts;
    params.polys = polygons->polys, params.polyFlags = polygons->flags, params.polyAreas = polygons->areas;
    params.polyCount = polygons->npolys, params.nvp = polygons->nvp;
    params.tileX = tileX, params.tileY = tileZ;
    for (int i = 0; i < 3; i++) {
        params.bmin[i] = polygons->bmin[i];
        params.bmax[i] = polygons->bmax[i];
    }
    // Level ground at 0 has low at -0.025 and fills the cell up to 0.025; lowering the mesh by
    // half a cell brings it back to 0.
    params.bmin[1] -= CellHeight / 2;                    // from the top of the cell down to the ground
    params.walkableHeight = AgentHeight, params.walkableRadius = AgentRadius, params.walkableClimb = Climb;
    params.cs = Cell, params.ch = CellHeight;
    params.buildBvTree = true;
    uint8_t* data = nullptr;
    int size = 0;
    Check(dtCreateNavMeshData(&params, &data, &size), "data");
    // Once added, the mesh owns the data and frees it with the tile. On failure it is still ours,
    // so it is freed before Check throws.
    if (dtStatusFailed(mesh->addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr))) {
        dtFree(data);
        Check(false, "the map is too large");
    }
}

dtPolyRef NavMesh::Nearest(Vec3 at, Vec3 reach, uint32_t mask, Vec3& found) const {
    const dtQueryFilter filter = FilterFor(mask);
    dtPolyRef polygon = 0;
    float point[3];
    query->findNearestPoly(&at.x, &reach.x, &filter, &polygon, point);
    // Without a polygon, found keeps what the caller had in it.
    if (polygon) found = {point[0], point[1], point[2]};
    return polygon;
}
