/*
 * Covers the object layer: the order of component hooks, templates and copies, poses in the tree,
 * routines, and callbacks. Witness and Maker append a line to a shared list for each hook, and
 * Heard hands the list over and empties it, so a comparison covers just what happened since the
 * one before. Hooks that wait for a frame come only when Frame::Run is called, which the tests use
 * to tell immediate effects from delayed ones.
 */
#include "engine/Frame.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/time/Time.h"

#include <gmock/gmock.h>

namespace {
// Shared by all the components here, so their lines stand in the order in which the hooks really
// ran.
std::vector<std::string> heard;

class Witness : public Component {
    // The fields named here are those a template can set and a copy takes over; whenEnabled is
    // left out and is set only by code.
    COMPONENT(Witness, Component, friendNode, other, amount, list)
public:
    Ref<Node> friendNode;
    Ref<Witness> other;
    float amount = 0;
    std::vector<int> list;
    std::function<void()> whenEnabled;

    void OnCreate() override { heard.push_back("create " + GetNode().name); }
    void OnEnable() override {
        heard.push_back("enable " + GetNode().name);
        // Called after the line is written, so what it sets off is listed behind it.
        if (whenEnabled) whenEnabled();
    }
    void OnStart() override { heard.push_back("start " + GetNode().name); }
    void OnFrame() override { heard.push_back("frame " + GetNode().name); }
    void OnDisable() override { heard.push_back("disable " + GetNode().name); }
    void OnDestroy() override { heard.push_back("destroy " + GetNode().name); }
};
COMPONENT_TYPE(Witness)

class SpecialWitness : public Witness {
    COMPONENT(SpecialWitness, Witness, extra)
public:
    std::string extra;
};
COMPONENT_TYPE(SpecialWitness)

class Maker : public Component {
    COMPONENT(Maker, Component)
public:
    // Comes when a copy is made, even if its node is hidden, while OnCreate waits until the node
    // is active.
    void OnMade() override { heard.push_back("made " + GetNode().name); }
    void OnCreate() override { heard.push_back("create " + GetNode().name); }
};
COMPONENT_TYPE(Maker)

std::vector<std::string> Heard() { return std::exchange(heard, {}); }
using Lines = std::vector<std::string>;
}

TEST(Object, HooksComeInOrder) {
    Node& node = Node::Create("a");
    // Hidden before the component is added, so not even create may come yet.
    node.SetActive(false);
    node.Add<Witness>();
    EXPECT_EQ(Heard(), Lines{});
    node.SetActive(true);
    EXPECT_EQ(Heard(), (Lines{"create a", "enable a"}));
    Frame::Run(0.1f);
    EXPECT_EQ(Heard(), (Lines{"start a", "frame a"}));
    const Ref<Node> ref = &node;
    // Only marks the node: the reference still holds, and the node gets one more frame before
    // disable and destroy end it.
    Destroy(node);
    EXPECT_TRUE(ref);
    Frame::Run(0.1f);
    EXPECT_EQ(Heard(), (Lines{"frame a", "disable a", "destroy a"}));
    EXPECT_FALSE(ref);
    // A reference to something destroyed turns false, and using it throws instead of reaching
    // freed memory.
    EXPECT_THROW(ref->SetActive(true), MissingReference);
}

TEST(Object, TemplatesMakeTreesWhoseReferencesPointInside) {
    // A refers to nodes that stand further down, so names can only be looked up once the whole
    // tree is there. The path with a space in it needs quotes.
    const auto source = Template::Parse(
        "Top | at 1 2 3\n"
        "  A | Witness friendNode=@B other=@\"B/C c\" amount=2.5 list=[1, 2, 3]\n"
        "  B | off\n"
        "    C c | SpecialWitness extra=\"x\\ny\" amount=-1\n", "test");
    Node& first = Instantiate(*source);
    // Copies the first tree and not the template, to show that references inside it lead to the
    // copy's own nodes and not back to the first.
    Node& second = Instantiate(first);
    for (Node* node : {&first, &second}) {
        Witness& a = node->Get("A").Need<Witness>();
        EXPECT_EQ(a.friendNode.Get(), node->Find("B"));
        EXPECT_EQ(a.other.Get(), node->Find("B/C c")->Get<Witness>());
        EXPECT_EQ(a.other->Type().name, "SpecialWitness");
        EXPECT_EQ(a.list, (std::vector{1, 2, 3}));
        EXPECT_EQ(static_cast<SpecialWitness&>(*a.other).extra, "x\ny");
        EXPECT_EQ(node->Position(), (Vec3{1, 2, 3}));
    }
    // B is off, so the component below it gets no hook; only the two A nodes are heard.
    EXPECT_EQ(Heard(), (Lines{"create A", "enable A", "create A", "enable A"}));
    // Each message gives the file, the line and the reason. The first slip is on the second line
    // and the others on the first.
    const std::pair<const char*, const char*> slips[]{
        {"Top\n  A | Witness amoun=1", "test.tree:2: Witness has no setting amoun"},
        {"Top | Witness list=[1, b]", "test.tree:1: list: b is no number"},
        {"Top | Witness friendNode=@B", "test.tree:1: friendNode: no node @B"},
        {"Top | Witness list=[1, 2", "test.tree:1: a text or bracket is not closed"}};
    for (const auto& [text, reason] : slips)
        EXPECT_THAT([&] { Template::Parse(text, "test"); }, testing::ThrowsMessage<FormatError>(testing::StrEq(reason)));
}

TEST(Object, CopiesAreToldThatTheyWereMadeAlsoWhileHidden) {
    const auto source = Template::Parse("Top | off | Maker\n  Row | Maker", "test");
    EXPECT_EQ(Heard(), Lines{});
    Node& top = Instantiate(*source);
    // Children are told before their parents here, whereas create below goes from the parent down.
    EXPECT_EQ(Heard(), (Lines{"made Row", "made Top"}));
    Instantiate(top.Get("Row"), &top);
    EXPECT_EQ(Heard(), Lines{"made Row"});
    top.SetActive(true);
    EXPECT_EQ(Heard(), (Lines{"create Top", "create Row", "create Row"}));
}

TEST(Object, HooksMayChangeTheTreeAroundThem) {
    Node &top = Node::Create("top"), &elsewhere = Node::Create("elsewhere");
    top.SetActive(false);
    Node &a = Node::Create("a", &top), &b = Node::Create("b", &top);
    // The first child leaves while the children of top are being enabled. The second must not be
    // skipped for it, and the first must not be enabled twice.
    a.Add<Witness>().whenEnabled = [&] { a.SetParent(&elsewhere); };
    b.Add<Witness>();
    top.SetActive(true);
    EXPECT_EQ(Heard(), (Lines{"create a", "enable a", "create b", "enable b"}));
}

TEST(Object, PosesFollowTheTree) {
    Node& parent = Node::Create("parent");
    Node& child = Node::Create("child", &parent);
    parent.SetPose({10, 0, 0}, Quat::FromDegrees({0, 90, 0}));
    child.SetLocalPosition({0, 0, 2});
    EXPECT_LT(Distance(child.Position(), {12, 0, 0}), 1e-5f);                // a positive yaw turns clockwise seen from above
    // Leaving the parent keeps the place in the world, so the local position has to change from
    // (0, 0, 2) to (12, 0, 0).
    child.SetParent(nullptr);
    EXPECT_LT(Distance(child.Position(), {12, 0, 0}), 1e-5f);
    // A positive pitch looks downwards.
    EXPECT_LT(Distance(Quat::FromDegrees({45, 0, 0}) * Vec3::Forward(), {0, -0.70710678f, 0.70710678f}), 1e-5f);
    EXPECT_LT(Distance(Cross(Vec3::Up(), {1, 0, 0}), {0, 0, -1}), 1e-5f);    // right of (1, 0, 0)
    // No direction gives no turn, instead of a division by a length of zero.
    EXPECT_EQ(Quat::Look({}), Quat{});
    // Compares rotations and not angles, as different angles can mean the same rotation. This is
    // plain at a pitch of 90, where yaw and roll turn about the same axis.
    for (const Vec3 degrees : {Vec3{20, 130, 40}, Vec3{340, 10, 300}, Vec3{90, 30, 0}})
        EXPECT_LT(AngleBetween(Quat::FromDegrees(degrees), Quat::FromDegrees(Quat::FromDegrees(degrees).Degrees())), 0.1f);
}

namespace {
class Sleeper : public Component {
    COMPONENT(Sleeper, Component)
public:
    Lines log;
    // A local of Outer that writes when it is destroyed, so the log shows that locals are cleaned
    // up whether the routine ends or is stopped halfway.
    struct Undo { Lines& log; ~Undo() { log.push_back("undone"); } };
    Routine Inner() {
        log.push_back("inner");
        // Even a wait of zero seconds gives up control until a later frame.
        co_await Seconds(0);
        log.push_back("inner end");
    }
    Routine Outer() {
        Undo undo{log};
        log.push_back("begin");
        co_await Inner();
        co_await Seconds(1);
        log.push_back("end");
    }
    Routine Failing() {
        co_await NextFrame();
        throw InvalidOperation("no");
    }
    // Has no end of its own, so it runs as long as its component lets it.
    Routine EachFrameEnd() {
        for (;;) {
            co_await FrameEnd();
            log.push_back("drawn");
        }
    }
    Routine Joining(RoutineHandle other) {
        co_await other;
        log.push_back("never");
    }
};
COMPONENT_TYPE(Sleeper)
}

TEST(Routines, RunTheirFirstPartAtOnceAndCleanUp) {
    Sleeper& sleeper = Node::Create("s").Add<Sleeper>();
    const RoutineHandle whole = sleeper.StartRoutine(sleeper.Outer());
    EXPECT_EQ(sleeper.log, (Lines{"begin", "inner"}));
    // The first frame ends the wait of zero seconds, and the wait of one second begins there.
    // After 90 frames only 89 of its 90 steps have passed, so the routine ends in the 91st.
    for (int i = 0; i < 90; i++) Frame::Run(1 / 90.f);
    EXPECT_TRUE(whole.IsRunning());
    Frame::Run(1 / 90.f);
    EXPECT_EQ(sleeper.log, (Lines{"begin", "inner", "inner end", "end", "undone"}));
    EXPECT_FALSE(whole.IsRunning());

    sleeper.log.clear();
    sleeper.StartRoutine(sleeper.Outer());
    // Switching the node off stops its routines at once and destroys their locals, which is why
    // undone comes without end.
    sleeper.GetNode().SetActive(false);
    EXPECT_EQ(sleeper.log, (Lines{"begin", "inner", "undone"}));
    // On a hidden node a routine is not started at all, and its handle says so.
    EXPECT_FALSE(sleeper.StartRoutine(sleeper.Outer()).IsRunning());

    sleeper.GetNode().SetActive(true);
    sleeper.log.clear();
    // The inner routine is started first and its handle passed on. It throws in a later frame; the
    // error does not leave Frame::Run, and the routine waiting for it ends without going on.
    const RoutineHandle joining = sleeper.StartRoutine(sleeper.Joining(sleeper.StartRoutine(sleeper.Failing())));
    for (int i = 0; i < 3; i++) Frame::Run(0.1f);
    EXPECT_FALSE(joining.IsRunning());
    EXPECT_TRUE(sleeper.log.empty());

    sleeper.StartRoutine(sleeper.EachFrameEnd());
    for (int i = 0; i < 2; i++) Frame::Run(0.1f);
    EXPECT_EQ(sleeper.log, (Lines{"drawn", "drawn"}));
}

namespace {
// Being an Object lets a listener list notice when a receiver is gone.
struct Receiver : Object {
    Listeners<int>* list = nullptr;
    Receiver* victim = nullptr;
    int sum = 0;
    void Add(int n) { sum += n; }
    // Builds the callback anew from the same method and object, which is enough for the list to
    // find the entry. It takes no argument although the list passes a number.
    void RemoveVictim() { list->Remove(Bind<&Receiver::Add>(victim)); }
};
}

TEST(Callbacks, AreRemovedByNamingThemAgainAlsoWhileCalled) {
    Listeners<int> list;
    auto gone = std::make_unique<Receiver>();
    Receiver a, b{};
    a.list = &list, a.victim = &b;
    list.Add(Bind<&Receiver::Add>(gone.get()));
    list.Add(Bind<&Receiver::RemoveVictim>(&a));
    list.Add(Bind<&Receiver::Add>(&a));
    list.Add(Bind<&Receiver::Add>(&b));
    gone.reset();
    // The destroyed receiver is passed over, then b is removed while the list is being called, so
    // b gets nothing although it was still listed when the call began. Only a adds 2.
    list(2);
    EXPECT_EQ(a.sum, 2);
    EXPECT_EQ(b.sum, 0);
    list.Remove(Bind<&Receiver::Add>(&a));
    // The remaining callback tries to remove b once more, which must do no harm, and a keeps its
    // sum because its own entry is gone.
    list(2);
    EXPECT_EQ(a.sum, 2);
}
