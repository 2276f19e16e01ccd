/*
 * Gathers convex pieces in window space into one list of vertices and indices, cut into calls that
 * share textures, effect and half (ground or not). Begin empties the lists, the setters choose the
 * state for what follows, Add places, clips and appends a piece, End uploads the lists, and Draw
 * issues the calls of one half. The open call lives in `next`, and whatever would change its
 * effect or half closes it first. Each vertex carries its texture unit and look, so pictures,
 * letters and plain areas can mix within a call.
 */
#include "engine/ui/ScreenBatch.h"

#include "engine/ui/Font.h"

// Colours come premultiplied. A letter's texture says how far a point lies inside (above the edge) or outside of it. Software reads
// every texture that a program knows for each pixel, so there is a program for each number of them.
static constexpr std::string_view source = R"(
#ifdef VERTEX
layout(location = 0) in vec4 at;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec4 kind;
out vec2 vUv;
flat out vec4 vTint;
flat out vec4 vKind;
void main() {
    gl_Position = at;
    vUv = uv, vTint = vec4(colour.rgb * colour.a, colour.a), vKind = kind * 65535.0;
}
#else
uniform sampler2D uTexture0, uTexture1, uTexture2, uTexture3, uTexture4, uTexture5, uTexture6;
uniform sampler2DShadow uTexture7;                       // depths
uniform vec4 uValues, uPlace;
in vec2 vUv;
flat in vec4 vTint;
flat in vec4 vKind;
out vec4 result;

// All pixels of a triangle take the same way, so the card knows how small the picture is shown.
#if TEXTURES > 0
vec4 Read(int unit) { READ }
#endif

void main() {
    result = vTint;
#if TEXTURES > 0
    int look = int(vKind.y + 0.5);
    if (look != 3) {
        vec4 read = Read(int(vKind.x + 0.5));
        if (look == 2 || look == 4) {
            float sharpness = vKind.w / 64.0, covered = clamp((read.r - vKind.z / 255.0) * sharpness + 0.5, 0.0, 1.0);
            if (look == 4) covered -= clamp((read.r - 0.5) * sharpness + 0.5, 0.0, 1.0);
            result *= covered;
        } else {
            if (look == 1) read.rgb = vec3(dot(read.rgb, vec3(0.3, 0.59, 0.11)));
            result *= read;
        }
    }
#endif
#if EFFECT == 1                                          // dark but for a soft round hole
    float away = length(gl_FragCoord.xy - uValues.xy);
    result *= smoothstep(uValues.z, uValues.z * 1.12 + 6.0, away);
#elif EFFECT == 2                                        // a slanting band of light
    vec2 inside = (gl_FragCoord.xy - uPlace.xy) / uPlace.zw;
    float band = abs(inside.x + inside.y * 0.35 - uValues.x * 1.6 + 0.1);
    result.rgb += result.a * 0.75 * smoothstep(0.14, 0.0, band);
#elif EFFECT == 3                                        // only where nothing stands before it
    result *= texture(uTexture7, vec3(gl_FragCoord.xy / uPlace.zw, gl_FragCoord.z - 0.0001));
#endif
}
#endif
)";

void ScreenBatch::Begin(Vec2 windowPixels) {
    // What the graphics card held is gone when the shape is no longer alive, so programs and
    // letter pages are dropped with it and made anew.
    if (!shape || !shape->IsAlive()) {
        programs = {};
        static constexpr std::initializer_list<Attribute> layout{
            {0, Attribute::Float, 4, offsetof(Vertex, at)},
            {1, Attribute::Float, 2, offsetof(Vertex, uv)},
            {2, Attribute::Bytes, 4, offsetof(Vertex, colour)},
            {3, Attribute::Shorts, 4, offsetof(Vertex, kind)}};
        shape = std::make_unique<Shape>(int(sizeof(Vertex)), layout);
        letterPages.clear();
        for (Call usual; usual.textureCount < 5; usual.textureCount++) ProgramFor(usual);         // no frame has to wait for them later
    }
    window = windowPixels;
    // Pages are recognised by their address. An entry that outlived its page could be taken for a
    // new page at the same place, so it has to go before the first search.
    std::erase_if(letterPages, [](const Page& each) { return each.alive.expired(); });
    next = {};
    Clear();
    hidesWorld = hasMask = false;
    SetPlain();
}

// Add also calls this in the middle of a frame, so the half and the effect of the open call stay
// as they are.
void ScreenBatch::Clear() {
    vertices.clear();
    indices.clear();
    calls.clear();
    next.first = next.textureCount = 0;
    hasLarge = false;
}

const Shader& ScreenBatch::ProgramFor(const Call& call) {
    std::unique_ptr<Shader>& program = programs[int(call.effect)][call.textureCount];
    if (program) return *program;
    // Builds the body of Read with the highest unit first. For two textures it is: if (unit == 1)
    // return texture 1; return texture 0. The last return has no condition, so every path gives a
    // colour.
    std::string read;
    for (int i = 0; i < call.textureCount; i++) {
        const std::string unit = std::to_string(i);
        read = (i > 0 ? "if (unit == " + unit + ") " : "") + "return texture(uTexture" + unit + ", vUv); " + read;
    }
    const std::string textures = "TEXTURES " + std::to_string(call.textureCount), effect = "EFFECT " + std::to_string(int(call.effect));
    program.reset(new Shader("Screens", source, {textures, effect, "READ " + read}));
    return *program;
}

void ScreenBatch::SetOnGround(bool isOnGround) {
    if (next.isOnGround == isOnGround) return;
    EndCall();
    next.isOnGround = isOnGround;
}

void ScreenBatch::SetPlane(const ScreenPlane& value) {
    plane = value;
    const float w = std::max(std::abs(plane.at.w), 1e-6f);
    // The cross product is the area of one unit square where the window measures 2 by 2, hence the
    // halving at the end. With right.x = 2 / window.x, up.y = 2 / window.y and w = 1, the result
    // is 1 pixel per unit. It is taken at the plane's origin and holds for the whole node, even in
    // perspective.
    const float square = std::abs(plane.right.x * plane.up.y - plane.right.y * plane.up.x) / (w * w);
    pixelsPerUnit = std::sqrt(square * window.x * window.y) / 2;
}

void ScreenBatch::SetMask(const Rect2& pixels) {
    const Vec2 low{2 * pixels.x / window.x - 1, 2 * pixels.y / window.y - 1};
    const Vec2 high{2 * (pixels.x + pixels.w) / window.x - 1, 2 * (pixels.y + pixels.h) / window.y - 1};
    // A mask that reaches all four borders cuts nothing, so Add can skip it. In a window 1000
    // wide, a mask from 250 to 750 gives low.x = -0.5 and high.x = 0.5.
    hasMask = low.x > -1 || low.y > -1 || high.x < 1 || high.y < 1;
    mask = {Vec4{1, 0, 0, -low.x}, {0, 1, 0, -low.y}, {-1, 0, 0, high.x}, {0, -1, 0, high.y}};
}

void ScreenBatch::SetEffect(Effect effect, Vec4 values, const Rect2& pixels) {
    // Only going from none to none keeps the call open. Values belong to a whole call, so even the
    // same effect set again starts a new one. The size is at least 1 because the shader may divide
    // by it.
    if (effect == Effect::None && next.effect == effect) return;
    EndCall();
    next.effect = effect;
    next.effectValues = values;
    next.effectPlace = {pixels.x, pixels.y, std::max(pixels.w, 1.f), std::max(pixels.h, 1.f)};
}

int ScreenBatch::Unit() {
    // Plain vertices carry a look that reads no texture, so their unit does not matter.
    if (!texture) return 0;
    const auto begin = next.textures.begin(), end = begin + next.textureCount, known = std::find(begin, end, texture);
    if (known != end) return int(known - begin);
    if (next.textureCount == Units) EndCall();
    next.textures[next.textureCount] = texture;
    return next.textureCount++;
}

// The reference holds until the next new page, which may move the list. The textures stay where
// they are, so calls can keep pointers to them.
ScreenBatch::Page& ScreenBatch::PageOf(const GlyphPage& page) {
    for (Page& each : letterPages) if (each.page == &page) return each;
    return letterPages.emplace_back(Page{&page, page.weak_from_this(), std::make_unique<Texture>(Pixels::Mask, page.width, page.height)});
}

void ScreenBatch::SetLetters(const GlyphPage& page, float reach, Look wanted) {
    Page& known = PageOf(page);
    if (known.version != page.version) {                 // letters come in rows, from above
        // The first time the whole page is written, later only from the row that was current at
        // the last upload. With page.y at 200 then and 260 used rows now, rows 200 to 259 are
        // sent.
        const int end = known.version == 0 ? page.height : std::min(page.height, page.UsedRows());
        if (end > known.row) known.texture->Write(0, known.row, page.width, end - known.row, &page.pixels[size_t(known.row) * page.width]);
        known.version = page.version, known.row = page.y;
    }
    letterReach = reach;
    texture = known.texture.get(), look = wanted;
}

// Keeps what of a convex piece lies on one side of a line.
void ScreenBatch::CutPiece(Vec4 line) {
    // Multiplying the line's last part by w avoids a division, so corners behind the eye can be
    // cut too.
    const auto side = [&](const Point& p) { return p.at.x * line.x + p.at.y * line.y + p.at.w * line.w; };
    uncut.swap(piece);
    piece.clear();
    for (size_t i = 0; i < uncut.size(); i++) {
        const Point &a = uncut[i], &b = uncut[(i + 1) % uncut.size()];
        // From 3 to -1 gives t = 0.75. Where both sides are equal t is useless, but then the signs
        // agree and it is not read.
        const float from = side(a), to = side(b), t = from / (from - to);
        if (from >= 0) piece.push_back(a);
        if ((from >= 0) == (to >= 0)) continue;
        const Vec4 at{Lerp(a.at.x, b.at.x, t), Lerp(a.at.y, b.at.y, t), Lerp(a.at.z, b.at.z, t), Lerp(a.at.w, b.at.w, t)};
        piece.push_back({at, Lerp(a.uv, b.uv, t)});
    }
}

// Whether the piece has no holes and no corner of the window lies beyond one of its edges.
bool ScreenBatch::CoversWindow() const {
    if (hasMask || next.effect != Effect::None || (texture && !texture->isOpaque)) return false;
    constexpr float least = 1e-4f;                       // much less than a pixel
    for (size_t i = 0; i < piece.size(); i++) {
        const Vec4 &a = piece[i].at, &b = piece[(i + 1) % piece.size()].at;
        // This is the line through both corners, negative inside when they run with the clock. The
        // sum below is its largest value at the window's four corners. Pieces that run the other
        // way fail the test and are simply drawn.
        const float x = a.y * b.w - a.w * b.y, y = a.w * b.x - a.x * b.w, w = a.x * b.y - a.y * b.x;
        if (a.w <= 0 || w + std::abs(x) + std::abs(y) > least) return false;
    }
    return true;
}

void ScreenBatch::Add(std::span<const Corner> corners, Colour colour) {
    if (corners.size() < 3) return;
    OffScreen offScreen;
    piece.clear();
    for (const Corner& corner : corners) {
        piece.push_back({plane.Point(corner.at), corner.uv});
        offScreen.Add(piece.back().at);
    }
    // Tested before cutting, so that pieces outside the window cost neither clipping nor vertices.
    if (offScreen) return;
    if (hasMask) for (const Vec4& line : mask) CutPiece(line);
    if (piece.size() < 3) return;

    const auto byte = [](float value) { return uint8_t(Clamp01(value) * 255 + 0.5f); };
    const std::array<uint8_t, 4> tint{byte(colour.r), byte(colour.g), byte(colour.b), byte(colour.a)};
    const Vec2 a = corners[1].at - corners[0].at, b = corners[2].at - corners[0].at;
    // The first three corners span a parallelogram: the exact area for a rectangle, double for a
    // triangle, and measured before the mask cuts. It only decides what counts as large.
    const float pixels = std::abs(a.x * b.y - a.y * b.x) * pixelsPerUnit * pixelsPerUnit;
    const bool isLarge = !next.isOnGround && pixels > window.x * window.y / 16;        // on the ground, much of it is hidden
    if (isLarge && tint[3] == 255 && CoversWindow()) {
        Clear();                                         // nobody sees what was added before
        hidesWorld = true;
    }
    // What is large shares its draw call only with what reads the same texture, or none like itself.
    const bool isAlike = next.textureCount == 0 ? !texture : next.textureCount == 1 && texture == next.textures[0];
    if ((isLarge || hasLarge) && !isAlike) EndCall();
    hasLarge |= isLarge;

    // The range of the page in pixels, in 64ths. A reach of 8 units at 2 pixels each is 16 pixels,
    // stored as 1024; the shader then goes from clear to full within one pixel.
    const float sharpness = std::min(letterReach * pixelsPerUnit * 64, 65535.f);
    // Unit may close the call, so it must run before the indices of this piece are added;
    // otherwise they would end up in the call without their texture.
    const std::array<uint16_t, 4> kind{uint16_t(Unit()), uint16_t(look), letterEdge, uint16_t(sharpness)};
    const uint32_t first = uint32_t(vertices.size());
    for (const Point& point : piece) vertices.push_back({point.at, point.uv, tint, kind});
    // A fan around the first corner: four points give 0 1 2 and 0 2 3.
    for (uint32_t i = 2; i < piece.size(); i++) indices.insert(indices.end(), {first, first + i - 1, first + i});
}

void ScreenBatch::Add(const Rect2& p, const Rect2& uv, Colour colour) {
    // The corners run with the clock, which CoversWindow relies on.
    const Corner corners[] = {{{p.x, p.y}, {uv.x, uv.y + uv.h}}, {{p.x, p.y + p.h}, {uv.x, uv.y}},
                              {{p.x + p.w, p.y + p.h}, {uv.x + uv.w, uv.y}}, {{p.x + p.w, p.y}, {uv.x + uv.w, uv.y + uv.h}}};
    Add(corners, colour);
}

void ScreenBatch::EndCall() {
    next.count = int(indices.size()) - next.first;
    if (next.count > 0) calls.push_back(next);
    next.first = int(indices.size());
    next.textureCount = 0;
    hasLarge = false;
}

void ScreenBatch::End() {
    EndCall();
    if (calls.empty()) return;
    shape->SetVertices(vertices.data(), vertices.size());
    shape->SetIndices(indices.data(), indices.size());
}

void ScreenBatch::Draw(bool isOnGround, const Texture* depths) {
    const bool isTested = isOnGround && !depths;
    Gpu::SetState({.blend = Blend::Mix, .depthTest = isTested, .depthWrite = false, .depthOffset = isTested ? -2.f : 0.f});
    // A copy, because the effect may be replaced below while the gathered call must stay as it
    // was. With depths, Behind takes the place of any effect the ground's call had.
    for (Call call : calls) {
        if (call.isOnGround != isOnGround) continue;
        if (depths) {
            depths->Bind(Units);
            call.effect = Effect::Behind, call.effectPlace = {0, 0, window.x, window.y};
        }
        const Shader& program = ProgramFor(call);
        program.Use();
        if (call.effect != Effect::None) {
            program.Set("uValues", call.effectValues);
            program.Set("uPlace", call.effectPlace);
        }
        for (int i = 0; i < call.textureCount; i++) call.textures[i]->Bind(i);
        shape->Draw(call.first, call.count);
    }
}
