// The game's own screens, drawn and compared with pictures that were drawn from their templates by another hand.
#include "engine/object/Template.h"
#include "engine/render/Camera.h"
#include "engine/render/Gpu.h"
#include "engine/render/Render.h"
#include "engine/resources/Files.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScreenRender.h"
#include "tools/bake/Work.h"
#include "tools/uishot/Sample.h"

#include <epoxy/gl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <png.h>

namespace {
// Window size for the two tests that draw their own panels; the comparison test sizes its window
// by each picture instead. A window of 540 by 1170 shows 1080 by 2340 units, so one pixel is two
// units.
constexpr int Width = 540, Height = 1170, Scale = 2;     // the pictures are that much smaller than their window

// Rows from the upper edge without padding, three bytes a pixel. DrawnSmall and Read both fill it
// this way, so WorstSquare can compare two of them byte by byte.
struct Picture {
    int width, height;
    std::vector<uint8_t> pixels;
};

// Mean colours of the window's pixels, from the upper edge.
Picture DrawnSmall(int width, int height) {
    // The window is read with four bytes a pixel; the alpha byte is skipped below.
    std::vector<uint8_t> pixels(size_t(width * Scale) * height * Scale * 4);
    Picture small{width, height, {}};
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width * Scale, height * Scale, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
            for (int channel = 0; channel < 3; channel++) {
                int sum = 0;
                // OpenGL's rows begin at the lower edge, so the rows are turned round here. With
                // Scale 2, i / 2 picks the row and i % 2 the column: for height 585 and y 0 the
                // four samples come from window rows 1169 and 1168.
                for (int i = 0; i < Scale * Scale; i++)
                    sum += pixels[(size_t((height - y) * Scale - 1 - i / Scale) * width * Scale + x * Scale + i % Scale) * 4 + channel];
                small.pixels.push_back(uint8_t(sum / (Scale * Scale)));
            }
    return small;
}

// Throws with libpng's own message if the file can't be opened or isn't a PNG.
Picture Read(const std::string& path) {
    png_image image{.version = PNG_IMAGE_VERSION};
    if (!png_image_begin_read_from_file(&image, path.c_str())) throw InvalidOperation(path + ": " + image.message);
    // Must be set between the two read calls: libpng then converts whatever the file holds to
    // three bytes a pixel, and PNG_IMAGE_SIZE below counts with this format.
    image.format = PNG_FORMAT_RGB;
    Picture picture{int(image.width), int(image.height), std::vector<uint8_t>(PNG_IMAGE_SIZE(image))};
    png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr);
    return picture;
}

// Makes the folder first, as libpng doesn't create it. A row stride of 0 tells libpng that the
// rows follow each other without gaps.
void Write(const std::string& path, const Picture& picture) {
    png_image image{.version = PNG_IMAGE_VERSION};
    image.width = png_uint_32(picture.width), image.height = png_uint_32(picture.height), image.format = PNG_FORMAT_RGB;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    png_image_write_to_file(&image, path.c_str(), 0, picture.pixels.data(), 0, nullptr);
}

// The largest mean difference of any square of 15 pixels: a missing button shows, softer edges don't.
double WorstSquare(const Picture& a, const Picture& b) {
    // Both pictures must have the same size: b is read with a's indexes.
    constexpr int Side = 15;
    // One more than the division gives, for the pixels left over at the right and lower edges.
    // Such a cut square is still divided by a full square's area, so differences there weigh less.
    const int across = a.width / Side + 1;
    std::vector<double> squares(size_t(across) * (a.height / Side + 1));
    for (size_t i = 0; i < a.pixels.size(); i++) {
        // i counts bytes, so three of them in a row belong to one pixel.
        const int x = int(i) / 3 % a.width, y = int(i) / 3 / a.width;
        // Scaled so that a square that is black in one picture and white in the other gives 1. The
        // limit of 0.07 used below is then passed by 16 such pixels of a square's 225.
        squares[size_t(y / Side * across + x / Side)] += std::abs(a.pixels[i] - b.pixels[i]) / (255. * 3 * Side * Side);
    }
    return *std::max_element(squares.begin(), squares.end());
}
}

// Each picture names its panel and sets the size of the window. The panel is built from its
// sample, drawn, shrunk and compared; a difference doesn't end the loop, so one run tells of all
// panels that changed.
TEST(PanelsDrawn, LookAsTheyWereDesigned) {
    ASSERT_TRUE(std::filesystem::exists("build/content/pictures/pictures.txt")) << "Nothing is baked yet: run ./check";
    Files::SetRoot("build/content");
    ASSERT_TRUE(Render::Open(1366, Height, true));
    for (const auto& entry : std::filesystem::directory_iterator("tests/panels/pictures")) {
        const std::string name = entry.path().stem();
        // Without a '-' find returns npos and substr keeps the whole name.
        const std::string panel = name.substr(0, name.find('-'));            // WeaponPanel-wide: the same in a window of another shape
        const Picture wanted = Read(entry.path());
        // Twice the picture's size, so that DrawnSmall gives back exactly the picture's own.
        Render::SetScreenSize(wanted.width * Scale, wanted.height * Scale);
        const Sample sample("panels/" + panel, ReadAll("tests/panels/" + panel + ".sample"));
        Node& shown = sample.Show(sample.Find("main"));
        const Colour behind{0.16f, 0.13f, 0.25f, 1};
        Gpu::UseWindow(wanted.width * Scale, wanted.height * Scale);
        Gpu::Clear(&behind, true);
        // Counts from zero after the clearing, so that only what ScreenRender::Draw does is held
        // against the limit below.
        Gpu::Drawn() = {};
        ScreenRender::Draw();
        EXPECT_LE(Gpu::Drawn().drawCalls, panel == "MainPanel" ? 1 : 13) << name;
        if (const Picture drawn = DrawnSmall(wanted.width, wanted.height); WorstSquare(drawn, wanted) > 0.07) {
            const std::string made = "build/pictures/panels/" + name + ".png";
            // The new picture is kept so that it can be looked at and, with the command in the
            // message, put in the old one's place.
            Write(made, drawn);
            ADD_FAILURE() << name << " looks different. If it is right so:  cp " << made << " " << entry.path().string();
        }
        // Takes the whole tree away, or the next panel would be drawn together with this one.
        DestroyNow(shown.Root());
    }
    Render::Close();
}

// Draws a white sheet under a black one and reads single pixels: where the focus material cuts its
// hole, the white shows through.
TEST(PanelsDrawn, MaterialsCutHolesAndShine) {
    ASSERT_TRUE(std::filesystem::exists("build/content/pictures/pictures.txt")) << "Nothing is baked yet: run ./check";
    Files::SetRoot("build/content");
    ASSERT_TRUE(Render::Open(Width, Height, true));
    Node& screen = Canvas::MakeScreen("Screen");
    Node& panel = Instantiate(*Template::Parse("Panel\n"
                                               "  Back | Image colour=white\n"
                                               "  Dark | Image colour=#000000 material=focus\n", "Panel"), &screen);
    Properties& focus = panel.Get("Dark").Need<Image>().ownMaterial->properties;
    // In the same units from the middle that at() takes: the hole lies around (200, 400).
    focus.SetVector(Property("_Center"), {200, 400, 0, 0});
    focus.Set(Property("_Silder"), 100);
    // Units are halved to pixels: at(200, 400) reads pixel (370, 785), counted from the lower left
    // as OpenGL does. The layout is updated on each call, so changes made between two calls show.
    const auto at = [&](float x, float y) {              // units from the middle
        Layout::UpdateAll();
        Gpu::UseWindow(Width, Height);
        ScreenRender::Draw();
        uint8_t pixel[4] = {};
        glReadPixels(int(Width / 2 + x / 2), int(Height / 2 + y / 2), 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
        return int(pixel[0]);
    };
    EXPECT_EQ(at(200, 400), 255);
    // 90 units from the hole's middle is still inside it; the next point, 130 units away, is
    // outside. The edge set by 100 must lie between them.
    EXPECT_EQ(at(200, 310), 255);
    EXPECT_EQ(at(200, 270), 0);
    EXPECT_EQ(at(-200, -400), 0);

    // The black sheet has to go, as the bar is placed in the middle, where the sheet has no hole.
    panel.Get("Dark").SetActive(false);
    Instantiate(*Template::Parse("Bar | centre 0 400, middle 0 100 | Image colour=#404040 material=shine", "Bar"), &panel);
    Properties& shine = panel.Get("Bar").Need<Image>().ownMaterial->properties;
    EXPECT_EQ(at(0, 0), 0x40);
    shine.Set(Property("_ShineLocation"), 0.5f);
    // With the shine moved to the bar's middle, its grey has to rise from 64 to more than 96
    // there.
    EXPECT_GT(at(0, 0), 0x60);
    DestroyNow(screen);
    Render::Close();
}

// Counts draw calls to learn whether anything behind the sheet was drawn. One call means the sheet
// alone; the world or the picture behind it would add to that.
TEST(PanelsDrawn, OnlyASheetWithoutHolesHidesTheWorld) {
    ASSERT_TRUE(std::filesystem::exists("build/content/pictures/pictures.txt")) << "Nothing is baked yet: run ./check";
    Files::SetRoot("build/content");
    ASSERT_TRUE(Render::Open(Width, Height, true));
    Node& eye = Node::Create("Camera");
    eye.Add<Camera>();
    Node& screen = Canvas::MakeScreen("Screen");
    // Pairs a sheet with whether it hides all behind it. Turned by 5 degrees, a sheet must reach
    // 540 cos 5 + 1170 sin 5, about 640 units, to each side to cover the corners. That is 1.19
    // times its half width, so scale 1.3 is enough and scale 1 isn't. The last sheet is large, but
    // its mask has no size and cuts it away.
    const std::pair<const char*, bool> sheets[] = {
        {"Image colour=white", true},
        {"Image picture=scene_dusk cover", true},
        {"turn 5, scale 1.3 | Image colour=white", true},
        {"turn 5 | Image colour=white", false},
        {"fill 0 1, fill | Image colour=white", false},
        {"Image colour=white/95", false},
        {"CanvasGroup alpha=0.95 | Image colour=white", false},
        {"Image colour=white fill=up:0.9", false},
        {"Image colour=white material=focus", false},
        {"Image picture=rays cover", false},
        {"centre 0 0, middle 0 0 | Mask\n    Below | centre 0 2000, middle 0 3000 | Image colour=white", false},
    };
    for (const auto& [sheet, hides] : sheets) {
        // The sheet's text is put in as it stands, so it may bring lines of its own: the one with
        // the mask adds a child, indented deeper than Sheet.
        const std::string tree = std::string("Panel\n  Behind | Image picture=rays\n  Sheet | ") + sheet + "\n";
        Node& panel = Instantiate(*Template::Parse(tree, "Panel"), &screen);
        Layout::UpdateAll();
        Render::DrawFrame();
        EXPECT_EQ(Render::LastStats().drawCalls == 1, hides) << sheet;       // the world's picture takes one, too
        DestroyNow(panel);
    }
    DestroyNow(screen);
    DestroyNow(eye);
    Render::Close();
}
