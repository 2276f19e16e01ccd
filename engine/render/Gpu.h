// The graphics library, one thin step above it: what the renderer and the screens draw with. Only after Render::Open.
//
//     Gpu::SetState({.blend = Blend::Mix, .depthTest = false, .depthWrite = false});
//     shader.Use();
//     shader.Set("uScreen", Vec2{2 / width, 2 / height});
//     atlas.Bind(0);
//     shape.Draw();
#pragma once

#include "engine/base/Maths.h"
#include "engine/render/Material.h"

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

// What is made here ends with the window: it may be dropped later, but no longer used.
class GpuObject {
public:
    GpuObject();
    GpuObject(const GpuObject&) = delete;
    GpuObject& operator=(const GpuObject&) = delete;
    bool IsAlive() const;

private:
    int window;
};

// One source with both halves: `#ifdef VERTEX` ... `#else` ... `#endif`. Samplers are uniforms named uTexture0 to uTexture7,
// bound to the unit of their number. Errors in it are raised with the compiler's text.
class Shader : public GpuObject {
public:
    Shader(std::string name, std::string_view source, std::initializer_list<std::string_view> defines = {});
    ~Shader();

    void Use() const;                                    // then the values below reach it
    void Set(std::string_view uniform, float value) const;
    void Set(std::string_view uniform, Vec2 value) const;
    void Set(std::string_view uniform, Vec3 value) const;
    void Set(std::string_view uniform, Vec4 value) const;
    void Set(std::string_view uniform, Colour value) const { Set(uniform, Vec4{value.r, value.g, value.b, value.a}); }
    void Set(std::string_view uniform, const Mat4& value) const;

private:
    int Place(std::string_view uniform) const;
    std::string name;
    unsigned id = 0;
    mutable std::vector<std::pair<std::string, int>> places;                 // few, and the same ones each frame
};

enum class Pixels { Colour, Mask, Floats, Depth };       // 4 bytes; 1 byte, read as red; 4 floats; a depth that shaders compare with

class Texture : public GpuObject {
public:
    struct Options { bool smooth = true, repeat = false, mipmaps = false; };
    Texture(Pixels kind, int width, int height, const void* pixels, Options options);
    Texture(Pixels kind, int width, int height, const void* pixels = nullptr) : Texture(kind, width, height, pixels, Options{}) {}
    ~Texture();

    void Write(int x, int y, int width, int height, const void* pixels);     // rows from the top of what was given
    void Bind(int unit) const;

    // A baked page of pictures, see Sprite::page; also one white pixel, "" or a page that isn't there. Kept until Render::Close.
    static const Texture& Page(const std::string& name);
    static void ForgetPages();

    const Pixels kind;
    const int width, height;
    const unsigned id;
    bool isOpaque = false;                               // known of pages, and of what cameras drew

private:
    bool hasMipmaps;
};

// What is drawn into instead of the window.
class Target : public GpuObject {
public:
    explicit Target(const Texture& picture);             // colours, or depth alone
    // With depth; its colours can only be copied. Without samples it has no smooth edges, but a picture of its depths.
    Target(int width, int height, int samples);
    ~Target();
    void Use() const;
    void CopyTo(const Target& other) const;              // of the same size

    const int width, height, samples = 0;
    const std::unique_ptr<Texture> depths;

private:
    unsigned id = 0, colours = 0, depth = 0;
};

// What one vertex (or one instance) consists of: the place in the shader and how it is written.
struct Attribute {
    enum Kind : uint8_t { Float, Bytes, SignedBytes, Shorts };               // all but Float arrive as 0 to 1 or -1 to 1
    int place;                                           // layout(location = ...)
    Kind kind;
    int count, offset;
};

// Triangles on the graphics card: vertices, and if wanted indices and instances. Buffers grow by themselves.
class Shape : public GpuObject {
public:
    Shape(int vertexSize, std::initializer_list<Attribute> vertex, int instanceSize = 0, std::initializer_list<Attribute> instance = {});
    ~Shape();

    // `isSteady`: written once and drawn often. Else the old contents are thrown away, so that nobody waits for a running draw.
    void SetVertices(const void* data, size_t count, bool isSteady = false);
    void SetIndices(const uint32_t* data, size_t count, bool isSteady = false);
    void SetInstances(const void* data, size_t count);

    // All that was set, or part of it. `first` and `count` are indices where there are any, else vertices.
    void Draw() const { Draw(0, hasIndices ? int(indices.used) : int(vertices.used)); }
    void Draw(int first, int count) const;
    void DrawInstances(int first, int count, int firstInstance, int instanceCount) const;

private:
    struct Buffer { unsigned id = 0; size_t used = 0, capacity = 0; };
    void Write(Buffer& buffer, unsigned target, const void* data, size_t count, size_t size, bool isSteady);
    void PointInstances(int first) const;
    unsigned id = 0;
    int vertexSize, instanceSize;
    std::vector<Attribute> instance;
    Buffer vertices, indices, instances;
    bool hasIndices = false;
    mutable int instanceStart = 0;
};

enum class Blend { None, Mix, Add, Largest, Multiply };  // colours come premultiplied with their alpha
enum class Cull { None, Back, Front };

// How the next things are drawn. Only what differs from before is told to the graphics library.
struct DrawState {
    Blend blend = Blend::None;
    Cull cull = Cull::None;
    bool depthTest = true, depthWrite = true;
    bool isHidden = false;                               // only what lies behind something
    bool isSampled = false;                              // alpha says how many samples of a pixel it covers; no blending, no order
    float depthOffset = 0;                               // polygon offset, negative is nearer
    bool operator==(const DrawState&) const = default;
};

namespace Gpu {
void SetState(const DrawState& state);
void UseWindow(int width, int height);                   // to draw into
void Clear(const Colour* colour, bool depth);            // none keeps the colours

struct Counts { int drawCalls = 0, triangles = 0, instances = 0; };
Counts& Drawn();                                         // since the frame began
void Begin();                                            // a new window: nothing is known of its state
}
