// Pictures and texts on screens.
#pragma once

#include "engine/object/Node.h"
#include "engine/render/Material.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"

class RenderTexture;
class FontAsset;

// A picture of content/pictures, or one that the game made.
class Sprite {
public:
    std::string name;
    Vec2 size;                                           // in units
    Sides margins;                                       // stretched between them, if there are any
    bool IsSliced() const { return !(margins == Sides{}); }

    std::string page;                                    // the baked picture that it is a part of
    Rect2 uv{0, 0, 1, 1};                                // there; y goes down from the upper edge
    float overhang = 0;                                  // units that the drawing reaches out of its frame
    std::string LargePage() const;                       // itself alone and larger; empty when there is only one size
    Rect2 LargeUv() const;

    static std::shared_ptr<const Sprite> Find(const std::string& name);      // none on a miss; the same object each time
};
using SpriteRef = std::shared_ptr<const Sprite>;
void ReadValue(const struct Value& value, SpriteRef& out, struct TemplateScope& scope);

// The margins of pictures that stretch: the text of pictures/slices.txt.
std::map<std::string, Sides> ReadSlices(const std::string& text);

class Graphic : public Component {
    COMPONENT(Graphic, Component, colour, touch)
public:
    Colour colour;
    bool touch = false;                                  // stops touches even without a control
    std::shared_ptr<Material> ownMaterial;               // a private copy, see Material::Copy
    virtual bool StopsTouches() const;
};

enum class FillKind { None, Across, Up, Round };
DESCRIBE_WORDS(FillKind, None, Across, Up, Round)

class Image : public Graphic {
    COMPONENT(Image, Graphic, picture, fill, keep, cover, material)
public:
    struct Fill { FillKind kind = FillKind::None; float amount = 1; };       // which part is there: "across:0.6"
    SpriteRef picture;                                   // none is a plain rectangle
    bool keep = false, cover = false;                    // its proportions, inside or over the node
    std::shared_ptr<Material> material;
    Fill fill;

    void SetPicture(SpriteRef sprite) { picture = std::move(sprite); }
    void SetPicture(const std::string& name) { picture = Sprite::Find(name); }
    float FillAmount() const { return fill.amount; }
    void SetFillAmount(float amount) { fill.amount = Clamp01(amount); }      // NaN gives 0
    void OnSettings() override;
    void OnCopy(const Component& source) override;
};
void ReadValue(const Value& value, Image::Fill& out, TemplateScope& scope);

class RawImage : public Graphic {
    COMPONENT(RawImage, Graphic, picture, cover, zoom)
public:
    std::string picture;                                 // stands in until there is a texture
    bool cover = false;
    float zoom = 1;
    std::shared_ptr<RenderTexture> texture;
    Rect2 uv{0, 0, 1, 1};
};

class Label : public Graphic {
    COMPONENT(Label, Graphic, text, style, size, outline, align, wrap, pad)
public:
    Label();
    std::string style = "body";
    Align align = Align::Middle;
    float size = 0, outline = -1;                        // 0 and -1: the style's
    bool wrap = false;
    Sides pad;
    std::shared_ptr<FontAsset> font;                     // none: the game's
    Colour outlineColour{0.1647f, 0.1294f, 0.251f, 1};

    // UTF-8, with <color=#RRGGBB[AA]> and <size=N>. What lies around it is arranged again.
    void SetText(std::string value);
    const std::string& Text() const { return text; }
    Vec2 PreferredSize(float width = 0) const;           // 0: without wrapping
    void RebuildNow();
    bool StopsTouches() const override { return false; }
    void OnSettings() override;
    void OnCreate() override;

    // Its letters and lines in a node that is so wide; 0 for never breaking a line.
    const TextArrangement& Arrangement(float width) const;
    const TextStyle& Style() const;
    float LetterSize() const { return size > 0 ? size : Style().size; }
    float OutlineWidth() const { return outline >= 0 ? outline : Style().outline * LetterSize() / Style().size; }
    FontAsset& Font() const;

private:
    std::string text;
    void TakeStyleColour();
    struct Cached {
        std::string text;
        float size = -1, room = 0;
        const FontAsset* font = nullptr;
        int definitions = 0;
        TextArrangement made;
    };
    mutable Cached cached[2];                            // never broken, and broken
    mutable const TextStyle* found = nullptr;
    mutable std::string foundStyle;                      // its name
};

// Small pictures that drift and glimmer over a node.
class Particles : public Graphic {
    COMPONENT(Particles, Graphic, picture, count, size)
public:
    SpriteRef picture;
    int count = 30;
    Vec2 size{16, 40};                                   // from, to
    void Play() { isPlaying = true; }
    void Stop() { isPlaying = false; }
    bool IsPlaying() const { return isPlaying; }
    bool StopsTouches() const override { return false; }

    struct Spark { Vec2 at; float size, turn, alpha, speed; };               // places as parts of the node
    const std::vector<Spark>& Sparks();                  // the same in every run

private:
    std::vector<Spark> sparks;
    bool isPlaying = true;
};

// Swings without end: to a size, by a way, and back or again from the start.
class TweenAnimation : public Component {
    COMPONENT(TweenAnimation, Component, scale, move, time, yoyo)
public:
    float scale = 1, time = 1;
    Vec2 move;
    bool yoyo = false;
    void OnFrame() override;
    void OnDisable() override;

private:
    void Show(float amount);
    float elapsed = 0, shown = 0;
};
