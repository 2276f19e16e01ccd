/*
 * Draws letters from font files as pictures of distances and packs them into the pages of atlases.
 * A lookup for drawing first asks the letters an atlas already holds, then its source, which draws
 * the letter on the spot, and then the fallbacks in their order. Measuring a letter draws nothing,
 * so texts can be laid out before their letters have pictures. Baked atlases are written and read
 * back as a plain row of numbers, so writer and reader must keep the same order. Loaded source
 * fonts are shared as long as somebody holds them, named atlases until the program ends.
 */
#include "engine/ui/Font.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/render/Material.h"
#include "engine/resources/Files.h"

#include <cstring>
#include <fstream>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H
#include FT_OUTLINE_H
#include <png.h>
#include <utility>

// ---------------------------------------------------------------------------------------------------- font files

struct SourceFont::Face {
    std::string bytes;                                   // the library reads from them as long as the face lives
    FT_Face face = nullptr;
    // This body runs before the members are destroyed, so the bytes are still there while FreeType
    // closes the face.
    ~Face() { if (face) FT_Done_Face(face); }
};

static FT_Library Library() {
    // Made at the first call and shared by all faces. If the start throws, the static stays unset
    // and the next call tries again.
    static FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made)) throw InvalidOperation("The font library doesn't start.");
        return made;
    }();
    return library;
}

// A collection holds a face for each country; ours is the one for simplified Chinese.
static FT_Face OpenFace(const std::string& bytes) {
    // FreeType returns 0 for success, so any other result becomes a null face. It doesn't copy the
    // bytes: the string has to stay where it is until the face is closed.
    const auto open = [&](long index) {
        FT_Face face = nullptr;
        const auto* data = reinterpret_cast<const FT_Byte*>(bytes.data());
        return FT_New_Memory_Face(Library(), data, FT_Long(bytes.size()), index, &face) ? nullptr : face;
    };
    FT_Face first = open(0);
    // A plain font file has one face, so the loop is skipped and face 0 is the answer. Bytes that
    // can't be opened give a count of 0 and a null result.
    const long count = first ? first->num_faces : 0;
    for (long i = 1; i < count; i++) {
        FT_Face face = open(i);
        // "Noto Sans CJK SC" passes, "Noto Sans Mono CJK SC" doesn't.
        if (face && std::strstr(face->family_name, "CJK SC") && !std::strstr(face->family_name, "Mono")) {
            // Face 0 was kept open in case nothing better turned up. Whichever way the search
            // ends, just the returned face stays open, and it belongs to the caller.
            FT_Done_Face(first);
            return face;
        }
        if (face) FT_Done_Face(face);
    }
    return first;
}

std::shared_ptr<SourceFont> SourceFont::Load(const std::string& path) {
    static std::map<std::string, std::weak_ptr<SourceFont>> loaded;
    // The table holds weak pointers, so it doesn't keep a font alive: after its last owner is
    // gone, the file is read again. Failures aren't remembered either, and a later call tries the
    // file once more.
    if (auto known = loaded[path].lock()) return known;
    auto bytes = Files::Read(path);
    if (!bytes) return nullptr;
    auto made = std::make_shared<SourceFont>();
    made->name = path;
    made->face = std::make_unique<Face>();
    // The bytes must reach their final place before the face is opened, since FreeType keeps the
    // pointer that OpenFace hands it.
    made->face->bytes = std::move(*bytes);
    made->face->face = OpenFace(made->face->bytes);
    if (!made->face->face) {
        Log::Error("[字体] " + path + " is no font.");
        return nullptr;
    }
    loaded[path] = made;
    return made;
}

// Defined here because unique_ptr needs the whole of Face to delete it, and the header only
// declares it.
SourceFont::~SourceFont() = default;

// Index 0 is the picture a font shows for letters it lacks.
bool SourceFont::Has(char32_t letter) const { return FT_Get_Char_Index(face->face, letter) != 0; }

float SourceFont::Advance(char32_t letter) const {
    // Unscaled metrics come in the font's own units, so an advance of 500 at 1000 units per em
    // gives 0.5. For a letter the font lacks, FreeType loads glyph 0, and the result is the width
    // of that box.
    if (FT_Load_Char(face->face, letter, FT_LOAD_NO_SCALE)) return 0;
    return float(face->face->glyph->metrics.horiAdvance) / float(face->face->units_per_EM);
}

// The curves of an outline as short lines, to which distances are found ten times as fast.
struct Polygons {
    using Count = decltype(FT_Outline::n_contours);                          // unsigned since FreeType 2.13.3, as are the others
    std::vector<FT_Vector> points;
    std::vector<std::remove_pointer_t<decltype(FT_Outline::tags)>> tags;
    std::vector<std::remove_pointer_t<decltype(FT_Outline::contours)>> ends;

    explicit Polygons(FT_Outline& outline) {
        static const FT_Outline_Funcs steps{
            [](const FT_Vector* to, void* self) { return static_cast<Polygons*>(self)->Begin(*to); },
            [](const FT_Vector* to, void* self) { return static_cast<Polygons*>(self)->Add(*to); },
            [](const FT_Vector* by, const FT_Vector* to, void* self) {       // two thirds of the way to the one control point
                // Turns a curve with one control point into the same curve with two. From x = 0 by
                // 3 to 6, the new control points lie at (0 + 6) / 3 = 2 and (6 + 6) / 3 = 4.
                const auto towards = [&](FT_Vector end) { return FT_Vector{(end.x + 2 * by->x) / 3, (end.y + 2 * by->y) / 3}; };
                Polygons& polygons = *static_cast<Polygons*>(self);
                return polygons.Bend(towards(polygons.points.back()), towards(*to), *to);
            },
            [](const FT_Vector* a, const FT_Vector* b, const FT_Vector* to, void* self) {
                return static_cast<Polygons*>(self)->Bend(*a, *b, *to);
            },
            0, 0};
        FT_Outline_Decompose(&outline, &steps, this);
        // Begin closes the contour before it, so the last one has nobody else to close it.
        EndContour();
        // Only straight lines are left, hence every point counts as lying on the outline.
        tags.assign(points.size(), FT_CURVE_TAG_ON);
    }
    // The outline borrows the memory of the three vectors: it holds only while this object lives
    // and gets no more points.
    FT_Outline Outline(int flags) { return {Count(ends.size()), Count(points.size()), points.data(), tags.data(), ends.data(), flags}; }

private:
    // FreeType wants the index of each contour's last point: contours of 4 and 3 points give 3 and
    // 6. At the very first Begin there are no points yet and nothing is noted.
    void EndContour() { if (!points.empty()) ends.push_back(Count(points.size() - 1)); }
    int Begin(FT_Vector to) {
        EndContour();
        return Add(to);
    }
    int Add(FT_Vector to) {
        points.push_back(to);
        return 0;
    }
    int Bend(FT_Vector a, FT_Vector b, FT_Vector to) {
        // A copy, since Add may move the vector's memory while the pieces are still being worked
        // out.
        const FT_Vector from = points.back();
        const auto length = [](FT_Vector p, FT_Vector q) { return std::hypot(float(q.x - p.x), float(q.y - p.y)); };
        // Lengths are in 64ths of a pixel. A control path of 480 gives 480 / 96 = 5 pieces; short
        // curves still get 2, and from 1152 on it stays at 12.
        const int pieces = std::clamp(int((length(from, a) + length(a, b) + length(b, to)) / 96), 2, 12);        // of one and a half pixels
        // Starts at 1 because the curve's first point is already in the list. At the last step t
        // is 1, the other weights are 0, and the curve ends exactly on its end point.
        for (int i = 1; i <= pieces; i++) {
            const float t = float(i) / float(pieces), u = 1 - t;
            const float ofFrom = u * u * u, ofA = 3 * u * u * t, ofB = 3 * u * t * t, ofTo = t * t * t;
            const auto at = [&](FT_Pos p, FT_Pos q, FT_Pos r, FT_Pos s) {
                return FT_Pos(std::lround(ofFrom * float(p) + ofA * float(q) + ofB * float(r) + ofTo * float(s)));
            };
            Add({at(from.x, a.x, b.x, to.x), at(from.y, a.y, b.y, to.y)});
        }
        return 0;
    }
};

SourceFont::Drawing SourceFont::Draw(char32_t letter, int pointSize, int padding) const {
    // The spread belongs to the library's renderer, not to the face, so it is set anew for each
    // letter: another font may have left its own.
    FT_Property_Set(Library(), "sdf", "spread", &padding);
    FT_Set_Pixel_Sizes(face->face, 0, FT_UInt(pointSize));
    FT_GlyphSlot slot = face->face->glyph;
    // A blank such as the space has no points and gives an empty drawing, which Add stores with
    // its advance alone.
    if (FT_Load_Char(face->face, letter, FT_LOAD_NO_HINTING) || slot->outline.n_points == 0) return {};
    Polygons polygons(slot->outline);
    // FT_Render_Glyph draws whatever outline the slot holds, so the polygons stand in for the
    // curves during that call.
    const FT_Outline curves = std::exchange(slot->outline, polygons.Outline(slot->outline.flags));
    const bool isDrawn = FT_Render_Glyph(slot, FT_RENDER_MODE_SDF) == 0;
    // Put back before either return: the polygons end with this function, while the slot lives on
    // with the face and would point to freed memory.
    slot->outline = curves;
    if (!isDrawn) return {};
    const FT_Bitmap& bitmap = slot->bitmap;
    Drawing drawing{int(bitmap.width), int(bitmap.rows), slot->bitmap_left, slot->bitmap_top, {}};
    for (int y = 0; y < drawing.height; y++) {
        // The bitmap's rows may be longer than its width, so they are copied one by one and come
        // out without gaps.
        const uint8_t* row = bitmap.buffer + y * bitmap.pitch;
        drawing.distances.insert(drawing.distances.end(), row, row + drawing.width);
    }
    return drawing;
}

// ---------------------------------------------------------------------------------------------------- atlases

// A baked font: "NAME.glyphs" with a line for the font and one for each letter, "NAME_0.png" and on with the pages.
static bool ReadPage(const std::string& path, GlyphPage& page) {
    const auto file = Files::Read(path);
    png_image image{.version = PNG_IMAGE_VERSION};
    if (!file || !png_image_begin_read_from_memory(&image, file->data(), file->size())) return false;
    // Asks for one byte a point whatever the file holds. It has to be set before PNG_IMAGE_SIZE,
    // which reckons with the format.
    image.format = PNG_FORMAT_GRAY;
    page.width = int(image.width), page.height = int(image.height);
    page.pixels.resize(PNG_IMAGE_SIZE(image));
    return png_image_finish_read(&image, nullptr, page.pixels.data(), 0, nullptr);
}

// Tries the baked outlines, then the machine's fonts, where any name but "bold" gets the serif
// one. It throws rather than return null, so the last fallback in FontAsset::Find is always there.
static std::shared_ptr<SourceFont> FindSource(const std::string& name) {
    if (auto baked = SourceFont::Load("fonts/" + name + ".otf")) return baked;
    const std::string folder = "/usr/share/fonts/opentype/noto/";            // before anything was baked
    if (auto own = SourceFont::Load(folder + (name == "bold" ? "NotoSansCJK-Bold.ttc" : "NotoSerifCJK-Regular.ttc"))) return own;
    throw MissingReference("There is no font \"" + name + "\": neither baked nor on this machine.");
}

std::shared_ptr<FontAsset> FontAsset::Find(const std::string& name) {
    static std::map<std::string, std::shared_ptr<FontAsset>> fonts;
    // The entry is filled only at the very end. If reading throws, it stays empty and the next
    // call starts afresh.
    std::shared_ptr<FontAsset>& font = fonts[name];
    if (font) return font;
    auto made = std::make_shared<FontAsset>();
    made->name = name;
    made->material = std::make_shared<Material>();
    made->material->name = name;
    // Without this file the atlas stays empty at the default size and padding, and its letters
    // come from the dynamic fallback.
    if (const auto text = Files::Read("fonts/" + name + ".glyphs")) {
        const char* at = text->c_str();
        // Reads one number and steps past it. Letters pass through a float too, which is exact up
        // to 16777216, far above the highest code point, 1114111.
        const auto next = [&] {
            char* end;
            const float value = std::strtof(at, &end);
            at = end;
            return value;
        };
        made->pointSize = int(next()), made->padding = int(next());
        for (int count = int(next()), page = 0; page < count; page++) {
            made->pages.push_back(std::make_shared<GlyphPage>());
            if (!ReadPage("fonts/" + name + "_" + std::to_string(page) + ".png", *made->pages.back()))
                throw FormatError("fonts/" + name + " is not whole; bake again.");
        }
        for (int count = int(next()); count > 0; count--) {
            Glyph& glyph = made->glyphs[char32_t(next())];
            glyph.advance = next();
            for (float* value : {&glyph.box.x, &glyph.box.y, &glyph.box.w, &glyph.box.h}) *value = next();
            glyph.page = int(next());
            for (float* value : {&glyph.uv.x, &glyph.uv.y, &glyph.uv.w, &glyph.uv.h}) *value = next();
        }
    }
    // The same size and padding as the baked pages, so a distance means the same in both. This
    // goes after the reading, which may change the two.
    made->fallbacks.push_back(CreateDynamic(FindSource(name), made->pointSize, made->padding, made->renderMode, 2048, 2048, true));
    return font = made;
}

void FontAsset::Write(const std::filesystem::path& folder, const std::string& file) const {
    std::ofstream out(folder / (file + ".glyphs"));
    out << pointSize << ' ' << padding << ' ' << pages.size() << ' ' << glyphs.size() << '\n';
    for (const auto& [letter, g] : glyphs) {
        // Pages are cut to their used rows, so heights on them are stretched to match. With 512 of
        // 2048 rows used, k is 4 and a y of 0.1 becomes 0.4. Blanks have no page and keep their
        // zeros.
        const float k = g.page < 0 ? 1 : float(pages[g.page]->height) / float(pages[g.page]->UsedRows());         // the rest isn't written
        out << uint32_t(letter) << ' ' << g.advance << ' ' << g.box.x << ' ' << g.box.y << ' ' << g.box.w << ' ' << g.box.h << ' ' << g.page
            << ' ' << g.uv.x << ' ' << g.uv.y * k << ' ' << g.uv.w << ' ' << g.uv.h * k << '\n';
    }
    // A stream remembers an earlier failure, so this one check covers all lines above.
    if (!out.flush()) throw InvalidOperation(file + ".glyphs can't be written.");
    for (size_t i = 0; i < pages.size(); i++) {
        const png_uint_32 width = pages[i]->width, height = pages[i]->UsedRows();
        png_image image{.version = PNG_IMAGE_VERSION, .width = width, .height = height, .format = PNG_FORMAT_GRAY};
        const auto path = folder / (file + "_" + std::to_string(i) + ".png");
        // A copy, so that the atlas in memory keeps its full distances. The edge value 128 stays
        // as it is in the file, while 127 becomes 124.
        auto pixels = pages[i]->pixels;
        for (auto& pixel : pixels) pixel &= 0xFC;        // edges move by a fifteenth of a pixel, the file shrinks by a quarter
        if (!png_image_write_to_file(&image, path.c_str(), 0, pixels.data(), 0, nullptr))
            throw InvalidOperation(path.string() + ": " + image.message);
    }
}

std::shared_ptr<FontAsset> FontAsset::CreateDynamic(std::shared_ptr<SourceFont> source, int pointSize, int padding, std::string renderMode,
                                                    int atlasWidth, int atlasHeight, bool mayAddPages) {
    if (!source) return nullptr;
    auto made = std::make_shared<FontAsset>();
    // Read before the source is moved away below.
    made->name = source->name;
    made->mode = Mode::Dynamic;
    made->source = std::move(source);
    made->pointSize = pointSize, made->padding = padding;
    made->renderMode = std::move(renderMode);
    made->atlasWidth = atlasWidth, made->atlasHeight = atlasHeight, made->mayAddPages = mayAddPages;
    made->material = std::make_shared<Material>();
    made->material->name = made->name;
    return made;
}

static int definitions = 0;
int FontAsset::Definitions() { return definitions; }

// Kept advances may come from fallbacks that have since changed. The count is one for all fonts,
// so a change to one of them makes every label lay out its text again.
void FontAsset::ReadDefinition() {
    advances.clear();
    definitions++;
}

// Asks this font alone, whether the letter is drawn already or not; its fallbacks don't count.
bool FontAsset::Holds(char32_t letter) const { return glyphs.contains(letter) || (source && source->Has(letter)); }

float FontAsset::Advance(char32_t letter) const {
    if (const auto known = glyphs.find(letter); known != glyphs.end()) return known->second.advance;
    // Looks up and reserves in one step. The 0 remains as the answer when there is no source and
    // no fallback holds the letter.
    const auto [found, isNew] = advances.emplace(letter, 0.f);
    if (!isNew) return found->second;
    if (source && source->Has(letter)) return found->second = source->Advance(letter);
    for (const auto& fallback : fallbacks) if (fallback && fallback->Holds(letter)) return found->second = fallback->Advance(letter);
    return source ? found->second = source->Advance(letter) : 0;             // the box for letters that nobody knows
}

// The font that comes back is the one whose pages hold the glyph, perhaps a fallback of a
// fallback; glyph.page counts in that font's pages.
FontAsset::Found FontAsset::Find(char32_t letter) {
    if (const Glyph* glyph = FindOwn(letter)) return {this, glyph};
    for (const auto& fallback : fallbacks) {
        const Found found = fallback ? fallback->Find(letter) : Found{};
        if (found.glyph) return found;
    }
    return {this, nullptr};
}

const Glyph* FontAsset::FindOwn(char32_t letter) {
    // The pointer outlasts later additions, since an unordered_map doesn't move its elements when
    // it grows.
    if (const auto known = glyphs.find(letter); known != glyphs.end()) return &known->second;
    return source && source->Has(letter) ? Add(letter) : nullptr;
}

const Glyph* FontAsset::Add(char32_t letter) {
    const SourceFont::Drawing drawing = source->Draw(letter, pointSize, padding);
    Glyph glyph{source->Advance(letter)};
    const int w = drawing.width, h = drawing.height;
    // Blanks and letters too large for a page skip the packing and are stored with their advance
    // and no page.
    if (w > 0 && w < atlasWidth && h < atlasHeight) {
        const auto fits = [&](GlyphPage& page) {
            // Letters stand in rows. At x = 2000 on a page 2048 wide, a letter 60 wide would need
            // 2061, so a new row starts below the tallest letter of this one. The extra 1 keeps
            // neighbours apart.
            if (page.x + w + 1 > page.width) page.y += page.rowHeight, page.x = page.rowHeight = 0;
            return page.y + h + 1 <= page.height;
        };
        if (pages.empty() || !fits(*pages.back())) {
            // The first page is made in any case. When a further one isn't allowed, null sends
            // Find on to the fallbacks.
            if (!pages.empty() && !mayAddPages) return nullptr;
            pages.push_back(std::make_shared<GlyphPage>(atlasWidth, atlasHeight));
        }
        GlyphPage& page = *pages.back();
        for (int y = 0; y < h; y++)
            std::memcpy(&page.pixels[size_t(page.y + y) * page.width + page.x], &drawing.distances[size_t(y) * w], w);
        const float size = float(pointSize);
        // The drawing gives its upper edge, the box wants its lower one, with y going up. At size
        // 48, a top of 36 and a height of 48 give (36 - 48) / 48 = -0.25.
        glyph.box = {drawing.left / size, (drawing.top - h) / size, w / size, h / size};
        glyph.page = int(pages.size()) - 1;
        glyph.uv = {float(page.x) / page.width, float(page.y) / page.height, float(w) / page.width, float(h) / page.height};
        page.x += w + 1;
        page.rowHeight = std::max(page.rowHeight, h + 1);
        page.version++;
    }
    return &(glyphs[letter] = glyph);
}
