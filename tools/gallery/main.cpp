// gallery SCENE.tree OUT.png [WIDTH HEIGHT [SECONDS]]: draws a scene through the game's renderer after it has run for a while.
// Reads the baked content where there is some. With BENCH set it also says how long a frame takes to draw.
#include "engine/base/Guard.h"
#include "engine/object/Scene.h"
#include "engine/render/Render.h"
#include "engine/resources/Files.h"
#include "tools/gallery/Gallery.h"

#include <chrono>
#include <cstdio>

static double MillisecondsPerFrame() {
    constexpr int frames = 10;
    Render::SavePicture("/dev/null");                    // waits for everything before
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < frames; i++) Render::DrawFrame();
    Render::SavePicture("/dev/null");
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() / frames;
}

int main(int count, char** arguments) {
    if (count < 3) return std::fprintf(stderr, "Use: gallery SCENE.tree OUT.png [WIDTH HEIGHT [SECONDS]]\n"), 2;
    const int width = count > 4 ? std::atoi(arguments[3]) : 1080, height = count > 4 ? std::atoi(arguments[4]) : 2340;
    const float seconds = count > 5 ? std::strtof(arguments[5], nullptr) : 0.05f;
    if (std::filesystem::exists("build/content")) Files::SetRoot("build/content");
    if (!Render::Open(width, height, true) || !Guarded("gallery", [&] { Gallery::Show(arguments[1], seconds); })) return 1;
    Render::DrawFrame();
    const Render::Stats stats = Render::LastStats();
    if (!Render::SavePicture(arguments[2])) return 1;
    std::printf("%d draw calls, %d triangles, %d instances", stats.drawCalls, stats.triangles, stats.instances);
    if (std::getenv("BENCH")) std::printf(", %.1f ms", MillisecondsPerFrame());
    std::printf("\n");
    Scenes::UnloadAll();
    Render::Close();
}
