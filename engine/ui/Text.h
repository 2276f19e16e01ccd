// Where the letters of a text lie: tags, lines, and how large it all is.
#pragma once

#include "engine/base/Describe.h"
#include "engine/base/Maths.h"

#include <string>
#include <string_view>
#include <vector>

class FontAsset;
struct Value;
struct TemplateScope;

// How a text looks; of content/styles.txt.
struct TextStyle {
    float size = 30;
    Colour colour;
    float outline = 0, drop = 0;                         // the outline's width, and how much lower it stands once more
    static const TextStyle& Find(const std::string& name);                   // raises FormatError
};

// Distances from the edges. Templates write one number, [across, down], or all four.
struct Sides {
    float left = 0, top = 0, right = 0, bottom = 0;
    constexpr bool operator==(const Sides&) const = default;
    float Across() const { return left + right; }
    float Down() const { return top + bottom; }
};
void ReadValue(const Value& value, Sides& out, TemplateScope& scope);

enum class Align { TopLeft, Top, TopRight, Left, Middle, Right, BottomLeft, Bottom, BottomRight };
DESCRIBE_WORDS(Align, TopLeft, Top, TopRight, Left, Middle, Right, BottomLeft, Bottom, BottomRight)
// Where something of that size begins in its room, from the left and from the top.
constexpr float AlignedAcross(Align align, float room, float size) { return (room - size) * float(int(align) % 3) / 2; }
constexpr float AlignedDown(Align align, float room, float size) { return (room - size) * float(int(align) / 3) / 2; }

struct TextLetter { char32_t code; float size, width; bool hasColour; Colour colour; };     // without one of its own: the text's

struct TextArrangement {
    static constexpr float LineHeight = 1.3f;            // of the letters' size
    struct Line { size_t first, end; float width, height; };

    std::vector<TextLetter> letters;
    std::vector<Line> lines;
    float width = 0, height = 0;
};

// `width` is where lines are broken; 0 for never.
TextArrangement ArrangeText(std::string_view text, const FontAsset& font, float size, float width);
// In the memory of an earlier one.
void ArrangeText(std::string_view text, const FontAsset& font, float size, float width, TextArrangement& made);

// Takes the next character off a UTF-8 text; what isn't one gives U+FFFD.
char32_t NextLetter(std::string_view& text);
std::string ToUtf8(char32_t letter);
bool IsBlank(char32_t letter);                           // of any alphabet
std::string_view Trimmed(std::string_view text);         // without the blanks around it
