// The pieces of the map as they are walked on.
#include "engine/navigation/Navigation.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/physics/Physics.h"
#include "engine/resources/Files.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/EnemySpawnArea.h"
#include "game/world/scenery/BaseHouse.h"
#include "game/world/village/Unlock.h"
#include "tests/core/CoreTest.h"

#include <set>

// Puts the ground and the six zones into the current scene, so that the tests walk on the real
// pieces without the rest of the game.
class MapTest : public CoreTest {
protected:
    MapTest() {
        for (const char* piece : {"terrain", "zone-01", "zone-02", "zone-03", "zone-04", "zone-05", "zone-06"})
            Instantiate(*Template::Load("maps/" + std::string(piece)));
    }
    // Only parsed, not put into the scene: its prototype serves to read where things stand, and
    // nothing in it takes up room on the map.
    const TemplateRef scene = Template::Parse(*Files::Read("scenes/Play.tree"), "Play");
};

// Adds up the straight pieces between corners. A path with fewer than two corners has length 0.
static float Length(const NavPath& path) {
    float length = 0;
    for (size_t i = 1; i < path.corners.size(); i++) length += Distance(path.corners[i - 1], path.corners[i]);
    return length;
}

TEST_F(MapTest, EveryCircleBuildingAndHouseCanBeWalkedTo) {
    const Vec3 start{0, 0, -12};
    std::vector<Node*> places;
    for (EnemySpawnArea* each : scene->Prototype().GetAllInChildren<EnemySpawnArea>()) places.push_back(&each->GetNode());
    for (Unlock* each : scene->Prototype().GetAllInChildren<Unlock>()) places.push_back(&each->GetNode());
    // Houses come with the pieces of the map, so they are sought in the live scene, unlike the
    // circles and buildings above.
    for (const auto& root : Scenes::Current().roots)
        for (BaseHouse* each : root->GetAllInChildren<BaseHouse>()) places.push_back(&each->GetNode());
    for (const Node* place : places) {
        NavPath path;
        const Vec3 to = place->Position();
        ASSERT_TRUE(Navigation::FindPath(start, to, Areas::All, path)) << place->name;
        // A path can be found and yet end short of its goal, so its status and its last corner are
        // checked as well.
        EXPECT_EQ(path.status, NavPath::Complete) << place->name << " at " << to.x << ", " << to.z;
        const float near = place->Get<BaseHouse>() ? 1.2f : 0.5f;            // a table may stand in the middle of the room
        EXPECT_LT(Distance(path.corners.back().XZ(), to.XZ()), near) << place->name;
        // The share allows for bends, and the fixed 12 helps places close by: one 40 metres away
        // may take 2.2 * 40 + 12 = 100 metres.
        EXPECT_LT(Length(path), 2.2f * Distance(start, to) + 12) << place->name << ": a long way round";
    }
}

TEST_F(MapTest, GatesAreSeamless) {
    for (const Vec3 gate : {Vec3{34, 0, 0}, Vec3{-34, 0, 0}, Vec3{18, 0, 32}, Vec3{-18, 0, 32}, Vec3{16, 0, 92}, Vec3{-16, 0, 92}}) {
        // The gates at 34 to either side are passed along x, outwards; the other four along z.
        const Vec3 way = std::abs(gate.x) > 20 ? Vec3{gate.x > 0 ? 1.f : -1.f, 0, 0} : Vec3{0, 0, 1};
        // Starts from 5 metres before the gate to almost 5 behind it, with the goal at 6, so there
        // is always at least a metre left to walk. A gap in the mesh would show as a first corner
        // pushed aside or as a detour from the straight line.
        for (float at = -5; at < 5; at += 0.1f) {
            NavPath path;
            const Vec3 from = gate + way * at, to = gate + way * 6;
            ASSERT_TRUE(Navigation::FindPath(from, to, Areas::All, path));
            EXPECT_LT(Distance(path.corners.front(), from), 0.15f) << gate.x << ", " << gate.z << " at " << at;
            EXPECT_NEAR(Length(path), Distance(from, to), 0.3f) << gate.x << ", " << gate.z << " at " << at;
        }
    }
}

// Wherever he can squeeze himself in, the way out begins: a pocket of its own in the mesh would hold whoever is steered along it.
// In a room foes must also get near enough for a blow.
TEST_F(MapTest, TheHeroFindsBackFromEverywhereAndNobodyHidesInARoom) {
    constexpr float step = 0.2f, body = 0.4f, room = 2, blow = 0.8f;
    constexpr int every = 4, back = 20;                  // outdoors such cells are asked for; to so many steps before
    // Gathers the layers the player collides with, so that the flood is stopped by the same things
    // as he is.
    uint32_t solid = 0;
    for (int layer = 0; layer < 32; layer++) if (Physics::DoLayersTouch(Layers::Find("Player"), layer)) solid |= Layers::Bit(layer);
    struct Cell { int x, z; size_t from; };
    // Cell -60 is at -60 * 0.2 = -12 metres. The first cell names itself as the one it came from,
    // so going back from it ends there and needs no special case.
    std::vector<Cell> reached{{0, -60, 0}};
    std::set<std::pair<int, int>> seen;
    const auto place = [](const Cell& cell) { return Vec3{float(cell.x) * step, 0, float(cell.z) * step}; };
    for (size_t next = 0; next < reached.size(); next++) {
        // Copied out and not referenced, because push_back below may move the whole vector. For
        // the same reason the loop counts by index.
        const auto [x, z, from] = reached[next];
        for (const Cell cell : {Cell{x - 1, z, next}, {x + 1, z, next}, {x, z - 1, next}, {x, z + 1, next}}) {
            std::array<Collider*, 1> hit;
            const Vec3 foot = place(cell) + Vec3{0, body, 0};
            // A cell is marked as seen whether it is free or not, so physics is asked once for
            // each. The capsule's ends lie at 0.4 and 1.3 metres, which with the radius of 0.4
            // makes a body from the ground up to 1.7.
            if (seen.emplace(cell.x, cell.z).second && Physics::OverlapCapsule(foot, foot + Vec3{0, 0.9f, 0}, body, solid, false, hit) == 0)
                reached.push_back(cell);
        }
    }
    EXPECT_GT(reached.size(), 300000u) << "a land is closed off";
    const std::vector<BaseHouse*> houses = Scenes::FindAll<BaseHouse>();
    for (const Cell& cell : reached) {
        const Vec3 hero = place(cell);
        const auto isNear = [&](const BaseHouse* house) { return Distance(house->GetNode().Position(), hero) < room; };
        const bool isInRoom = std::ranges::any_of(houses, isNear);
        // Outdoors one cell in 16 is enough, a grid of 0.8 metres; within 2 metres of a house's
        // position none is left out.
        if (!isInRoom && (cell.x % every || cell.z % every)) continue;
        const Cell* before = &cell;
        // Twenty steps of 0.2 metres are at most 4 metres of walking. The goal is thus close by
        // and known to be reachable on foot, which keeps the searches short and points to the spot
        // that fails.
        for (int i = 0; i < back; i++) before = &reached[before->from];
        NavPath path;
        const bool hasWay = Navigation::FindPath(hero, place(*before), Areas::All, path) && path.status == NavPath::Complete;
        // In a room the path must also begin within 0.8 metres of him, since that is as near as a
        // foe on the mesh could come.
        EXPECT_TRUE(hasWay && (!isInRoom || Distance(path.corners.front(), hero) < blow)) << hero.x << ", " << hero.z;
    }
}
