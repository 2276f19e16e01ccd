/*
 * Draws the visible nodes of all canvases through one shared batch. Gathering walks the collected
 * nodes in order, finds the projection of their canvas, and turns each node's graphics into
 * textured pieces in the node's own units; the batch places them on the window. Gathering happens
 * once a frame: either early, when the caller asks whether the screens hide the world, or else
 * when the screens themselves are drawn. What lies on the ground is drawn by a call of its own
 * from the same batch, so it needs the early gathering.
 */
#include "engine/ui/ScreenRender.h"

#include "engine/render/Camera.h"
#include "engine/render/Particles.h"
#include "engine/render/Render.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Font.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScreenBatch.h"
#include "engine/ui/Shown.h"

COMPONENT_TYPE(RawImage)

static constexpr float SmallestText = 26;                // what is too wide for its node shrinks no further

// One batch for the whole run, so that its programs and letter pages last from frame to frame.
static ScreenBatch& Batch() {
    static ScreenBatch batch;
    return batch;
}

// ---------------------------------------------------------------------------------------------------- pictures

namespace {
using Corner = ScreenBatch::Corner;

// A part of a picture on a part of the node.
struct Piece { Rect2 place, uv; };

// What of the piece lies within a rectangle.
Piece Cut(const Piece& piece, const Rect2& by) {
    const Rect2 &p = piece.place, &uv = piece.uv;
    const float left = std::max(p.x, by.x), low = std::max(p.y, by.y);
    const float w = std::min(p.x + p.w, by.x + by.w) - left, h = std::min(p.y + p.h, by.y + by.h) - low;
    // An empty piece has width 0, which is what callers test before adding. Checking the piece's
    // own size here also keeps the divisions below from dividing by 0.
    if (w <= 0 || h <= 0 || p.w <= 0 || p.h <= 0) return {};
    // If the lower 40 of a piece 100 high remain, top is 60: the uv start 0.6 of the way down and
    // cover 0.4 of the height.
    const float top = p.y + p.h - (low + h);             // the uv count from above
    return {{left, low, w, h}, {uv.x + (left - p.x) / p.w * uv.w, uv.y + top / p.h * uv.h, w / p.w * uv.w, h / p.h * uv.h}};
}

// A square, turned about its middle.
void AddTurned(ScreenBatch& batch, Vec2 middle, float reach, float angle, const Rect2& uv, Colour colour) {
    // Both are half sides of the square, `up` being `across` turned a quarter to the left. `reach`
    // is therefore half the side, and the angle is in radians.
    const Vec2 across = Vec2{std::cos(angle), std::sin(angle)} * reach, up{-across.y, across.x};
    const Corner corners[] = {{middle - across - up, {uv.x, uv.y + uv.h}}, {middle - across + up, {uv.x, uv.y}},
                              {middle + across + up, {uv.x + uv.w, uv.y}}, {middle + across - up, {uv.x + uv.w, uv.y + uv.h}}};
    batch.Add(corners, colour);
}

// A sector that begins at the top and runs with the clock.
void AddSector(ScreenBatch& batch, const Piece& piece, float amount, Colour colour) {
    const Rect2 &p = piece.place, &uv = piece.uv;
    const Vec2 half{p.w / 2, p.h / 2};
    const auto at = [&](float part) {                    // on the rectangle's edge
        // Part 0 points up and 0.25 to the right, since sine and cosine have changed places.
        const float angle = part * 2 * std::numbers::pi_v<float>;
        const Vec2 way{std::sin(angle), std::cos(angle)};
        // The nearer of the two sides met along this way ends it. On a half size of 50 by 30, part
        // 0.25 reaches 50; the lower bound keeps the other division finite.
        const float reach = std::min(half.x / std::max(std::abs(way.x), 1e-6f), half.y / std::max(std::abs(way.y), 1e-6f));
        const Vec2 point = p.Middle() + way * reach;
        return Corner{point, {uv.x + (point.x - p.x) / p.w * uv.w, uv.y + (p.y + p.h - point.y) / p.h * uv.h}};
    };
    const Corner middle{p.Middle(), uv.Middle()};
    // The upper right corner as a part of the full turn: 0.125 for a square, more for a wide
    // rectangle.
    const float corner = std::atan2(half.x, half.y) / (2 * std::numbers::pi_v<float>);
    // A triangle must not run past a corner, or it would cut it off. On a square, an amount of 0.3
    // gives the triangles 0 to 0.125, 0.125 to 0.25 and 0.25 to 0.3.
    const float stops[] = {0, corner, 0.25f, 0.5f - corner, 0.5f, 0.5f + corner, 0.75f, 1 - corner, 1};
    for (int i = 0; i < 8 && stops[i] < amount; i++) {
        const Corner triangle[] = {middle, at(stops[i]), at(std::min(stops[i + 1], amount))};
        batch.Add(triangle, colour);
    }
}

// The nine fields between the margins; these shrink together where there is no room for them. What lies between is stretched, but
// never squeezed: of a field that is too wide only its middle shows.
template <class Add>
void Slice(const Sprite& sprite, const Rect2& area, const Add& add) {
    const Sides& m = sprite.margins;
    // With 30 on both sides and an area 40 wide, k is 2/3: the margins become 20 each and the
    // middle field vanishes. One factor serves both directions, so corners keep their proportions.
    const float k = std::min({1.f, area.w / std::max(m.Across(), 0.01f), area.h / std::max(m.Down(), 0.01f)});
    const float toX[] = {0, m.left * k, area.w - m.right * k, area.w}, toY[] = {0, m.top * k, area.h - m.bottom * k, area.h};
    const float fromX[] = {0, m.left / sprite.size.x, 1 - m.right / sprite.size.x, 1};
    const float fromY[] = {0, m.top / sprite.size.y, 1 - m.bottom / sprite.size.y, 1};
    const Rect2& uv = sprite.uv;
    for (int i = 0; i < 3; i++)
        for (int j = 0; j < 3; j++) {
            // The rows count from above as the uv do, while places count from below.
            const Rect2 place{area.x + toX[i], area.y + area.h - toY[j + 1], toX[i + 1] - toX[i], toY[j + 1] - toY[j]};
            if (place.w < 0.01f || place.h < 0.01f) continue;
            const float wide = fromX[i + 1] - fromX[i], high = fromY[j + 1] - fromY[j];
            // Take a sprite 100 wide with margins of 30, whose middle is 0.4 of it. In a field 20
            // wide only 0.2 is shown, starting at 0.4 instead of 0.3. A field wider than 40 gets
            // the whole middle, stretched.
            const float across = i == 1 ? std::min(wide, place.w / sprite.size.x) : wide;
            const float down = j == 1 ? std::min(high, place.h / sprite.size.y) : high;
            const Vec2 from{fromX[i] + (wide - across) / 2, fromY[j] + (high - down) / 2};
            add(Piece{place, {uv.x + from.x * uv.w, uv.y + from.y * uv.h, across * uv.w, down * uv.h}});
        }
}

void SetEffect(ScreenBatch& batch, const Node& node, const Material* material) {
    static const PropertyId centre = Property("_Center"), radius = Property("_Silder"), shine = Property("_ShineLocation");
    // An effect lasts until the next one is set, so a node without a material has to end that of
    // the node before it.
    if (!material) return batch.SetEffect(ScreenBatch::Effect::None);
    const Properties& values = material->properties;
    if (material->shader == "UI/Focus") {                // counted from the middle of the screen, in units
        // The shader compares with pixels of the window, so the centre and the radius are both
        // scaled from units.
        const float unit = Screen::UnitScale();
        const Vec4 at = values.Vector(centre);
        const Vec2 middle = Render::ScreenSize() * 0.5f + Vec2{at.x, at.y} * unit;
        batch.SetEffect(ScreenBatch::Effect::Focus, {middle.x, middle.y, values.Float(radius, 60) * unit, 0});
    } else if (material->shader == "UI/Shine") {
        const Rect2 area = node.GetRect()->Area();
        // The band runs within the box between two opposite corners of the node in pixels, so a
        // turned node gets an upright box.
        const auto pixel = [&](float x, float y) { return Screen::FromWorld(node, node.World().Point({x, y, 0})); };
        const Vec2 low = pixel(area.x, area.y), high = pixel(area.x + area.w, area.y + area.h);
        batch.SetEffect(ScreenBatch::Effect::Shine, {values.Float(shine), 0, 0, 0}, {low.x, low.y, high.x - low.x, high.y - low.y});
    } else batch.SetEffect(ScreenBatch::Effect::None);
}

// Works with two rectangles: `place` is where the whole picture would lie, and `shown` is what may
// be seen of it. Proportions and the fill of a sliced bar change the first, the other straight
// fills the second; each piece is cut by `shown` before it is added.
void DrawImage(ScreenBatch& batch, const Image& image, float alpha) {
    const Node& node = image.GetNode();
    const Selectable* control = node.Get<Selectable>();
    Colour colour = image.colour * (control ? control->Tint() : Colour{});
    colour.a *= alpha;
    // The amount counts only with a kind of fill; otherwise the picture is whole whatever the
    // amount says.
    const float amount = image.fill.kind == FillKind::None ? 1 : image.FillAmount();
    const Rect2 area = node.GetRect()->Area();
    if (colour.a <= 0 || amount <= 0 || area.w <= 0 || area.h <= 0) return;
    const Material* material = image.ownMaterial.get();
    SetEffect(batch, node, material);
    const Sprite* sprite = image.picture.get();
    Rect2 place = area;
    if (sprite && (image.keep || image.cover)) {         // in its proportions: inside the node, or over all of it
        // A sprite of 100 by 50 on a node of 200 by 200 has the factors 2 and 4. Keeping it inside
        // takes 2 and gives 200 by 100; covering takes 4 and gives 400 by 200, of which `shown`
        // leaves the node's part.
        const float across = area.w / sprite->size.x, down = area.h / sprite->size.y;
        const float k = image.keep ? std::min(across, down) : std::max(across, down);
        const Vec2 size = sprite->size * k, middle = area.Middle();
        place = {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
    }
    const bool isSliced = sprite && sprite->IsSliced();
    Rect2 shown = area;
    if (image.fill.kind == FillKind::Across && isSliced) place.w *= amount;       // a bar gets shorter and keeps its ends
    else if (image.fill.kind == FillKind::Across) shown.w = place.x + place.w * amount - shown.x;
    else if (image.fill.kind == FillKind::Up) shown.h = place.y + place.h * amount - shown.y;

    Piece whole{place, sprite ? sprite->uv : Rect2{}};
    if (sprite) {                                        // what is shown much larger than it was drawn has a larger picture
        // Width in units, times pixels per unit, times the node's own scale. A sprite 100 wide
        // changes to its large page above 125 pixels, if it has one. Sliced pictures stay with the
        // small page, as their margins are not enlarged with the node.
        const float pixels = place.w * Screen::UnitScale() * node.World().x.Length();
        const bool isLarge = !isSliced && pixels > 1.25f * sprite->size.x && !sprite->LargePage().empty();
        if (isLarge) whole.uv = sprite->LargeUv();
        const bool isGrey = material && material->shader == "UI/Default Gray";
        const auto look = isGrey ? ScreenBatch::Look::Grey : ScreenBatch::Look::Picture;
        batch.SetPicture(Texture::Page(isLarge ? sprite->LargePage() : sprite->page), look);
    } else batch.SetPlain();
    // Some of the picture lies beyond the sprite's edge and is drawn outside the place. This holds
    // only while nothing is cut off, for a partly filled or covering picture must end at its
    // limit.
    if (sprite && sprite->overhang > 0 && !isSliced && shown == place) {
        const Vec2 more{sprite->overhang / sprite->size.x, sprite->overhang / sprite->size.y};
        const auto grow = [&](const Rect2& r) {
            // Place and uv grow by the same share, so the picture keeps its scale. With an
            // overhang of 5 on a size of 100, a place 200 wide begins 10 earlier and becomes 220
            // wide.
            return Rect2{r.x - r.w * more.x, r.y - r.h * more.y, r.w * (1 + 2 * more.x), r.h * (1 + 2 * more.y)};
        };
        shown = grow(place);
        whole = {shown, grow(whole.uv)};
    }
    // Comes before slicing, so a round fill treats even a sliced sprite as one stretched picture.
    // A full one takes the ordinary way below.
    if (image.fill.kind == FillKind::Round && amount < 1) return AddSector(batch, Cut(whole, shown), amount, colour);
    const auto add = [&](const Piece& piece) {
        const Piece cut = Cut(piece, shown);
        if (cut.place.w > 0) batch.Add(cut.place, cut.uv, colour);
    };
    if (!isSliced) return add(whole);
    Slice(*sprite, place, add);
}

// Stretched over the node, or in its proportions. Zoom shows less of it, larger.
void DrawRawImage(ScreenBatch& batch, const RawImage& image, float alpha) {
    const Rect2 area = image.GetNode().GetRect()->Area();
    const Texture* texture = image.texture ? image.texture->picture.get() : nullptr;
    if (!texture || area.w <= 0 || area.h <= 0) return;
    batch.SetEffect(ScreenBatch::Effect::None);
    batch.SetPicture(*texture);
    // A zoom of 2 shows half of the picture in both directions.
    Vec2 seen{1 / image.zoom, 1 / image.zoom};           // parts of the picture
    if (image.cover) {
        // For a node of 200 by 100 and a square texture of 100, k is 2: the full width is seen and
        // half of the height, about the middle.
        const float across = area.w / float(texture->width), down = area.h / float(texture->height), k = std::max(across, down);
        seen = {seen.x * across / k, seen.y * down / k};
    }
    const Rect2& uv = image.uv;
    // Below, the uv start at the greater y and have a negative height, so the node's lower edge
    // reads the smaller y.
    const Vec2 size = seen * Vec2{uv.w, uv.h}, middle = uv.Middle();
    // What a camera drew has its lower edge at 0.
    batch.Add(area, {middle.x - size.x / 2, middle.y + size.y / 2, size.x, -size.y}, image.colour.WithAlpha(image.colour.a * alpha));
}

// ---------------------------------------------------------------------------------------------------- texts and sparks

void DrawLabel(ScreenBatch& batch, const Label& label, float alpha) {
    const Rect2 area = label.GetNode().GetRect()->Area();
    const TextArrangement& text = label.Arrangement(area.w);
    if (text.letters.empty() || label.colour.a * alpha <= 0) return;
    batch.SetEffect(ScreenBatch::Effect::None);
    const float size = label.LetterSize(), outline = label.OutlineWidth();
    // The style gives its drop for its own letter size, so it is scaled to the size of this label.
    // Without an outline there is none.
    const float drop = outline > 0 ? label.Style().drop * size / label.Style().size : 0;
    // The room within the padding. If a text 500 wide has 250 and letters of size 40, k is
    // max(0.5, 26/40) = 0.65, and the text still reaches beyond its node. Letters of 26 or less do
    // not shrink at all.
    const float w = area.w - label.pad.Across(), h = area.h - label.pad.Down();
    // What is too wide gets smaller, within reason.
    const float k = text.width > 0 ? std::min(1.f, std::max(w / text.width, SmallestText / size)) : 1;
    FontAsset& font = label.Font();
    const bool isFading = label.colour.a * alpha < 0.99f;                    // then nothing may shine through the face
    enum { Drop, Outline, Face };                        // one after the other, so that no outline covers a neighbour's face
    // Starts at the first pass that has something to draw: without an outline just the face,
    // without a drop the outline and the face.
    for (int pass = outline <= 0 ? Face : drop <= 0 ? Outline : Drop; pass <= Face; pass++) {
        const auto look = pass == Outline && isFading ? ScreenBatch::Look::Rim : ScreenBatch::Look::Letter;
        const float lower = pass == Drop ? drop * k : 0;
        float y = area.y + area.h - label.pad.top - AlignedDown(label.align, h, text.height * k);
        for (const TextArrangement::Line& line : text.lines) {
            float x = area.x + label.pad.left + AlignedAcross(label.align, w, line.width * k);
            // The middle of a character stands in the middle of the line.
            const float baseline = y - line.height * k / 2 - 0.365f * line.height / TextArrangement::LineHeight * k - lower;
            for (size_t i = line.first; i < line.end; i++) {
                const TextLetter& letter = text.letters[i];
                // The glyph may come from a font other than the label's, so its pages, padding and
                // point size are taken from the owner.
                const auto [owner, glyph] = font.Find(letter.code);
                const float em = letter.size * k;
                if (glyph && glyph->page >= 0) {
                    Colour colour = pass != Face ? label.outlineColour : letter.hasColour ? letter.colour : label.colour;
                    // The label's own colour already holds its alpha. Outlines and letters with a
                    // colour of their own do not, so it is multiplied in for them.
                    colour.a *= alpha * (pass != Face || letter.hasColour ? Clamp01(label.colour.a) : 1);
                    // The drop fades faster than the rest, since it would show through the other
                    // passes: 0.8 becomes 0.32.
                    if (pass == Drop && isFading) colour.a *= colour.a * 0.5f;
                    // The page's values run over the padding on both sides of a letter's edge. A
                    // padding of 6 at a point size of 48 and an em of 32 gives 8 units.
                    batch.SetLetters(*owner->pages[glyph->page], 2 * float(owner->padding) / float(owner->pointSize) * em, look);
                    const float points = outline / size * float(owner->pointSize);       // the outline's width on the atlas
                    // Moving the edge down makes the letter wider. In a font with a padding of 6,
                    // an outline of 3 points gives 0.5 - 3/12 = 0.25. The lower bound keeps the
                    // edge above 0, where the page has nothing more to tell.
                    batch.SetEdge(pass == Face ? 0.5f : std::max(0.02f, 0.5f - points / (2 * float(owner->padding))));
                    const Rect2& box = glyph->box;
                    batch.Add({x + box.x * em, baseline + box.y * em, box.w * em, box.h * em}, glyph->uv, colour);
                }
                // Letters without a picture, such as those with no page, still take their width.
                x += letter.width * k;
            }
            y -= line.height * k;
        }
    }
}

void DrawParticles(ScreenBatch& batch, Particles& particles, float alpha) {
    if (!particles.picture || !particles.IsPlaying()) return;
    const Rect2 area = particles.GetNode().GetRect()->Area();
    const Sprite& sprite = *particles.picture;
    batch.SetEffect(ScreenBatch::Effect::None);
    batch.SetPicture(Texture::Page(sprite.page));
    // Starts again after an hour, so the number stays small enough for a float to move the sparks
    // smoothly.
    const float now = float(std::fmod(Time::RealNow(), 3600.));
    for (const Particles::Spark& spark : particles.Sparks()) {
        // Each rises slowly, sways, and fades where it begins anew.
        const float way = now * spark.speed, height = spark.at.y + way - std::floor(spark.at.y + way);
        // Full in the middle, fading over the lowest and the highest sixth of the way, which hides
        // the jump from top to bottom. A height of 0.05 gives 0.3. A spark that does not move has
        // no jump and stays full.
        const float edge = way == 0 ? 1 : std::min(1.f, 6 * std::min(height, 1 - height));
        // Subtracting the sway at time 0 lets a spark begin exactly at its own place.
        const float sway = 10 * std::sin(now * spark.speed * 20 + spark.turn) - 10 * std::sin(spark.turn);
        const Vec2 middle{area.x + area.w * spark.at.x + sway, area.y + area.h * height};
        const Colour colour = particles.colour.WithAlpha(particles.colour.a * alpha * spark.alpha * edge);
        AddTurned(batch, middle, spark.size / 2, spark.turn, sprite.uv, colour);
    }
}

// The same clouds as in the world, in front of what stands before them in the canvas.
void DrawCloud(ScreenBatch& batch, const ParticleSystem& system, float alpha) {
    constexpr float unitsPerMetre = 1 / Rect::WorldUnit;
    // Without its own picture a cloud uses the common dot, and without that it is not drawn.
    const SpriteRef drawn = Sprite::Find(system.picture), sprite = drawn ? drawn : Sprite::Find("dot");
    if (!sprite) return;
    batch.SetEffect(ScreenBatch::Effect::None);
    batch.SetPicture(Texture::Page(sprite->page));
    system.ForEachShown([&](const ParticleSystem::Shown& each) {
        // The cloud is laid flat on the node's plane; its depth is dropped. Its turn comes in
        // degrees, unlike that of the sparks.
        const Vec2 middle = Vec2{each.at.x, each.at.y} * unitsPerMetre;
        const Colour colour = each.colour.WithAlpha(each.colour.a * alpha);
        AddTurned(batch, middle, each.size * unitsPerMetre / 2, each.turn * DegreesToRadians, sprite->uv, colour);
    });
}

// ---------------------------------------------------------------------------------------------------- the whole

Vec4 Projected(const Mat4& projection, Vec3 p, float w) {
    // The matrix is stored by columns, with the shift in 12 to 14. A w of 1 projects a point, and
    // a w of 0 a direction, which the shift must not move.
    const float* m = projection.m;
    return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12] * w, m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13] * w,
            m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14] * w, m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15] * w};
}

// From the world, or from the space of a screen, to the window.
Mat4 ProjectionFor(const Canvas& canvas) {
    const Canvas& root = canvas.RootCanvas();
    if (root.isScreen) {
        const Rect2 area = root.GetNode().GetRect()->Area();
        Mat4 flat;
        // Maps the root's area to -1 to 1 in both directions. For an area from -540 and 1080 wide,
        // the factor is 1/540 and the shift -1 + 1 = 0. Depth becomes 0, so a screen's nodes cover
        // each other by order alone.
        flat.m[0] = 2 / area.w, flat.m[5] = 2 / area.h, flat.m[10] = 0;
        flat.m[12] = -1 - area.x * flat.m[0], flat.m[13] = -1 - area.y * flat.m[5];
        return flat * Mat4(root.GetNode().World().Inverse());
    }
    // The camera is not tested here: Gather passes over nodes in the layers below the screens when
    // there is none.
    const Camera* camera = Camera::Main();
    return camera->Projection() * Mat4(camera->View());
}

// Most of the signs on a map are far away. Texts may reach beyond their node.
bool IsOutside(const ScreenPlane& plane, const Rect2& area) {
    // The node counts as outside only if the enlarged area lies wholly beyond one edge of the
    // window, or behind the eye.
    constexpr float more = 200;
    OffScreen offScreen;
    for (const float x : {area.x - more, area.x + area.w + more})
        for (const float y : {area.y - more, area.y + area.h + more}) offScreen.Add(plane.Point({x, y}));
    return bool(offScreen);
}

void DrawNode(ScreenBatch& batch, const Shown& shown, const Mat4& projection) {
    const Graphic* parts[4] = {};                        // in this order, however they stand in the template
    const ParticleSystem* cloud = nullptr;
    for (const auto& component : shown.node->Components()) {
        if (!component->IsActive()) continue;
        const ComponentType& type = component->Type();
        if (type.Is(ParticleSystem::StaticType())) cloud = static_cast<const ParticleSystem*>(component.get());
        if (!type.Is(Graphic::StaticType())) continue;
        // Whatever is no image, raw image or particles gets place 3 and is later cast to a label,
        // so a new kind of graphic needs a place of its own here. Of two parts of one kind, the
        // later wins.
        const int place = type.Is(Image::StaticType()) ? 0 : type.Is(RawImage::StaticType()) ? 1 : type.Is(Particles::StaticType()) ? 2 : 3;
        parts[place] = static_cast<const Graphic*>(component.get());
    }
    if (!parts[0] && !parts[1] && !parts[2] && !parts[3] && !cloud) return;
    const Affine& world = shown.node->World();
    // One point and two directions are enough, because a node is flat. The batch then places
    // corners without the full matrix.
    const ScreenPlane plane{Projected(projection, world.at, 1), Projected(projection, world.x, 0), Projected(projection, world.y, 0)};
    // Applies to nodes in the world. On screens the batch drops each piece that lies outside by
    // itself.
    if (shown.layer < Shown::Screens && IsOutside(plane, shown.node->GetRect()->Area())) return;
    // The plane must be set before anything is added, for the corners and the sharpness of letters
    // are worked out from it right away.
    batch.SetPlane(plane);
    batch.SetMask(shown.mask);
    if (parts[0]) DrawImage(batch, static_cast<const Image&>(*parts[0]), shown.alpha);
    if (parts[1]) DrawRawImage(batch, static_cast<const RawImage&>(*parts[1]), shown.alpha);
    if (parts[2]) DrawParticles(batch, const_cast<Particles&>(static_cast<const Particles&>(*parts[2])), shown.alpha);
    if (cloud) DrawCloud(batch, *cloud, shown.alpha);
    if (parts[3]) DrawLabel(batch, static_cast<const Label&>(*parts[3]), shown.alpha);
}

void Gather() {
    ScreenBatch& batch = Batch();
    batch.Begin(Render::ScreenSize());
    const Canvas* canvas = nullptr;
    Mat4 projection;
    for (const Shown& shown : Shown::Collect()) {
        if (shown.alpha <= 0) continue;
        if (shown.layer < Shown::Screens && !Camera::Main()) continue;
        // The projection is worked out again only when the canvas changes, as neighbours in the
        // list often share one.
        if (shown.canvas != canvas) {
            canvas = shown.canvas;
            projection = ProjectionFor(*canvas);
        }
        // Set for each node, as both halves come from the same list; the batch starts a new call
        // only where the half changes.
        batch.SetOnGround(shown.layer == Shown::Ground);
        DrawNode(batch, shown, projection);
    }
    batch.End();
}
}

static bool isGathered = false;                          // before the world was drawn

// To be called before the world is drawn, so that the caller may leave the world out. The gathered
// batch is kept for DrawGround and Draw.
bool ScreenRender::HidesWorld() {
    Gather();
    isGathered = true;
    return Batch().HidesWorld();
}

// Does not gather by itself: it draws what the last gathering left, so HidesWorld has to come
// first in the frame.
void ScreenRender::DrawGround(const Texture* depths) { Batch().Draw(true, depths); }

void ScreenRender::Draw() {
    // Uses up the early gathering and clears the flag, so a frame in which nobody asked HidesWorld
    // gathers here instead of showing the last one's nodes.
    if (!std::exchange(isGathered, false)) Gather();
    Batch().Draw(false);
}
