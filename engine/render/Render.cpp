/*
 * Owns the window's drawing state and runs a frame: the world first, then the screens over it.
 * Open has to come before DrawFrame and SavePicture, which do nothing while isOpen is false. The
 * area's light is worked out anew for each frame from the names and times that SetArea leaves
 * behind. Pace gets the frame times and answers with how much the painter may leave out.
 */
#include "engine/render/Render.h"

#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/render/Area.h"
#include "engine/render/Camera.h"
#include "engine/render/Pace.h"
#include "engine/render/WorldPainter.h"
#include "engine/time/Time.h"
#include "engine/ui/ScreenRender.h"

#include <cstdlib>
#include <epoxy/gl.h>
#include <optional>
#include <png.h>

static bool isOpen = false;
static Vec2 screenSize{1080, 2340}, windowSize;
static std::unique_ptr<WorldPainter> painter;
static std::optional<Pace> pace;                         // only on a display: pictures for a file don't depend on the machine

// The light runs from one area to the next.
static std::string areaName;
static Area areaBefore, areaBetween;
static float areaSeconds = 0;
static double areaStart = 0;

static const Area& CurrentArea() {
    const Camera* camera = Camera::Main();
    // Until SetArea gives a name, the main camera's own area counts, or the empty name without a
    // camera.
    if (areaName.empty()) return Area::Find(camera ? camera->area : "");
    const float t = areaSeconds > 0 ? float((Time::RealNow() - areaStart) / areaSeconds) : 1;
    // The mix is kept in a static, since a reference to it is returned. Half a second into a blend
    // of 2 seconds, t is 0.25.
    return t >= 1 ? Area::Find(areaName) : areaBetween = Area::Between(areaBefore, Area::Find(areaName), t);
}

bool Render::Open(int width, int height, bool offscreen) {
    if (isOpen) return true;
    if (offscreen) setenv("SDL_VIDEODRIVER", "offscreen", 1);
    if (!Device::OpenWindow("烬行", width, height)) return false;
    screenSize = windowSize = Device::WindowPixels();
    Gpu::Begin();
    painter = std::make_unique<WorldPainter>();
    // A display of 60 Hz asks for 40 frames, as 48 is above the limit; one of 30 Hz asks for 24.
    if (!offscreen) pace.emplace(std::min(40.f, Device::DisplayRate() * 0.8f));
    return isOpen = true;
}

void Render::Close() {
    if (!isOpen) return;
    isOpen = false;
    // The painter and the texture pages go while the window is still open.
    painter = nullptr;
    pace.reset();
    Texture::ForgetPages();
    Device::CloseWindow();
}

bool Render::IsOpen() { return isOpen; }
Vec2 Render::ScreenSize() { return screenSize; }
void Render::SetScreenSize(int width, int height) { screenSize = {float(width), float(height)}; }

void Render::SetArea(const std::string& name, float seconds) {
    if (name == areaName) return;
    // Must be read before the name changes. A change in the middle of a blend thus starts from the
    // mixed light and doesn't jump.
    areaBefore = CurrentArea();
    areaName = name;
    areaSeconds = seconds;
    areaStart = Time::RealNow();
}

void Render::DrawFrame() {
    if (!isOpen) return;
    const Vec2 size = Device::WindowPixels();
    const bool isResized = !(size == windowSize);
    // A size from SetScreenSize holds until the window itself changes.
    if (isResized) screenSize = windowSize = size;
    Gpu::Drawn() = {};
    const bool hasWorld = painter->Draw(int(screenSize.x), int(screenSize.y), CurrentArea(), pace ? pace->Simpler() : 0);
    ScreenRender::Draw();
    const bool isTelling = hasWorld && !isResized && Device::HasFocus();     // a covered window gets few frames
    // One frame that tells nothing throws away the whole window that was being counted.
    if (pace) isTelling ? pace->Count(Time::RealDelta()) : pace->Restart();
}

Render::Stats Render::LastStats() { return {Gpu::Drawn().drawCalls, Gpu::Drawn().triangles, Gpu::Drawn().instances}; }

bool Render::SavePicture(const std::string& pngPath) {
    if (!isOpen) return false;
    const int width = int(screenSize.x), height = int(screenSize.y);
    std::vector<uint8_t> pixels(size_t(width) * height * 4);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // Whatever alpha the drawing left behind, the saved picture is opaque.
    for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
    png_image image{.version = PNG_IMAGE_VERSION, .width = png_uint_32(width), .height = png_uint_32(height), .format = PNG_FORMAT_RGBA};
    // OpenGL gives the lowest row first; the negative stride makes libpng write the rows the other
    // way round.
    return png_image_write_to_file(&image, pngPath.c_str(), 0, pixels.data(), -width * 4, nullptr);
}

// ---------------------------------------------------------------------------------------------------- marks for developers

static std::vector<DebugDraw::Mark> marks;

void DebugDraw::Line(Vec3 from, Vec3 to, Colour colour, float seconds) {
    if (isOpen) marks.push_back({from, to, colour, Time::RealNow() + seconds});
}

void DebugDraw::Circle(Vec3 centre, float radius, Colour colour, float seconds) {
    constexpr int sides = 32;
    const auto at = [&](int i) {
        const float angle = 2 * std::numbers::pi_v<float> * float(i) / sides;
        return centre + Vec3{std::sin(angle), 0, std::cos(angle)} * radius;
    };
    // The last side ends at at(32), a full turn, which closes the circle.
    for (int i = 0; i < sides; i++) Line(at(i), at(i + 1), colour, seconds);
}

const std::vector<DebugDraw::Mark>& DebugDraw::Marks() {
    // Old marks go when the list is asked for, not when their time is up.
    std::erase_if(marks, [](const Mark& mark) { return mark.until < Time::RealNow(); });
    return marks;
}
