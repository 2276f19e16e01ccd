/*
 * Reads the text of a model, one command to a line, into its nodes, colours and solids. Parse goes
 * through the lines, Words cuts one up and hands out its words in order, and Parser::Read chooses
 * by the first word what is added. Lines build on those before them: a node needs its parent above
 * it, and a solid belongs to the node read last. Failures throw a FormatError, so the caller gets
 * no half-read model.
 */
#include "engine/render/ModelText.h"

#include "engine/base/Errors.h"

#include <charconv>
#include <optional>
#include <sstream>

namespace {
// The words of one line, taken one after another.
class Words {
public:
    Words(const std::string& line, std::string where) : where(std::move(where)) {
        std::istringstream stream(line);
        // The first word that is a comment ends the line, so a blank line and a pure comment both
        // give no words.
        for (std::string word; stream >> word && !IsComment(word);) words.push_back(word);
    }

    bool IsAtEnd() const { return next == words.size(); }
    std::string Word() {
        if (IsAtEnd()) Fail("the line ends too early");
        return words[next++];
    }
    // Takes the word only if all of it is a number; otherwise it stays for the next call. That
    // lets ReadSolid try for sizes that may be left out: in "box 2 at" the second try finds "at"
    // and leaves it.
    std::optional<float> MaybeNumber() {
        if (IsAtEnd()) return {};
        const std::string& word = words[next];
        float number = 0;
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
        if (error != std::errc{} || end != word.data() + word.size()) return {};
        next++;
        return number;
    }
    float Number() {
        if (const auto number = MaybeNumber()) return *number;
        Fail("a number is missing");
    }
    Vec3 Vector() {
        const float x = Number(), y = Number();
        return {x, y, Number()};
    }
    // Goes on for as long as words contain a comma: "0,0 1,0 1,2 c red" gives three points and
    // leaves "c" to be read as an option.
    std::vector<Vec2> Points() {
        std::vector<Vec2> points;
        while (!IsAtEnd() && words[next].find(',') != std::string::npos) {
            const std::string& word = words[next++];
            Vec2 point;
            const char* end = word.data() + word.size();
            const auto first = std::from_chars(word.data(), end, point.x);
            // The first number has to stop before the end of the word; only then may the next one
            // start a character further on, past the comma. "1.5,2" gives (1.5, 2).
            if (first.ec != std::errc{} || first.ptr == end || std::from_chars(first.ptr + 1, end, point.y).ptr != end)
                Fail(word + " is no point");
            points.push_back(point);
        }
        return points;
    }
    [[noreturn]] void Fail(const std::string& what) const { throw FormatError(where + ": " + what); }
    const std::string where;

private:
    // A colour is the sign and exactly six hex digits. "#face" is a comment, but "#decade" passes
    // for a colour, so a space after the sign is the sure way to begin a comment.
    static bool IsComment(const std::string& word) {     // "#3D84FF" is a colour
        return word[0] == '#' && (word.size() != 7 || word.find_first_not_of("0123456789abcdefABCDEF", 1) != std::string::npos);
    }
    std::vector<std::string> words;
    size_t next = 0;
};

class Parser {
public:
    ModelText model;

    // Node 0 and colour 0 are there from the start: solids before the first node line hang on the
    // root, and first nodes can name it as their parent.
    Parser() {
        model.nodes.push_back({"root", -1, {}, {}});
        model.colours.push_back({"", "white", {}});
    }

    void Read(Words words) {
        if (words.IsAtEnd()) return;
        const std::string command = words.Word();
        if (command == "color") ReadColour(words);
        else if (command == "node") ReadNode(words);
        else if (command == "air") model.isInAir = true;
        else if (command == "noshadow") model.castsShadow = false;
        else if (command == "ao") model.creases = words.Number();
        else if (command != "pose") ReadSolid(command, words);               // poses are for looking at the model alone
    }

private:
    void ReadColour(Words& words) {
        const std::string name = words.Word();
        // Added even if the name exists already. Solids read earlier keep the index of the old
        // one, later ones find the new one.
        model.colours.push_back({name, words.Word(), words.where});
    }

    void ReadNode(Words& words) {
        const std::string name = words.Word(), above = words.Word();
        for (size_t i = 0; i < model.nodes.size(); i++) {
            if (model.nodes[i].name != above) continue;
            const Vec3 place = words.Vector();
            // Parents always have a lower index than their children, as only nodes already read
            // are searched. Rest adds up along the way: a parent at (0, 1, 0) and a place of (0,
            // 0.5, 0) give (0, 1.5, 0).
            model.nodes.push_back({name, int(i), place, model.nodes[i].rest + place});
            return;
        }
        words.Fail("no node " + above);
    }

    int Colour(Words& words) {
        const std::string value = words.Word();
        // Hex values have no name and are matched by value, so the same one is stored once. An
        // unknown name is kept as its own value, with the line it came from.
        const std::string name = value[0] == '#' ? "" : value;
        for (size_t i = model.colours.size(); i-- > 0;) {                    // the last one of a name counts
            const ModelColour& known = model.colours[i];
            if (known.name == name && (!name.empty() || known.value == value)) return int(i);
        }
        model.colours.push_back({name, value, words.where});
        return int(model.colours.size()) - 1;
    }

    void ReadSolid(const std::string& name, Words& words) {
        using Shape = Solid::Shape;
        static constexpr std::pair<std::string_view, Shape> shapes[] = {
            {"box", Shape::Box}, {"ball", Shape::Ball}, {"caps", Shape::Capsule}, {"cyl", Shape::Cylinder}, {"cone", Shape::Cone},
            {"lathe", Shape::Lathe}, {"poly", Shape::Plate}};
        const auto* shape = std::find_if(std::begin(shapes), std::end(shapes), [&](const auto& each) { return each.first == name; });
        if (shape == std::end(shapes)) words.Fail("unknown shape " + name);

        Solid solid;
        solid.shape = shape->second;
        solid.node = int(model.nodes.size()) - 1;
        const float x = words.Number();
        const auto y = words.MaybeNumber(), z = words.MaybeNumber();
        // Sizes left out repeat the first: "ball 2" is (2, 2, 2), and "box 2 1" is (2, 1, 2).
        solid.size = {x, y.value_or(x), z.value_or(x)};
        Vec3 at, degrees;
        bool isMirrored = false, hasFoot = false;
        // Options come in any order, and a repeated one overrides the earlier. What depends on
        // several of them is therefore worked out after the loop.
        while (!words.IsAtEnd()) {
            const std::string option = words.Word();
            if (option == "at") at = words.Vector();
            else if (option == "rot") degrees = words.Vector();
            else if (option == "c") solid.colour = Colour(words);
            else if (option == "to") {
                solid.foot = Colour(words);
                hasFoot = true;
            } else if (option == "r") solid.bevel = words.Number();
            else if (option == "edge") solid.edge = words.Number();
            else if (option == "taper") solid.taper = words.Number();
            else if (option == "gloss") solid.gloss = words.Number();
            else if (option == "glow") solid.glow = words.Number();
            else if (option == "seg") solid.sides = int(words.Number());
            else if (option == "smooth") solid.smooth = int(words.Number());
            else if (option == "min") solid.fromGrade = int(words.Number()) - 1;
            else if (option == "flat") solid.isFlat = true;
            else if (option == "mirror") isMirrored = true;
            else if (option == "noline") solid.hasLine = false;
            else if (option == "p") solid.outline = words.Points();
            else words.Fail("unknown option " + option);
        }
        const size_t needed = solid.shape == Shape::Plate ? 3 : solid.shape == Shape::Lathe ? 2 : 0;
        if (solid.outline.size() < needed) words.Fail("its outline is missing");
        // Without "to" both ends have the same colour index, which is the case that ColourAt
        // shades as a single colour.
        if (!hasFoot) solid.foot = solid.colour;

        const Vec3 rest = model.nodes[solid.node].rest;
        const Affine pose = Affine::From(at, Quat::FromDegrees(degrees), Vec3::One());
        // The solid is turned first, then moved by "at", then by its node's rest, so its pose is
        // measured from the model's feet.
        solid.pose = Affine::From(rest, {}, Vec3::One()) * pose;
        model.solids.push_back(solid);
        if (!isMirrored) return;
        // The twin is mirrored in the node's own x = 0 plane, not the model's. With rest (1, 0, 0)
        // and "at 0.3 0 0" the first stands at x 1.3 and the twin at 0.7.
        solid.pose = Affine::From(rest, {}, {-1, 1, 1}) * pose;
        model.solids.push_back(solid);
    }
};
}

ModelText ModelText::Parse(const std::string& text, const std::string& file) {
    Parser parser;
    std::istringstream lines(text);
    int number = 0;
    // The number goes up before it is used, so lines count from 1 in messages.
    for (std::string line; std::getline(lines, line);) parser.Read(Words(line, file + ":" + std::to_string(++number)));
    // Vertices keep node and colour indices in a single byte. The root and the first white count
    // towards the limit, which leaves 254 of each to the text.
    if (parser.model.nodes.size() > 255 || parser.model.colours.size() > 255) throw FormatError(file + ": more than 255 nodes or colours");
    // A member is not moved out by itself on return, so without std::move the whole model would be
    // copied.
    return std::move(parser.model);
}
