// Everything flat and see-through that a camera draws: pictures, lights, particles, lines, trails, warnings on the ground.
#pragma once

#include "engine/render/Gpu.h"
#include "engine/render/Render.h"

struct CameraView;
struct MeshData;
class LineRenderer;
class MeshRenderer;
class ParticleSystem;
class SpriteRenderer;
class TrailRenderer;

class FlatBatch {
public:
    FlatBatch();
    void Collect(const CameraView& view);
    void Draw(const Mat4& toScreen);                     // what was collected, and forgets it

private:
    enum Kind { Picture, Light, Spot, Plain, Ribbon, RoundWarning, LongWarning };                // as flat.glsl numbers them
    struct Vertex { Vec3 point; Vec2 place; uint8_t colour[4]; float kind, full; };
    struct Item { int order; float far; uint32_t first, count; const std::string* page; };

    void Add(const SpriteRenderer& sprite, const CameraView& view);
    void Add(const LineRenderer& line, const CameraView& view);
    void Add(const TrailRenderer& trail);
    void Add(const ParticleSystem& system, const CameraView& view);
    void Add(const DebugDraw::Mark& mark, const CameraView& view);
    void Add(const MeshRenderer& mesh);
    // Corners from the lower left against the clock; the place is that of the picture, or 0 to 1.
    void AddQuad(const Vec3 (&corners)[4], const Rect2& place, Colour colour, float glow = 0);
    void Begin(Kind kind, const std::string* page, int order, float far);
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
    void AddPiece();                                     // of a ribbon: between the last two pairs of vertices
    void UsePicture(const std::string& name, int order, float far, Rect2& place);

    Shader shader;
    Shape shape;
    Kind kind = Picture;
    float full = 0;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices, sorted;
    std::vector<Item> items;
};
