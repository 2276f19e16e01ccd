/*
 * Checks how clips are played on models: fades, events, layers, rebinding, switching off, and
 * states chosen by parameters. Most tests build an Actor, start clips on its player and let frames
 * pass with Play, then look at weights, at the rotation of parts or at what the listener has
 * heard. Nodes live in the current scene, which the Actor's destructor empties, so a test should
 * hold only one Actor at a time.
 */
#include "engine/Frame.h"
#include "engine/animation/Animation.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Files.h"

#include <gtest/gtest.h>

namespace {

// Collects event names in order, each followed by a space, so one string shows both what was told
// and how often.
struct ClipListener : Component {
    COMPONENT(ClipListener, Component)
public:
    std::string heard;
    void OnClipEvent(std::string_view name, std::string_view) override { heard += std::string(name) + " "; }
};
COMPONENT_TYPE(ClipListener)

struct Actor {
    // The node has to stay the first member, because the initialisers below add their components
    // to it in order of declaration.
    Node& node = Node::Create("Actor");
    ModelRenderer& model = node.Add<ModelRenderer>();
    AnimationPlayer& player = node.Add<AnimationPlayer>();
    ClipListener& listener = node.Add<ClipListener>();
    explicit Actor(const std::string& name) {
        model.SetModel(name);
        player.clips = name;
    }
    ~Actor() { Scenes::UnloadAll(); }
};

// Adding a half rounds to the nearest frame: 0.3 seconds are 27 frames even if the product comes
// out a little under 27.
void Play(float seconds) { for (int i = 0; i < int(seconds * 90 + 0.5f); i++) Frame::Run(1.f / 90); }

}

TEST(Animation, AModelHasItsPartsAtOnceAlsoInATemplate) {
    const auto made = Template::Parse("Hero | ModelRenderer model=hero\n  root/body/arm_r/hand/Sword | at 0 0 0.1", "Test");
    Node& hero = Instantiate(*made);
    EXPECT_NEAR(hero.Get("root/body/head").Position().y, 0.73f, 1e-4f);
    EXPECT_GT(hero.Get("root/body/arm_r/hand/Sword").Position().x, 0.2f);    // the right hand is at +x
    const size_t parts = hero.Get<ModelRenderer>()->Parts().size();
    Node& copy = Instantiate(hero);
    EXPECT_EQ(copy.Get<ModelRenderer>()->Parts().size(), parts);
    // Only root may hang below the copy; a second child would mean that the model had built its
    // parts again beside the copied ones.
    EXPECT_EQ(copy.ChildCount(), 1);
    Scenes::UnloadAll();
}

TEST(Animation, AFadeTakesLessWhenTheClipIsPartlyIn) {
    Actor actor("enemy_1001");
    actor.player.Play("Idle");
    ClipState* move = actor.player.Play("Move", 1);
    Play(0.5f);
    EXPECT_NEAR(move->Weight(), 0.5f, 0.02f);
    // Idle is still at about 0.5 here, so of the one-second fade only half is left and 0.5 seconds
    // are enough.
    ClipState* idle = actor.player.Play("Idle", 1);
    Play(0.5f);
    EXPECT_NEAR(idle->Weight(), 1, 0.02f);
    EXPECT_EQ(actor.player.Current(), idle);
}

TEST(Animation, EventsAndEndsAreToldOnceEach) {
    Actor actor("enemy_1001");
    int ends = 0, halves = 0;
    ClipState* attack = actor.player.Play("Attack1");
    attack->onEnd = [&] { ends++; };
    attack->events.push_back({0.5f, [&] { halves++; }});
    // The Hit event of this clip lies later than 0.3 seconds, which the next test relies on as
    // well.
    Play(0.3f);
    EXPECT_EQ(actor.listener.heard, "");
    Play(3);
    EXPECT_EQ(actor.listener.heard, "Hit ");
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(halves, 1);
    EXPECT_EQ(attack->NormalisedTime(), 1);
    // Rewinding a finished clip arms its events and its end again, so the counts go up by one
    // more.
    attack->SetTime(0);
    Frame::Run(1.7f);                                    // a frame as long as the clip tells everything too
    EXPECT_EQ(actor.listener.heard, "Hit Hit ");
    EXPECT_EQ(ends, 2);
}

TEST(Animation, ABlowThatIsBrokenOffDoesNotLand) {
    Actor actor("enemy_1001");
    actor.player.Play("Attack1");
    Play(0.3f);
    // The attack is still fading out when its Hit would be due, and even so it must not be told.
    actor.player.Play("Hurt", 0.3f);
    Play(1);
    EXPECT_EQ(actor.listener.heard, "");
}

TEST(Animation, ALayerMovesOnlyWhatItsMaskNames) {
    Actor actor("hero");
    Node& leg = actor.node.Get("root/leg_l");
    Node& arm = actor.node.Get("root/body/arm_r");
    const Quat restingArm = arm.LocalRotation();
    auto mask = std::make_shared<BodyMask>(BodyMask{{"body"}});
    actor.player.SetLayerMask(1, mask);
    actor.player.Play(1, Clip::Find("hero/Move_Sword"));
    Play(0.1f);
    // An exact comparison on purpose: a part outside the mask must not be written at all, not even
    // with a tiny change.
    EXPECT_EQ(leg.LocalRotation(), Quat{});
    EXPECT_FALSE(arm.LocalRotation() == restingArm);
    actor.player.FadeLayer(1, 0, 0.1f);
    Play(0.2f);
    EXPECT_LT(AngleBetween(arm.LocalRotation(), restingArm), 0.1f);
}

TEST(Animation, StatesSurviveSwitchingOffAndOn) {
    Actor actor("enemy_1001");
    bool hasEnded = false;
    Ref<ClipState> attack = actor.player.Play("Attack1");
    attack->onEnd = [&] { hasEnded = true; };
    Play(0.3f);
    actor.node.SetActive(false);
    Play(1);
    // The second spent switched off must not count, so the time is still where it was.
    EXPECT_NEAR(attack->Time(), 0.3f, 0.02f);
    actor.node.SetActive(true);
    Play(1);
    EXPECT_TRUE(hasEnded);
}

TEST(Animation, NewNodesAreBoundWhileAClipPlays) {
    Actor actor("hero");
    Node& arm = actor.node.Get("root/body/arm_r");
    const Quat resting = arm.LocalRotation();
    actor.player.Play("Move_Sword");
    Play(0.2f);
    EXPECT_GT(AngleBetween(resting, arm.LocalRotation()), 5);
    // Clips find parts by name, so the renamed arm drops out and the new arm_r takes its place
    // once Rebind has run. The old arm then goes back to rest.
    arm.name = "taken off";
    const Node& next = Node::Create("arm_r", arm.Parent());
    actor.player.Rebind();
    Play(0.1f);
    EXPECT_LT(AngleBetween(resting, arm.LocalRotation()), 0.1f);
    EXPECT_GT(AngleBetween({}, next.LocalRotation()), 5);
}

TEST(Animation, AHandlerMayDestroyWhatPlays) {
    Actor actor("enemy_1001");
    // After this the Actor's references point to destroyed things. The test therefore asks only
    // the scene, and the destructor touches only the scene too.
    actor.player.Play("Attack1")->onEnd = [&] { DestroyNow(actor.node); };
    Play(2);
    EXPECT_TRUE(Scenes::Current().roots.empty());
}

TEST(Animation, ParametersChooseTheState) {
    Actor actor("fox");
    ParameterAnimator& animator = actor.node.Add<ParameterAnimator>();
    animator.states = {{"Move", "State=1", "Speed"}, {"Idle", "", ""}};
    Play(0.1f);
    EXPECT_EQ(actor.player.Current()->GetClip().name, "Idle");
    animator.SetFloat("Speed", 2);
    animator.SetInt("State", 1);
    // No frame has passed since SetInt: the state changes at once and already takes its speed from
    // the Speed set before.
    EXPECT_EQ(actor.player.Current()->GetClip().name, "Move");
    EXPECT_EQ(actor.player.Current()->speed, 2);
    // Attack1 is not among the states; the trigger plays the clip of that name once, and then the
    // parameters decide again.
    animator.SetTrigger("Attack1");
    Play(0.2f);
    EXPECT_EQ(actor.player.Current()->GetClip().name, "Attack1");
    Play(1);
    EXPECT_EQ(actor.player.Current()->GetClip().name, "Move");
}

TEST(Animation, AllOfTheContentCanBeRead) {
    // Cuts 6 characters of folder and 5 of ending, 11 together: "clips/hero.clip" has 15, which
    // leaves the 4 of "hero".
    for (const std::string& path : Files::List("clips", ".clip"))
        EXPECT_FALSE(Clip::AllOf(path.substr(6, path.size() - 11)).empty()) << path;
}
