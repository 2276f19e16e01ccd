// The game's own screens, drawn and compared with pictures that were drawn from their templates by another hand.
#include "engine/object/Template.h"
#include "engine/render/Gpu.h"
#include "engine/render/Render.h"
#include "engine/resources/Files.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/ScreenRender.h"
#include "tools/uishot/Sample.h"

#include <epoxy/gl.h>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <png.h>

namespace {
constexpr int Width = 540, Height = 1170, Scale = 2;     // the pictures are that much smaller

// Mean colours of the window's pixels, from the upper edge.
std::vector<uint8_t> DrawnSmall() {
    std::vector<uint8_t> pixels(size_t(Width) * Height * 4), small;
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, Width, Height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (int y = 0; y < Height / Scale; y++)
        for (int x = 0; x < Width / Scale; x++)
            for (int channel = 0; channel < 3; channel++) {
                int sum = 0;
                for (int i = 0; i < Scale * Scale; i++) sum += pixels[(size_t(Height - 1 - y * Scale - i / Scale) * Width + x * Scale + i % Scale) * 4 + channel];
                small.push_back(uint8_t(sum / (Scale * Scale)));
            }
    return small;
}

std::vector<uint8_t> Read(const std::string& path) {
    png_image image{.version = PNG_IMAGE_VERSION};
    if (!png_image_begin_read_from_file(&image, path.c_str())) return {};
    image.format = PNG_FORMAT_RGB;
    std::vector<uint8_t> pixels(PNG_IMAGE_SIZE(image));
    png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr);
    return pixels;
}

void Write(const std::string& path, const std::vector<uint8_t>& pixels) {
    png_image image{.version = PNG_IMAGE_VERSION, .width = Width / Scale, .height = Height / Scale, .format = PNG_FORMAT_RGB};
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    png_image_write_to_file(&image, path.c_str(), 0, pixels.data(), 0, nullptr);
}

// The largest mean difference of any square of 15 pixels: a missing button shows, softer edges don't.
double WorstSquare(const std::vector<uint8_t>& a, const std::vector<uint8_t>& b) {
    constexpr int Side = 15, Across = Width / Scale / Side;
    std::vector<double> squares(size_t(Across) * (Height / Scale / Side));
    for (size_t i = 0; i < a.size(); i++) {
        const size_t x = i / 3 % (Width / Scale), y = i / 3 / (Width / Scale);
        squares[y / Side * Across + x / Side] += std::abs(a[i] - b[i]) / (255. * 3 * Side * Side);
    }
    return *std::max_element(squares.begin(), squares.end());
}
}

TEST(PanelsDrawn, LookAsTheyWereDesigned) {
    ASSERT_TRUE(std::filesystem::exists("build/content/pictures/pictures.txt")) << "Nothing is baked yet: run ./check";
    Files::SetRoot("build/content");
    ASSERT_TRUE(Render::Open(Width, Height, true));
    for (const auto& entry : std::filesystem::directory_iterator("tests/panels/pictures")) {
        const std::string name = entry.path().stem();
        std::ifstream file("tests/panels/" + name + ".sample");
        const Sample sample("panels/" + name, {std::istreambuf_iterator<char>(file), {}});
        Node& panel = sample.Show(sample.Find("main"));
        const Colour behind{0.16f, 0.13f, 0.25f, 1};
        Gpu::UseWindow(Width, Height);
        Gpu::Clear(&behind, true);
        Gpu::Drawn() = {};
        ScreenRender::Draw();
        EXPECT_LE(Gpu::Drawn().drawCalls, 4) << name;
        const std::vector<uint8_t> drawn = DrawnSmall(), wanted = Read(entry.path());
        if (drawn.size() != wanted.size() || WorstSquare(drawn, wanted) > 0.07) {
            const std::string made = "build/pictures/panels/" + name + ".png";
            Write(made, drawn);
            ADD_FAILURE() << name << " looks different. If it is right so:  cp " << made << " " << entry.path().string();
        }
        DestroyNow(panel.Root());
    }
    Render::Close();
}

TEST(PanelsDrawn, MaterialsCutHolesAndShine) {
    ASSERT_TRUE(std::filesystem::exists("build/content/pictures/pictures.txt")) << "Nothing is baked yet: run ./check";
    Files::SetRoot("build/content");
    ASSERT_TRUE(Render::Open(Width, Height, true));
    Node& screen = Canvas::MakeScreen("Screen");
    Node& panel = Instantiate(*Template::Parse("Panel\n"
                                               "  Back | Image colour=white\n"
                                               "  Dark | Image colour=#000000 material=focus\n", "Panel"), &screen);
    Properties& focus = panel.Get("Dark").Need<Image>().ownMaterial->properties;
    focus.SetVector(Property("_Center"), {200, 400, 0, 0});
    focus.Set(Property("_Silder"), 100);
    const auto at = [&](float x, float y) {              // units from the middle
        Layout::UpdateAll();
        Gpu::UseWindow(Width, Height);
        ScreenRender::Draw();
        uint8_t pixel[4] = {};
        glReadPixels(int(Width / 2 + x / 2), int(Height / 2 + y / 2), 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
        return int(pixel[0]);
    };
    EXPECT_EQ(at(200, 400), 255);
    EXPECT_EQ(at(200, 310), 255);
    EXPECT_EQ(at(200, 270), 0);
    EXPECT_EQ(at(-200, -400), 0);

    panel.Get("Dark").SetActive(false);
    Instantiate(*Template::Parse("Bar | centre 0 400, middle 0 100 | Image colour=#404040 material=shine", "Bar"), &panel);
    Properties& shine = panel.Get("Bar").Need<Image>().ownMaterial->properties;
    EXPECT_EQ(at(0, 0), 0x40);
    shine.Set(Property("_ShineLocation"), 0.5f);
    EXPECT_GT(at(0, 0), 0x60);
    DestroyNow(screen);
    Render::Close();
}
