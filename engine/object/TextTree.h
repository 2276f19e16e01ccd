// Indented text: lines with sections between | signs, and the lines under them. content/trees.md describes it.
#pragma once

#include "engine/base/Errors.h"
#include "engine/object/Value.h"

#include <string>
#include <string_view>
#include <vector>

// In a file that the game is given: no save is to blame, and none gives way for it.
struct ContentError : FormatError { using FormatError::FormatError; };

struct TextLine {
    std::string name, where;                             // where: "file:line"
    std::vector<std::string> sections;
    std::vector<TextLine> below;
};

// The top line stands for the file itself.
TextLine ReadTextTree(const std::string& text, const std::string& file);
// Splits at a character that stands outside texts and brackets; parts are trimmed, empty ones left out.
std::vector<std::string> SplitOutside(std::string_view text, char at);
size_t CommentIn(const std::string& line);               // where "# " begins one, outside texts; else the line's end
