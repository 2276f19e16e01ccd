/*
 * Reads a tree file into lines, rearranges them and writes them out as text again. A line consists
 * of a name, sections between bars and the lines below it, and a section holds phrases between
 * commas. ChangeTentacl moves phrases from one line to another with TakePhrase, and Written turns
 * the result into indented text. The file itself is left as it was.
 */
#include "tools/gallery/Edit.h"

#include "engine/base/Errors.h"
#include "engine/object/TextTree.h"

#include <fmt/ranges.h>
#include <fstream>

// Takes "at 0 1 0" out of the line's place and returns it; empty when it isn't there.
static std::string TakePhrase(TextLine& line, std::string_view word) {
    for (std::string& section : line.sections) {
        std::vector<std::string> phrases = SplitOutside(section, ',');
        for (size_t i = 0; i < phrases.size(); i++) {
            // The word is given with its blank, so "at " doesn't take a phrase that merely begins
            // with the same letters. Only the first match is taken.
            if (!phrases[i].starts_with(word)) continue;
            const std::string taken = phrases[i];
            phrases.erase(phrases.begin() + long(i));
            section = fmt::format("{0}", fmt::join(phrases, ", "));
            return taken;
        }
    }
    return {};
}

static std::string Written(const TextLine& line, int depth) {
    std::string text = std::string(size_t(depth) * 2, ' ') + line.name;
    // A section whose last phrase was taken is empty by now and would leave a bar with nothing
    // behind it.
    for (const std::string& section : line.sections) if (!section.empty()) text += " | " + section;
    text += '\n';
    for (const TextLine& below : line.below) text += Written(below, depth + 1);
    return text;
}

std::string Edit::ChangeTentacl(const std::string& treeFile) {
    std::ifstream in(treeFile);
    TextLine top = ReadTextTree({std::istreambuf_iterator<char>(in), {}}, treeFile);
    // The order below the tentacle decides what is what, not the names: child 0 becomes the model
    // and child 1 the bones.
    if (top.below.size() != 1 || top.below[0].below.size() < 2)
        throw FormatError(treeFile + ": a tentacle is one node with a model and bones below it");
    TextLine& tentacle = top.below[0];
    tentacle.below[0].name = "Model";
    TextLine& bones = tentacle.below[1];
    bones.name = "Bones";
    // This phrase is dropped, not moved elsewhere.
    TakePhrase(bones, "turn ");
    for (size_t i = 0; i < bones.below.size(); i++) {
        TextLine bone = std::move(bones.below[i]);
        // The place has to leave the bone before the bone goes into its new node. A bone with "at
        // 0 1 0" ends up without a place inside of Bone1, which now stands at 0 1 0. Bones further
        // down stay as they are inside their parent.
        const std::string place = TakePhrase(bone, "at ");
        bones.below[i] = {"Bone" + std::to_string(i + 1), {}, {place}, {std::move(bone)}};
    }
    TextLine points{"Points", {}, {}, {}};
    for (int i = 1; i <= 5; i++) {
        const char* const drift = i == 1 || i == 5 ? "RandomMovePoint Value=0" : "RandomMovePoint Value=1";
        points.below.push_back({"Point" + std::to_string(i), {}, {drift}, {}});
    }
    tentacle.below.push_back(std::move(points));
    return Written(tentacle, 0);
}
