#pragma once

#include <string>
#include <string_view>

// Digests as raw bytes; Hex makes them text in small letters.
namespace Digest {
std::string Sha256(std::string_view data);
std::string Sha1(std::string_view data);
std::string Md5(std::string_view data);
std::string HmacSha1(std::string_view key, std::string_view data);
std::string Hex(std::string_view bytes);
std::string Base64(std::string_view bytes);
std::string EscapeUri(std::string_view text);            // RFC 3986, capital hex digits
std::string NewGuid();                                   // 36 characters, small letters
}
