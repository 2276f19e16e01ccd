/*
 * Reads the text of a setting as a number, a list, a pair, plain text, a vector or a node. Pieces
 * that are cut out take `where` along, so an error deep in a list still names its line. Whatever
 * can't be read ends in Fail, which raises ContentError.
 */
#include "engine/object/Value.h"

#include "engine/object/Node.h"
#include "engine/object/TextTree.h"

#include <charconv>

void Value::Fail(const std::string& what) const { throw ContentError(where + ": " + what); }

std::vector<Value> Value::Entries() const {
    // The outer brackets may be left out: "[1, 2]" and "1, 2" give the same entries.
    const bool isList = !text.empty() && (text[0] == '[' || text[0] == '{' || text[0] == '(');
    std::vector<Value> entries;
    for (std::string& entry : SplitOutside(isList ? std::string_view(text).substr(1, text.size() - 2) : std::string_view(text), ','))
        entries.push_back({std::move(entry), where});
    return entries;
}

std::pair<std::string, Value> Value::Named() const {
    // Splits at the first sign, so the value may contain more of them.
    const size_t equals = text.find('=');
    if (equals == std::string::npos) Fail("name=value expected instead of " + text);
    return {text.substr(0, equals), {text.substr(equals + 1), where}};
}

double Value::Number() const {
    double number = 0;
    // from_chars takes a minus but no plus, so a plus is stepped over.
    const char* begin = text.data() + (text.starts_with('+') ? 1 : 0);
    const auto [end, error] = std::from_chars(begin, text.data() + text.size(), number);
    // The whole text must be used up: "12px" fails although it begins with a number.
    if (error != std::errc{} || end != text.data() + text.size()) Fail(text + " is no number");
    return number;
}

std::string Value::Text() const {
    if (text.size() < 2 || text.front() != '"' || text.back() != '"') return text;
    std::string plain;
    for (size_t i = 1; i + 1 < text.size(); i++) {
        const bool isBreak = text[i] == '\\' && text[i + 1] == 'n';
        plain += isBreak ? '\n' : text[i];
        // Steps over the n as well, since the two characters became one line break.
        i += isBreak;
    }
    return plain;
}

Node* TemplateScope::Find(const Value& value) const {
    if (!value.text.starts_with('@')) value.Fail("a node is written @Path, not " + value.text);
    // The path may stand in quotes behind the @, and a lone @ means the home node itself.
    const std::string path = Value{value.text.substr(1), value.where}.Text();
    Node* found = path.empty() ? home : home->Find(path);
    if (!found) value.Fail("no node " + value.text);
    return found;
}

static std::vector<float> Numbers(const Value& value, size_t least, size_t most) {
    std::vector<float> numbers;
    for (const Value& entry : value.Entries()) numbers.push_back(float(entry.Number()));
    if (numbers.size() < least || numbers.size() > most) value.Fail(value.text + " has the wrong number of parts");
    return numbers;
}

void ReadValue(const Value& value, Vec2& out, TemplateScope&) {
    const auto n = Numbers(value, 1, 2);
    // A single number serves for both: "5" gives 5, 5.
    out = {n[0], n.back()};
}

void ReadValue(const Value& value, Vec3& out, TemplateScope&) {
    const auto n = Numbers(value, 3, 3);
    out = {n[0], n[1], n[2]};
}

// The node has to exist by now, which is why TemplateBuilder reads values with an @ last.
void ReadValue(const Value& value, Ref<Node>& out, TemplateScope& scope) { out = scope.Find(value); }
