/*
 * Builds two kinds of signature as text: a SHA-256 over the joined login values, and an HMAC-SHA1
 * chain that allows one PUT with a temporary token.
 */
#include "game/online/ServiceSignature.h"

#include "engine/net/Digest.h"

std::string ServiceSignature::OfNonce(
    const std::string& appId, const std::string& appSecret, const std::string& time, const std::string& nonce) {
    return Digest::Hex(Digest::Sha256(appId + ":" + appSecret + ":" + time + ":" + nonce));
}

std::string ServiceSignature::OfObject(const std::string& objectKey, const std::string& host, const StorageToken& token) {
    if (token.startTimeEpoch < 0 || token.startTimeEpoch >= token.expiredTimeEpoch) throw InvalidOperation("COS 临时凭据有效期无效。");
    const auto hmac = [](const std::string& key, const std::string& value) { return Digest::Hex(Digest::HmacSha1(key, value)); };
    const std::string time = fmt::format("{};{}", token.startTimeEpoch, token.expiredTimeEpoch);
    // These names, their order and q-header-list below must agree, and the PUT must carry the same
    // values, or the service works out another signature.
    const std::string headers = "content-type=" + Digest::EscapeUri("application/json") + "&host=" + Digest::EscapeUri(host) +
        "&x-cos-security-token=" + Digest::EscapeUri(token.token);
    const std::string request = "put\n/" + objectKey + "\n\n" + headers + "\n";          // the key as it is, not as in the address
    const std::string signedText = "sha1\n" + time + "\n" + Digest::Hex(Digest::Sha1(request)) + "\n";
    // The inner HMAC turns the temporary key and the time span into a signing key, the outer one
    // signs the text with it. A token from 100 to 200 gives 100;200 in both time fields.
    return fmt::format("q-sign-algorithm=sha1&q-ak={0}&q-sign-time={1}&q-key-time={1}&q-header-list=content-type;host;x-cos-security-token"
        "&q-url-param-list=&q-signature={2}", token.tmpSecretId, time, hmac(hmac(token.tmpSecretKey, time), signedText));
}
