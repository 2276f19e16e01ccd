// Indented text: lines with sections between | signs, and the lines under them. content/trees.md describes it.
#pragma once

#include "engine/object/Value.h"

#include <string>
#include <string_view>
#include <vector>

struct TextLine {
    std::string name, where;                             // where: "file:line"
    std::vector<std::string> sections;
    std::vector<TextLine> below;
};

// The top line stands for the file itself.
TextLine ReadTextTree(const std::string& text, const std::string& file);
// Splits at a character that stands outside texts and brackets; parts are trimmed, empty ones left out.
std::vector<std::string> SplitOutside(std::string_view text, char at);
