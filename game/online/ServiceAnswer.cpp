/*
 * Reads members of a JSON answer and throws InvalidOperation when one is missing, null or of the
 * wrong kind. Text and Integer both fetch theirs through Required, and the messages name the key
 * but not its value.
 */
#include "game/online/ServiceAnswer.h"

#include "engine/ui/Text.h"

#include <charconv>

using Json = nlohmann::json;

Json ServiceAnswer::ParseObject(const std::string& text) {
    // Broken text gives a discarded value, which is no object and so fails the same check as an
    // array.
    Json value = Json::parse(text, nullptr, false);
    if (!value.is_object()) throw InvalidOperation("响应不是单个 JSON 对象。");
    return value;
}

bool ServiceAnswer::Has(const Json& value, const char* key) { return value.is_object() && value.contains(key); }

const Json& ServiceAnswer::Required(const Json& value, const char* key) {
    if (!Has(value, key) || value[key].is_null()) throw InvalidOperation(std::string("响应缺少字段 ") + key);
    // Refers into the given value, which has to outlive the result.
    return value[key];
}

std::string ServiceAnswer::Text(const Json& value, const char* key) {
    const Json& member = Required(value, key);
    if (!member.is_string() || Trimmed(member.get_ref<const std::string&>()).empty()) throw InvalidOperation(std::string("文本字段无效：") + key);
    return member.get<std::string>();
}

int64_t ServiceAnswer::Integer(const Json& value, const char* key) {
    const Json& member = Required(value, key);
    std::string text = member.is_string() ? member.get<std::string>() : member.is_number_integer() ? member.dump() : "";
    // from_chars takes no leading plus, so "+7" is read as 7, while "+-7" keeps its plus and is
    // refused below.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.erase(0, 1);
    int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be used up: "12a" stops early, and a number too large for 64 bits sets
    // the error.
    if (text.empty() || error != std::errc{} || end != text.data() + text.size()) throw InvalidOperation(std::string("整数字段无效：") + key);
    return number;
}
