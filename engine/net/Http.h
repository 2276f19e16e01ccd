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
};

struct HttpAnswer {
    bool arrived = false;                                // the transport worked
    int status = 0;
    std::string body, error;
    std::vector<std::pair<std::string, std::string>> headers;
    bool Succeeded() const { return arrived && status < 400; }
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
std::unique_ptr<HttpCall> Send(const HttpRequest& request);
void SetTransport(std::shared_ptr<HttpTransport> transport);                 // a scripted one in tests; none: the real one
}
