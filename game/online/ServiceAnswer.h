// What the save service says, read strictly: whatever isn't as agreed raises InvalidOperation. No text of it names a value.
#pragma once

#include <nlohmann/json.hpp>

#include <string>

namespace ServiceAnswer {
nlohmann::json ParseObject(const std::string& text);
bool Has(const nlohmann::json& value, const char* key);                      // also null
const nlohmann::json& Required(const nlohmann::json& value, const char* key);
std::string Text(const nlohmann::json& value, const char* key);              // not blank
int64_t Integer(const nlohmann::json& value, const char* key);               // as a number or as a text
}
