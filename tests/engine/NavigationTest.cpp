/*
 * Builds a small map from ground and obstacle components and asks it for points, paths and walking
 * agents. Nothing here builds the map by hand, apart from one Rebuild: queries and frames pick up
 * the components that exist. Each test makes its own Land, and time passes only through
 * Frame::Run, so distances can be worked out from speed and seconds.
 */
#include "engine/Frame.h"
#include "engine/navigation/Navigation.h"

#include <gtest/gtest.h>

namespace {
// The size is the full extent around the middle, so 60 reaches 30 to each side.
void AddGround(Vec3 at, Vec3 size, int area) {
    Node& node = Node::Create("ground");
    node.SetPosition(at);
    NavGround& ground = node.Add<NavGround>();
    ground.size = size, ground.area = area;
}

// Two lands with a gate between them, and a house in the first.
struct Land {
    // The first land covers x from -30 to 30 and the second, of area 1, from 34 to 94. The strip
    // between them runs from 29 to 35 and overlaps both. The fence at x = 32 is 12 deep and the
    // strip only 8, so it closes the way completely. It is kept as a member so that tests can open
    // it.
    Node& fence = Node::Create("fence");
    Land() {
        AddGround({0, 0, 0}, {60, 0, 60}, 0);
        AddGround({64, 0, 0}, {60, 0, 60}, 1);
        AddGround({32, 0, 0}, {6, 0, 8}, 0);
        Node& house = Node::Create("house");
        house.SetPose({0, 0, 0}, Quat::FromDegrees({0, 30, 0}));
        house.Add<NavObstacle>().size = {8, 3, 8};
        fence.SetPosition({32, 0, 0});
        fence.Add<NavObstacle>().size = {1, 3, 12};
    }
};

NavAgent& MakeAgent(Vec3 at) {
    Node& node = Node::Create("agent");
    node.SetPosition(at);
    return node.Add<NavAgent>();
}

// Runs whole frames of a ninetieth of a second, so Pass(1) is 90 steps.
void Pass(float seconds) { for (int i = 0; i < int(seconds * 90); i++) Frame::Run(1 / 90.f); }
}

TEST(Navigation, SamplesByAreaAndDistance) {
    Land land;
    Vec3 at;
    // 0.2 above the ground is within the reach of 0.3, and the point found lies on the ground
    // itself; from 0.4 it is out of reach.
    EXPECT_TRUE(Navigation::Sample({10, 0.2f, 10}, 0.3f, Areas::All, at));
    EXPECT_LT(Distance(at, {10, 0, 10}), 1e-3f);
    EXPECT_FALSE(Navigation::Sample({10, 0.4f, 10}, 0.3f, Areas::All, at));
    // Area 1 begins at x = 34, far more than 1 away.
    EXPECT_FALSE(Navigation::Sample({10, 0, 10}, 1, Areas::Area(1), at));
    EXPECT_TRUE(Navigation::Sample({60, 0, 10}, 1, Areas::Area(1), at));
    EXPECT_FALSE(Navigation::Sample({0, 0, 0}, 1, Areas::All, at));          // in the house
    EXPECT_FALSE(Navigation::Sample({10000, 0, 0}, 1, Areas::All, at));
}

TEST(Navigation, FindsWaysAroundHousesAndThroughOpenGates) {
    Land land;
    NavPath path;
    EXPECT_TRUE(Navigation::FindPath({-20, 0, 0}, {20, 0, 0}, Areas::All, path));
    EXPECT_EQ(path.status, NavPath::Complete);
    // The house stands across the straight line, so there must be at least one corner between
    // start and end.
    EXPECT_GE(path.corners.size(), 3u);
    EXPECT_LT(Distance(path.corners.front(), {-20, 0, 0}), 0.01f);
    EXPECT_LT(Distance(path.corners.back(), {20, 0, 0}), 0.01f);

    EXPECT_TRUE(Navigation::FindPath({20, 0, 0}, {60, 0, 0}, Areas::All, path));
    // With the gate shut there is still a path, but only part of the way. The call returns true
    // all the same, so callers have to look at the status.
    EXPECT_EQ(path.status, NavPath::Partial);
    land.fence.Get<NavObstacle>()->SetEnabled(false);
    EXPECT_TRUE(Navigation::FindPath({20, 0, 0}, {60, 0, 0}, Areas::All, path));
    EXPECT_EQ(path.status, NavPath::Complete);
    land.fence.Get<NavObstacle>()->SetEnabled(true);
    // Builds the map with the fence closed again, so that the next path can only be complete if
    // moving the fence is noticed.
    Navigation::Rebuild();
    land.fence.SetPosition({32, 0, 40});                 // carried away
    // The move is picked up while frames run, not by the query itself.
    for (int i = 0; i < 3; i++) Frame::Run(0.01f);
    EXPECT_TRUE(Navigation::FindPath({20, 0, 0}, {60, 0, 0}, Areas::All, path));
    EXPECT_EQ(path.status, NavPath::Complete);
    // The goal lies in area 1, which this mask leaves out, so there is no path at all, not even a
    // partial one.
    EXPECT_FALSE(Navigation::FindPath({20, 0, 0}, {60, 0, 0}, Areas::Area(0), path));
    EXPECT_FALSE(Navigation::FindPath({20, 0, 0}, {10000, 0, 0}, Areas::All, path));
}

TEST(Navigation, AgentsWalkTurnAndKeepApart) {
    Land land;
    std::vector<NavAgent*> agents;
    for (int i = 0; i < 6; i++) agents.push_back(&MakeAgent({-20, 0, float(i)}));
    for (NavAgent* agent : agents) EXPECT_TRUE(agent->SetDestination({20, 0, 0}));
    Pass(1);
    EXPECT_NEAR(agents[0]->Velocity().Length(), 3.5f, 0.5f);
    EXPECT_GT(agents[0]->GetNode().Forward().x, 0.7f);
    EXPECT_NEAR(agents[0]->GetNode().Position().y, 0, 1e-3f);
    // 16 seconds at about 3.5 make 56 units, enough for the 40 to the goal and the way around the
    // house.
    Pass(15);
    for (NavAgent* agent : agents) {
        // Six agents share one goal and cannot all stand on it, hence the wide margin.
        EXPECT_LT(Distance(agent->GetNode().Position(), {20, 0, 0}), 2.5f);
        for (NavAgent* other : agents)
            EXPECT_TRUE(other == agent || Distance(agent->GetNode().Position(), other->GetNode().Position()) > 0.6f);
    }
}

TEST(Navigation, AgentsArriveStopAndTakeAbsurdOrders) {
    Land land;
    NavAgent& agent = MakeAgent({-20, 0, 10});
    Node& node = agent.GetNode();
    EXPECT_FALSE(agent.SetDestination({10000, 0, 0}));
    EXPECT_FALSE(agent.HasPath());
    agent.SetDestination({-16, 0, 10});
    // Four units take a little over a second at this speed, so the agent has long arrived.
    Pass(3);
    EXPECT_LE(agent.RemainingDistance(), 0.11f);
    EXPECT_LT(Distance(node.Position(), {-16, 0, 10}), 0.15f);
    agent.SetDestination({-10, 0, 10});
    // A stopped agent takes the new goal but stays where it is.
    agent.SetStopped(true);
    Pass(1);
    EXPECT_LT(Distance(node.Position(), {-16, 0, 10}), 0.15f);
    agent.SetStopped(false);

    node.SetPosition({-20, 0, 20});                      // warps it; it goes on from there
    Pass(1);
    // The goal at (-10, 10) is still 14 away after the warp, so one second of walking covers
    // between 2 and 4 units.
    EXPECT_LT(Distance(node.Position(), {-20, 0, 20}), 4);
    EXPECT_GT(Distance(node.Position(), {-20, 0, 20}), 2);
    EXPECT_TRUE(agent.Warp({-28, 0, 0}));
    // From x = -28 this would end at -33, outside the edge at -30. The part across the edge is cut
    // off about half a unit before it, and the 3 along z are kept in full.
    agent.Move({-5, 0, 3});                              // slides along the edge of the land
    EXPECT_NEAR(node.Position().x, -29.5f, 0.3f);
    EXPECT_NEAR(node.Position().z, 3, 0.1f);
    // A warp to nowhere is refused and leaves the agent where it was.
    EXPECT_FALSE(agent.Warp({500, 0, 0}));
    EXPECT_TRUE(agent.IsOnMesh());

    node.SetPosition({500, 0, 0});
    EXPECT_FALSE(agent.IsOnMesh());
    // Away from the ground these orders do nothing, and the node stays at 500.
    agent.Move({1, 0, 0});
    agent.ResetPath();
    EXPECT_FALSE(agent.SetDestination({0, 0, 10}));
    EXPECT_EQ(node.Position().x, 500);
    // Once its node is back on the ground, the agent takes orders again without being made anew.
    node.SetPosition({-10, 0, 10});
    EXPECT_TRUE(agent.SetDestination({-10, 0, 20}));
    node.SetActive(false);
    node.SetActive(true);
    EXPECT_TRUE(agent.IsOnMesh());
}
