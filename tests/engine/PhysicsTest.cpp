/*
 * Checks what physics reports and how bodies move, in small worlds of boxes, spheres and capsules.
 * Make places a node with one collider, Frame::Run lets time pass, and Ear components write the
 * contacts they are told of into one shared string. HeardAfterAFrame empties that string, runs a
 * single frame and returns it, so each expectation speaks of exactly one frame and also of the
 * order within it. The later tests look at positions, velocities and the answers to overlap and
 * ray queries instead.
 */
#include "engine/Frame.h"
#include "engine/physics/Physics.h"

#include <gtest/gtest.h>

namespace {
// Shared by all ears, so that the order between two of them shows as well.
std::string heard;

// Notes "+name " for a beginning contact and "-name " for an ending one, with the name of the
// other node. What is put into then runs inside the enter call, which lets a test change the world
// while contacts are being told.
class Ear : public Component {
    COMPONENT(Ear, Component)
public:
    std::function<void()> then;
    void OnTriggerEnter(Collider& other) override {
        heard += "+" + other.GetNode().name + " ";
        if (then) then();
    }
    void OnTriggerExit(Collider& other) override { heard += "-" + other.GetNode().name + " "; }
};
COMPONENT_TYPE(Ear)

std::string HeardAfterAFrame(float seconds = 0.01f) {
    // Drops what was heard in frames that were run directly with Frame::Run.
    heard.clear();
    Frame::Run(seconds);
    return heard;
}

// With no size given a box is 1 wide and a sphere has radius 0.5; the distances in the tests are
// worked out from that.
template <class Shape>
Node& Make(const std::string& name, Vec3 at, bool isTrigger = false, Node* parent = nullptr) {
    Node& node = Node::Create(name, parent);
    node.SetPosition(at);
    node.Add<Shape>().SetTrigger(isTrigger);
    return node;
}
}

TEST(Physics, TellsTriggersWhateverEndsOrBeginsAContact) {
    Node& zone = Make<BoxCollider>("zone", {}, true);
    zone.Add<Ear>();
    Node& a = Make<SphereCollider>("a", {0.5f, 0, 0});
    Node& b = Make<CapsuleCollider>("b", {9, 0, 0});
    EXPECT_EQ(HeardAfterAFrame(), "+a ");
    EXPECT_EQ(HeardAfterAFrame(), "");
    // The two change places between frames, so one frame has an exit and an enter to tell.
    a.SetPosition({9, 0, 0});
    b.SetPosition({});
    EXPECT_EQ(HeardAfterAFrame(), "-a +b ");             // exits first
    b.Get<Collider>()->SetEnabled(false);
    EXPECT_EQ(HeardAfterAFrame(), "-b ");
    b.Get<Collider>()->SetEnabled(true);
    EXPECT_EQ(HeardAfterAFrame(), "+b ");
    // Off and on again before the next frame still counts as leaving and entering.
    b.SetActive(false);
    b.SetActive(true);
    EXPECT_EQ(HeardAfterAFrame(), "-b +b ");
    // Layers 2 and 0 don't touch each other, so changing the layer ends the contact though nothing
    // has moved.
    b.SetLayer(2);
    EXPECT_EQ(HeardAfterAFrame(), "-b ");
    b.SetLayer(0);
    EXPECT_EQ(HeardAfterAFrame(), "+b ");
    zone.SetActive(false);
    zone.SetActive(true);
    EXPECT_EQ(HeardAfterAFrame(), "+b ");                // it was off itself: no exit
    // The exit is told one frame after the one that carries out the destruction, hence the extra
    // frame. The destroyed collider below shows the same: silence first, then "-a ".
    Destroy(b);
    Frame::Run(0.01f);
    EXPECT_EQ(HeardAfterAFrame(), "-b ");
    a.SetPosition({});
    EXPECT_EQ(HeardAfterAFrame(), "+a ");
    Destroy(*a.Get<Collider>());
    EXPECT_EQ(HeardAfterAFrame(0), "");
    EXPECT_EQ(HeardAfterAFrame(0), "-a ");               // also while time stands still
    EXPECT_EQ(HeardAfterAFrame(), "");
}

// The bullet overlaps both a and b, but switches itself off when told of a. The enter of b, due in
// the same frame, must then not arrive. Switched on again, it starts anew.
TEST(Physics, ASwitchedOffNodeHearsNothingMore) {
    Node& bullet = Make<SphereCollider>("bullet", {}, true);
    bullet.Add<Ear>().then = [&] { bullet.SetActive(false); };
    Make<SphereCollider>("a", {});
    Make<SphereCollider>("b", {});
    EXPECT_EQ(HeardAfterAFrame(), "+a ");
    EXPECT_EQ(HeardAfterAFrame(), "");
    bullet.SetActive(true);
    EXPECT_EQ(HeardAfterAFrame(), "+a ");
}

TEST(Physics, BodiesHearForTheirTriggersAndNeverTouchThemselves) {
    Node& hero = Make<CapsuleCollider>("hero", {});
    hero.Add<RigidBody>();
    hero.Add<Ear>();
    Node& sensor = Make<SphereCollider>("sensor", {}, true, &hero);
    // The spheres around it have radius 0.5: near begins at 2.9 and is reached, far begins at 3.1
    // and isn't.
    sensor.SetLocalScale({6, 6, 6});                     // radius 3
    sensor.Add<Ear>();
    Make<SphereCollider>("near", {3.4f, 0, 0});
    Make<SphereCollider>("far", {3.6f, 0, 0});
    // Twice, because the sensor's ear and the ear on the body above it both hear. The hero's own
    // capsule lies inside the sensor but isn't told.
    EXPECT_EQ(HeardAfterAFrame(), "+near +near ");
}

TEST(Physics, AWalkerIsStoppedBySolidThingsAndStaysUpright) {
    Node& hero = Make<CapsuleCollider>("hero", {0, 1, 0});
    RigidBody& walker = hero.Add<RigidBody>();
    walker.SetGravity(false);
    walker.Freeze({false, true, false}, {true, true, true});
    // The wall's near face is at x 2.5. A capsule of radius 0.5 is therefore stopped at x 2, the
    // number expected below.
    Make<BoxCollider>("wall", {3, 1, 0}).SetLocalScale({1, 4, 20});
    walker.SetVelocity({4, 0, 0});
    for (int i = 0; i < 30; i++) Frame::Run(1 / 90.f);
    EXPECT_NEAR(hero.Position().x, 4 / 3.f, 0.01f);      // keeps its velocity
    // Pushes against the wall for one second while going sideways at 1, so z should arrive at 1.
    for (int i = 0; i < 90; i++) {
        walker.SetVelocity({4, 0, 1});
        Frame::Run(1 / 90.f);
    }
    EXPECT_NEAR(hero.Position().x, 2, 0.06f);
    EXPECT_NEAR(hero.Position().z, 1, 0.05f);            // slides along it
    EXPECT_LT(walker.Velocity().x, 0.5f);
    EXPECT_EQ(hero.Position().y, 1);
    EXPECT_EQ(hero.Rotation(), Quat{});
    // Without this it would walk on from its new place and not stay at -5.
    walker.SetVelocity({});
    walker.SetPosition({-5, 1, 0});
    Frame::Run(1.7f);
    EXPECT_LT(Distance(hero.Position(), {-5, 1, 0}), 1e-3f);
    // From -5, half a second at 30 would end at 10, far behind the wall. It must be stopped all
    // the same.
    walker.SetVelocity({30, 0, 0});
    Frame::Run(0.5f);                                    // one slow frame
    EXPECT_LT(hero.Position().x, 2.1f);
}

// The blast at the origin pushes the piece towards positive x. The ground's top is at 0, so a box
// lying flat on it has its middle at 0.5.
TEST(Physics, PiecesFallApart) {
    Make<BoxCollider>("ground", {0, -0.5f, 0}).SetLocalScale({50, 1, 50});
    Node& piece = Make<BoxCollider>("piece", {0.5f, 1, 0});
    RigidBody& body = piece.Add<RigidBody>();
    body.AddExplosion(200, {}, 5);
    for (int i = 0; i < 180; i++) Frame::Run(1 / 90.f);
    EXPECT_GT(piece.Position().x, 0.8f);
    EXPECT_NEAR(piece.Position().y, 0.5f, 0.25f);
}

TEST(Physics, AnswersQuestions) {
    Node& box = Make<BoxCollider>("box", {0, 0, 5});
    Node& trigger = Make<SphereCollider>("trigger", {0, 0, 3}, true);
    trigger.SetLayer(7);
    std::array<Collider*, 1> one;
    std::array<Collider*, 8> many;
    // The sphere reaches from z 3.4 to 4.6, the trigger ends at 3.5 and the box begins at 4.5:
    // both are touched. With radius 0.4 it ends short of either.
    EXPECT_EQ(Physics::OverlapSphere({0, 0, 4}, 0.6f, Physics::AllLayers, true, many), 2);
    // The count never exceeds the room given: two are touched, one fits.
    EXPECT_EQ(Physics::OverlapSphere({0, 0, 4}, 0.6f, Physics::AllLayers, true, one), 1);
    EXPECT_EQ(Physics::OverlapSphere({0, 0, 4}, 0.6f, Physics::AllLayers, false, many), 1);
    EXPECT_EQ(Physics::OverlapSphere({0, 0, 4}, 0.4f, Physics::AllLayers, true, many), 0);
    EXPECT_EQ(Physics::OverlapSphere({0, 0, 4}, 0.6f, Layers::Bit(7), true, many), 1);
    EXPECT_EQ(many[0], trigger.Get<Collider>());
    EXPECT_EQ(Physics::OverlapCapsule({-9, 0, 5}, {9, 0, 5}, 0.2f, Physics::AllLayers, true, many), 1);
    RayHit hit;
    // Only layer 0 and no triggers: the ray from high above meets the box's top at 0.5.
    EXPECT_TRUE(Physics::Raycast({0.2f, 10000, 5.2f}, {0, -1, 0}, 20000, Layers::Bit(0), false, hit));
    EXPECT_NEAR(hit.point.y, 0.5f, 1e-3f);
    EXPECT_NEAR(hit.normal.y, 1, 1e-3f);
    // The nearest hit wins: the trigger's surface at 3 - 0.5 = 2.5, before the box at 4.5. A ray
    // of length 2 ends before both.
    EXPECT_TRUE(Physics::Raycast({}, {0, 0, 1}, 9, Physics::AllLayers, true, hit));
    EXPECT_EQ(hit.collider, trigger.Get<Collider>());
    EXPECT_NEAR(hit.distance, 2.5f, 1e-3f);
    EXPECT_FALSE(Physics::Raycast({}, {0, 0, 1}, 2, Physics::AllLayers, true, hit));

    box.SetPosition({40, 0, 0});
    // Queries don't see a moved node until SyncTransforms or a frame has brought the new place
    // over.
    EXPECT_EQ(Physics::OverlapSphere({40, 0, 0}, 1, Physics::AllLayers, true, many), 0);
    Physics::SyncTransforms();
    EXPECT_EQ(Physics::OverlapSphere({40, 0, 0}, 1, Physics::AllLayers, true, many), 1);
    // The trigger begins at 40.6 and the box ends at 40.5. Turned by 45 degrees, the box's corner
    // reaches 40.707. Overlap goes by where the nodes are now, without a SyncTransforms.
    trigger.SetPosition({41.1f, 0, 0});
    EXPECT_FALSE(Physics::Overlap(*box.Get<Collider>(), *trigger.Get<Collider>()));
    box.SetDegrees({0, 45, 0});                          // its corner reaches further
    EXPECT_TRUE(Physics::Overlap(*box.Get<Collider>(), *trigger.Get<Collider>()));
    EXPECT_FALSE(Physics::DoLayersTouch(2, 0));
    EXPECT_TRUE(Physics::DoLayersTouch(10, 7));
}
