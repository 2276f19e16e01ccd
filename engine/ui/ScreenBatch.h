// Collects the triangles of screens, so that they can be drawn together.
#pragma once

#include "engine/render/Gpu.h"

#include <array>
#include <memory>
#include <span>

struct GlyphPage;

// Where a node's own units go on the window: any point is at + x * right + y * up.
struct ScreenPlane {
    Vec4 at, right, up;
    Vec4 Point(Vec2 p) const {
        return {at.x + right.x * p.x + up.x * p.y, at.y + right.y * p.x + up.y * p.y,
                at.z + right.z * p.x + up.z * p.y, at.w + right.w * p.x + up.w * p.y};
    }
};

// Says of something whose corners were added that all of them lie beyond the same edge of the window, or behind the eye.
struct OffScreen {
    bool left = true, right = true, below = true, above = true, behind = true;
    void Add(Vec4 corner) {
        left &= corner.x < -corner.w;
        right &= corner.x > corner.w;
        below &= corner.y < -corner.w;
        above &= corner.y > corner.w;
        behind &= corner.w <= 0;
    }
    explicit operator bool() const { return left || right || below || above || behind; }
};

class ScreenBatch {
public:
    enum class Effect { None, Focus, Shine, Behind };                        // Behind: what Draw does with the ground's, see there
    enum class Look : uint8_t { Picture, Grey, Letter, Plain, Rim };         // Rim: of a letter, without its face
    struct Corner { Vec2 at, uv; };

    // Add everything between these two, from the back to the front; then it can be drawn.
    void Begin(Vec2 windowPixels);
    void End();
    // One of both halves. What lies on the ground may be drawn when the world is finished, if it left a picture of its depths.
    void Draw(bool isOnGround, const Texture* depths = nullptr);
    bool HidesWorld() const { return hidesWorld; }       // something without holes covers the window; what is behind it was dropped

    void SetOnGround(bool isOnGround);                   // then whatever stands before it hides it
    void SetPlane(const ScreenPlane& value);
    void SetMask(const Rect2& pixels);
    // An effect holds for what follows until the next one.
    void SetEffect(Effect effect, Vec4 values = {}, const Rect2& pixels = {});
    void SetPicture(const Texture& picture, Look wanted = Look::Picture) { texture = &picture, look = wanted; }
    void SetPlain() { texture = nullptr, look = Look::Plain; }
    // `reach`: how many of the node's units lie between what a page says with 0 and with 1.
    void SetLetters(const GlyphPage& page, float reach, Look wanted = Look::Letter);
    void SetEdge(float edge) { letterEdge = uint8_t(std::clamp(edge, 0.f, 1.f) * 255 + 0.5f); }      // of the letters: 0.5 is their own

    // Their place is on the node, their uv on the texture. Convex.
    void Add(std::span<const Corner> corners, Colour colour);
    void Add(const Rect2& place, const Rect2& uv, Colour colour);            // uv with its y at the upper edge

private:
    struct Point { Vec4 at; Vec2 uv; };
    struct Vertex {
        Vec4 at;
        Vec2 uv;
        std::array<uint8_t, 4> colour;
        std::array<uint16_t, 4> kind;                    // unit, look; of letters: the edge in 255ths, and how sharp it is in 64ths
    };
    static constexpr int Units = 7;                      // for pictures and letters; the one after them is for depths
    struct Call {
        int first = 0, count = 0;                        // indices
        std::array<const Texture*, Units> textures{};
        int textureCount = 0;
        bool isOnGround = false;
        Effect effect = Effect::None;
        Vec4 effectValues, effectPlace;
    };
    void Clear();
    void EndCall();
    const Shader& ProgramFor(const Call& call);
    int Unit();                                          // of the texture, in the next call
    void CutPiece(Vec4 line);
    bool CoversWindow() const;

    // What of a font's page the graphics card has already.
    struct Page {
        const GlyphPage* page;
        std::weak_ptr<const GlyphPage> alive;
        std::unique_ptr<Texture> texture;
        int version = 0, row = 0;
    };
    Page& PageOf(const GlyphPage& page);
    std::vector<Page> letterPages;
    std::array<std::array<std::unique_ptr<Shader>, Units + 1>, 4> programs;  // for each effect and number of textures
    std::unique_ptr<Shape> shape;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Call> calls;
    Call next;
    bool hasLarge = false, hidesWorld = false;
    const Texture* texture = nullptr;                    // of what comes next
    Look look = Look::Plain;
    uint8_t letterEdge = 128;
    float letterReach = 0;
    ScreenPlane plane{};
    float pixelsPerUnit = 1;
    std::array<Vec4, 4> mask{};                          // its edges: x * at.x + y * at.y + w * at.w is positive inside
    bool hasMask = false;
    std::vector<Point> piece, uncut;
    Vec2 window{1, 1};
};
