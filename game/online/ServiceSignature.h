// How requests prove where they come from. The secrets themselves never travel.
#pragma once

#include <cstdint>
#include <string>

// The right to store one file, for a while.
struct StorageToken {
    std::string token, tmpSecretId, tmpSecretKey;
    int64_t startTimeEpoch = 0, expiredTimeEpoch = 0;    // UTC seconds
};

namespace ServiceSignature {
std::string OfNonce(const std::string& appId, const std::string& appSecret, const std::string& time, const std::string& nonce);
// The whole header for a PUT of `objectKey` to `host`.
std::string OfObject(const std::string& objectKey, const std::string& host, const StorageToken& token);
}
