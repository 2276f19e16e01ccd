// The parts of an address, exactly as they are used when something is sent there.
#pragma once

#include <optional>
#include <string>

struct WebAddress {
    std::string scheme;                                  // small letters
    std::string host;                                    // with its port, unless that is the usual one: as the header Host names it
    std::string path;                                    // at least "/"
    bool hasUser = false;                                // a name or password before the host

    static std::optional<WebAddress> Parse(const std::string& text);         // none when it isn't a whole address
};
