/*
 * Wraps OpenGL ES objects in classes that own their ids: programs, textures, framebuffers and
 * vertex arrays with their buffers. Gpu::Begin starts a new window number, each object remembers
 * the number it was made under, and destructors leave the library alone once that number is past.
 * To draw, a caller picks a target, sets the state, uses a shader, binds textures and then draws a
 * shape, which also adds to the counts in Gpu::Drawn. The library's bindings are shared by all of
 * this, so making or writing an object changes what is bound.
 */
#include "engine/render/Gpu.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/resources/Files.h"

#include <epoxy/gl.h>
#include <webp/decode.h>

// Raised by Gpu::Begin. An object with an older number must not delete its id, since the new
// context may have given the same id to something else.
static int windows = 0;

GpuObject::GpuObject() : window(windows) {}
bool GpuObject::IsAlive() const { return window == windows; }

// ---------------------------------------------------------------------------------------------------- shaders

static unsigned Compile(const std::string& name, unsigned kind, const std::string& text) {
    const unsigned id = glCreateShader(kind);
    const char* source = text.c_str();
    glShaderSource(id, 1, &source, nullptr);
    glCompileShader(id);
    int isFine = 0;
    glGetShaderiv(id, GL_COMPILE_STATUS, &isFine);
    if (isFine) return id;
    // Longer compiler messages are cut to fit. The shader is deleted before raising, as nobody
    // else holds its id.
    char message[2000] = "";
    glGetShaderInfoLog(id, sizeof message, nullptr, message);
    glDeleteShader(id);
    throw InvalidOperation("Shader " + name + ": " + message);
}

Shader::Shader(std::string shaderName, std::string_view source, std::initializer_list<std::string_view> defines)
    : name(std::move(shaderName)) {
    std::string head = "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2DShadow;\n", tail;
    for (std::string_view define : defines) tail += "#define " + std::string(define) + "\n";
    tail += "#line 1\n" + std::string(source);
    const unsigned vertex = Compile(name, GL_VERTEX_SHADER, head + "#define VERTEX\n" + tail);
    const unsigned fragment = Compile(name, GL_FRAGMENT_SHADER, head + tail);
    id = glCreateProgram();
    glAttachShader(id, vertex);
    glAttachShader(id, fragment);
    glLinkProgram(id);
    // Deleting only marks them: the library keeps both halves for as long as they are attached to
    // the program.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    int isFine = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &isFine);
    if (!isFine) {
        char message[2000] = "";
        glGetProgramInfoLog(id, sizeof message, nullptr, message);
        throw InvalidOperation("Shader " + name + ": " + message);
    }
    // A program remembers its sampler units, so they are set once here. glUniform1i reaches only
    // the program in use, which is why it is used first; it also stays in use afterwards. Samplers
    // that the source lacks give -1 and are skipped.
    glUseProgram(id);
    for (int unit = 0; unit < 8; unit++) {
        const int place = glGetUniformLocation(id, ("uTexture" + std::to_string(unit)).c_str());
        if (place >= 0) glUniform1i(place, unit);
    }
}

Shader::~Shader() { if (IsAlive()) glDeleteProgram(id); }

// Asks the library once per name and keeps the answer, even -1 for a uniform that the program
// doesn't have. The library ignores values set at -1, so a misspelt name does nothing and raises
// nothing.
int Shader::Place(std::string_view uniform) const {
    for (const auto& [known, place] : places) if (known == uniform) return place;
    const std::string text(uniform);
    return places.emplace_back(text, glGetUniformLocation(id, text.c_str())).second;
}

void Shader::Use() const { glUseProgram(id); }
void Shader::Set(std::string_view uniform, float v) const { glUniform1f(Place(uniform), v); }
void Shader::Set(std::string_view uniform, Vec2 v) const { glUniform2f(Place(uniform), v.x, v.y); }
void Shader::Set(std::string_view uniform, Vec3 v) const { glUniform3f(Place(uniform), v.x, v.y, v.z); }
void Shader::Set(std::string_view uniform, Vec4 v) const { glUniform4f(Place(uniform), v.x, v.y, v.z, v.w); }
void Shader::Set(std::string_view uniform, const Mat4& v) const { glUniformMatrix4fv(Place(uniform), 1, GL_FALSE, v.m); }

// ---------------------------------------------------------------------------------------------------- textures

struct PixelFormat { int stored; unsigned format, type; };

static PixelFormat FormatOf(Pixels kind) {
    switch (kind) {
    case Pixels::Colour: return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
    case Pixels::Mask: return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    case Pixels::Floats: return {GL_RGBA32F, GL_RGBA, GL_FLOAT};
    case Pixels::Depth: return {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT};
    }
    return {};
}

static unsigned NewTexture() {
    unsigned id = 0;
    glGenTextures(1, &id);
    return id;
}

Texture::Texture(Pixels kind, int width, int height, const void* pixels, Options options)
    : kind(kind), width(width), height(height), id(NewTexture()), hasMipmaps(options.mipmaps) {
    // 32-bit float textures can't be relied on to filter in OpenGL ES 3.0, so they are read texel
    // by texel whatever the options say.
    const bool isSmooth = options.smooth && kind != Pixels::Floats;
    const PixelFormat format = FormatOf(kind);
    glBindTexture(GL_TEXTURE_2D, id);
    // Rows come without padding. With the usual alignment of 4, a mask 5 pixels wide would be read
    // as 8 bytes per row and come out slanted.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, format.stored, width, height, 0, format.format, format.type, pixels);
    const int wrap = options.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE, filter = isSmooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : filter);
    if (hasMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
    if (kind != Pixels::Depth) return;
    // Makes a lookup through sampler2DShadow return the result of a comparison: 1 where the depth
    // asked about is at most the stored one, else 0.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
}

Texture::~Texture() { if (IsAlive()) glDeleteTextures(1, &id); }

void Texture::Write(int x, int y, int w, int h, const void* pixels) {
    const PixelFormat format = FormatOf(kind);
    glBindTexture(GL_TEXTURE_2D, id);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, w, h, format.format, format.type, pixels);
    // All levels are rebuilt after each write, so one large write is cheaper than many small ones.
    if (hasMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
}

// The unit stays active afterwards. A texture that is then made or written binds itself to that
// same unit and replaces this one there.
void Texture::Bind(int unit) const {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, id);
}

static std::map<std::string, std::unique_ptr<Texture>>& Pages() {
    static std::map<std::string, std::unique_ptr<Texture>> pages;
    return pages;
}

static std::unique_ptr<Texture> ReadPage(const std::string& name) {
    static constexpr uint8_t white[] = {255, 255, 255, 255};
    const std::string bytes = name.empty() ? "" : Files::Read("pictures/" + name + ".webp").value_or("");
    int width = 0, height = 0;
    const auto* packed = reinterpret_cast<const uint8_t*>(bytes.data());
    const std::unique_ptr<uint8_t, void (*)(void*)> pixels(WebPDecodeRGBA(packed, bytes.size(), &width, &height), WebPFree);
    if (pixels) {
        auto page = std::make_unique<Texture>(Pixels::Colour, width, height, pixels.get(), Texture::Options{.mipmaps = true});
        WebPBitstreamFeatures features;
        // Stays false when the header can't be read, so a page counts as opaque only if the file
        // says that it has no alpha.
        page->isOpaque = WebPGetFeatures(packed, bytes.size(), &features) == VP8_STATUS_OK && !features.has_alpha;
        return page;
    }
    // The white pixel is kept under this name like a real page, so a missing one is reported once
    // and not at every use.
    if (!name.empty()) Log::Error("[Picture] there is no page " + name);
    return std::make_unique<Texture>(Pixels::Colour, 1, 1, white);
}

// The map holds pointers, so a reference stays good while further pages are added, and ends with
// ForgetPages.
const Texture& Texture::Page(const std::string& name) {
    std::unique_ptr<Texture>& page = Pages()[name];
    if (!page) page = ReadPage(name);
    return *page;
}

void Texture::ForgetPages() { Pages().clear(); }

// ---------------------------------------------------------------------------------------------------- targets

static void CheckTarget() {
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw InvalidOperation("The graphics card can't draw into such a picture.");
}

// Only refers to the picture, which must outlive the target. Like the constructor below, it leaves
// its framebuffer bound, so the next drawing has to begin with Use or Gpu::UseWindow.
Target::Target(const Texture& picture) : width(picture.width), height(picture.height) {
    glGenFramebuffers(1, &id);
    glBindFramebuffer(GL_FRAMEBUFFER, id);
    const bool isDepth = picture.kind == Pixels::Depth;
    glFramebufferTexture2D(GL_FRAMEBUFFER, isDepth ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture.id, 0);
    // A target of depth alone has no colour buffer, and the library must be told not to write one.
    const unsigned buffer = isDepth ? GL_NONE : GL_COLOR_ATTACHMENT0;
    glDrawBuffers(1, &buffer);
    CheckTarget();
}

// With samples, the depth goes into a renderbuffer that shaders can't read. With 0 samples it goes
// into a texture, and `depth` stays 0, which the destructor skips.
Target::Target(int width, int height, int samples) : width(width), height(height), samples(samples),
      depths(samples > 0 ? nullptr : std::make_unique<Texture>(Pixels::Depth, width, height)) {
    glGenFramebuffers(1, &id);
    glBindFramebuffer(GL_FRAMEBUFFER, id);
    const auto attach = [&](unsigned& buffer, unsigned format, unsigned place) {
        glGenRenderbuffers(1, &buffer);
        glBindRenderbuffer(GL_RENDERBUFFER, buffer);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    attach(colours, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    if (depths) glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depths->id, 0);
    else attach(depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    CheckTarget();
}

Target::~Target() {
    if (!IsAlive()) return;
    glDeleteFramebuffers(1, &id);
    for (const unsigned buffer : {colours, depth}) if (buffer) glDeleteRenderbuffers(1, &buffer);
}

void Target::Use() const {
    glBindFramebuffer(GL_FRAMEBUFFER, id);
    glViewport(0, 0, width, height);
}

// Also merges the samples of each pixel into one. The library demands equal rectangles for that,
// hence the same size. Both framebuffers stay bound, one for reading and one for drawing, and the
// viewport isn't changed.
void Target::CopyTo(const Target& other) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, id);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other.id);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    const unsigned unused = GL_DEPTH_ATTACHMENT;         // phones need not keep it
    // After this the depth in the renderbuffer is undefined, so nothing more can be drawn against
    // it without clearing. A depth texture is kept, as shaders may still read it.
    if (!depths) glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 1, &unused);
}

// ---------------------------------------------------------------------------------------------------- shapes

static void Point(const Attribute& attribute, int size, size_t from) {
    // In the order of Attribute::Kind, which is the index; a new kind needs its entry at the same
    // position. Kinds other than Float are normalised, so a byte of 255 arrives as 1.
    static constexpr unsigned types[] = {GL_FLOAT, GL_UNSIGNED_BYTE, GL_BYTE, GL_UNSIGNED_SHORT};
    const void* offset = reinterpret_cast<const void*>(from + attribute.offset);
    glVertexAttribPointer(attribute.place, attribute.count, types[attribute.kind], attribute.kind != Attribute::Float, size, offset);
}

// The vertex array remembers the buffer behind each attribute, so drawing needs to bind only the
// array. An attribute takes whichever array buffer is bound when Point is called, so the buffer
// must be bound first.
Shape::Shape(int vertexSize, std::initializer_list<Attribute> vertex, int instanceSize, std::initializer_list<Attribute> instance)
    : vertexSize(vertexSize), instanceSize(instanceSize), instance(instance) {
    glGenVertexArrays(1, &id);
    glBindVertexArray(id);
    glGenBuffers(1, &vertices.id);
    glBindBuffer(GL_ARRAY_BUFFER, vertices.id);
    for (const Attribute& each : vertex) {
        Point(each, vertexSize, 0);
        glEnableVertexAttribArray(each.place);
    }
    if (instanceSize == 0) return;
    glGenBuffers(1, &instances.id);
    PointInstances(0);
    for (const Attribute& each : instance) {
        glEnableVertexAttribArray(each.place);
        glVertexAttribDivisor(each.place, 1);
    }
}

Shape::~Shape() {
    if (!IsAlive()) return;
    for (const Buffer* each : {&vertices, &indices, &instances}) if (each->id) glDeleteBuffers(1, &each->id);
    glDeleteVertexArrays(1, &id);
}

// OpenGL ES 3.0 can't start at a later instance, so the attributes are moved instead: instance 10
// at 32 bytes each begins at byte 320. The shape's vertex array must be bound, or another shape's
// attributes would be moved.
void Shape::PointInstances(int first) const {
    glBindBuffer(GL_ARRAY_BUFFER, instances.id);
    for (const Attribute& each : instance) Point(each, instanceSize, size_t(first) * instanceSize);
    instanceStart = first;
}

void Shape::Write(Buffer& buffer, unsigned target, const void* data, size_t count, size_t size, bool isSteady) {
    // The index buffer's binding belongs to the vertex array. Without this line, writing indices
    // would hand them to whichever shape was bound last.
    glBindVertexArray(id);
    glBindBuffer(target, buffer.id);
    buffer.used = count;
    if (isSteady) {
        buffer.capacity = count;
        glBufferData(target, count * size, data, GL_STATIC_DRAW);
        return;
    }
    // Grows by at least half: with room for 100, asking for 101 makes room for 150, so slow growth
    // doesn't enlarge the buffer each time.
    if (count > buffer.capacity) buffer.capacity = std::max(count, buffer.capacity * 3 / 2);
    glBufferData(target, buffer.capacity * size, nullptr, GL_STREAM_DRAW);
    glBufferSubData(target, 0, count * size, data);
}

void Shape::SetVertices(const void* data, size_t count, bool isSteady) {
    Write(vertices, GL_ARRAY_BUFFER, data, count, vertexSize, isSteady);
}

void Shape::SetInstances(const void* data, size_t count) { Write(instances, GL_ARRAY_BUFFER, data, count, instanceSize, false); }

void Shape::SetIndices(const uint32_t* data, size_t count, bool isSteady) {
    // The index buffer is made at the first call. From then on the shape draws by index, and
    // `first` and `count` mean indices.
    if (!indices.id) glGenBuffers(1, &indices.id);
    hasIndices = true;
    Write(indices, GL_ELEMENT_ARRAY_BUFFER, data, count, sizeof(uint32_t), isSteady);
}

static void Count(int triangles, int instances) {
    Gpu::Drawn().drawCalls++;
    Gpu::Drawn().triangles += triangles;
    Gpu::Drawn().instances += instances;
}

// With an index buffer bound, the library reads this pointer as an offset in bytes: index 6 is
// byte 24.
static const void* IndexAt(int number) { return reinterpret_cast<const void*>(number * sizeof(uint32_t)); }

void Shape::Draw(int first, int count) const {
    if (count <= 0) return;
    glBindVertexArray(id);
    if (hasIndices) glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT, IndexAt(first));
    else glDrawArrays(GL_TRIANGLES, first, count);
    Count(count / 3, 1);
}

void Shape::DrawInstances(int first, int count, int firstInstance, int instanceCount) const {
    if (count <= 0 || instanceCount <= 0) return;
    glBindVertexArray(id);
    // The start is remembered between draws, so drawing the same range again moves nothing.
    if (instanceStart != firstInstance) PointInstances(firstInstance);
    if (hasIndices) glDrawElementsInstanced(GL_TRIANGLES, count, GL_UNSIGNED_INT, IndexAt(first), instanceCount);
    else glDrawArraysInstanced(GL_TRIANGLES, first, count, instanceCount);
    Count(count / 3 * instanceCount, instanceCount);
}

// ---------------------------------------------------------------------------------------------------- state

static DrawState current;
// While false, `current` may differ from what the library holds, and the next SetState sends
// everything.
static bool isCurrentKnown = false;

static void Switch(unsigned what, bool on) { on ? glEnable(what) : glDisable(what); }

void Gpu::SetState(const DrawState& state) {
    if (isCurrentKnown && state == current) return;
    Switch(GL_BLEND, state.blend != Blend::None);
    // Multiply gives what is there times the new colour. Mix adds the new colour to what its alpha
    // leaves: half-covering red (0.5, 0, 0, 0.5) over white gives (1, 0.5, 0.5). Largest takes the
    // greater of both, where the library ignores the factors.
    if (state.blend == Blend::Multiply) glBlendFunc(GL_ZERO, GL_SRC_COLOR);
    else if (state.blend != Blend::None) glBlendFunc(GL_ONE, state.blend == Blend::Add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
    glBlendEquation(state.blend == Blend::Largest ? GL_MAX : GL_FUNC_ADD);
    Switch(GL_CULL_FACE, state.cull != Cull::None);
    if (state.cull != Cull::None) glCullFace(state.cull == Cull::Back ? GL_BACK : GL_FRONT);
    Switch(GL_DEPTH_TEST, state.depthTest);
    glDepthFunc(state.isHidden ? GL_GREATER : GL_LEQUAL);
    glDepthMask(state.depthWrite);
    Switch(GL_SAMPLE_ALPHA_TO_COVERAGE, state.isSampled);
    Switch(GL_POLYGON_OFFSET_FILL, state.depthOffset != 0);
    // The slope counts half as much as the constant part: -2 gives a factor of -1 and -2 units.
    if (state.depthOffset != 0) glPolygonOffset(state.depthOffset / 2, state.depthOffset);
    current = state;
    isCurrentKnown = true;
}

// Belongs after the new context is current and before anything is made in it: an object made
// earlier carries the old number and would count as dead. Cached pages aren't dropped here;
// ForgetPages does that.
void Gpu::Begin() {
    windows++;
    isCurrentKnown = false;
    glFrontFace(GL_CW);                                  // our space is left-handed, the library's is not
}

void Gpu::UseWindow(int width, int height) {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, width, height);
}

void Gpu::Clear(const Colour* colour, bool depth) {
    if (depth) {
        // Clearing obeys the depth mask, so after a state without depth writing nothing would be
        // cleared. The mask may now differ from `current`, which is therefore no longer relied on.
        glDepthMask(GL_TRUE);
        isCurrentKnown = false;
    }
    // Multiplied by alpha here, because blending expects premultiplied colours in the target too.
    if (colour) glClearColor(colour->r * colour->a, colour->g * colour->a, colour->b * colour->a, colour->a);
    glClear((colour ? GL_COLOR_BUFFER_BIT : 0) | (depth ? GL_DEPTH_BUFFER_BIT : 0));
}

Gpu::Counts& Gpu::Drawn() {
    static Counts counts;
    return counts;
}
