#include "engine/render/Render.h"

#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/render/Gpu.h"

#include <cstdlib>
#include <epoxy/gl.h>
#include <png.h>

static bool isOpen = false;
static Vec2 screenSize{1080, 2340};

bool Render::Open(int width, int height, bool offscreen) {
    if (isOpen) return true;
    if (offscreen) setenv("SDL_VIDEODRIVER", "offscreen", 1);
    if (!Device::OpenWindow("烬行", width, height)) return false;
    screenSize = Device::WindowPixels();
    glFrontFace(GL_CW);                                  // our space is left-handed, the library's is not
    Gpu::Forget();
    return isOpen = true;
}

void Render::Close() {
    if (!isOpen) return;
    isOpen = false;
    Texture::ForgetPages();
    Device::CloseWindow();
}

bool Render::IsOpen() { return isOpen; }
Vec2 Render::ScreenSize() { return screenSize; }
void Render::SetScreenSize(int width, int height) { screenSize = {float(width), float(height)}; }

void Render::DrawFrame() {
    if (!isOpen) return;
    Gpu::Drawn() = {};
    Gpu::SetTarget(0, int(screenSize.x), int(screenSize.y));
    const Colour black{0, 0, 0, 1};
    Gpu::Clear(&black, false);
}

Render::Stats Render::LastStats() { return {Gpu::Drawn().drawCalls, Gpu::Drawn().triangles, Gpu::Drawn().instances}; }

bool Render::SavePicture(const std::string& pngPath) {
    if (!isOpen) return false;
    const int width = int(screenSize.x), height = int(screenSize.y);
    std::vector<uint8_t> pixels(size_t(width) * height * 4);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
    png_image image{.version = PNG_IMAGE_VERSION, .width = png_uint_32(width), .height = png_uint_32(height), .format = PNG_FORMAT_RGBA};
    return png_image_write_to_file(&image, pngPath.c_str(), 0, pixels.data(), -width * 4, nullptr);
}
