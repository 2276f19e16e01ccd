// The engine against the same work by the bare library or a plain loop. Compare the lines of one name: "ours" and "bare".
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Node.h"
#include "engine/physics/Physics.h"
#include "engine/time/Routine.h"
#include "engine/time/RoutineState.h"
#include "engine/time/Time.h"
#include "engine/time/Tween.h"

#include <recastnavigation/DetourCrowd.h>

#include <benchmark/benchmark.h>
#include <btBulletCollisionCommon.h>

namespace {
constexpr float Step = 1 / 90.f;

// Each benchmark makes its nodes below this root, so one call removes them and the next benchmark
// does not carry them along.
struct Trees {                                           // all in one, gone at the end
    Node& root = Node::Create("root");
    ~Trees() { DestroyNow(root); }
};

// Middles stand two units apart in rows of 20, and each number runs round its own on a circle of
// radius 1, i radians ahead. Number 45 at time 0 has its middle at {10, 0, 4} and stands near
// {10.85, 0, 4.53}.
Vec3 Circling(int i, float time) {
    return {float(i % 20) * 2 + std::sin(time + float(i)), 0, float(i / 20) * 2 + std::cos(time + float(i))};
}
}

// ---------------------------------------------------------------------------------------------------- 10,000 nodes, 2,000 are parents

static void NodesOurs(benchmark::State& state) {
    Trees trees;
    std::vector<Node*> parents, children;
    for (int i = 0; i < 2000; i++) {
        parents.push_back(&Node::Create("parent", &trees.root));
        for (int c = 0; c < 4; c++) {
            children.push_back(&Node::Create("child", parents.back()));
            children.back()->SetLocalPosition({1, float(c), 0});
        }
    }
    float time = 0, sum = 0;
    for (auto _ : state) {
        time += Step;
        // Only the parents are written. The children's world places are read afterwards, so each
        // read has to take in the new place of its parent.
        for (Node* node : parents) node->SetLocalPosition({time, 0, 1});
        for (const Node* node : children) sum += node->World().at.x;
    }
    // Without a use of the sum the compiler could drop the reads that are being measured.
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(NodesOurs)->Name("10000 nodes/ours");

static void NodesBare(benchmark::State& state) {
    struct Place { Vec3 position, scale{1, 1, 1}; Quat rotation; Affine world; };
    std::vector<Place> parents(2000), children(8000);
    float time = 0, sum = 0;
    for (auto _ : state) {
        time += Step;
        for (Place& each : parents) {
            each.position = {time, 0, 1};
            each.world = Affine::From(each.position, each.rotation, each.scale);
        }
        for (size_t i = 0; i < children.size(); i++) {
            Place& each = children[i];
            // Four children to a parent: child 7 belongs to parent 7 / 4 = 1. The parents' loop
            // must be over by now, as their new `world` is used here.
            each.world = parents[i / 4].world * Affine::From(each.position, each.rotation, each.scale);
            sum += each.world.at.x;
        }
    }
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(NodesBare)->Name("10000 nodes/bare");

// ---------------------------------------------------------------------------------------------------- 300 moving colliders, 60 triggers

static void CollidersOurs(benchmark::State& state) {
    Trees trees;
    std::vector<Node*> movers;
    for (int i = 0; i < 300; i++) {
        movers.push_back(&Node::Create("mover", &trees.root));
        movers.back()->Add<CapsuleCollider>();
    }
    for (int i = 0; i < 60; i++) {
        Node& zone = Node::Create("zone", &trees.root);
        // A zone stands where mover i * 5 is at time 0, so the 60 zones are spread over all 300
        // movers.
        zone.SetPosition(Circling(i * 5, 0));
        zone.Add<SphereCollider>().SetRadius(1.5f);
        zone.Get<Collider>()->SetTrigger(true);
    }
    float time = 0;
    for (auto _ : state) {
        time += Step;
        // All movers are placed before the step, so that it sees one moment of time.
        for (int i = 0; i < 300; i++) movers[i]->SetPosition(Circling(i, time));
        Physics::Step(Step);
    }
}
BENCHMARK(CollidersOurs)->Name("300 colliders, 60 triggers/ours");

static void CollidersBare(benchmark::State& state) {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher(&configuration);
    btDbvtBroadphase broadphase;
    // The world keeps pointers to the three objects above it. They are declared first and so
    // outlive it.
    btCollisionWorld world(&dispatcher, &broadphase, &configuration);
    // Bullet counts the height without the round ends: this capsule is 1 + 2 * 0.5 = 2 tall.
    btCapsuleShape capsule(0.5f, 1);
    btSphereShape sphere(1.5f);
    std::vector<std::unique_ptr<btCollisionObject>> objects;
    const auto add = [&](btCollisionShape& shape, Vec3 at, int group, int mask) {
        btCollisionObject& object = *objects.emplace_back(std::make_unique<btCollisionObject>());
        object.setCollisionShape(&shape);
        object.setWorldTransform(btTransform(btQuaternion::getIdentity(), {at.x, at.y, at.z}));
        world.addCollisionObject(&object, group, mask);
    };
    // Group and mask are crossed, so a capsule is paired with spheres only and two capsules are
    // never tested. The capsules must be added first: the loop takes objects[0] to objects[299]
    // for the movers.
    for (int i = 0; i < 300; i++) add(capsule, Circling(i, 0), 1, 2);
    // A mover is at most 2 from where it started, the width of its circle, and the radii 1.5 and
    // 0.5 add up to 2. So mover i * 5 stays within reach of its sphere.
    for (int i = 0; i < 60; i++) add(sphere, Circling(i * 5, 0), 2, 1);
    float time = 0;
    int touching = 0;
    for (auto _ : state) {
        time += Step;
        for (int i = 0; i < 300; i++) {
            const Vec3 at = Circling(i, time);
            objects[i]->setWorldTransform(btTransform(btQuaternion::getIdentity(), {at.x, at.y, at.z}));
        }
        world.performDiscreteCollisionDetection();
        // A manifold may be there because two bounds overlap, with no contact in it. Only those
        // with a contact count as touching.
        for (int i = 0; i < dispatcher.getNumManifolds(); i++) touching += dispatcher.getManifoldByIndexInternal(i)->getNumContacts() > 0;
    }
    benchmark::DoNotOptimize(touching);
    // The objects are declared after the world and die before it, so they have to leave it first,
    // or it would hold pointers to dead ones.
    for (const auto& object : objects) world.removeCollisionObject(object.get());
}
BENCHMARK(CollidersBare)->Name("300 colliders, 60 triggers/bare");

// ---------------------------------------------------------------------------------------------------- 300 agents

static Vec3 Goal(int i, int round) { return {float((i * 37 + round * 61) % 80) - 40, 0, float((i * 53 + round * 29) % 80) - 40}; }

static void AgentsOurs(benchmark::State& state) {
    Trees trees;
    Node::Create("ground", &trees.root).Add<NavGround>().size = {100, 0, 100};
    std::vector<NavAgent*> agents;
    for (int i = 0; i < 300; i++) {
        Node& node = Node::Create("agent", &trees.root);
        // Goal gives whole numbers from -40 to 39; agent 3 starts at {111 % 80 - 40, 0, 159 % 80 -
        // 40} = {-9, 0, 39}. It repeats after 80 numbers, so agents 0, 80, 160 and 240 start in
        // one place.
        node.SetPosition(Goal(i, 0));
        agents.push_back(&node.Add<NavAgent>());
    }
    int frame = 0;
    for (auto _ : state) {
        // New goals in passes 0, 500, 1000 and so on. `frame` has been raised by then, so Goal
        // gets 1, 501, 1001 and not round 0, which gave the starts.
        if (frame++ % 500 == 0) for (int i = 0; i < 300; i++) agents[i]->SetDestination(Goal(i, frame));
        Navigation::Step(Step);
    }
}
// The count is fixed, and the same for the bare crowd, so both go through six rounds of goals and
// their averages can be compared.
BENCHMARK(AgentsOurs)->Name("300 agents/ours")->Iterations(3000);

static void AgentsBare(benchmark::State& state) {
    NavMesh mesh;
    const Footprint ground = Footprint::Of({}, {}, {100, 0, 100});
    mesh.MarkChanged(ground);
    mesh.Renew({{ground, -1}}, {});
    dtCrowd& crowd = *dtAllocCrowd();
    // Room for 512 agents with a radius of up to 1.5. The crowd keeps a pointer to the mesh, which
    // therefore has to live until dtFreeCrowd.
    crowd.init(512, 1.5f, &mesh.Mesh());
    // The crowd hands out its settings as const, so they are copied, changed and set again. Agents
    // use slot 0 because `params` below starts out as zeros.
    dtObstacleAvoidanceParams avoidance = *crowd.getObstacleAvoidanceParams(0);
    avoidance.velBias = 0.5f, avoidance.adaptiveDivs = 5, avoidance.adaptiveRings = 2, avoidance.adaptiveDepth = 1;
    crowd.setObstacleAvoidanceParams(0, &avoidance);
    dtCrowdAgentParams params{};
    params.radius = 0.4f, params.height = 1.6f, params.maxSpeed = 3.5f, params.maxAcceleration = 60;
    params.collisionQueryRange = 3.2f, params.pathOptimizationRange = 12;
    // Separation is not among the flags: agents steer round each other, but are not pushed to keep
    // a distance.
    params.updateFlags = DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OPTIMIZE_VIS | DT_CROWD_OBSTACLE_AVOIDANCE;
    for (int i = 0; i < 300; i++) {
        const Vec3 at = Goal(i, 0);
        // Detour reads three floats from this address, so x, y and z must lie side by side. A new
        // crowd fills its places in order, which makes agent i number i; requestMoveTarget relies
        // on that.
        crowd.addAgent(&at.x, &params);
    }
    int frame = 0;
    for (auto _ : state) {
        if (frame++ % 500 == 0)
            for (int i = 0; i < 300; i++) {
                Vec3 at;
                // Detour wants a polygon and a point on it, so the goal is first brought onto the
                // mesh; Nearest returns the one and writes the other into `at`.
                const dtPolyRef polygon = mesh.Nearest(Goal(i, frame), {1, 2, 1}, ~0u, at);
                crowd.requestMoveTarget(i, polygon, &at.x);
            }
        crowd.update(Step, nullptr);
    }
    dtFreeCrowd(&crowd);
}
BENCHMARK(AgentsBare)->Name("300 agents/bare")->Iterations(3000);

static void Paths(benchmark::State& state) {
    Trees trees;
    Node::Create("ground", &trees.root).Add<NavGround>().size = {100, 0, 100};
    for (int i = 0; i < 40; i++) {
        Node& house = Node::Create("house", &trees.root);
        // Forty numbers are fewer than the 80 after which Goal repeats, so no two houses share a
        // place.
        house.SetPosition(Goal(i, 3));
        house.Add<NavObstacle>().size = {5, 3, 5};
    }
    NavPath path;
    int i = 0, found = 0;
    for (auto _ : state) {
        // Adds 1 only for a path that was found and is complete. `path` is made once outside the
        // loop and used again by each search.
        found += Navigation::FindPath(Goal(i, 1), Goal(i + 7, 2), Areas::All, path) && path.status == NavPath::Complete;
        i++;
    }
    // Divided by the number of passes, this is a share: 1 when each path was complete, 0.5 when
    // half of them were.
    state.counters["complete"] = benchmark::Counter(found, benchmark::Counter::kAvgIterations);
}
BENCHMARK(Paths)->Name("a path");

// ---------------------------------------------------------------------------------------------------- 1,000 tweens

static void TweensOurs(benchmark::State& state) {
    Trees trees;
    std::vector<const Node*> nodes;
    for (int i = 0; i < 1000; i++) {
        nodes.push_back(&Node::Create("node", &trees.root));
        // The root has no other children, so Child(i) is the node made in the line before.
        Tweens::LocalMove(trees.root.Child(i), {1, 2, 3}, 1).SetLoops(-1, Loop::BackAndForth);
    }
    float sum = 0;
    for (auto _ : state) {
        Time::Advance(Step);
        Tweens::Step();
        for (const Node* node : nodes) sum += node->World().at.x;            // as drawing does
    }
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(TweensOurs)->Name("1000 tweens/ours");

static void TweensBare(benchmark::State& state) {
    Trees trees;
    struct Moving { Node* node; Vec3 from, to; double time; };
    std::vector<Moving> all;
    for (int i = 0; i < 1000; i++) all.push_back({&Node::Create("node", &trees.root), {}, {1, 2, 3}, 0});
    float sum = 0;
    for (auto _ : state) {
        for (Moving& each : all) {
            each.time += Step;
            // A way takes one second, so the whole seconds count the ways, and an odd one runs
            // backwards. At 1.25 s the way is 1 and t is 1 - 0.25 = 0.75, which OutQuad turns into
            // 0.9375.
            const int loop = int(each.time);
            const float t = float(each.time - loop);
            each.node->SetLocalPosition(Lerp(each.from, each.to, Eased(Ease::OutQuad, loop % 2 ? 1 - t : t)));
        }
        for (const Moving& each : all) sum += each.node->World().at.x;
    }
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(TweensBare)->Name("1000 tweens/bare");

// ---------------------------------------------------------------------------------------------------- 1,000 routines

namespace {
class Walker : public Component {
    COMPONENT(Walker, Component)
public:
    int steps = 0;
    // Has no end of its own. Each turn runs from one co_await to the next and adds 1 to `steps`.
    Routine Walk() { for (;; steps++) co_await NextFrame(); }
};
COMPONENT_TYPE(Walker)

struct Bare {
    // With suspend_never at the start, a call runs at once up to the first co_await. The handle is
    // a plain value that nothing frees by itself, so whoever holds it must destroy it exactly
    // once.
    struct promise_type {
        Bare get_return_object() { return {std::coroutine_handle<promise_type>::from_promise(*this)}; }
        std::suspend_never initial_suspend() { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() {}
    };
    std::coroutine_handle<promise_type> handle;
};
// The coroutine keeps the reference, not a copy, so the number has to stay where it is as long as
// the coroutine lives.
Bare Walk(int& steps) { for (;; steps++) co_await std::suspend_always{}; }
}

static void RoutinesOurs(benchmark::State& state) {
    Trees trees;
    for (int i = 0; i < 1000; i++) {
        Walker& walker = Node::Create("walker", &trees.root).Add<Walker>();
        walker.StartRoutine(walker.Walk());
    }
    for (auto _ : state) {
        Time::Advance(Step);
        // The same call that Frame::Run makes after the OnFrame hooks; the one with true comes
        // after drawing.
        RoutineState::StepAll(false);
    }
}
BENCHMARK(RoutinesOurs)->Name("1000 routines/ours");

static void RoutinesBare(benchmark::State& state) {
    // Made in full size at once: growing would move the numbers away from the coroutines that
    // refer to them.
    std::vector<int> steps(1000);
    std::vector<Bare> all;
    for (int& each : steps) all.push_back(Walk(each));
    for (auto _ : state) for (const Bare& each : all) each.handle.resume();
    // They never finish, so their frames are freed here. That is allowed because each one is
    // suspended between two resumes.
    for (const Bare& each : all) each.handle.destroy();
}
BENCHMARK(RoutinesBare)->Name("1000 routines/bare");
