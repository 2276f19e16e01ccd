/*
 * Writes and reads records without knowing their types: each entry of the field list finds its
 * member in the record and brings the functions for it. All output is appended to one string,
 * whose last character tells whether a comma is due. Errors travel outwards as FormatError and
 * gain the name of each field they pass.
 */
#include "engine/storage/RecordJson.h"

void FailJson(const std::string& expected) { throw FormatError("expected " + expected); }

void InJsonField(std::string_view name, const std::function<void()>& read) {
    try {
        read();
    } catch (const FormatError& error) {
        // Names add up from the inside out: "Items > Count > expected a whole number".
        throw FormatError(std::string(name) + " > " + error.what());
    }
}

void WriteJsonRecord(std::string& out, const JsonFields& fields, const void* record) {
    out += '{';
    for (const auto& field : fields) {
        if (out.back() != '{') out += ',';
        (out += '"').append(field.name) += "\":";
        field.about.write(out, field.In(record));
    }
    out += '}';
}

void ReadJsonRecord(const Json& json, const JsonFields& fields, void* record) {
    if (!json.is_object()) FailJson("a record");
    for (const auto& field : fields) {
        const auto found = json.find(field.name);
        // A null counts as missing, so the field keeps its value.
        if (found != json.end() && !found->is_null()) InJsonField(field.name, [&] { field.about.read(*found, field.In(record)); });
    }
}

// Length of the whole character that begins here; 0 for bytes that are none.
static size_t CharacterLength(std::string_view text) {
    // Past the end this gives 0, which never follows, so a character cut off there counts as
    // broken.
    const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0u; };
    const auto follows = [&](size_t i) { return (byte(i) & 0xC0) == 0x80; };
    const unsigned first = byte(0);
    if (first < 0x80) return 1;
    if (first >= 0xC2 && first < 0xE0) return follows(1) ? 2 : 0;
    if (first >= 0xE0 && first < 0xF0) {
        // Refuses what would fit in two bytes, and halves of surrogate pairs.
        const bool isShortOrHalf = (first == 0xE0 && byte(1) < 0xA0) || (first == 0xED && byte(1) >= 0xA0);
        return follows(1) && follows(2) && !isShortOrHalf ? 3 : 0;
    }
    const bool isOutside = first > 0xF4 || (first == 0xF0 && byte(1) < 0x90) || (first == 0xF4 && byte(1) >= 0x90);
    return first >= 0xF0 && follows(1) && follows(2) && follows(3) && !isOutside ? 4 : 0;
}

void WriteJsonText(std::string& out, std::string_view text) {
    out += '"';
    while (!text.empty()) {
        const size_t length = CharacterLength(text);
        const char c = text[0];
        if (length == 0) out += "\\ufffd";
        else if (c == '"' || c == '\\') (out += '\\') += c;
        else if (uint8_t(c) < 0x20) {
            constexpr const char* digits = "0123456789abcdef";
            out += "\\u00";
            (out += digits[c >> 4]) += digits[c & 15];
        } else out.append(text.substr(0, length));
        // Only the one broken byte is skipped; the next may begin a good character.
        text.remove_prefix(std::max<size_t>(length, 1));
    }
    out += '"';
}
