// uishot PANEL OUT.png [STATE] [WIDTHxHEIGHT] [SECONDS]: draws a panel as its sample fills it, after a while, without a window.
#include "engine/Frame.h"
#include "engine/render/Gpu.h"
#include "engine/render/Render.h"
#include "engine/resources/Files.h"
#include "engine/ui/ScreenRender.h"
#include "tools/uishot/Sample.h"

#include <cstdio>
#include <fstream>

// A file that can't be opened reads as an empty string, so a panel without a sample still has the
// states main and short.
static std::string ReadAll(const std::string& path) {
    std::ifstream in(path);
    return {std::istreambuf_iterator<char>(in), {}};
}

// Returns 0 for a saved picture, 2 for too few arguments or an unreadable size, and 1 for other
// failures, among them an unknown state, which Find throws.
int main(int count, char** arguments) try {
    if (count < 3) {
        std::fputs("Use: uishot PANEL OUT.png [STATE] [WIDTHxHEIGHT] [SECONDS]\nas in uishot panels/MainPanel shot.png boss\n", stderr);
        return 2;
    }
    const std::string panel = arguments[1], wanted = count > 3 ? arguments[3] : "main";
    Files::SetBakedRoot("build/content");
    const Sample sample(panel, ReadAll("tests/" + panel + ".sample"));
    const Sample::State& state = sample.Find(wanted);
    int width = int(state.width), height = int(state.height);
    // Both numbers must be read: "800x" yields only one and ends here.
    if (count > 4 && std::sscanf(arguments[4], "%dx%d", &width, &height) != 2) {
        std::fprintf(stderr, "%s is no size\n", arguments[4]);
        return 2;
    }
    if (!Render::Open(width, height, true)) {
        std::fprintf(stderr, "There is no graphics library to draw with\n");
        return 1;
    }
    sample.Show(state);
    // Time passes in steps of a thirtieth of a second, rounded up: 0.05 runs two frames. Without
    // the argument none runs.
    for (float left = count > 5 ? std::strtof(arguments[5], nullptr) : 0; left > 0; left -= 1 / 30.f) Frame::Run(1 / 30.f);
    // Zeroed after the frames above, so that the printed counts leave them out.
    Gpu::Drawn() = {};
    const Colour behind{0.16f, 0.13f, 0.25f, 1};
    Gpu::UseWindow(width, height);
    Gpu::Clear(&behind, true);
    ScreenRender::Draw();
    std::printf("%s: %d draw calls, %d triangles\n", panel.c_str(), Gpu::Drawn().drawCalls, Gpu::Drawn().triangles);
    // Saved before Render::Close, with the result kept for the exit code.
    const bool isSaved = Render::SavePicture(arguments[2]);
    Frame::Quit();
    Render::Close();
    return isSaved ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
