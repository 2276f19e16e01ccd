/*
 * Finds pictures by name, keeps the laid-out texts of labels, and works out sparks and swings. A
 * picture is looked for in the baked list of the current content folder, then among the drawings;
 * both answers are kept, so users of one name share one object. A label remembers its arrangement
 * together with all it was made from, and compares these at each request instead of being told of
 * changes. A swing changes its node by differences only, so it relies on the amount it showed
 * last.
 */
#include "engine/ui/Graphics.h"

#include "engine/base/Log.h"
#include "engine/object/TextTree.h"
#include "engine/resources/Files.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Font.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Touches.h"

#include <random>
#include <sstream>

COMPONENT_TYPE(Graphic)
COMPONENT_TYPE(Image)
COMPONENT_TYPE(Label)
COMPONENT_TYPE(Particles)
COMPONENT_TYPE(TweenAnimation)

// ---------------------------------------------------------------------------------------------------- pictures

// The baked list: name, size, margins, page, and the place on it. Before anything was baked the sizes come from the drawings.
static const std::map<std::string, SpriteRef>& BakedSprites() {
    static std::map<std::filesystem::path, std::map<std::string, SpriteRef>> byFolder;       // tests read several
    const auto [known, isNew] = byFolder.try_emplace(Files::Root());
    if (!isNew) return known->second;
    return known->second = [] {
        std::map<std::string, SpriteRef> found;
        // A missing list reads as an empty one, without an error, and Sprite::Find goes on to the
        // drawings.
        std::istringstream list(Files::Read("pictures/pictures.txt").value_or(""));
        int number = 0;
        for (std::string line; std::getline(list, line);) {
            number++;
            std::istringstream words(line);
            Sprite s;
            // All thirteen words must be there and readable. A damaged line costs just its own
            // picture, and of two lines with one name the later counts.
            if (words >> s.name >> s.size.x >> s.size.y >> s.margins.left >> s.margins.top >> s.margins.right >> s.margins.bottom
                      >> s.page >> s.uv.x >> s.uv.y >> s.uv.w >> s.uv.h >> s.overhang) found[s.name] = std::make_shared<Sprite>(s);
            else Log::Error("[Pictures] pictures/pictures.txt:" + std::to_string(number) + ": a damaged line; bake the content again");
        }
        return found;
    }();
}

std::map<std::string, Sides> ReadSlices(const std::string& text) {
    std::map<std::string, Sides> margins;
    for (const TextLine& line : ReadTextTree(text, "pictures/slices.txt").below) {
        // A line such as "panel 8 6 8 6" gives 8 at the left and right, 6 at the top and bottom.
        const auto words = SplitOutside(line.name, ' ');
        if (words.size() != 5) throw FormatError(line.where + ": a picture and its left, top, right and bottom margin");
        const auto number = [&](size_t at) { return float(Value{words[at], line.where}.Number()); };
        margins[words[0]] = {number(1), number(2), number(3), number(4)};
    }
    return margins;
}

static SpriteRef ReadDrawing(const std::string& name) {
    const auto drawing = Files::Read("pictures/" + name + ".svg");
    if (!drawing) return nullptr;
    auto sprite = std::make_shared<Sprite>();
    sprite->name = name;
    const auto length = [&](const char* attribute) {
        const size_t at = drawing->find(attribute);
        return at == drawing->npos ? 0 : std::strtof(drawing->c_str() + at + std::strlen(attribute), nullptr);
    };
    // The space before the word keeps "stroke-width" from being taken for the width. A length of
    // "48px" reads as 48, a missing one as 0.
    sprite->size = {length(" width=\""), length(" height=\"")};
    static const auto slices = ReadSlices(Files::Read("pictures/slices.txt").value_or(""));
    if (const auto margins = slices.find(name); margins != slices.end()) sprite->margins = margins->second;
    return sprite;
}

std::string Sprite::LargePage() const { return page.starts_with("page") ? name + "@large" : ""; }

Rect2 Sprite::LargeUv() const {
    // The larger picture has the overhang on all four sides. A size of 96 with an overhang of 16
    // makes 128, so the picture proper starts at 0.125 and takes up 0.75.
    const Vec2 whole = size + Vec2{2 * overhang, 2 * overhang};
    return {overhang / whole.x, overhang / whole.y, size.x / whole.x, size.y / whole.y};
}

SpriteRef Sprite::Find(const std::string& name) {
    if (name.empty()) return nullptr;
    if (const auto baked = BakedSprites().find(name); baked != BakedSprites().end()) return baked->second;
    static std::map<std::string, SpriteRef> drawings;
    // A miss is kept as null too, so the file is looked for once per name.
    const auto [found, isNew] = drawings.emplace(name, nullptr);
    if (isNew) found->second = ReadDrawing(name);
    return found->second;
}

void ReadValue(const Value& value, SpriteRef& out, TemplateScope&) {
    out = Sprite::Find(value.Text());
    // An empty name is a valid wish for no picture; only a name that leads nowhere fails.
    if (!out && !value.Text().empty()) value.Fail("no picture " + value.text);
}

bool Graphic::StopsTouches() const {
    if (touch) return true;
    const Node& node = GetNode();
    return node.Get<Selectable>() || node.Get<Scroll>() || node.Get<Joystick>() || node.Get<TouchListener>();
}

void ReadValue(const Value& value, Image::Fill& out, TemplateScope& scope) {
    // "Word:0.25" splits into a kind and an amount. Without a colon the whole text is the kind,
    // and the amount keeps its value.
    const size_t colon = std::min(value.text.find(':'), value.text.size());
    ReadValue({value.text.substr(0, colon), value.where}, out.kind, scope);
    if (colon < value.text.size()) out.amount = Clamp01(float(Value{value.text.substr(colon + 1), value.where}.Number()));
}

// The copy is made once, so later settings don't throw away what was changed on it.
void Image::OnSettings() { if (material && !ownMaterial) ownMaterial = material->Copy(); }

void Image::OnCopy(const Component& source) {
    const Image& from = static_cast<const Image&>(source);
    // Each image needs its own, or a change to the copy would show on the source as well.
    ownMaterial = from.ownMaterial ? from.ownMaterial->Copy() : nullptr;
}

// ---------------------------------------------------------------------------------------------------- texts

// White, but told apart from a white that was asked for.
static constexpr Colour Unset{1, 1, 1, 1.0009765625f};

Label::Label() { colour = Unset; }

// The mark's alpha is 1 + 1/1024, which a float holds exactly, so the comparison finds it. A
// colour given in the settings differs from it and wins over the style's.
void Label::TakeStyleColour() { if (colour == Unset) colour = Style().colour; }

void Label::OnSettings() {
    TakeStyleColour();
    if (Rect* rect = GetNode().GetRect()) rect->MarkArrangement();
}

void Label::OnCreate() { TakeStyleColour(); }

void Label::SetText(std::string value) {
    // An equal text leaves the layout alone, so setting it every frame costs little.
    if (text == value) return;
    text = std::move(value);
    if (Rect* rect = GetNode().GetRect()) rect->MarkArrangement();
}

const TextStyle& Label::Style() const {
    // The name is kept beside the pointer, so a changed style is noticed at the next use.
    if (!found || foundStyle != style) {
        found = &TextStyle::Find(style);
        foundStyle = style;
    }
    return *found;
}

FontAsset& Label::Font() const {
    if (font) return *font;
    static const std::shared_ptr<FontAsset> main = FontAsset::Find("bold");
    return *main;
}

const TextArrangement& Label::Arrangement(float width) const {
    // A width of 200 with 20 of padding leaves 180. Narrower than the padding it becomes 1, not 0,
    // because 0 stands for a line without limit.
    const float room = wrap && width > 0 ? std::max(1.f, width - pad.Across()) : 0, letters = LetterSize();
    // One place for limited and one for unlimited width, so asking for both in turn doesn't lay
    // out the text each time. The returned reference shows new contents once its place is filled
    // again.
    Cached& c = cached[room > 0];
    const FontAsset& face = Font();
    if (c.text == text && c.size == letters && c.room == room && c.font == &face && c.definitions == FontAsset::Definitions())
        return c.made;
    c.text = text, c.size = letters, c.room = room, c.font = &face, c.definitions = FontAsset::Definitions();
    ArrangeText(text, face, letters, room, c.made);
    return c.made;
}

Vec2 Label::PreferredSize(float width) const {
    const TextArrangement& arrangement = Arrangement(width);
    return {arrangement.width + pad.Across(), arrangement.height + pad.Down()};
}

void Label::RebuildNow() { Layout::RebuildNow(GetNode()); }

const std::vector<Particles::Spark>& Particles::Sparks() {
    if (int(sparks.size()) == count) return sparks;
    sparks.clear();
    // The fixed seed gives the same sparks at each run. Every value takes the next number in line,
    // so another draw in between would change all that follow.
    std::mt19937 random(7);
    const auto between = [&](double a, double b) { return float(a + (b - a) * double(random()) / 4294967296.); };
    for (int i = 0; i < count; i++) {
        Spark& spark = sparks.emplace_back();
        spark.size = between(size.x, size.y);
        spark.at.x = between(0, 1);
        spark.at.y = 1 - between(0, 1);
        spark.turn = -between(0, 2 * std::numbers::pi);
        spark.alpha = between(0.4, 0.99);
        // Brighter sparks are faster: an alpha of 0.4 gives 0.032.
        spark.speed = 0.02f + 0.03f * spark.alpha;
    }
    return sparks;
}

// ---------------------------------------------------------------------------------------------------- swings

void TweenAnimation::Show(float amount) {                // only the difference, so that others may move the node too
    Node& node = GetNode();
    const float before = Lerp(1, scale, shown), now = Lerp(1, scale, amount);
    // Multiplies by the ratio of new to old. With a scale of 1.2, going from 0 to 0.5 gives 1.1,
    // and on to 1 gives 1.2 / 1.1, together 1.2. The check for 0 avoids a division by it.
    if (scale != 1 && before != 0) node.SetLocalScale(node.LocalScale() * (now / before));
    if (Rect* rect = node.GetRect(); rect && !(move == Vec2{}))
        rect->SetAnchoredPosition(rect->AnchoredPosition() + move * (amount - shown));
    // Comes last, since both steps above need the former amount.
    shown = amount;
}

void TweenAnimation::OnFrame() {
    elapsed += Time::RealDelta();
    // With yoyo a round lasts twice the time and t runs to 2. A time of 0 holds the swing at its
    // start.
    const float t = time > 0 ? std::fmod(elapsed / time, yoyo ? 2.f : 1.f) : 0;
    // The cosine goes from 0 to 1 at t = 1 and back to 0 at 2. The other curve slows towards its
    // end, with 0.75 at half time, then starts over from 0.
    Show(yoyo ? 0.5f - 0.5f * std::cos(t * std::numbers::pi_v<float>) : t * (2 - t));
}

void TweenAnimation::OnDisable() {
    // Takes the swing's own share off the node again, so the next start begins from where others
    // have put it.
    Show(0);
    elapsed = 0;
}
