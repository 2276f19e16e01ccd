// gallery SCENE.tree OUT.png [WIDTH HEIGHT [SECONDS]]: draws a scene through the game's renderer after it has run for a while.
// gallery sheets FOLDER [NAME]: draws everything that is seen side by side, or only the sheets whose name begins like that.
// gallery row OUT.webp PICTURE.png ...: puts pictures of the game side by side, for a page.
// gallery skill KIND: prints a skill to begin with, or the catalogue put right, as content/FORMATS.md says.
// gallery tentacle FILE.tree: prints a tentacle made of bare bones with what moves it.
// Reads the baked content where there is some. With BENCH set it also says how long a frame takes to draw.
#include "engine/base/Guard.h"
#include "engine/object/Scene.h"
#include "engine/render/Render.h"
#include "engine/resources/Files.h"
#include "tools/gallery/Edit.h"
#include "tools/gallery/Gallery.h"
#include "tools/gallery/Row.h"
#include "tools/gallery/Sheets.h"
#include "tools/gallery/SkillDrafts.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <new>

static int allocations = 0;                              // a steady frame should need none
void* operator new(std::size_t size) {
    allocations++;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

static void Measure() {
    constexpr int frames = 10;
    Render::DrawFrame();
    Render::SavePicture("/dev/null");                    // waits for everything before
    const auto start = std::chrono::steady_clock::now();
    allocations = 0;
    for (int i = 0; i < frames; i++) Render::DrawFrame();
    const int made = allocations / frames;
    Render::SavePicture("/dev/null");
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    std::printf(", %.1f ms, %d allocations a frame", seconds * 1000 / frames, made);
}

int main(int count, char** arguments) {
    if (count < 3) {
        std::fputs("Use: gallery SCENE.tree OUT.png [WIDTH HEIGHT [SECONDS]]\n     gallery sheets FOLDER [NAME]\n"
                   "     gallery row OUT.webp PICTURE.png ...\n"
                   "     gallery skill new|direct|area|drop|projectile|defaults|counts\n     gallery tentacle FILE.tree\n", stderr);
        return 2;
    }
    const std::string what = arguments[1];
    if (std::filesystem::exists("build/content")) Files::SetRoot("build/content");
    if (!std::filesystem::exists(Files::Root())) {
        std::fprintf(stderr, "Start it in the game's folder: there is no content here\n");
        return 2;
    }
    if (what == "sheets") return Guarded("sheets", [&] { Sheets::Draw(count > 3 ? arguments[3] : "", arguments[2]); }) ? 0 : 1;
    if (what == "row") return Guarded("row", [&] { SaveRow({arguments + 3, arguments + count}, arguments[2]); }) ? 0 : 1;
    if (what == "skill")
        return Guarded(what, [&] { std::fputs(SkillDrafts::Run(arguments[2], SkillDatabase::Get()).c_str(), stdout); }) ? 0 : 1;
    if (what == "tentacle") return Guarded(what, [&] { std::fputs(Edit::ChangeTentacl(arguments[2]).c_str(), stdout); }) ? 0 : 1;
    if (std::filesystem::path(what).parent_path().filename() == "scenes") {
        std::fprintf(stderr, "%s begins the game, on your own save: the play-tester shows scenes\n", what.c_str());
        return 2;
    }
    const int width = count > 4 ? std::atoi(arguments[3]) : 1080, height = count > 4 ? std::atoi(arguments[4]) : 2340;
    const float seconds = count > 5 ? std::strtof(arguments[5], nullptr) : 0.05f;
    if (!Render::Open(width, height, true) || !Guarded("gallery", [&] { Gallery::Show(arguments[1], seconds); })) return 1;
    Render::DrawFrame();
    const Render::Stats stats = Render::LastStats();
    if (!Render::SavePicture(arguments[2])) return 1;
    std::printf("%d draw calls, %d triangles, %d instances", stats.drawCalls, stats.triangles, stats.instances);
    if (std::getenv("BENCH")) Measure();
    std::printf("\n");
    Scenes::UnloadAll();
    Render::Close();
}
