// gallery SCENE.tree OUT.png [WIDTH HEIGHT [SECONDS]]: draws a scene through the game's renderer after it has run for a while.
// Nodes may say `Play clips=[hero/Move_Sword, hero/Attack_Sword_1] at=0.2`: a clip for each layer, from that time on.
#include "engine/Frame.h"
#include "engine/animation/Animation.h"
#include "engine/base/Guard.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"

#include <chrono>
#include <cstdio>
#include <fstream>
#include <sstream>

class Play : public Component {
    COMPONENT(Play, Component, clips, at)
public:
    std::vector<std::string> clips;
    float at = 0;
    void OnStart() override {
        AnimationPlayer& player = GetNode().GetOrAdd<AnimationPlayer>();
        for (size_t layer = 0; layer < clips.size(); layer++) {
            if (ClipState* state = player.Play(int(layer), Clip::Find(clips[layer]))) state->SetTime(at);
            else throw MissingReference("no clip " + clips[layer]);
        }
    }
};

static void AddCamera() {                                // where the game's own stands
    Node& node = Node::Create("Camera");
    node.SetPose({0, 18.8f, -17.2f}, Quat::FromDegrees({45, 0, 0}));
    node.Add<Camera>();
}

static double MillisecondsPerFrame() {
    constexpr int frames = 5;
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < frames; i++) Render::DrawFrame(), Render::SavePicture("/dev/null");
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() / frames;
}

int main(int count, char** arguments) {
    if (count < 3) return std::fprintf(stderr, "Use: gallery SCENE.tree OUT.png [WIDTH HEIGHT [SECONDS]]\n"), 2;
    const int width = count > 4 ? std::atoi(arguments[3]) : 1080, height = count > 4 ? std::atoi(arguments[4]) : 2340;
    const float seconds = count > 5 ? std::strtof(arguments[5], nullptr) : 0.05f;
    std::ostringstream text;
    text << std::ifstream(arguments[1]).rdbuf();
    const bool isFine = Guarded("gallery", [&] {
        Instantiate(*Template::Parse(text.str(), arguments[1]));
        if (!Scenes::Find<Camera>()) AddCamera();
    });
    if (!isFine || !Render::Open(width, height, true)) return 1;
    for (float time = 0; time < seconds; time += 1.f / 90) Frame::Run(1.f / 90);
    Render::DrawFrame();
    if (!Render::SavePicture(arguments[2])) return 1;
    const Render::Stats stats = Render::LastStats();
    std::printf("%d draw calls, %d triangles, %d instances", stats.drawCalls, stats.triangles, stats.instances);
    if (std::getenv("BENCH")) std::printf(", %.1f ms", MillisecondsPerFrame());
    std::printf("\n");
    Scenes::UnloadAll();
    Render::Close();
}
