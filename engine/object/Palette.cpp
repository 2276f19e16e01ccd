/*
 * Turns names and hex codes into colours. A colour file is read as pairs from left to right, and
 * each finished pair can serve the ones after it. The table of palette.txt is built at the first
 * request and then kept.
 */
#include "engine/object/Palette.h"

#include "engine/base/Errors.h"
#include "engine/object/TextTree.h"
#include "engine/resources/Files.h"

#include <charconv>

static Colour ColourFromCode(const Value& code) {        // "#RRGGBB" or "#RRGGBBAA"
    std::string hex = code.text;
    if (hex.size() == 7) hex += "FF";
    unsigned bits = 0;
    // A code of seven characters was made opaque above, so "#2A2140" is read as 2A2140FF and red
    // is 42/255, about 0.165. Parsing must stop exactly behind the last digit, which refuses a
    // code with a stray letter in it.
    if (hex.size() != 9 || hex[0] != '#' || std::from_chars(hex.data() + 1, hex.data() + 9, bits, 16).ptr != hex.data() + 9)
        code.Fail("unknown colour " + code.text);
    const auto channel = [&](int shift) { return float(bits >> shift & 255) / 255.f; };
    return {channel(24), channel(16), channel(8), channel(0)};
}

std::map<std::string, Colour> ReadColours(const std::string& file, std::map<std::string, Colour> colours) {
    for (const TextLine& line : ReadTextTree(Files::Read(file).value_or(""), file).below) {
        const auto words = SplitOutside(line.name, ' ');
        if (words.size() % 2 != 0) throw FormatError(line.where + ": names and colours by turns");
        for (size_t i = 0; i < words.size(); i += 2) {
            const auto named = colours.find(words[i + 1]);
            // This copies the colour: a later line that changes the other name leaves this one as
            // it is.
            colours[words[i]] = named != colours.end() ? named->second : ColourFromCode({words[i + 1], line.where});
        }
    }
    return colours;
}

const std::map<std::string, Colour>& NamedColours() {
    static const auto palette = ReadColours("palette.txt");
    return palette;
}

Colour ColourFromText(const Value& value) {
    const size_t slash = value.text.find('/');
    const std::string name = value.text.substr(0, slash);
    const auto named = NamedColours().find(name);
    Colour colour = named != NamedColours().end() ? named->second : ColourFromCode({name, value.where});
    // The part after the slash is a percentage and replaces the alpha: "night/50" gives 0.5.
    if (slash != std::string::npos) colour.a = float(Value{value.text.substr(slash + 1), value.where}.Number() / 100);
    return colour;
}
