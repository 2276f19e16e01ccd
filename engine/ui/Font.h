// Fonts: the outlines of letters, and the atlases of pictures from which texts are drawn.
//
// An atlas holds how far each of its points lies from the letter's edge. So one picture serves all sizes, and outlines too.
#pragma once

#include "engine/base/Maths.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

class Material;

// A font file of the content.
class SourceFont {
public:
    static std::shared_ptr<SourceFont> Load(const std::string& path);        // "fonts/bold.otf"; none on a miss
    ~SourceFont();

    std::string name;
    bool Has(char32_t letter) const;
    float Advance(char32_t letter) const;                // in parts of the size

    struct Drawing { int width = 0, height = 0, left = 0, top = 0; std::vector<uint8_t> distances; };   // from the pen, y going up
    // 128 is the letter's edge, 0 lies `padding` points outside.
    Drawing Draw(char32_t letter, int pointSize, int padding) const;

private:
    struct Face;
    std::unique_ptr<Face> face;
};

struct Glyph {
    float advance = 0;                                   // this and the box in parts of the size
    Rect2 box;                                           // from the pen, padding included; empty for a blank
    int page = -1;
    Rect2 uv;                                            // y goes down from the page's upper edge
};

struct GlyphPage : std::enable_shared_from_this<GlyphPage> {
    explicit GlyphPage(int width = 0, int height = 0) : width(width), height(height), pixels(size_t(width) * height) {}
    int width, height;
    std::vector<uint8_t> pixels;
    int version = 1;                                     // grows when letters were added
    int x = 0, y = 0, rowHeight = 0;                     // where the next letter goes
    int UsedRows() const { return y + rowHeight; }
};

// Letters ready for drawing. A static one holds a fixed set that was drawn at the desk; a dynamic one draws letters from its
// source when they are first needed. What neither holds is looked up in the fallbacks.
class FontAsset {
public:
    enum class Mode { Static, Dynamic };
    std::string name;
    Mode mode = Mode::Static;
    std::shared_ptr<SourceFont> source;                  // none for a static one
    int pointSize = 48, padding = 9;
    std::string renderMode = "distance";
    std::vector<std::shared_ptr<FontAsset>> fallbacks;
    std::vector<std::shared_ptr<GlyphPage>> pages;
    std::shared_ptr<Material> material;

    // The baked font "bold" or "regular"; the same object each time, never none. Before anything was baked it draws from the
    // machine's own font.
    static std::shared_ptr<FontAsset> Find(const std::string& name);
    static std::shared_ptr<FontAsset> CreateDynamic(std::shared_ptr<SourceFont> source, int pointSize, int padding, std::string renderMode,
                                                    int atlasWidth, int atlasHeight, bool mayAddPages);
    void Write(const std::filesystem::path& folder, const std::string& name) const;       // as a static one, for Find
    void ReadDefinition();                               // again, after its fallbacks changed
    static int Definitions();                            // grows with each of these: texts laid out before are out of date

    float Advance(char32_t letter) const;
    struct Found { const FontAsset* font; const Glyph* glyph; };
    Found Find(char32_t letter);                         // draws it if need be; the glyph is none where no font has it

private:
    const Glyph* FindOwn(char32_t letter);
    bool Holds(char32_t letter) const;
    const Glyph* Add(char32_t letter);
    std::unordered_map<char32_t, Glyph> glyphs;
    mutable std::unordered_map<char32_t, float> advances;
    int atlasWidth = 2048, atlasHeight = 2048;
    bool mayAddPages = true;
};
