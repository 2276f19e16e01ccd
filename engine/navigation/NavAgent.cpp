/*
 * Connects the navigation components to NavigationWorld: each is added when enabled and removed
 * when disabled. An agent's calls look up its crowd state anew through StateOf; where there is
 * none the agent is off the mesh, and they return false or zero or do nothing.
 */
#include "engine/navigation/NavigationWorld.h"

COMPONENT_TYPE(NavGround)
COMPONENT_TYPE(NavObstacle)
COMPONENT_TYPE(NavAgent)

void NavGround::OnEnable() { NavigationWorld::Get().Add(*this); }
void NavGround::OnDisable() { NavigationWorld::Get().Remove(*this); }
void NavObstacle::OnEnable() { NavigationWorld::Get().Add(*this); }
void NavObstacle::OnDisable() { NavigationWorld::Get().Remove(*this); }

void NavAgent::OnEnable() { NavigationWorld::Get().Add(*this); }
void NavAgent::OnDisable() { NavigationWorld::Get().Remove(*this); }

static dtCrowdAgent* StateOf(const NavAgent& agent) { return NavigationWorld::Get().StateOf(const_cast<NavAgent&>(agent)); }

bool NavAgent::IsOnMesh() const { return StateOf(*this); }

bool NavAgent::SetDestination(Vec3 to) {
    if (!StateOf(*this)) return false;
    // A destination within 0.05 of the present target is the same one, so asking again every frame
    // doesn't start the way over. After a failed search HasPath is false, and the same place is
    // tried again.
    if (HasPath() && Distance(to, target) < 0.05f) return true;
    return NavigationWorld::Get().Go(*this, to);
}

void NavAgent::ResetPath() { if (StateOf(*this)) NavigationWorld::Get().ForgetWay(*this); }

bool NavAgent::HasPath() const {
    const dtCrowdAgent* state = StateOf(*this);
    return state && state->targetState != DT_CROWDAGENT_TARGET_NONE && state->targetState != DT_CROWDAGENT_TARGET_FAILED;
}

// Adds up the way along the corners that the crowd knows, which are only the next few. If the last
// isn't the end, a straight line to the target stands for the rest, so the result can be too
// short: corners after 3 and 4 more, with the target 10 beyond, give 17.
float NavAgent::RemainingDistance() const {
    if (!HasPath()) return 0;
    const dtCrowdAgent& state = *StateOf(*this);
    Vec3 at{state.npos[0], state.npos[1], state.npos[2]};
    float distance = 0;
    for (int i = 0; i < state.ncorners; i++) {
        const Vec3 corner{state.cornerVerts[i * 3], state.cornerVerts[i * 3 + 1], state.cornerVerts[i * 3 + 2]};
        distance += Distance(at, corner);
        at = corner;
    }
    // A partial way stops short of the target, so no line to it is added.
    const bool endsThere = state.ncorners > 0 && (state.partial || (state.cornerFlags[state.ncorners - 1] & DT_STRAIGHTPATH_END));
    return endsThere ? distance : distance + Distance(at, target);
}

void NavAgent::SetStopped(bool stopped) { isStopped = stopped; }

void NavAgent::Move(Vec3 by) {
    if (!StateOf(*this)) return;
    NavigationWorld::Get().Slide(*this, by);
    if (movesNode) NavigationWorld::Get().Give(*this, 0);
}

// Asks whether it is active and not for StateOf, so that an agent off the mesh can still be put
// onto it.
bool NavAgent::Warp(Vec3 to) { return IsActive() && NavigationWorld::Get().Warp(*this, to); }

Vec3 NavAgent::Velocity() const {
    const dtCrowdAgent* state = StateOf(*this);
    return state ? Vec3{state->vel[0], state->vel[1], state->vel[2]} : Vec3{};
}
