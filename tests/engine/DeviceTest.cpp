/*
 * Checks digests against known answers, and that device addresses and HTTP calls are refused
 * unless they can go out over https. The two audio tests write small Ogg files into a folder of
 * their own, make it the root of Files, and then drive sources with Frame::Run. The first mixes
 * without a card and measures the samples it gets back. The second relies on the clock alone, then
 * opens a null output so that buffers are consumed in real time. SetRoot has to come before the
 * clips are looked up, since they are found below that root.
 */
#include "engine/Frame.h"
#include "engine/audio/Audio.h"
#include "engine/device/Device.h"
#include "engine/net/Digest.h"
#include "engine/net/Http.h"
#include "engine/object/Node.h"
#include "engine/resources/Files.h"
#include "tools/bake/sound/Synth.h"

#include <gtest/gtest.h>

#include <fstream>
#include <thread>

#include <unistd.h>

TEST(Digest, KnownValues) {
    EXPECT_EQ(Digest::Hex(Digest::Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(Digest::Hex(Digest::Sha1("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(Digest::Hex(Digest::Md5("")), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(Digest::Hex(Digest::HmacSha1("key", "The quick brown fox jumps over the lazy dog")),
              "de7c9b85b8b78aa6bc8a7a36f70a90701c9db4d9");
    // Inputs of zero to three bytes meet each case of padding: one byte over gives two equals
    // signs, two give one, and a full group of three gives none.
    for (const auto& [plain, encoded] : {std::pair{"", ""}, {"a", "YQ=="}, {"ab", "YWI="}, {"abc", "YWJj"}})
        EXPECT_EQ(Digest::Base64(plain), encoded);
    // Escaping goes byte by byte over UTF-8, so the one character becomes three escapes. The slash
    // is escaped too, which suits a single part of an address but not a whole path, and the tilde
    // stays.
    EXPECT_EQ(Digest::EscapeUri("a b/烬~"), "a%20b%2F%E7%83%AC~");
    // 32 hexadecimal digits and four hyphens make 36 characters.
    EXPECT_EQ(Digest::NewGuid().size(), 36u);
    EXPECT_NE(Digest::NewGuid(), Digest::NewGuid());
}

TEST(Device, KeepsItsIdAndOpensOnlySafeAddresses) {
    EXPECT_EQ(Device::Id(), Device::Id());
    // The https scheme alone is not enough: an address with a space or a line break in it is
    // refused as well.
    for (const char* address : {"http://example.com", "file:///etc/passwd", "https://a b", "https://a\n", "javascript:1"})
        EXPECT_FALSE(Device::OpenAddress(address)) << address;
    Device::SetClipboard("烬");
    EXPECT_EQ(Device::Clipboard(), "烬");
}

namespace {
// Polls without a limit of its own, so it returns only if the call ends by itself; the test below
// therefore gives each call two seconds.
HttpAnswer WaitFor(HttpCall& call) {
    while (!call.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return call.Answer();
}
}

TEST(Http, FailsPlainlyAndNeverLeavesHttps) {
    for (const char* address : {"http://127.0.0.1:1/", "https://127.0.0.1:1/", "file:///etc/passwd", "nonsense"}) {
        // What Send returns is a temporary that lives until the end of this statement. The call
        // thus outlasts the wait, and the answer is kept by value.
        const HttpAnswer answer = WaitFor(*Http::Send({.address = address, .seconds = 2}));
        EXPECT_FALSE(answer.arrived) << address;
        EXPECT_FALSE(answer.Succeeded());
        // A status of 0 tells a call that got no answer from one that a server refused.
        EXPECT_EQ(answer.status, 0);
        EXPECT_FALSE(answer.error.empty());
    }
    Http::Send({.address = "https://127.0.0.1:1/"});     // dropped at once
}

TEST(Audio, ManyOfAGroupAreOneSoundAndAPieceGoesOnWhereItWas) {
    // The process id keeps test runs that go on side by side out of each other's folders.
    const auto folder = std::filesystem::path(testing::TempDir()) / ("heard" + std::to_string(getpid()));
    std::filesystem::create_directories(folder / "Music");
    // The unnamed stream closes at the end of the statement, so the levels are on disk before the
    // mixer opens.
    std::ofstream(folder / "mixer.txt") << "Master 0.5\n# a comment\nBlow 0.5 0.2\n";
    // 4410 samples at 44100 a second last 0.1 seconds.
    std::vector<float> beep(4410);
    for (size_t i = 0; i < beep.size(); i++) beep[i] = 0.8f * std::sin(float(i) * 0.1f);
    sound::WriteOgg({44100, 1, beep}, folder / "Music/beep.ogg");
    std::vector<float> late(44100 * 2 * 10);             // ten seconds, silent but for the last two
    // The samples of the two channels alternate, so i / 2 is the frame and both channels get the
    // same value. At second 8, i is 705600, the frame is 352800, and its remainder by 4410 is 0:
    // the beep starts from its beginning.
    for (size_t i = 44100 * 2 * 8; i < late.size(); i++) late[i] = beep[i / 2 % 4410];
    sound::WriteOgg({44100, 2, late}, folder / "Music/late.ogg");
    Files::SetRoot(folder);
    ASSERT_TRUE(AudioMixer::OpenUnheard());
    // Moves the clock first so that newly started sources are taken up, then hears 2205 samples,
    // which is 0.05 times 44100, and gives the highest of them.
    const auto loudest = [] {
        Frame::Run(0.05f);
        const std::vector<float> heard = AudioMixer::Hear(2205);
        return *std::ranges::max_element(heard);
    };
    const auto strike = [] {
        AudioSource& blow = Node::Create("blow").Add<AudioSource>();
        blow.clip = AudioClip::Find("Music/beep");
        blow.group = AudioMixer::FindGroup("Blow");
        blow.Play();
    };
    strike();
    const float one = loudest();
    EXPECT_GT(one, 0.05f);
    // The beep's peak of 0.8 passes through Blow at 0.5 and Master at 0.5, which leaves 0.2; the
    // 0.02 is tolerance.
    EXPECT_LT(one, 0.8f * 0.5f * 0.5f + 0.02f);
    // Half a second is longer than the beep, so the first strike has ended before five start
    // together.
    Frame::Run(0.5f);
    AudioMixer::Hear(22050);
    for (int i = 0; i < 5; i++) strike();
    EXPECT_NEAR(loudest(), one, 0.02f);

    AudioSource& music = Node::Create("music").Add<AudioSource>();
    music.clip = AudioClip::Find("Music/late");
    music.Play();
    // The strikes last 0.1 seconds and only 0.05 of them have been heard. This block takes up the
    // rest, so that the next one holds nothing but the silent start of the music.
    loudest();
    EXPECT_LT(loudest(), 0.01f);
    // Second 8.5 lies within the last two seconds, the only part of the piece that sounds.
    music.Play(8.5f);
    EXPECT_NEAR(music.Position(), 8.5f, 0.01f);
    EXPECT_GT(loudest(), 0.1f);
    std::filesystem::remove_all(folder);
}

TEST(Audio, PlaysByTheClockWithoutASoundCard) {
    const auto folder = std::filesystem::path(testing::TempDir()) / ("audio" + std::to_string(getpid()));
    std::filesystem::create_directories(folder / "Music");
    // Silence is enough here, as only the length of half a second and the position are looked at.
    sound::WriteOgg({44100, 1, std::vector<float>(44100 / 2)}, folder / "Music/beep.ogg");
    Files::SetRoot(folder);
    EXPECT_FALSE(AudioClip::Find("Music/none"));
    AudioSource& source = Node::Create("source").Add<AudioSource>();
    source.clip = AudioClip::Find("Music/beep");
    ASSERT_TRUE(source.clip);
    EXPECT_NEAR(source.clip->length, 0.5f, 0.01f);
    EXPECT_EQ(source.clip, AudioClip::Find("Music/beep"));
    source.Play();
    // 0.4 of 0.5 seconds are over, so it still plays; the next 0.2 take the clock past the end.
    Frame::Run(0.4f);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_NEAR(source.Position(), 0.4f, 1e-4f);
    Frame::Run(0.2f);
    EXPECT_FALSE(source.IsPlaying());
    source.loop = true;
    source.Play();
    // Seven seconds are fourteen times the clip's length, so only the loop keeps it playing.
    Frame::Run(7);
    EXPECT_TRUE(source.IsPlaying());
    source.GetNode().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_TRUE(AudioMixer::FindGroup("Master"));

    // Through a card that nobody hears: a short sound and a long one that is read while it plays.
    setenv("ALSOFT_DRIVERS", "null", 1);
    sound::WriteOgg({44100, 1, std::vector<float>(44100 * 9)}, folder / "Music/long.ogg");
    ASSERT_TRUE(AudioMixer::Open());
    source.GetNode().SetActive(true);
    AudioSource& music = Node::Create("music").Add<AudioSource>();
    music.clip = AudioClip::Find("Music/long");
    music.loop = true;
    source.loop = false;
    music.pitch = 8;                                     // so that its first buffers run out meanwhile
    source.Play();
    music.Play();
    for (int i = 0; i < 40; i++) {                       // more than there are voices
        AudioSource& other = Node::Create("other").Add<AudioSource>();
        other.clip = source.clip;
        other.Play();
    }
    // The clock advances 0.5 seconds while about 0.2 really pass. The sleep matters because the
    // output uses up its buffers in real time: at pitch 8 those 0.2 seconds consume about 1.6
    // seconds of the music.
    for (int i = 0; i < 10; i++) {
        Frame::Run(0.05f);
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    EXPECT_TRUE(music.IsPlaying());
    AudioMixer::SetPaused(true);
    AudioMixer::SetPaused(false);
    // The music is destroyed while it plays, and one more frame runs to show that the mixer copes
    // with a source that is gone.
    DestroyNow(music.GetNode());
    Frame::Run(0.05f);
    std::filesystem::remove_all(folder);
}
