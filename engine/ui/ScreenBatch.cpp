#include "engine/ui/ScreenBatch.h"

#include "engine/ui/Font.h"

// Colours come premultiplied. A letter's texture says how far a point lies inside (above the edge) or outside of it.
static constexpr std::string_view source = R"(
#ifdef VERTEX
layout(location = 0) in vec4 at;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec4 mask;
layout(location = 4) in vec4 kind;
out vec2 vUv;
out vec4 vColour;
flat out vec4 vMask;
flat out vec4 vKind;
void main() {
    gl_Position = at;
    vUv = uv, vColour = colour, vMask = mask, vKind = kind * 255.0;
}
#else
uniform sampler2D uTexture0, uTexture1, uTexture2, uTexture3, uTexture4, uTexture5, uTexture6, uTexture7;
uniform vec2 uWindow;
uniform float uEffect;
uniform vec4 uValues, uPlace;
in vec2 vUv;
in vec4 vColour;
flat in vec4 vMask;
flat in vec4 vKind;
out vec4 result;

vec4 Read(int unit, vec2 right, vec2 up) {
    if (unit == 0) return textureGrad(uTexture0, vUv, right, up);
    if (unit == 1) return textureGrad(uTexture1, vUv, right, up);
    if (unit == 2) return textureGrad(uTexture2, vUv, right, up);
    if (unit == 3) return textureGrad(uTexture3, vUv, right, up);
    if (unit == 4) return textureGrad(uTexture4, vUv, right, up);
    if (unit == 5) return textureGrad(uTexture5, vUv, right, up);
    if (unit == 6) return textureGrad(uTexture6, vUv, right, up);
    return textureGrad(uTexture7, vUv, right, up);
}

void main() {
    vec2 right = dFdx(vUv), up = dFdy(vUv), place = gl_FragCoord.xy / uWindow;
    if (place.x < vMask.x || place.y < vMask.y || place.x > vMask.z || place.y > vMask.w) discard;
    int look = int(vKind.y + 0.5);
    vec4 tint = vec4(vColour.rgb * vColour.a, vColour.a);
    result = tint;
    if (look != 3) {
        vec4 read = Read(int(vKind.x + 0.5), right, up);
        if (look == 2 || look == 4) {
            float texels = sqrt(abs(right.x * up.y - right.y * up.x)) * 2048.0;      // that one pixel covers
            float sharpness = 2.0 * vKind.w / max(texels, 0.0001);
            float covered = clamp((read.r - vKind.z / 255.0) * sharpness + 0.5, 0.0, 1.0);
            if (look == 4) covered -= clamp((read.r - 0.5) * sharpness + 0.5, 0.0, 1.0);
            result = tint * covered;
        } else {
            if (look == 1) read.rgb = vec3(dot(read.rgb, vec3(0.3, 0.59, 0.11)));
            result = read * tint;
        }
    }
    if (uEffect == 1.0) {                                // dark but for a soft round hole
        float away = length(gl_FragCoord.xy - uValues.xy);
        result *= smoothstep(uValues.z, uValues.z * 1.12 + 6.0, away);
    } else if (uEffect == 2.0) {                         // a slanting band of light
        vec2 inside = (gl_FragCoord.xy - uPlace.xy) / uPlace.zw;
        float band = abs(inside.x + inside.y * 0.35 - uValues.x * 1.6 + 0.1);
        result.rgb += result.a * 0.75 * smoothstep(0.14, 0.0, band);
    }
}
#endif
)";

void ScreenBatch::Begin(Vec2 windowPixels, bool lies) {
    if (!shader || !shader->IsAlive()) {
        shader = std::make_unique<Shader>("Screens", source);
        static constexpr std::initializer_list<Attribute> layout{
            {0, Attribute::Float, 4, offsetof(Vertex, at)},
            {1, Attribute::Float, 2, offsetof(Vertex, uv)},
            {2, Attribute::Bytes, 4, offsetof(Vertex, colour)},
            {3, Attribute::Shorts, 4, offsetof(Vertex, mask)},
            {4, Attribute::Bytes, 4, offsetof(Vertex, kind)}};
        shape = std::make_unique<Shape>(int(sizeof(Vertex)), layout);
        letterPages.clear();
    }
    window = windowPixels;
    isOnGround = lies;
    std::erase_if(letterPages, [](const Page& each) { return each.alive.expired(); });
    boundCount = 0;
    effect = Effect::None;
    SetMask({0, 0, window.x, window.y});
    SetPlain();
}

void ScreenBatch::SetMask(const Rect2& pixels) {
    const auto part = [](float value, float whole) { return uint16_t(Clamp01(value / whole) * 65535 + 0.5f); };
    mask = {part(pixels.x, window.x), part(pixels.y, window.y), part(pixels.x + pixels.w, window.x), part(pixels.y + pixels.h, window.y)};
}

void ScreenBatch::SetEffect(Effect next, Vec4 values, const Rect2& pixels) {
    if (next == Effect::None && effect == next) return;
    Flush();
    effect = next;
    effectValues = values;
    effectPlace = {pixels.x, pixels.y, std::max(pixels.w, 1.f), std::max(pixels.h, 1.f)};
}

void ScreenBatch::SetSource(const Texture* texture, Look next) {
    look = next;
    if (!texture) return;
    const auto end = bound.begin() + boundCount, known = std::find(bound.begin(), end, texture);
    unit = int(known - bound.begin());
    if (known != end) return;
    if (boundCount == Units) {
        Flush();
        unit = 0;
    }
    bound[boundCount++] = texture;
}

ScreenBatch::Page& ScreenBatch::PageOf(const GlyphPage& page) {
    for (Page& each : letterPages) if (each.page == &page) return each;
    return letterPages.emplace_back(Page{&page, page.weak_from_this(), std::make_unique<Texture>(Pixels::Mask, page.width, page.height)});
}

void ScreenBatch::SetLetters(const GlyphPage& page, int padding, Look wanted) {
    Page& known = PageOf(page);
    if (known.version != page.version) {                 // letters come in rows, from above
        const int end = known.version == 0 ? page.height : std::min(page.height, page.y + page.rowHeight);
        if (end > known.row) known.texture->Write(0, known.row, page.width, end - known.row, &page.pixels[size_t(known.row) * page.width]);
        known.version = page.version, known.row = page.y;
    }
    letterReach = uint8_t(padding);
    SetSource(known.texture.get(), wanted);
}

void ScreenBatch::Add(std::span<const Corner> corners, Colour colour) {
    if (corners.size() < 3) return;
    const auto byte = [](float value) { return uint8_t(Clamp01(value) * 255 + 0.5f); };
    const std::array<uint8_t, 4> tint{byte(colour.r), byte(colour.g), byte(colour.b), byte(colour.a)};
    const std::array<uint8_t, 4> kind{uint8_t(unit), uint8_t(look), letterEdge, letterReach};
    const uint32_t first = uint32_t(vertices.size());
    OffScreen offScreen;
    for (const Corner& corner : corners) {
        const Vec4 at = plane.Point(corner.at);
        offScreen.Add(at);
        vertices.push_back({at, corner.uv, tint, mask, kind});
    }
    if (offScreen) return vertices.resize(first);
    for (uint32_t i = 2; i < corners.size(); i++) indices.insert(indices.end(), {first, first + i - 1, first + i});
}

void ScreenBatch::Add(const Rect2& p, const Rect2& uv, Colour colour) {
    const Corner corners[] = {{{p.x, p.y}, {uv.x, uv.y + uv.h}}, {{p.x, p.y + p.h}, {uv.x, uv.y}},
                              {{p.x + p.w, p.y + p.h}, {uv.x + uv.w, uv.y}}, {{p.x + p.w, p.y}, {uv.x + uv.w, uv.y + uv.h}}};
    Add(corners, colour);
}

void ScreenBatch::Flush() {
    if (!indices.empty()) {
        Gpu::SetState({.blend = Blend::Mix, .depthTest = isOnGround, .depthWrite = false, .depthOffset = isOnGround ? -2.f : 0.f});
        shader->Use();
        shader->Set("uWindow", window);
        shader->Set("uEffect", float(effect));
        shader->Set("uValues", effectValues);
        shader->Set("uPlace", effectPlace);
        for (int i = 0; i < boundCount; i++) bound[i]->Bind(i);
        shape->SetVertices(vertices.data(), vertices.size());
        shape->SetIndices(indices.data(), indices.size());
        shape->Draw();
    }
    vertices.clear();
    indices.clear();
    boundCount = 0;
}
