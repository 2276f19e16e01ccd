/*
 * Turns a UTF-8 text with size and colour tags into measured letters, and these into lines.
 * ArrangeText first lets ReadTags flatten the tags into one record per letter, then walks the
 * records and breaks at the last place that allows it. Lines are index ranges into the letters, so
 * both must stay together. Named styles and the reading and trimming of UTF-8 stand beside this.
 */
#include "engine/ui/Text.h"

#include "engine/object/TextTree.h"
#include "engine/object/Value.h"
#include "engine/resources/Files.h"
#include "engine/ui/Font.h"

// ---------------------------------------------------------------------------------------------------- styles

const TextStyle& TextStyle::Find(const std::string& name) {
    // Read at the first call and kept for good, so returned references stay valid. If reading
    // throws, the map stays unbuilt and the next call tries again. A name that occurs twice keeps
    // its later line.
    static const std::map<std::string, TextStyle> styles = [] {
        std::map<std::string, TextStyle> found;
        const auto text = Files::Read("styles.txt");
        if (!text) throw FormatError("styles.txt is missing.");
        for (const TextLine& line : ReadTextTree(*text, "styles.txt").below) {
            const auto words = SplitOutside(line.name, ' ');
            // Words past the end count as 0, which makes outline and drop optional.
            const auto number = [&](size_t at) { return at < words.size() ? float(Value{words[at], line.where}.Number()) : 0.f; };
            if (words.size() < 3) throw FormatError(line.where + ": a style has a name, a size and a colour");
            found[words[0]] = {number(1), ColourFromText({words[2], line.where}), number(3), number(4)};
        }
        return found;
    }();
    const auto found = styles.find(name);
    if (found == styles.end()) throw FormatError("unknown text style " + name);
    return found->second;
}

void ReadValue(const Value& value, Sides& out, TemplateScope&) {
    const auto entries = value.Entries();
    const auto number = [&](size_t at) { return float(entries[at].Number()); };
    // Two entries go across and down: [8, 4] gives left 8, top 4, right 8, bottom 4.
    if (entries.size() == 4) out = {number(0), number(1), number(2), number(3)};
    else if (entries.size() == 2) out = {number(0), number(1), number(0), number(1)};
    else if (entries.size() == 1) out = {number(0), number(0), number(0), number(0)};
    else value.Fail("one, two or four numbers are needed");
}

// ---------------------------------------------------------------------------------------------------- letters

char32_t NextLetter(std::string_view& text) {
    const auto byte = [&](size_t at) { return static_cast<unsigned char>(text[at]); };
    const unsigned char first = byte(0);
    // 0x80 to 0xC1 and 0xF5 upwards can't begin a character and get length 0. The text must not be
    // empty, as its first byte is read unchecked.
    const size_t length = first < 0x80 ? 1 : first < 0xC2 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 0;
    // For E2 82 AC, length 3 leaves 2 of the first byte; then 2 << 6 | 2 is 0x82, and 0x82 << 6 |
    // 0x2C is 0x20AC.
    char32_t letter = length == 1 ? first : first & (0x7F >> length);
    bool isWhole = length > 0 && length <= text.size();
    for (size_t i = 1; isWhole && i < length; i++) {
        isWhole = (byte(i) & 0xC0) == 0x80;
        letter = letter << 6 | (byte(i) & 0x3F);
    }
    // A broken sequence costs one byte, so reading finds the next good character: E2 followed by
    // "a" gives U+FFFD, then "a".
    text.remove_prefix(isWhole ? length : 1);
    return isWhole ? letter : U'\uFFFD';
}

std::string ToUtf8(char32_t letter) {
    const auto byte = [](char32_t bits) { return char(bits); };
    if (letter < 0x80) return {byte(letter)};
    const char last = byte(0x80 | (letter & 0x3F)), third = byte(0x80 | (letter >> 6 & 0x3F));
    if (letter < 0x800) return {byte(0xC0 | letter >> 6), last};
    if (letter < 0x10000) return {byte(0xE0 | letter >> 12), third, last};
    return {byte(0xF0 | letter >> 18), byte(0x80 | (letter >> 12 & 0x3F)), third, last};
}

bool IsBlank(char32_t letter) {
    return letter == ' ' || (letter >= 0x09 && letter <= 0x0D) || letter == 0x85 || letter == 0xA0 || letter == 0x1680
        || (letter >= 0x2000 && letter <= 0x200A) || letter == 0x2028 || letter == 0x2029 || letter == 0x202F || letter == 0x205F
        || letter == 0x3000;
}

std::string_view Trimmed(std::string_view text) {
    const char* begin = nullptr;
    const char* end = nullptr;
    for (std::string_view rest = text; !rest.empty();) {
        const char* const letter = rest.data();
        if (IsBlank(NextLetter(rest))) continue;
        if (!begin) begin = letter;
        end = rest.data();
    }
    // With nothing but blanks both pointers are null, which makes an empty view. Otherwise it
    // points into the given text and lives no longer than that.
    return {begin, size_t(end - begin)};
}

static bool TakeColour(std::string_view text, std::vector<Colour>& colours) {
    try {
        colours.push_back(ColourFromText({std::string(text), ""}));
        return true;
    } catch (const FormatError&) {
        return false;
    }
}

static bool TakeSize(std::string_view text, std::vector<float>& sizes) {
    char* end = nullptr;
    const std::string number(text);
    const float size = std::strtof(number.c_str(), &end);
    // Refuses what isn't wholly a number, as "20px", and through the negated test NaN as well as 0
    // and less.
    if (end == number.c_str() || *end || !(size > 0)) return false;
    sizes.push_back(size);
    return true;
}

// Works in the tags. One left open runs to the end; any other "<" is text.
static void ReadTags(std::string_view text, const FontAsset& font, float size, std::vector<TextLetter>& letters) {
    letters.clear();
    std::vector<Colour> colours;                         // open tags; most texts have none
    std::vector<float> sizes;
    const auto close = [](auto& open) {
        if (open.empty()) return false;
        open.pop_back();
        return true;
    };
    const auto takeTag = [&](std::string_view tag) {
        if (tag.starts_with("color=")) return TakeColour(tag.substr(6), colours);
        if (tag.starts_with("size=")) return TakeSize(tag.substr(5), sizes);
        return (tag == "/color" && close(colours)) || (tag == "/size" && close(sizes));
    };
    while (!text.empty()) {
        if (text[0] == '<') {
            const size_t end = text.find('>');
            // A refused tag gives up just its "<", and reading goes on behind that: in
            // "<<size=20>" the first is a letter and the second opens a tag.
            if (end != text.npos && takeTag(text.substr(1, end - 1))) {
                text.remove_prefix(end + 1);
                continue;
            }
        }
        const char32_t letter = NextLetter(text);
        if (letter == '\r') continue;
        // A line break has no width but keeps its height, from which an empty line takes its own.
        const float height = sizes.empty() ? size : sizes.back(), width = letter == '\n' ? 0 : font.Advance(letter) * height;
        letters.push_back({letter, height, width, !colours.empty(), colours.empty() ? Colour{} : colours.back()});
    }
}

// Chinese may break between any two characters, but not before a closing or after an opening mark. Words and numbers stay whole.
static bool MayBreak(char32_t before, char32_t after) {
    static constexpr std::u32string_view closing = U"，。、；：？！）》」』”’…%,.;:?!)", opening = U"（《「『“‘(";
    // Asked first, so after a space even a closing mark may begin a line.
    if (before == ' ') return true;
    if (closing.find(after) != closing.npos || opening.find(before) != opening.npos) return false;
    return before >= 0x800 || after >= 0x800;
}

TextArrangement ArrangeText(std::string_view text, const FontAsset& font, float size, float width) {
    TextArrangement made;
    ArrangeText(text, font, size, width, made);
    return made;
}

void ArrangeText(std::string_view text, const FontAsset& font, float size, float width, TextArrangement& made) {
    ReadTags(text, font, size, made.letters);
    made.lines.clear();
    made.width = made.height = 0;
    const auto& letters = made.letters;
    // As long as both are equal there is no place to break, and a word wider than the room runs on
    // past its edge.
    size_t start = 0, lastBreak = 0;                     // of the current line; where it could end
    float used = 0;
    const auto endLine = [&](size_t end, size_t next) {
        while (end > start && letters[end - 1].code == ' ') end--;
        // In an empty line the letter at `start` is the line break itself; after a final break it
        // is the last letter. At size 30, "a" and a break make two lines of 39 each.
        const float height = letters.empty() ? 0 : letters[std::min(start, letters.size() - 1)].size;
        TextArrangement::Line line{start, end, 0, TextArrangement::LineHeight * height};
        for (size_t i = start; i < end; i++) {
            line.width += letters[i].width;
            line.height = std::max(line.height, TextArrangement::LineHeight * letters[i].size);
        }
        made.lines.push_back(line);
        made.width = std::max(made.width, line.width);
        made.height += line.height;
        start = lastBreak = next;
        used = 0;
    };
    for (size_t i = 0; i < letters.size(); i++) {
        if (letters[i].code == '\n') {
            endLine(i, i + 1);
            continue;
        }
        if (i > start && MayBreak(letters[i - 1].code, letters[i].code)) lastBreak = i;
        used += letters[i].width;
        // Spaces may hang over the edge, as endLine cuts them off.
        if (width > 0 && used > width && letters[i].code != ' ' && lastBreak > start) {
            endLine(lastBreak, lastBreak);
            // What moved down is counted anew. With letters of 15 and a width of 100, "aaaa bbbb"
            // passes the edge at the second b, with 105; the line ends before the first b, and
            // `used` goes on from 30.
            for (size_t k = start; k <= i; k++) used += letters[k].width;
        }
    }
    endLine(letters.size(), letters.size());
}
