/*
 * Checks that tweens bring nodes and pictures to the right value at the right time. Each test
 * starts tweens, lets Pass run frames of a 90th of a second, and compares the node with what the
 * elapsed time should give. Most use a linear ease where a value is looked at halfway, so that the
 * expected number is plain arithmetic. Callbacks write into local counters or strings, which shows
 * how often and in what order they came.
 */
#include "engine/Frame.h"
#include "engine/object/Node.h"
#include "engine/time/Time.h"
#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"

#include <gtest/gtest.h>

namespace {
// Rounds to whole frames: 1.5 seconds are 135 frames, and 0.012 seconds are just one, which the
// loops below use to look at every frame.
void Pass(float seconds) { for (int i = 0; i < int(seconds * 90 + 0.5f); i++) Frame::Run(1 / 90.f); }
}

TEST(Ease, BeginsAndEndsWhereItShould) {
    // Goes through the enum by number up to InOutBack; an ease added after that one wouldn't be
    // tried.
    for (int i = 0; i <= int(Ease::InOutBack); i++) {
        EXPECT_NEAR(Eased(Ease(i), 0), 0, 1e-6f) << i;
        EXPECT_NEAR(Eased(Ease(i), 1), 1, 1e-6f) << i;
    }
    EXPECT_FLOAT_EQ(Eased(Ease::Default, 0.5f), 0.75f);
    // The Back eases leave the range from 0 to 1 on purpose: one draws back before it starts, the
    // other overshoots before it settles.
    EXPECT_LT(Eased(Ease::InBack, 0.2f), 0);
    EXPECT_GT(Eased(Ease::OutBack, 0.8f), 1);
    const Curve curve = Curve::Through({{0, 0}, {1, 2}, {3, 0}});
    EXPECT_FLOAT_EQ(curve.At(1), 2);
    EXPECT_GT(curve.At(0.5f), 0.5f);
    // The curve is smooth, yet mustn't rise above the point it has just passed. After its last
    // point it keeps the last value.
    EXPECT_LE(curve.At(1.1f), 2);
    EXPECT_FLOAT_EQ(curve.At(9), 0);
}

TEST(Tweens, MoveLoopAndEndWithTheirTarget) {
    Node& node = Node::Create("node");
    int completed = 0;
    // The delay takes the first second, so after 1.5 seconds half of the way is done and after 2
    // all of it.
    Tween move = Tweens::Move(node, {2, 0, 0}, 1).SetEase(Ease::Linear).SetDelay(1).OnComplete([&] { completed++; });
    Pass(1.5f);
    EXPECT_NEAR(node.Position().x, 1, 0.01f);
    Pass(0.5f);
    EXPECT_EQ(node.Position(), (Vec3{2, 0, 0}));
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(move.IsActive());

    // Two rounds are there and back: from 1 to 3 in the first second, so at 1.5 seconds it is at 2
    // again. Finished, it stands where it began.
    Tween pulse = Tweens::Scale(node, 3, 1).SetEase(Ease::Linear).SetLoops(2, Loop::BackAndForth);
    Tween bob = Tweens::LocalMoveAxis(node, 1, 5, 1).SetLoops(-1, Loop::BackAndForth);
    Pass(1.5f);
    EXPECT_NEAR(node.LocalScale().y, 2, 0.05f);
    Tweens::FinishAll(node);                             // endless ones run on
    EXPECT_EQ(node.LocalScale(), Vec3::One());
    EXPECT_FALSE(pulse.IsActive());
    EXPECT_TRUE(bob.IsActive());
    Tweens::Scale(node, 2, 1).OnComplete([] { throw InvalidOperation("no"); });
    // With true the tween is put to its end, scale 2, although its callback throws. The endless
    // one from above is stopped, too.
    Tweens::StopAll(node, true);                         // an error of theirs isn't ours
    EXPECT_EQ(node.LocalScale().x, 2);
    EXPECT_FALSE(Tweens::IsTweening(node));

    Tweens::Rotate(node, {0, 0, 720}, 1).SetEase(Ease::Linear);
    // 0.75 seconds round to 68 frames, so the angle is 544 degrees, which reads as 184. Whole
    // turns are played and not cut short.
    Pass(0.75f);
    EXPECT_NEAR(node.LocalRotation().Degrees().z, 180, 5);
    Tweens::Move(node, {}, 1).OnComplete([&] { completed++; });
    // A tween whose target is gone ends without its callback: completed stays at 1.
    Destroy(node);
    Pass(2);
    EXPECT_EQ(completed, 1);
}

TEST(Tweens, ChooseTheirClock) {
    Node &game = Node::Create("game"), &real = Node::Create("real");
    Time::SetScale(0);
    Tweens::Move(game, {1, 0, 0}, 0.5f);
    Tweens::Move(real, {1, 0, 0}, 0.5f).SetRealTime();
    Pass(1);
    // The scale is shared by everything, so it is set back at once.
    Time::SetScale(1);
    EXPECT_EQ(game.Position().x, 0);
    EXPECT_EQ(real.Position().x, 1);
}

TEST(Tweens, SwingsEndWhereTheyBegan) {
    Node& node = Node::Create("node");
    // Elasticity decides how far the swing goes to the other side: not at all with 0, by 0.16 with
    // 1, by half of that with 0.5. The peak is the full 0.2 each time.
    for (const auto& [vibrato, elasticity, lowest] : {std::tuple{1, 1.f, 1.f}, {10, 0.f, 1.f}, {10, 1.f, 0.84f}, {10, 0.5f, 0.92f}}) {
        float most = 1, least = 1;
        Tweens::PunchScale(node, {0.2f, 0.2f, 0.2f}, 0.5f, vibrato, elasticity).SetLoops(2);
        // Two rounds of half a second are 90 frames, and each is looked at.
        for (int i = 0; i < 90; i++) {
            Pass(0.012f);
            most = std::max(most, node.LocalScale().x);
            least = std::min(least, node.LocalScale().x);
        }
        EXPECT_EQ(node.LocalScale(), Vec3::One());
        EXPECT_NEAR(most, 1.2f, 0.01f);
        EXPECT_NEAR(least, lowest, 0.01f);
    }
    Tweens::ShakeRotation(node, 1, {0, 0, 30}, 40);
    Pass(0.1f);
    EXPECT_GT(AngleBetween(node.LocalRotation(), {}), 0.5f);
    Pass(1);
    EXPECT_EQ(node.LocalRotation(), Quat{});
}

TEST(Tweens, SequencesPlayTheirPartsInOrderAgainAndAgain) {
    Node& node = Node::Create("node");
    std::string heard;
    Sequence sequence;
    // Plays a move from 0 to 1, a pause to 2, then "b", and the second move from 2 to 3. The
    // scaling is inserted from 0.5 to 1.5 and doesn't make the whole any longer.
    sequence.Append(Tweens::Move(node, {1, 0, 0}, 1).SetEase(Ease::Linear).OnComplete([&] { heard += "a"; }))
        .AppendInterval(1)
        .AppendCallback([&] { heard += "b"; })
        .Append(Tweens::Move(node, {1, 1, 0}, 1).SetEase(Ease::Linear))
        .Insert(0.5f, Tweens::Scale(node, 2, 1))
        .OnComplete([&] { heard += "c"; });
    sequence.SetLoops(2);
    EXPECT_FLOAT_EQ(sequence.Duration(), 3);
    Pass(2.5f);
    EXPECT_EQ(heard, "ab");
    EXPECT_NEAR(node.Position().y, 0.5f, 0.01f);
    EXPECT_EQ(node.LocalScale().x, 2);
    // Now 3.5 seconds in, half a second into the second round. The first move starts from the old
    // place again and not from (1, 1, 0).
    Pass(1);
    EXPECT_NEAR(node.Position().x, 0.5f, 0.02f);
    EXPECT_EQ(node.Position().y, 0);
    Pass(2.5f);
    // "c" comes once, after the last round, while the callbacks inside come in each.
    EXPECT_EQ(heard, "ababc");
    EXPECT_EQ(node.Position(), (Vec3{1, 1, 0}));
}

TEST(Tweens, PathsGoThroughTheirPoints) {
    Node& node = Node::Create("node");
    Tweens::Path(node, {{1, 0, 0}, {1, 0, 1}}, 1).SetEase(Ease::Linear);
    float nearest = 1;
    for (int i = 0; i < 90; i++) {
        Pass(0.012f);
        nearest = std::min(nearest, Distance(node.Position(), {1, 0, 0}));
    }
    // A path of length 2 in 90 frames moves about 0.022 a frame, so some frame must lie within
    // 0.02 of the corner.
    EXPECT_LT(nearest, 0.02f);
    EXPECT_EQ(node.Position(), (Vec3{1, 0, 1}));
}

TEST(Tweens, FadeTheGroupOrElseThePicture) {
    Node& node = Node::Create("node");
    node.MakeRect();
    Image& image = node.Add<Image>();
    Tweens::Fade(node, 0.25f, 0.5f);
    Pass(1);
    EXPECT_EQ(image.colour, (Colour{1, 1, 1, 0.25f}));
    node.Add<CanvasGroup>();
    Tweens::Fade(node, 0.5f, 0.5f).From(0);
    // From takes effect at once, before any frame has run.
    EXPECT_EQ(node.Get<CanvasGroup>()->alpha, 0);
    Tweens::Fill(node, 0.3f, 0.5f);
    Tweens::AnchoredMove(node, {10, 20}, 0.5f);
    Pass(1);
    EXPECT_EQ(node.Get<CanvasGroup>()->alpha, 0.5f);
    // With a CanvasGroup on the node Fade leaves the picture's own colour alone.
    EXPECT_EQ(image.colour.a, 0.25f);
    EXPECT_EQ(image.FillAmount(), 0.3f);
    EXPECT_EQ(node.GetRect()->AnchoredPosition(), (Vec2{10, 20}));
}
