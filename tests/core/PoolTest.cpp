/*
 * Tries the pools for effects, objects and sounds, the AudioControl that plays sounds and music,
 * and the helpers for walking nodes and testing areas. SetUp instantiates the pool templates,
 * which the static pool calls need. Effects are parsed from a line of text and clips are written
 * as silence, so what counts is which nodes are active, how loud they are and where they stand in
 * time. Play moves that time, and its frame length decides how closely a moment is met.
 */
#include "engine/Frame.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/resources/Files.h"
#include "game/core/AreaShapes.h"
#include "game/core/AudioControl.h"
#include "game/core/EngineExtension.h"
#include "game/core/effects/ParticleDestroySelf.h"
#include "game/core/effects/Pool_Effect.h"
#include "game/core/effects/Pool_OBJ.h"
#include "game/core/effects/Pool_Sound.h"
#include "game/core/save/PlayerInfo.h"
#include "tests/core/CoreTest.h"
#include "tools/bake/sound/Synth.h"

#include <set>

namespace {
class PoolTest : public CoreTest {
protected:
    void SetUp() override {
        for (const char* pool : {"Pool/Pool_OBJ", "Pool/Pool_Effect", "Pool/Pool_Sound"}) Instantiate(*Template::Load(pool));
    }
    // The default gives an effect two seconds to live; an empty string leaves the component out,
    // so that the pool has to supply one.
    static TemplateRef Effect(const std::string& name, const std::string& components = " | ParticleDestroySelf Time=2") {
        return Template::Parse(name + components + "\n", name);
    }
    static void Record(const std::string& clip) {        // half a second of silence
        std::filesystem::create_directories(Files::Root() / "Music");
        sound::WriteOgg(sound::Samples{.channels = 1, .data = std::vector<float>(20000)}, Files::Root() / "Music" / (clip + ".ogg"));
    }
};
}

TEST_F(PoolTest, LendsAndTakesBackTheSameNode) {
    const TemplateRef spark = Effect("Spark");
    Node* const first = Pool_Effect::GetResources(spark, 1.5f);
    ASSERT_TRUE(first);
    EXPECT_EQ(first->LocalScale(), Vec3::One() * 1.5f);
    const Ref<Node> kept = first;
    // 19 frames of 0.1 stay short of the two seconds; the three after them bring 2.2 and the node
    // goes back.
    Play(1.9f, 0.1f);
    EXPECT_TRUE(kept->IsActive());
    Play(0.3f, 0.1f);
    EXPECT_FALSE(kept->IsActive());
    // It is back already, so a second return is refused.
    EXPECT_FALSE(Pool_Effect::TryRemoveResources(first));
    EXPECT_EQ(Pool_Effect::GetResources(spark, 1), first);
    // The new time replaces the two seconds of the template, so the node is still lent after 4.8.
    first->Need<ParticleDestroySelf>().RefreshTime(5);
    Play(4.8f, 0.1f);
    EXPECT_TRUE(kept->IsActive());
}

TEST_F(PoolTest, WhatIsSwitchedOffWithItsParentGoesBackAtTheFramesEnd) {
    Node& parent = Node::Create("parent");
    const TemplateRef spark = Effect("Trail");
    Node* const node = Pool_Effect::GetResources(spark, &parent, 1);
    parent.SetActive(false);
    // The wish is only noted here: the node stays below its parent until the frame has run.
    EXPECT_TRUE(Pool_Effect::TryRemoveResourcesDeferred(node));
    EXPECT_EQ(node->Parent(), &parent);
    Frame::Run(0.1f);
    EXPECT_NE(node->Parent(), &parent);
    EXPECT_EQ(Pool_Effect::GetResources(spark, &parent, 1), nullptr);        // over before it began

    // Given back and lent anew within one frame: the old wish doesn't take the new one away.
    parent.SetActive(true);
    Node* const again = Pool_Effect::GetResources(spark, &parent, 1);
    Pool_Effect::TryRemoveResourcesDeferred(again);
    Pool_Effect::TryRemoveResources(again);
    ASSERT_EQ(Pool_Effect::GetResources(spark, &parent, 1), again);
    // This frame works off the deferred wishes. The one from the earlier loan must have lapsed, or
    // the node would be switched off in the middle of the new one.
    Frame::Run(0.1f);
    EXPECT_TRUE(again->IsActive());
}

TEST_F(PoolTest, NamesBelongToTheFirstAndEveryEffectHasALife) {
    // Two templates with one name: the first to be lent takes the name, and the other gets nothing
    // from then on.
    const TemplateRef bare = Effect("Bare", ""), other = Effect("Bare", "");
    Node* const node = Pool_Effect::GetResources(bare, 1);
    ASSERT_TRUE(node && node->Get<ParticleDestroySelf>());
    Pool_Effect::GetResources(bare, 1);
    // Logged once for two loans, so the log isn't filled by an effect that is used often.
    EXPECT_EQ(Logged("回收时间为 2 秒"), 1);
    // Asked twice, refused twice, logged once.
    for (int i = 0; i < 2; i++) EXPECT_EQ(Pool_Effect::GetResources(other, 1), nullptr);
    EXPECT_EQ(Logged("[Pool_Effect] 懒注册失败："), 1);
    Play(2.2f, 0.1f);
    EXPECT_FALSE(node->IsActive());
    EXPECT_THROW(Pool_OBJ::GetResources("Nothing", 1), InvalidOperation);
}

TEST_F(PoolTest, SoundsEndAndStayUnderTheirCap) {
    // The four numbered clips are those that ShowRandomSFX picks from under their common name.
    for (const char* name : {"按钮点击", "怪物受击1", "怪物受击2", "怪物受击3", "怪物受击4"}) Record(name);
    DataContral::LoadData();
    DataContral::PlayerData().SFXScale = 0.8f;
    AudioControl& audio = Node::Create("Audio").Add<AudioControl>();
    audio.Init();
    Node* const sound = audio.PlaySFXOnce("按钮点击", "", 5, 1, 0.5f);
    ASSERT_TRUE(sound);
    // The call's 0.5 times the player's SFXScale of 0.8.
    EXPECT_FLOAT_EQ(sound->Need<AudioSource>().volume, 0.4f);
    // The clip is far shorter than the 5 seconds asked for, and the node stays for the whole time:
    // active at 4.5, back at 5.5.
    Play(4.5f);
    EXPECT_TRUE(sound->IsActive());
    Play(1);
    EXPECT_FALSE(sound->IsActive());
    const auto playing = [] {
        int n = 0;
        for (const AudioSource* each : Scenes::FindAll<AudioSource>(false)) n += each->IsPlaying();
        return n;
    };
    const auto hit = [&](int times, float pause) {
        // With a pause of 0 Play runs no frame, so the calls all fall in the same moment.
        for (int i = 0; i < times; i++) {
            audio.ShowRandomSFX("怪物受击", 4, 4);
            Play(pause, pause);
        }
    };
    hit(9, 0);
    EXPECT_EQ(playing(), 1);                             // at once they are one sound, and the others take no place
    // Six hits in 0.36 seconds would all overlap, as each clip lasts about half a second; the cap
    // holds them at 4.
    hit(6, 0.06f);
    EXPECT_EQ(playing(), 4);
    // Long enough for the hits to end and their nodes to return to the pool.
    Play(3, 0.1f);
    audio.ShowSFX("按钮点击");                            // takes one of the four nodes: no hit any more
    hit(6, 0.06f);
    // Four hits and the button. If the node reused for the button still counted as a hit, only
    // three hits would fit under the cap.
    EXPECT_EQ(playing(), 5);
    audio.ShowSFX("没有");
    EXPECT_TRUE(Logged("没有这个音乐:没有"));
}

TEST_F(PoolTest, MusicFadesAndGoesOnWhereItWasLeft) {
    for (const char* name : {"BGM", "BGM2"}) {
        std::filesystem::create_directories(Files::Root() / "Music");
        // Nine seconds of stereo at 44100 samples a second, longer than the positions checked
        // below.
        sound::WriteOgg({44100, 2, std::vector<float>(44100 * 2 * 9)}, Files::Root() / "Music" / (std::string(name) + ".ogg"));
    }
    DataContral::LoadData();
    DataContral::PlayerData().MusicScale = 0.8f;
    AudioControl& audio = Node::Create("Audio").Add<AudioControl>();
    AudioSource& music = audio.GetNode().Need<AudioSource>();
    // 0.2 seconds end in the middle of a fade, so the next call meets a change that isn't
    // finished.
    const auto cross = [&](const char* to) {
        AudioControl::FadeToMusic(to);
        Play(0.2f, 0.05f);
    };
    AudioControl::ShowMusic("BGM");
    Play(3, 0.1f);
    cross("BGM2");
    EXPECT_LT(music.volume, 0.3f);
    cross("BGM");                                        // he turns back at the border
    EXPECT_EQ(audio.CurrentMusic(), "BGM");
    Play(0.3f, 0.05f);
    EXPECT_FLOAT_EQ(music.volume, 0.8f);
    // 3 + 0.2 + 0.2 + 0.3 seconds: the music went on through both fades, since it was never fully
    // left.
    EXPECT_NEAR(music.Position(), 3.7f, 0.1f);
    cross("BGM2");
    Play(2, 0.1f);
    EXPECT_EQ(audio.CurrentMusic(), "BGM2");
    EXPECT_FLOAT_EQ(music.volume, 0.8f);
    cross("BGM");
    Play(1, 0.1f);
    // From 3.7 it plays for about 0.25 more while it fades out, then stands still for as long as
    // BGM2 plays. Of the last 1.2 seconds about 0.25 go to BGM2's fade, which leaves 0.95.
    EXPECT_NEAR(music.Position(), 3.95f + 0.95f, 0.15f) << "it waited for him";
}

TEST_F(PoolTest, SoundsClimbByStepsAndTalkInSyllables) {
    Record("数钱");
    for (int i = 1; i <= 9; i++) {
        Record("speech_" + std::to_string(i));
        Record("speech_sound_" + std::to_string(i));
    }
    AudioControl& audio = Node::Create("Audio").Add<AudioControl>();
    DataContral::LoadData();
    DataContral::PlayerData().SFXScale = 0.5f;
    EXPECT_EQ(audio.PlaySFXOnce("数钱", "", 0, 1, 1)->Need<AudioSource>().volume, 0.5f) << "before Init";
    Play(1, 0.1f);

    // Pitches are rounded to whole tenths so that they compare exactly, and a multiset keeps
    // sounds that are alike.
    const auto heard = [] {
        std::multiset<std::pair<std::string, int>> sounds;
        for (const AudioSource* each : Scenes::FindAll<AudioSource>(false))
            if (each->clip) sounds.insert({each->GetNode().name, int(std::lround(each->pitch * 10))});
        return sounds;
    };
    // The interval of 0.04 blocks the second call of each turn, while the 0.1 seconds played
    // between turns let the next one through.
    audio.PreloadChangeMusic({.Key = "数钱", .ResetTime = 1, .AllNum = 3, .OnceValue = 0.1f, .IntervalTime = 0.04f});
    for (int i = 0; i < 4; i++) {
        audio.ShowChangeSFX("数钱");
        audio.ShowChangeSFX("数钱");                     // too soon
        Play(0.1f, 0.05f);
    }
    // Eight calls, four sounds, with pitches rising by OnceValue from 1.0 to 1.2 and 1.0 heard
    // twice.
    EXPECT_EQ(heard(), (std::multiset<std::pair<std::string, int>>{{"数钱", 10}, {"数钱", 10}, {"数钱", 11}, {"数钱", 12}}));
    // Longer than ResetTime, and the earlier sounds have ended by then, so the first one heard is
    // the new one.
    Play(1.2f, 0.1f);
    audio.ShowChangeSFX("数钱");
    EXPECT_EQ(heard().begin()->second, 10) << "after a pause it begins anew";
    Play(1, 0.1f);

    audio.ShowTalk();
    Play(0.5f, 0.05f);
    const auto syllables = heard();
    EXPECT_TRUE(syllables.size() >= 3 && syllables.size() <= 5) << syllables.size();
    // The set drops pairs of name and pitch that are alike, so equal sizes mean that none came
    // twice.
    EXPECT_EQ(std::set(syllables.begin(), syllables.end()).size(), syllables.size()) << "one was said twice";
}

TEST(EngineExtension, WalksLevelByLevel) {
    Node& root = Node::Create("root");
    Node::Create("A1", &Node::Create("A", &root));
    Node::Create("B", &root);
    std::string walk;
    EngineExtension::IterateObject(root, [&](Node&, const std::string& path) { walk += path + " "; });
    // The root comes first with an empty path, hence the leading space. A1 follows B, though it
    // was created before it.
    EXPECT_EQ(walk, " A B A/A1 ");
    // There is no fixture here to clear the scene.
    DestroyNow(root);
}

TEST(AreaShapes, Shapes) {
    using namespace EngineExtension;
    // The rectangle is 2 wide, so 1 to each side: 0.9 is in, 1.1 is out. The fan of 90 degrees
    // opens 45 to each side and ends at 10; the point at 3.83 and 9.24 is just over 10 away.
    // Height doesn't count, as the point at y 3 shows.
    struct { Vec3 point; bool inRect, inFan; } const points[]{
        {{0.9f, 0, 5}, true, true}, {{1.1f, 0, 5}, false, true}, {{0, 0, -0.1f}, false, false}, {{0, 0, 10.1f}, false, false},
        {{0, 3, 5}, true, true}, {{3, 0, 6}, false, true}, {{3.83f, 0, 9.24f}, false, false}, {{0, 0, 9.9f}, true, true}};
    for (const auto& each : points) {
        EXPECT_EQ(IsInRect(each.point, {}, {0, 0, 10}, 2), each.inRect) << each.point.x << " " << each.point.z;
        EXPECT_EQ(IsInFan(each.point, {}, {0, 0, 10}, 90), each.inFan) << each.point.x << " " << each.point.z;
    }
    // The foot of the perpendicular on the line, but at the point's own height of 1.
    EXPECT_EQ(GetVerticalPointOfLine({3, 1, 4}, {}, {10, 0, 0}), (Vec3{3, 1, 0}));
    EXPECT_TRUE(IsInArea({1, 0, 1}, {{0, 0, 0}, {2, 0, 0}, {2, 0, 2}, {0, 0, 2}}));
    EXPECT_FALSE(IsInArea({3, 0, 1}, {{0, 0, 0}, {2, 0, 0}, {2, 0, 2}, {0, 0, 2}}));
    EXPECT_FALSE(IsInArea({}, {}));
}
