/*
 * Reads indented text into a tree of TextLines. ReadTextTree takes line after line: it cuts off
 * the comment, checks that quotes and brackets are closed, splits the rest into sections and hangs
 * it under the nearest line above with a smaller indent. A text or bracket can't run on over
 * several lines.
 */
#include "engine/object/TextTree.h"

#include "engine/base/Errors.h"

#include <sstream>

std::vector<std::string> SplitOutside(std::string_view text, char at) {
    std::vector<std::string> parts(1);
    int depth = 0;
    bool isQuoted = false;
    for (const char c : text) {
        if (c == '"') isQuoted = !isQuoted;
        if (!isQuoted && (c == '[' || c == '(' || c == '{')) depth++;
        if (!isQuoted && (c == ']' || c == ')' || c == '}')) depth--;
        // Splitting "a [b, c], d" at commas gives "a [b, c]" and "d", as the first comma stands at
        // depth 1.
        if (c == at && !isQuoted && depth == 0) parts.emplace_back();
        else parts.back() += c;
    }
    for (std::string& part : parts) {
        // For a part of nothing but spaces both searches give npos; the first erase then empties
        // it, and it is dropped below.
        part.erase(0, part.find_first_not_of(' '));
        part.erase(part.find_last_not_of(' ') + 1);
    }
    std::erase(parts, "");
    return parts;
}

size_t CommentIn(const std::string& line) {
    bool isQuoted = false;
    for (size_t i = 0; i < line.size(); i++) {
        if (line[i] == '"') isQuoted = !isQuoted;
        // The space or line end behind the sign is needed so that a colour such as #2A2140 isn't
        // cut off.
        if (line[i] == '#' && !isQuoted && (i + 1 == line.size() || line[i + 1] == ' ')) return i;
    }
    return line.size();
}

static bool IsClosed(const std::string& line) {          // its texts and brackets
    int depth = 0;
    bool isQuoted = false;
    for (const char c : line) {
        if (c == '"') isQuoted = !isQuoted;
        else if (!isQuoted) depth += (c == '[' || c == '(' || c == '{') - (c == ']' || c == ')' || c == '}');
    }
    return depth == 0 && !isQuoted;
}

TextLine ReadTextTree(const std::string& text, const std::string& file) {
    TextLine top{file, file, {}, {}};
    std::vector<std::pair<int, TextLine*>> above{{-1, &top}};                // lines that may get more under them, and their indents
    std::istringstream lines(text);
    std::string line;
    for (int number = 1; std::getline(lines, line); number++) {
        if (line.ends_with('\r')) line.pop_back();
        line.resize(CommentIn(line));
        // A blank line gives npos, which becomes -1 as an int.
        const int indent = int(line.find_first_not_of(' '));
        if (indent < 0) continue;
        if (!IsClosed(line)) throw ContentError(file + ":" + std::to_string(number) + ": a text or bracket is not closed");
        std::vector<std::string> sections = SplitOutside(line, '|');
        if (line[size_t(indent)] == '|') {               // goes on with the line above
            // The indent of such a line plays no part.
            auto& last = above.back().second->sections;
            last.insert(last.end(), sections.begin(), sections.end());
            continue;
        }
        while (above.back().first >= indent) above.pop_back();
        auto& siblings = above.back().second->below;
        siblings.push_back({sections[0], file + ":" + std::to_string(number), {sections.begin() + 1, sections.end()}, {}});
        // Adding a sibling may move the earlier ones in memory. No pointer to them is left by
        // then, because the loop above has popped every line of the same or a deeper indent.
        above.emplace_back(indent, &siblings.back());
    }
    return top;
}
