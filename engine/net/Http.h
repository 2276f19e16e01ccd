// Requests over HTTPS that never hold up a frame.
#pragma once

#include "engine/object/Callback.h"

#include <memory>
#include <string>
#include <vector>

struct HttpRequest {
    std::string method = "GET", address;
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;
    double seconds = 15;
    size_t largestAnswer = 1 << 20;                      // bytes; a larger one counts as failed
};

struct HttpAnswer {
    bool arrived = false;                                // the transport worked
    int status = 0;
    std::string body, error;
    std::vector<std::pair<std::string, std::string>> headers;
    bool Succeeded() const { return arrived && status >= 200 && status < 300; }
};

// Dropping it aborts the request.
class HttpCall {
public:
    virtual ~HttpCall() = default;
    virtual bool IsDone() const = 0;
    virtual const HttpAnswer& Answer() const = 0;
};

class HttpTransport {
public:
    virtual ~HttpTransport() = default;
    virtual std::unique_ptr<HttpCall> Send(const HttpRequest& request) = 0;
};

namespace Http {
// Redirects are followed only by a GET without headers of its own: nothing that is meant for one host reaches another.
std::unique_ptr<HttpCall> Send(const HttpRequest& request);
void TrustOnly(const std::string& authorities);                              // a file of certificates; empty: those that the system trusts
void SetTransport(std::shared_ptr<HttpTransport> transport);                 // a scripted one in tests; none: the real one
}
