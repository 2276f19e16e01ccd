// Values as templates write them: numbers, words, "texts", [lists], {name=value} records, (vectors), #colours, @nodes.
#pragma once

#include "engine/base/Describe.h"
#include "engine/base/Maths.h"
#include "engine/object/Ref.h"

#include <map>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

class Component;
class Node;
struct ComponentType;

struct Value {
    std::string text;                                    // as written, quotes included
    std::string where;                                   // "file:line", for errors

    [[noreturn]] void Fail(const std::string& what) const;
    std::vector<Value> Entries() const;                  // of a list, record or vector; a single value is a list of one
    std::pair<std::string, Value> Named() const;         // "name=value"
    double Number() const;
    std::string Text() const;                            // without quotes, \n made a line break
};

// Where the values of a template are read: @paths begin at the root of the file that says them.
struct TemplateScope {
    Node* home = nullptr;
    Node* Find(const Value& value) const;                // the node of "@Root/Info"
};

using CopyMap = std::unordered_map<const Object*, Object*>;

Component* FindComponentOf(Node& node, const ComponentType& type);
Colour ColourFromText(const Value& value);               // "#RRGGBB", "#RRGGBBAA" or a name of the palette, each with "/percent"

inline void ReadValue(const Value& value, bool& out, TemplateScope&) {
    out = value.text == "true" || (value.text != "false" && value.Number() != 0);
}
inline void ReadValue(const Value& value, std::string& out, TemplateScope&) { out = value.Text(); }
inline void ReadValue(const Value& value, Colour& out, TemplateScope&) { out = ColourFromText(value); }
void ReadValue(const Value& value, Vec2& out, TemplateScope& scope);
void ReadValue(const Value& value, Vec3& out, TemplateScope& scope);
void ReadValue(const Value& value, Ref<Node>& out, TemplateScope& scope);

template <class T> requires std::is_arithmetic_v<T>
void ReadValue(const Value& value, T& out, TemplateScope&) { out = T(value.Number()); }

template <DescribedEnum T>
void ReadValue(const Value& value, T& out, TemplateScope&) {
    std::string all;
    for (const auto& [word, each] : EnumWords<T>()) {
        if (word == value.text) {
            out = each;
            return;
        }
        all += (all.empty() ? "" : ", ") + word;
    }
    value.Fail(value.text + " is none of " + all);
}

template <class T> requires requires { T::StaticType(); }
void ReadValue(const Value& value, Ref<T>& out, TemplateScope& scope) {
    Node* node = scope.Find(value);
    Component* found = node ? FindComponentOf(*node, T::StaticType()) : nullptr;
    if (!found) value.Fail("no " + std::string(T::StaticType().name) + " at " + value.text);
    out = static_cast<T*>(found);
}

template <class T>
void ReadValue(const Value& value, std::vector<T>& out, TemplateScope& scope) {
    out.clear();
    for (const Value& entry : value.Entries()) ReadValue(entry, out.emplace_back(), scope);
}

template <Described T>
void ReadValue(const Value& value, T& out, TemplateScope& scope) {
    for (const Value& entry : value.Entries()) {
        const auto named = entry.Named();
        bool isKnown = false;
        ForEachField(out, [&](std::string_view field, auto& member) {
            if (field == named.first) {
                ReadValue(named.second, member, scope);
                isKnown = true;
            }
        });
        if (!isKnown) entry.Fail("unknown field " + named.first);
    }
}

// After a copy, references to what was copied too point at the copies.
template <class T> void PointIntoCopy(T&, const CopyMap&) {}
template <class T> void PointIntoCopy(Ref<T>& ref, const CopyMap& copies) {
    const Object* object = ref.Get();
    if (const auto found = copies.find(object); object && found != copies.end()) ref = static_cast<T*>(found->second);
}
template <class T> void PointIntoCopy(std::vector<T>& list, const CopyMap& copies) {
    for (size_t i = 0; i < list.size(); i++) if constexpr (!std::is_same_v<T, bool>) PointIntoCopy(list[i], copies);
}
template <Described T> void PointIntoCopy(T& record, const CopyMap& copies) {
    ForEachField(record, [&](std::string_view, auto& member) { PointIntoCopy(member, copies); });
}
