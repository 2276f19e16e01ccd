/*
 * Keeps a navigation mesh in step with the grounds and obstacles of the scenes, moves agents over
 * it with Detour's crowd, and answers questions about places and paths. Parts and agents are held
 * as bare pointers, so they must be removed before they die. Changed parts only mark their places;
 * the mesh is renewed when it is next asked for. A step follows moved parts, renews the mesh, then
 * prepares the agents, updates the crowd and hands the new places to the nodes. Move counts tell a
 * node moved from outside from one placed here.
 */
#include "engine/navigation/NavigationWorld.h"

#include "engine/base/Log.h"

namespace {
// The crowd reserves this many agents at once. When all are in use addAgent returns -1, which Put
// reports.
constexpr int MostAgents = 512;
constexpr float LargestRadius = 1.5f;
constexpr Vec3 Near{1, 2, 1};                            // how far from the mesh a place still means the mesh

Vec3 At(const float* p) { return {p[0], p[1], p[2]}; }
}

// Never destroyed: parts of scenes that are left at the end still say goodbye.
NavigationWorld& NavigationWorld::Get() {
    static NavigationWorld& world = *new NavigationWorld;
    return world;
}

NavigationWorld::NavigationWorld() : crowd(dtAllocCrowd(), dtFreeCrowd) {
    // The mesh is declared before the crowd, so it exists when the crowd takes this pointer. The
    // crowd keeps it for good.
    crowd->init(MostAgents, LargestRadius, &mesh.Mesh());
    // Set 0 is the one in use, since Put zeroes the params of new agents. It is copied, changed
    // and handed back, so the values not named here keep Detour's defaults.
    dtObstacleAvoidanceParams avoidance = *crowd->getObstacleAvoidanceParams(0);
    avoidance.velBias = 0.5f, avoidance.adaptiveDivs = 5, avoidance.adaptiveRings = 2, avoidance.adaptiveDepth = 1;
    crowd->setObstacleAvoidanceParams(0, &avoidance);
}

// ---------------------------------------------------------------------------------------------------- the mesh

void NavigationWorld::Add(const Component& part) {
    parts.push_back({&part, {}});
    hasNew = true;
}

void NavigationWorld::Remove(const Component& part) {
    const auto found = std::find_if(parts.begin(), parts.end(), [&](const Part& each) { return each.component == &part; });
    if (found == parts.end()) return;
    // A part that was never placed left nothing in the mesh. The last part then fills the gap, so
    // the order of parts is not kept.
    if (found->isPlaced) mesh.MarkChanged(found->place);
    *found = parts.back();
    parts.pop_back();
}

void NavigationWorld::Place(Part& part) {
    const Node& node = part.component->GetNode();
    const auto* obstacle = dynamic_cast<const NavObstacle*>(part.component);
    const Footprint place = obstacle ? Footprint::Of(node.World(), obstacle->centre, obstacle->size)
                                     : Footprint::Of(node.World(), {}, static_cast<const NavGround*>(part.component)->size.Flat());
    // Stored even when the footprint turns out the same, or FollowMoved would work it out again in
    // each later step.
    part.moves = node.Moves();
    if (part.isPlaced && place == part.place) return;
    // The old place must lose the part and the new one gain it, so both are marked.
    if (part.isPlaced) mesh.MarkChanged(part.place);
    mesh.MarkChanged(place);
    part.place = place;
    part.isPlaced = true;
}

NavMesh& NavigationWorld::Mesh() {
    // Parts that already have a place are not looked at again here; following them is left to
    // FollowMoved.
    if (std::exchange(hasNew, false)) for (Part& part : parts) if (!part.isPlaced) Place(part);
    if (!mesh.HasChanges()) return mesh;
    std::vector<WalkableGround> grounds;
    std::vector<Footprint> obstacles;
    for (const Part& part : parts) {
        if (const auto* ground = dynamic_cast<const NavGround*>(part.component)) grounds.push_back({part.place, ground->area});
        else obstacles.push_back(part.place);
    }
    mesh.Renew(grounds, obstacles);
    return mesh;
}

// Only when they stand still again: what grows or sinks would renew the mesh in every frame.
void NavigationWorld::FollowMoved() {
    for (Part& part : parts) {
        const uint32_t moves = part.component->GetNode().Moves();
        // Say a part was placed at count 4 and its node is now at 7. The first step stores 7 in
        // lastMoves and waits; if the next step finds 7 again, the node has come to rest and the
        // part is placed anew.
        if (!part.isPlaced || part.moves == moves || std::exchange(part.lastMoves, moves) != moves) continue;
        const auto* obstacle = dynamic_cast<const NavObstacle*>(part.component);
        // A fixed obstacle keeps the footprint it was first given. Grounds and other obstacles
        // follow their nodes.
        if (!obstacle || !obstacle->fixed) Place(part);
    }
}

// ---------------------------------------------------------------------------------------------------- agents

void NavigationWorld::Add(NavAgent& agent) {
    agents.push_back(&agent);
    agent.moves = 0;                                     // placed when first asked for: its scene may still be loading
}

void NavigationWorld::Remove(NavAgent& agent) {
    if (agent.handle >= 0) crowd->removeAgent(agent.handle);
    agent.handle = -1;
    std::erase(agents, &agent);
}

// Follows the node first if its count has changed, so this call may itself put the agent on the
// mesh or take it off. An agent that found no mesh tries again here only after its node has moved.
dtCrowdAgent* NavigationWorld::StateOf(NavAgent& agent) {
    if (!agent.IsActive()) return nullptr;
    if (agent.moves != agent.GetNode().Moves()) Take(agent);
    dtCrowdAgent* state = agent.handle < 0 ? nullptr : crowd->getEditableAgent(agent.handle);
    return state && state->state != DT_CROWDAGENT_STATE_INVALID ? state : nullptr;
}

// The position of a mask in the list is also the number of its filter in the crowd. Masks are
// never taken out, so numbers already given to agents stay valid. A seventeenth different mask
// throws.
int NavigationWorld::FilterIndex(uint32_t mask) {
    const auto known = std::find(masks.begin(), masks.end(), mask);
    if (known != masks.end()) return int(known - masks.begin());
    if (masks.size() == DT_CROWD_MAX_QUERY_FILTER_TYPE)
        throw InvalidOperation("[Navigation] agents have more than 16 different area masks.");
    *crowd->getEditableFilter(int(masks.size())) = FilterFor(mask);
    masks.push_back(mask);
    return int(masks.size()) - 1;
}

// Sets the agent down at the nearest allowed point, adding it to the crowd if needed. Without such
// a point it leaves the crowd, and its handle becomes -1.
bool NavigationWorld::Put(NavAgent& agent, Vec3 place, Vec3 reach) {
    Vec3 at;
    const dtPolyRef polygon = Mesh().Nearest(place, reach, agent.areaMask, at);
    if (!polygon) {
        if (agent.handle >= 0) crowd->removeAgent(agent.handle);
        agent.handle = -1;
        return false;
    }
    if (agent.handle < 0) {
        dtCrowdAgentParams params{};
        params.queryFilterType = uint8_t(FilterIndex(agent.areaMask));
        params.radius = agent.radius, params.height = agent.height;
        agent.handle = crowd->addAgent(&at.x, &params);
        if (agent.handle < 0) {
            Log::Error("[Navigation] there are too many agents.");
            return false;
        }
    }
    dtCrowdAgent& state = *crowd->getEditableAgent(agent.handle);
    // The reset corridor no longer leads to the target, so the way is asked for again from the new
    // place. An agent that was just added has no target yet.
    const bool hadWay = state.targetState != DT_CROWDAGENT_TARGET_NONE;
    state.corridor.reset(polygon, &at.x);
    state.boundary.reset();
    // Corners belong to the old corridor and would steer the agent wrongly. The walking state
    // brings back an agent that the crowd had given up as invalid.
    state.partial = false, state.ncorners = 0, state.state = DT_CROWDAGENT_STATE_WALKING;
    std::copy_n(&at.x, 3, state.npos);
    if (hadWay) Go(agent, agent.target);
    return true;
}

// The node was moved by somebody else: the agent follows.
void NavigationWorld::Take(NavAgent& agent) {
    const Vec3 place = agent.GetNode().Position();
    agent.moves = agent.GetNode().Moves();
    if (agent.handle < 0) return void(Put(agent, place, Near));
    dtCrowdAgent& state = *crowd->getEditableAgent(agent.handle);
    // Height is left out, since a node may stand a little above or below the mesh. A shift under
    // 0.001 is ignored, one of 0.3 slides along the mesh and keeps the corridor, and one of 2
    // starts afresh through Put.
    const float away = Distance(At(state.npos).XZ(), place.XZ());
    if (away < 1e-3f) return;
    if (away > 0.5f || state.state == DT_CROWDAGENT_STATE_INVALID) return void(Put(agent, place, Near));
    Slide(agent, place - At(state.npos));
}

void NavigationWorld::Slide(NavAgent& agent, Vec3 by) {
    dtCrowdAgent& state = *crowd->getEditableAgent(agent.handle);
    const Vec3 to = At(state.npos) + by;
    // The corridor moves along the surface and stops at its border, so the place copied back may
    // fall short of the wanted one. The agent must be in the crowd.
    state.corridor.movePosition(&to.x, &mesh.Query(), crowd->getFilter(state.params.queryFilterType));
    std::copy_n(state.corridor.getPos(), 3, state.npos);
}

bool NavigationWorld::Go(NavAgent& agent, Vec3 target) {
    Vec3 at;
    const dtPolyRef polygon = Mesh().Nearest(target, Near, agent.areaMask, at);
    if (!polygon) {
        // A target off the mesh also ends the way the agent had before.
        crowd->resetMoveTarget(agent.handle);
        return false;
    }
    // The point on the mesh is kept, not the one asked for; Put uses it to renew the way.
    agent.target = at;
    return crowd->requestMoveTarget(agent.handle, polygon, &at.x);
}

// Nothing happens when there is no mesh.
bool NavigationWorld::Warp(NavAgent& agent, Vec3 to) {
    Vec3 at;
    if (!Mesh().Nearest(to, Near, agent.areaMask, at)) return false;
    // Must come before Put, which would otherwise send the agent back on its old way.
    if (StateOf(agent)) ForgetWay(agent);
    agent.GetNode().SetPosition(at);
    return Put(agent, at, Near);
}

void NavigationWorld::ForgetWay(NavAgent& agent) { crowd->resetMoveTarget(agent.handle); }

void NavigationWorld::Prepare(NavAgent& agent) {
    dtCrowdAgent* found = StateOf(agent);
    if (!found) return;
    dtCrowdAgentParams& params = found->params;
    // An agent that doesn't go stays in the crowd with a top speed of 0, so the others still see
    // it.
    const bool goes = agent.movesNode && !agent.isStopped && agent.HasPath() && agent.RemainingDistance() > agent.stoppingDistance;
    params.radius = agent.radius, params.height = agent.height;
    params.maxSpeed = goes ? agent.speed : 0;
    params.maxAcceleration = agent.acceleration;
    // With a radius of 0.5 an agent looks 3.5 far while it goes and 1.5 while it stands.
    params.collisionQueryRange = agent.avoids ? agent.radius * (goes ? 7 : 3) : 0;       // who stands only looks who pushes him
    params.pathOptimizationRange = 12;
    params.updateFlags = 0;
    if (goes) params.updateFlags |= DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OPTIMIZE_VIS;
    if (goes && agent.avoids) params.updateFlags |= DT_CROWD_OBSTACLE_AVOIDANCE;
    params.queryFilterType = uint8_t(FilterIndex(agent.areaMask));
}

void NavigationWorld::Give(NavAgent& agent, float seconds) {
    if (agent.handle < 0 || !agent.movesNode) return;
    const dtCrowdAgent& state = *crowd->getAgent(agent.handle);
    if (state.state == DT_CROWDAGENT_STATE_INVALID) return;
    Node& node = agent.GetNode();
    const Vec3 place = At(state.npos), way = At(state.vel).Flat();
    // The node is left alone when the place is the same.
    if (place != node.Position()) node.SetPosition(place);
    if (state.params.maxSpeed > 0 && way.LengthSquared() > 0.1f) {
        constexpr float turning = 12;                    // a second; most of a turn is done in a sixth of one
        // The share turned depends on the time passed, so the turn looks alike at any frame rate:
        // about 0.18 in a sixtieth of a second, 0.86 in a sixth.
        node.SetRotation(Slerp(node.Rotation(), Quat::Look(way), 1 - std::exp(-turning * seconds)));
    }
    node.World();
    // Takes over the count after the changes made here, or StateOf would mistake them for a move
    // by somebody else.
    agent.moves = node.Moves();
}

void NavigationWorld::Step(float seconds) {
    FollowMoved();
    // Comes before the early return, so the mesh is renewed even without agents or while time
    // stands still.
    Mesh();
    if (agents.empty() || seconds <= 0) return;
    constexpr float longest = 0.1f;
    // Long frames are split to keep the crowd steady: 0.25 seconds become three steps of about
    // 0.083.
    const int steps = int(std::ceil(seconds / longest));
    for (int i = 0; i < steps; i++) {
        for (NavAgent* agent : agents) Prepare(*agent);
        crowd->update(seconds / float(steps), nullptr);
        for (NavAgent* agent : agents) Give(*agent, seconds / float(steps));
    }
}

// ---------------------------------------------------------------------------------------------------- questions

bool Navigation::Sample(Vec3 near, float maxDistance, uint32_t mask, Vec3& found) {
    Vec3 at;
    const Vec3 reach = Vec3::One() * maxDistance;
    // The reach is a box, whose corners lie farther away than maxDistance. With 2, a point 1.8 off
    // along both x and z is inside the box but 2.5 away, and is refused.
    if (!NavigationWorld::Get().Mesh().Nearest(near, reach, mask, at) || Distance(near, at) > maxDistance) return false;
    found = at;
    return true;
}

// Straight there, where a way over polygons would lead across the middle of their edges. A ray that runs along an edge gets
// lost, but not the one a finger beside it.
static bool IsWayFree(NavMesh& mesh, Vec3 from, Vec3 to, const dtQueryFilter& filter) {
    constexpr int most = 128;
    const Vec3 beside = Cross(Vec3::Up(), (to - from).Flat().Normalised()) * 0.02f;
    for (const float side : {0.f, 1.f, -1.f}) {
        const Vec3 start = from + beside * side, goal = to + beside * side;
        Vec3 onMesh;
        const dtPolyRef first = mesh.Nearest(start, {0.05f, 0.5f, 0.05f}, filter.getIncludeFlags(), onMesh);
        dtPolyRef polygons[most];
        float reached = 0, wall[3];
        int count = 0;
        if (first) mesh.Query().raycast(first, &onMesh.x, &goal.x, &filter, &reached, wall, polygons, &count, most);
        // Detour reports a huge number, not 1, when the ray meets no wall. A full list of polygons
        // may have been cut short, so it doesn't count as free.
        if (reached > 1 && count < most) return true;
    }
    return false;
}

bool Navigation::FindPath(Vec3 from, Vec3 to, uint32_t mask, NavPath& path) {
    constexpr int most = 256;
    path.status = NavPath::Invalid;
    path.corners.clear();
    NavMesh& mesh = NavigationWorld::Get().Mesh();
    Vec3 start, goal;
    const dtPolyRef first = mesh.Nearest(from, Near, mask, start), last = first ? mesh.Nearest(to, Near, mask, goal) : 0;
    if (!last) return false;
    const dtQueryFilter filter = FilterFor(mask);
    dtPolyRef polygons[most];
    int count = 0, corners = 0;
    if (IsWayFree(mesh, start, goal, filter)) {
        path.status = NavPath::Complete;
        path.corners = {start, goal};
        return true;
    }
    mesh.Query().findPath(first, last, &start.x, &goal.x, &filter, polygons, &count, most);
    if (count == 0) return false;
    // Detour returns the way to the nearest polygon it could reach when the goal is out of reach.
    // A way cut off at 256 polygons also ends elsewhere and so is partial.
    path.status = polygons[count - 1] == last ? NavPath::Complete : NavPath::Partial;
    if (path.status == NavPath::Partial) {
        const Vec3 wanted = goal;
        // The goal moves to the point of the last polygon nearest to the wanted one, as the
        // corners must end inside the polygons found.
        mesh.Query().closestPointOnPoly(polygons[count - 1], &wanted.x, &goal.x, nullptr);
    }
    // Detour writes the corners straight into the vector as floats, so it needs its full size
    // first and is trimmed afterwards.
    path.corners.resize(most);
    mesh.Query().findStraightPath(&start.x, &goal.x, polygons, count, &path.corners[0].x, nullptr, nullptr, &corners, most);
    path.corners.resize(corners);
    return true;
}

void Navigation::Rebuild() { NavigationWorld::Get().Mesh(); }
void Navigation::Step(float seconds) { NavigationWorld::Get().Step(seconds); }
