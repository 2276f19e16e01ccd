// Described records as JSON, and back. Include it in source files only.
//
// A field that the JSON lacks keeps what the record's constructor gave it. Numbers that aren't finite are written as null.
// A field of several possible types is written with the name of its type, so that it comes back as the same one.
#pragma once

#include "engine/base/Describe.h"
#include "engine/base/Errors.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <string>
#include <variant>
#include <vector>

using Json = nlohmann::json;

void WriteJsonText(std::string& out, std::string_view text);                 // quoted; broken UTF-8 is mended
[[noreturn]] void FailJson(const std::string& expected);

// Errors inside say in which field they happened.
void InJsonField(std::string_view name, const std::function<void()>& read);

// WriteJson and ReadJson choose the specialisation by type; a type without one doesn't compile.
template <class T> struct JsonField;                     // Write(out, value) and Read(json, value)

template <class T> void WriteJson(std::string& out, const T& value) { JsonField<T>::Write(out, value); }
template <class T> void ReadJson(const Json& json, T& value) { JsonField<T>::Read(json, value); }

template <class T> requires std::is_arithmetic_v<T>
struct JsonField<T> {
    static void Write(std::string& out, T value) {
        if constexpr (std::is_same_v<T, bool>) out += value ? "true" : "false";
        else if (!std::isfinite(double(value))) out += "null";
        else {
            // Room enough for a 64-bit number. to_chars heeds no locale and writes the shortest
            // text that reads back as the same value.
            char text[40];
            out.append(text, std::to_chars(text, text + sizeof text, value).ptr);
        }
    }
    static void Read(const Json& json, T& value) {
        if constexpr (std::is_same_v<T, bool>) {
            if (!json.is_boolean()) FailJson("true or false");
            value = json.get<bool>();
        } else if constexpr (std::is_floating_point_v<T>) {
            if (json.is_null()) return;                  // it wasn't finite when it was written
            if (!json.is_number()) FailJson("a number");
            // A double outside the range of T can't be converted, so it is brought to the nearest
            // end: 1e300 read into a float gives the largest float.
            value = T(std::clamp(json.get<double>(), double(std::numeric_limits<T>::lowest()), double(std::numeric_limits<T>::max())));
        } else {
            // Refuses 2.0 as well, which the parser takes for a floating-point number.
            if (!json.is_number_integer()) FailJson("a whole number");
            const int64_t whole = json.get<int64_t>();
            // An unsigned number above the largest int64_t has turned negative by now, hence the
            // second check. 3000000000 for an int fails the first.
            if (!std::in_range<T>(whole) || (json.is_number_unsigned() && whole < 0)) FailJson("a smaller number");
            value = T(whole);
        }
    }
};

template <class T> requires std::is_enum_v<T>
struct JsonField<T> {
    // Written as its number, so the values of the enumerators are part of the format: one put in
    // between would change what older texts mean.
    static void Write(std::string& out, T value) { WriteJson(out, int(value)); }
    static void Read(const Json& json, T& value) {
        int number = 0;
        ReadJson(json, number);
        value = T(number);
    }
};

template <>
struct JsonField<std::string> {
    static void Write(std::string& out, const std::string& value) { WriteJsonText(out, value); }
    static void Read(const Json& json, std::string& value) {
        if (!json.is_string()) FailJson("a text");
        value = json.get_ref<const std::string&>();
    }
};

template <class T>
struct JsonField<std::vector<T>> {
    static void Write(std::string& out, const std::vector<T>& list) {
        out += '[';
        for (const T& entry : list) {
            // The last character is [ only before the first entry, since no written value ends
            // with one.
            if (out.back() != '[') out += ',';
            WriteJson(out, entry);
        }
        out += ']';
    }
    static void Read(const Json& json, std::vector<T>& list) {
        if (!json.is_array()) FailJson("a list");
        // The JSON's list replaces the old one; entries from the constructor don't stay.
        list.clear();
        list.reserve(json.size());
        for (const Json& entry : json) ReadJson(entry, list.emplace_back());
    }
};

template <class Key, class T>
struct JsonField<std::map<Key, T>> {
    static void Write(std::string& out, const std::map<Key, T>& map) {
        out += '{';
        for (const auto& [key, value] : map) {
            if (out.back() != '{') out += ',';
            if constexpr (std::is_same_v<Key, std::string>) WriteJsonText(out, key);
            else WriteJsonText(out, std::to_string(key));
            out += ':';
            WriteJson(out, value);
        }
        out += '}';
    }
    static void Read(const Json& json, std::map<Key, T>& map) {
        if (!json.is_object()) FailJson("a map");
        map.clear();
        for (const auto& [name, value] : json.get_ref<const Json::object_t&>()) {
            if constexpr (std::is_same_v<Key, std::string>) ReadJson(value, map[name]);
            else {
                Key key{};
                const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), key);
                // The whole name has to be the number: "12a" stops at the a and is refused, and so
                // is an empty name.
                if (error != std::errc{} || end != name.data() + name.size()) FailJson("a number instead of " + name);
                ReadJson(value, map[key]);
            }
        }
    }
};

// What may be missing, or is shared with the models.
template <class T>
struct JsonField<std::shared_ptr<T>> {
    // Writes what the pointer leads to, so two pointers to one object come back as two objects.
    static void Write(std::string& out, const std::shared_ptr<T>& value) {
        if (value) WriteJson(out, *value);
        else out += "null";
    }
    static void Read(const Json& json, std::shared_ptr<T>& value) {
        value.reset();
        // Makes a new object instead of reading into the old one, which others may still hold. In
        // a record a null doesn't get this far: ReadJsonRecord passes over it.
        if (!json.is_null()) ReadJson(json, *(value = std::make_shared<T>()));
    }
};

// These names are part of the format. Every type but the three below is called "text", so a
// variant can hold only one such type, or they couldn't be told apart.
template <class T> inline constexpr const char* JsonTypeName = "text";
template <> inline constexpr const char* JsonTypeName<bool> = "bool";
template <> inline constexpr const char* JsonTypeName<int> = "int";
template <> inline constexpr const char* JsonTypeName<float> = "float";

template <class... Ts>
struct JsonField<std::variant<Ts...>> {
    static void Write(std::string& out, const std::variant<Ts...>& value) {
        const auto write = [&]<class T>(const T& held) {
            // A float of 5 is written as {"float":5}. From the bare 5 nobody could tell it from an
            // int.
            out += std::string("{\"") + JsonTypeName<T> + "\":";
            WriteJson(out, held);
            out += '}';
        };
        std::visit(write, value);
    }
    static void Read(const Json& json, std::variant<Ts...>& value) {
        // Exactly one member, so that no two types can claim the value.
        if (!json.is_object() || json.size() != 1) FailJson("a value with its type");
        bool isKnown = false;
        // Called once for each type of the variant, with a fresh value of it. The variant changes
        // only after that value was read without an error.
        const auto take = [&]<class T>(T held) {
            const auto found = json.find(JsonTypeName<T>);
            if (found == json.end()) return;
            ReadJson(*found, held);
            value = std::move(held);
            isKnown = true;
        };
        (take(Ts{}), ...);
        if (!isKnown) FailJson("a known type instead of " + json.begin().key());
    }
};

// ---- records

struct JsonAccess {
    // Both get the address of the member itself, not of the record, and it has to be of the type
    // that the functions were made for.
    void (*write)(std::string& out, const void* field);
    void (*read)(const Json& json, void* field);
};
using JsonFields = std::vector<FieldEntry<JsonAccess>>;
void WriteJsonRecord(std::string& out, const JsonFields& fields, const void* record);
void ReadJsonRecord(const Json& json, const JsonFields& fields, void* record);

template <Described T>
struct JsonField<T> {
    static const JsonFields& Fields() {
        // Built at the first use, once for each record type, and then shared by reading and
        // writing.
        static const JsonFields fields = FieldList<T, JsonAccess>([]<class Field>() {
            // The lambdas capture nothing, so they turn into plain function pointers. Field is
            // fixed inside them, which lets them cast the void pointer back.
            return JsonAccess{[](std::string& out, const void* field) { WriteJson(out, *static_cast<const Field*>(field)); },
                              [](const Json& json, void* field) { ReadJson(json, *static_cast<Field*>(field)); }};
        });
        return fields;
    }
    // From here on the work is done by the two functions in the source file, which are the same
    // for all records.
    static void Write(std::string& out, const T& record) { WriteJsonRecord(out, Fields(), &record); }
    static void Read(const Json& json, T& record) { ReadJsonRecord(json, Fields(), &record); }
};
