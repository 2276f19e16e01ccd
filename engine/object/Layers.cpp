// The layers of content/layers.txt, read when first asked for.
#include "engine/base/Errors.h"
#include "engine/object/Node.h"
#include "engine/object/Value.h"
#include "engine/resources/Files.h"

#include <array>
#include <sstream>

namespace {
struct LayerTable {
    std::array<std::string, 32> names;
    std::array<uint32_t, 32> touched;

    LayerTable() {
        touched.fill(~0u);
        std::istringstream file(Files::Read("layers.txt").value_or(""));
        int number = 0;
        for (std::string line; std::getline(file, line);) {
            number++;
            std::istringstream words(line.substr(0, line.find('#')));
            const std::string where = "layers.txt:" + std::to_string(number);
            std::string word;
            if (!(words >> word)) continue;
            const int layer = Layers::Numbered({word, where});
            if (!(words >> names[layer])) throw FormatError(where + ": a layer has a name");
            touched[layer] = 0;
            while (words >> word) {
                if (word == "all") touched[layer] = ~0u;
                else if (word != "-") touched[layer] |= Layers::Bit(Layers::Numbered({word, where}));
            }
        }
        const auto said = touched;
        for (int a = 0; a < 32; a++)
            for (int b = 0; b < 32; b++) if (!(said[b] & Layers::Bit(a))) touched[a] &= ~Layers::Bit(b);
    }
};

LayerTable& Table() {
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
    for (int i = 0; i < 32; i++) if (!name.empty() && Table().names[i] == name) return i;
    return -1;
}
std::string_view Layers::Name(int layer) { return Table().names.at(layer); }
uint32_t Layers::TouchedBy(int layer) { return Table().touched.at(layer); }
