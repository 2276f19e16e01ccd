// The game in a window.
#include "engine/Frame.h"
#include "engine/audio/Audio.h"
#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/object/Scene.h"
#include "engine/render/Render.h"
#include "engine/resources/Files.h"
#include "engine/time/Time.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <thread>

using Clock = std::chrono::steady_clock;

static float SecondsSince(Clock::time_point time) { return std::chrono::duration<float>(Clock::now() - time).count(); }

// Frames at the rate that the game wants, or slower where the display is.
static void Play() {
    constexpr float longest = 0.25f;                     // a laptop that slept must not replay the night
    Clock::time_point last = Clock::now();
    while (Device::PollEvents()) {
        if (Device::IsAway()) {
            AudioMixer::SetPaused(true);
            while (Device::IsAway() && Device::PollEvents()) std::this_thread::sleep_for(std::chrono::milliseconds(50));
            AudioMixer::SetPaused(false);
            last = Clock::now();
            continue;
        }
        const float passed = SecondsSince(last), wanted = 1 / float(Time::TargetFrameRate());
        if (passed < wanted * 0.9f) {
            std::this_thread::sleep_for(std::chrono::duration<float>(wanted - passed));
            continue;
        }
        last = Clock::now();
        Frame::Run(std::min(passed, longest));
        Device::ShowFrame();
    }
}

int main(int, char** arguments) {
    const auto folder = std::filesystem::canonical("/proc/self/exe").parent_path();
    const auto content = std::filesystem::is_directory(folder / "content") ? folder / "content" : folder.parent_path() / "content";
    if (!std::filesystem::is_directory(content)) {
        std::fprintf(stderr, "%s: the game's content is missing. Start it with ./play\n", arguments[0]);
        return 1;
    }
    Files::SetRoot(content);
    std::signal(SIGHUP, [](int) { Device::Quit(); });    // its terminal was closed: it saves, as after Ctrl-C
    std::signal(SIGPIPE, SIG_IGN);                       // nobody reads its log any more
    const Vec2 size = Device::FirstWindowSize();
    if (!Render::Open(int(size.x), int(size.y), false)) {
        std::fprintf(stderr, "The game needs a display with OpenGL ES 3.0.\n");
        return 1;
    }
    AudioMixer::Open();
    Scenes::Load("S0");
    Play();
    Frame::Quit();
    Render::Close();
}
