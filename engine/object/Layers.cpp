// The layers of content/layers.txt, read when first asked for.
#include "engine/base/Errors.h"
#include "engine/object/Node.h"
#include "engine/object/TextTree.h"
#include "engine/resources/Files.h"

#include <array>

namespace {
struct LayerTable {
    std::array<std::string, 32> names;
    std::array<uint32_t, 32> touched;

    LayerTable() {
        std::vector<Value> touching;                     // they may be named further down
        // A layer without a line of its own starts with every bit set, so it touches whichever
        // layers accept it.
        touched.fill(~0u);
        for (const TextLine& line : ReadTextTree(Files::Read("layers.txt").value_or(""), "layers.txt").below) {
            const auto words = SplitOutside(line.name, ' ');
            const int layer = Layers::Numbered({words[0], line.where});
            if (words.size() < 3) throw FormatError(line.where + ": a layer has a number, a name, and layers that it touches");
            names[layer] = words[1];
            // A listed layer starts from nothing instead, and "-" adds nothing to that.
            touched[layer] = 0;
            for (size_t i = 2; i < words.size(); i++) {
                if (words[i] == "all") touched[layer] = ~0u;
                else if (words[i] != "-")
                    touched[layer] |= Layers::Bit(Layers::Numbered(touching.emplace_back(Value{words[i], line.where})));
            }
        }
        for (const Value& other : touching) if (names[Layers::Numbered(other)].empty()) other.Fail("no layer " + other.text);
        const auto said = touched;
        // Touching has to be mutual: a keeps the bit of b only if b names a as well. If 1 lists 2
        // but 2 lists only 3, layer 1 loses bit 2.
        for (int a = 0; a < 32; a++)
            for (int b = 0; b < 32; b++) if (!(said[b] & Layers::Bit(a))) touched[a] &= ~Layers::Bit(b);
    }
};

LayerTable& Table() {
    // Built by the first call. The constructor must not come back here through Find, Name or
    // TouchedBy, as the table is not finished then. If it throws, the next call tries again.
    static LayerTable table;
    return table;
}
}

int Layers::Numbered(const Value& number) {
    const double layer = number.Number();
    if (layer < 0 || layer > 31 || layer != int(layer)) number.Fail("layers are numbered 0 to 31");
    return int(layer);
}

int Layers::Find(std::string_view name) {
    // Unused numbers have empty names, so an empty name must not match. Of two equal names the
    // lower number wins.
    for (int i = 0; i < 32; i++) if (!name.empty() && Table().names[i] == name) return i;
    return -1;
}
std::string_view Layers::Name(int layer) { return Table().names.at(layer); }
uint32_t Layers::TouchedBy(int layer) { return Table().touched.at(layer); }
