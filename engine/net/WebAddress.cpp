/*
 * Takes an address apart with curl's own parser, so that a check made on the parts sees the same
 * host that curl would connect to.
 */
#include "engine/net/WebAddress.h"

#include <curl/curl.h>

std::optional<WebAddress> WebAddress::Parse(const std::string& text) {
    const std::unique_ptr<CURLU, void (*)(CURLU*)> parts(curl_url(), curl_url_cleanup);
    if (curl_url_set(parts.get(), CURLUPART_URL, text.c_str(), 0) != CURLUE_OK) return {};
    const auto part = [&](CURLUPart which, unsigned flags = 0) {
        char* found = nullptr;
        if (curl_url_get(parts.get(), which, &found, flags) != CURLUE_OK) return std::string();
        const std::string copy(found);
        curl_free(found);
        return copy;
    };
    // On https port 443 is left out, while 8443 is kept and joined to the host.
    const std::string port = part(CURLUPART_PORT, CURLU_NO_DEFAULT_PORT), host = part(CURLUPART_HOST);
    // The user is looked for only between the slashes and the path, so an @ in a path or query
    // doesn't count.
    const size_t authority = text.find("//") + 2;
    return WebAddress{part(CURLUPART_SCHEME), port.empty() ? host : host + ":" + port, part(CURLUPART_PATH),
                      text.substr(authority, text.find_first_of("/?#", authority) - authority).find('@') != std::string::npos};
}
