/*
 * Draws the SVG pictures of the content and packs the small ones onto shared pages, while large
 * ones keep a file each. DrawOrRead keeps finished drawings in a folder of their own, so an
 * unchanged one is only read back. BakePictures then sorts them by height, places the small ones
 * in rows, writes the pages and lists where each frame lies, as fractions of its page. Those
 * fractions need the final page height, so the list comes after the last page is cut to size.
 */
#include "tools/bake/pictures/Pictures.h"

#include "engine/ui/Graphics.h"
#include "tools/bake/Faults.h"
#include "tools/bake/Work.h"

#include <cstring>
#include <fstream>
#include <librsvg/rsvg.h>
#include <webp/decode.h>
#include <webp/encode.h>

namespace fs = std::filesystem;

namespace {
constexpr std::chrono::seconds drawer{0};                // raise it when the same drawing gives another picture
constexpr int PageWidth = 2048, PageHeight = 4096;       // at most, as every phone can: all small ones should find room on one
constexpr int Largest = 300;                             // what is larger in a direction gets a page of its own
constexpr int Gap = 4;                                   // around each, filled with its edge
constexpr int Overhang = 24;                             // what of a drawing may reach out of its frame
constexpr int LargeScale = 3;                            // small ones are kept at this size too, for where they are shown large

// Four bytes a pixel: red, green, blue, alpha, the colours multiplied with it.
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint8_t> bytes;
    Pixels() = default;
    Pixels(int width, int height) : width(width), height(height), bytes(size_t(width) * height * 4) {}
    // Not checked: x and y must lie inside the picture.
    uint8_t* At(int x, int y) { return &bytes[(size_t(y) * width + x) * 4]; }
    // Rows lie one after another from the top, so a smaller height drops the lowest ones and the
    // others keep their place.
    void SetHeight(int rows) {
        height = rows;
        bytes.resize(size_t(width) * rows * 4);
    }
};

struct Drawing {
    std::string name;
    fs::path file;
    Pixels pixels;                                       // the frame, and around it as much as the drawing reaches out of it
    double width = 0, height = 0;
    int overhang = 0;
    // Large ones keep 0 here, which the list in BakePictures relies on.
    int page = 0, x = 0, y = 0;                          // of small ones
    // Goes by the frame alone, without the overhang.
    bool IsSmall() const { return std::max(width, height) <= Largest; }
};

Pixels Draw(const fs::path& file, int scale, int border, double& width, double& height) {
    GError* error = nullptr;
    RsvgHandle* handle = rsvg_handle_new_from_file(file.c_str(), &error);
    if (!handle) {
        const std::string text = error ? error->message : "can't be read";
        g_clear_error(&error);
        throw std::runtime_error(file.string() + ":1: " + text);
    }
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle, &width, &height))
        throw std::runtime_error(file.string() + ":1: a drawing needs width and height");
    // Rounded up before scaling, so a picture at scale 3 is exactly three times as large as at 1:
    // a width of 100.5 with a border of 24 gives 149, and 447 at scale 3.
    const int across = int(std::ceil(width + 2 * border)) * scale, down = int(std::ceil(height + 2 * border)) * scale;
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, across, down);
    cairo_t* cairo = cairo_create(surface);
    const RsvgRectangle whole{double(border * scale), double(border * scale), width * scale, height * scale};
    rsvg_handle_render_document(handle, cairo, &whole, nullptr);
    cairo_destroy(cairo);
    g_object_unref(handle);
    cairo_surface_flush(surface);
    Pixels pixels(cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface));
    for (int y = 0; y < pixels.height; y++) {
        // Cairo may pad its rows, so each one is found by the stride and not by width * 4.
        const uint8_t* from = cairo_image_surface_get_data(surface) + y * cairo_image_surface_get_stride(surface);
        for (int x = 0; x < pixels.width; x++, from += 4) {
            uint8_t* to = pixels.At(x, y);
            // Cairo keeps a pixel as one 32-bit number with blue lowest, which in little-endian
            // memory reads blue, green, red, alpha. Its colours are already multiplied with alpha.
            to[0] = from[2], to[1] = from[1], to[2] = from[0], to[3] = from[3];
        }
    }
    cairo_surface_destroy(surface);
    return pixels;
}

// 64 steps of each colour look the same, and a file takes a third less room.
void Write(const fs::path& file, const Pixels& pixels) {
    std::vector<uint8_t> bytes = pixels.bytes;
    // Keeps the upper six bits and repeats the top two below them: 0 stays 0, 255 becomes 252 | 3
    // = 255, and 100 becomes 101. Alpha takes the same steps, so no colour rises above its alpha.
    for (uint8_t& byte : bytes) byte = uint8_t((byte & 0xFC) | byte >> 6);
    WebPConfig config;
    WebPPicture picture;
    WebPMemoryWriter packed;
    WebPMemoryWriterInit(&packed);
    bool isDone = WebPConfigInit(&config) && WebPConfigLosslessPreset(&config, 6) && WebPPictureInit(&picture);
    config.exact = 1;                                    // light has colour where it has no alpha
    picture.use_argb = 1, picture.width = pixels.width, picture.height = pixels.height;
    picture.writer = WebPMemoryWrite, picture.custom_ptr = &packed;
    isDone = isDone && WebPPictureImportRGBA(&picture, bytes.data(), pixels.width * 4) && WebPEncode(&config, &picture);
    std::ofstream out(file, std::ios::binary);
    // packed owns these bytes, so they are written before it is cleared.
    out.write(reinterpret_cast<const char*>(packed.mem), std::streamsize(packed.size));
    WebPPictureFree(&picture);
    WebPMemoryWriterClear(&packed);
    if (!isDone || !out.flush()) throw std::runtime_error(file.string() + ": can't be written");
}

bool Read(const fs::path& file, Pixels& pixels) {
    const std::string bytes = ReadAll(file);
    const auto* data = reinterpret_cast<const uint8_t*>(bytes.data());
    int width = 0, height = 0;
    // A missing file has no bytes and fails here, which makes DrawOrRead draw it again.
    if (!WebPGetInfo(data, bytes.size(), &width, &height)) return false;
    pixels = Pixels(width, height);
    return WebPDecodeRGBAInto(data, bytes.size(), pixels.bytes.data(), pixels.bytes.size(), width * 4) != nullptr;
}

Pixels Crop(Pixels& from, int border) {
    Pixels cropped(from.width - 2 * border, from.height - 2 * border);
    for (int y = 0; y < cropped.height; y++) std::memcpy(cropped.At(0, y), from.At(border, y + border), size_t(cropped.width) * 4);
    return cropped;
}

// How far anything that can be seen lies outside the frame.
int OverhangOf(Pixels& pixels) {
    // The pixels come with a border of Overhang on each side. A frame 100 wide makes rows of 148:
    // x = 20 lies 24 - 20 = 4 out to the left, x = 125 lies 125 + 1 + 24 - 148 = 2 out to the
    // right. The largest distance holds for all four sides, and alpha up to 40 counts as unseen.
    int most = 0;
    for (int y = 0; y < pixels.height; y++)
        for (int x = 0; x < pixels.width; x++)
            if (pixels.At(x, y)[3] > 40)
                most = std::max({most, Overhang - x, Overhang - y, x + 1 + Overhang - pixels.width, y + 1 + Overhang - pixels.height});
    return most < Overhang ? most : 0;                   // a background runs on for ever: only its frame counts
}

// Drawn earlier and not changed since: read again instead of drawn again.
void DrawOrRead(Drawing& drawing, const fs::path& kept) {
    const fs::path file = kept / (drawing.name + ".webp"), large = kept / (drawing.name + "@large.webp");
    const fs::path sizes = kept / (drawing.name + ".txt");
    // The sizes file is given this time, so a changed drawing or a raised drawer no longer matches
    // it. A missing file yields the earliest time instead of an exception and doesn't match
    // either.
    const auto mark = fs::last_write_time(drawing.file) + drawer;
    std::error_code none;
    if (fs::last_write_time(sizes, none) == mark && Read(file, drawing.pixels)) {
        std::ifstream(sizes) >> drawing.width >> drawing.height >> drawing.overhang;
        return;
    }
    Pixels wide = Draw(drawing.file, 1, Overhang, drawing.width, drawing.height);
    drawing.overhang = OverhangOf(wide);
    // Leaves a border of just the overhang: when that is 4, 20 pixels are cut from each side.
    drawing.pixels = Crop(wide, Overhang - drawing.overhang);
    Write(file, drawing.pixels);
    // A drawing of 170 grows to 510 pixels, one of 300 to 600, before the overhang.
    const int scale = std::max(drawing.width, drawing.height) > 170 ? 2 : LargeScale;         // no screen shows those three times as large
    if (drawing.IsSmall()) Write(large, Draw(drawing.file, scale, drawing.overhang, drawing.width, drawing.height));
    std::ofstream(sizes) << drawing.width << ' ' << drawing.height << ' ' << drawing.overhang;
    // Comes last: both pictures are written by now, and the sizes file is closed, so no later
    // write changes its time.
    fs::last_write_time(sizes, mark);
}

// Copies it to its place, its outermost pixels once more around it, so that nothing of a neighbour shines in.
void Place(Drawing& drawing, Pixels& page) {
    // Clamping repeats the edge: x from -4 to -1 takes column 0. The page must have Gap pixels
    // free on each side, which BakePictures reserves.
    for (int y = -Gap; y < drawing.pixels.height + Gap; y++)
        for (int x = -Gap; x < drawing.pixels.width + Gap; x++)
            std::memcpy(page.At(drawing.x + x, drawing.y + y),
                        drawing.pixels.At(std::clamp(x, 0, drawing.pixels.width - 1), std::clamp(y, 0, drawing.pixels.height - 1)), 4);
}

}

void BakePictures(const fs::path& content, const fs::path& out) {
    const fs::path kept = out / ".baked" / "drawings", folder = out / "pictures";
    fs::create_directories(kept);
    fs::remove_all(folder);
    fs::create_directories(folder);
    std::vector<Drawing> drawings;
    for (const auto& entry : fs::directory_iterator(content / "pictures"))
        if (entry.path().extension() == ".svg") drawings.push_back({entry.path().stem(), entry.path()});
    InParallel(drawings.size(), [&](size_t i) { DrawOrRead(drawings[i], kept); });

    // Highest first, in rows.
    std::sort(drawings.begin(), drawings.end(), [](const Drawing& a, const Drawing& b) {
        return a.pixels.height != b.pixels.height ? a.pixels.height > b.pixels.height : a.name < b.name;
    });
    std::vector<Pixels> pages;
    // Starts as if a page were full, so the first small drawing opens both a row and a page.
    int x = PageWidth, y = PageHeight, rowHeight = 0;
    for (Drawing& drawing : drawings) {
        const int width = drawing.pixels.width + 2 * Gap, height = drawing.pixels.height + 2 * Gap;
        if (!drawing.IsSmall()) continue;
        // As the highest come first, the first of a row sets its height and none after it sticks
        // out. So a page can only run full where a row begins.
        if (x + width > PageWidth) {
            x = 0;
            y += rowHeight;
            rowHeight = height;
        }
        if (y + height > PageHeight) {
            pages.emplace_back(PageWidth, PageHeight);
            x = y = 0;
            rowHeight = height;
        }
        drawing.page = int(pages.size()) - 1;
        drawing.x = x + Gap, drawing.y = y + Gap;
        Place(drawing, pages.back());
        x += width;
    }
    // Rounds up to a multiple of 16: 1000 gives 1015 / 16 = 63, and so 1008.
    if (!pages.empty()) pages.back().SetHeight((y + rowHeight + 15) / 16 * 16);            // so that smaller copies of it halve it evenly
    for (size_t i = 0; i < pages.size(); i++) Write(folder / ("page" + std::to_string(i) + ".webp"), pages[i]);
    // A small drawing is already on a page at its plain size, so only its @large picture is
    // copied.
    InParallel(drawings.size(), [&](size_t i) {
        const Drawing& drawing = drawings[i];
        const std::string name = drawing.name + (drawing.IsSmall() ? "@large.webp" : ".webp");
        fs::copy_file(kept / name, folder / name);
    });

    std::sort(drawings.begin(), drawings.end(), [](const Drawing& a, const Drawing& b) { return a.name < b.name; });
    const std::map<std::string, Sides> margins = ReadSlices(ReadAll(content / "pictures/slices.txt"));
    std::ofstream list(folder / "pictures.txt");
    // x and y tell where the pixels start, and the overhang leads on to the frame. The first
    // drawing on a page has x = 4; with an overhang of 4 its frame starts at (4 + 4) / 2048. A
    // large one has x = 0 and its own picture as the page.
    for (const Drawing& drawing : drawings) {
        const Pixels& page = drawing.IsSmall() ? pages[drawing.page] : drawing.pixels;
        const std::string file = drawing.IsSmall() ? "page" + std::to_string(drawing.page) : drawing.name;
        const double width = page.width, height = page.height;
        list << drawing.name << ' ' << drawing.width << ' ' << drawing.height;
        const auto found = margins.find(drawing.name);
        const Sides around = found == margins.end() ? Sides{} : found->second;
        list << ' ' << around.left << ' ' << around.top << ' ' << around.right << ' ' << around.bottom << ' '
             << file << ' ' << (drawing.x + drawing.overhang) / width << ' ' << (drawing.y + drawing.overhang) / height << ' '
             << drawing.width / width << ' ' << drawing.height / height << ' ' << drawing.overhang << '\n';
    }
    if (!list.flush()) throw std::runtime_error((folder / "pictures.txt").string() + ": can't be written");
    // A fault here ends the step with an error, but the finished drawings stay in kept for the
    // next run.
    Faults faults(content);
    for (const auto& [name, around] : margins) {
        const bool isDrawn = fs::exists(content / "pictures" / (name + ".svg"));
        faults.Expect(isDrawn, faults.Place("pictures/slices.txt", name), "there is no picture " + name);
    }
    faults.RaiseAll();
}
