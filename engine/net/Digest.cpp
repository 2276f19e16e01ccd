/*
 * Wraps OpenSSL's digests, keyed digest and random numbers, and writes bytes as hex, Base64 or
 * escaped text. The digests come back as raw bytes in a string, which may hold zeros, so callers
 * pass them through Hex or Base64 to get text.
 */
#include "engine/net/Digest.h"

#include "engine/base/Errors.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

static std::string Of(const EVP_MD* kind, std::string_view data) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    // Fails when OpenSSL doesn't offer the kind, as MD5 in some restricted setups.
    if (!EVP_Digest(data.data(), data.size(), digest, &size, kind, nullptr)) throw InvalidOperation("[Digest] the kind is not available.");
    return {reinterpret_cast<char*>(digest), size};
}

std::string Digest::Sha256(std::string_view data) { return Of(EVP_sha256(), data); }
std::string Digest::Sha1(std::string_view data) { return Of(EVP_sha1(), data); }
std::string Digest::Md5(std::string_view data) { return Of(EVP_md5(), data); }

std::string Digest::HmacSha1(std::string_view key, std::string_view data) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    HMAC(EVP_sha1(), key.data(), int(key.size()), reinterpret_cast<const unsigned char*>(data.data()), data.size(), digest, &size);
    return {reinterpret_cast<char*>(digest), size};
}

std::string Digest::Hex(std::string_view bytes) {
    constexpr std::string_view digits = "0123456789abcdef";
    std::string text;
    // The bytes must be unsigned, or those from 128 up would give negative indices. 0xA7 becomes
    // "a7".
    for (const unsigned char byte : bytes) {
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

std::string Digest::Base64(std::string_view bytes) {
    // Every three bytes begun take four characters: 4 bytes need 8, and 9 are reserved. The resize
    // then drops the closing 0.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, 0);                     // one more for the 0 at the end
    const auto* from = reinterpret_cast<const unsigned char*>(bytes.data());
    text.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), from, int(bytes.size())));
    return text;
}

std::string Digest::EscapeUri(std::string_view text) {
    constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~", digits = "0123456789ABCDEF";
    std::string escaped;
    // Works byte by byte, so a UTF-8 letter of two bytes becomes two escapes. A slash is escaped
    // too.
    for (const unsigned char c : text) {
        if (plain.find(char(c)) != std::string_view::npos) escaped += char(c);
        else escaped += {'%', digits[c >> 4], digits[c & 15]};
    }
    return escaped;
}

std::string Digest::NewGuid() {
    unsigned char bytes[16];
    if (RAND_bytes(bytes, sizeof bytes) != 1) throw InvalidOperation("[Digest] there are no random numbers.");
    // Version 4 and the standard variant: 0xAB in byte 6 becomes 0x4B, 0xFF in byte 8 becomes
    // 0xBF.
    bytes[6] = (bytes[6] & 0x0F) | 0x40, bytes[8] = (bytes[8] & 0x3F) | 0x80;        // says that it is a random one
    std::string text = Hex({reinterpret_cast<char*>(bytes), sizeof bytes});
    // Each position counts the dashes already put in, so the order matters.
    for (const int at : {8, 13, 18, 23}) text.insert(at, "-");
    return text;
}
