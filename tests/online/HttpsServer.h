// A real server on this machine, with certificates of its own making, for what only shows on the wire.
#pragma once

#include "engine/net/Http.h"

#include <atomic>
#include <filesystem>
#include <functional>
#include <memory>
#include <thread>

class HttpsServer {
public:
    // What answers. One that didn't arrive cuts the line in the middle; one without a status says nothing at all.
    std::function<HttpAnswer(const HttpRequest&)> answer;
    size_t padding = 0;                                  // so many bytes follow the body

    // `name` is what its certificate is for.
    explicit HttpsServer(const std::filesystem::path& folder, const std::string& name = "127.0.0.1");
    ~HttpsServer();
    std::string Origin() const;                          // "https://127.0.0.1:4711"
    std::string Authorities() const { return authorities; }                  // the file with who vouches for it

private:
    void Run();
    void Serve(struct ssl_st* line);
    std::string authorities;
    std::shared_ptr<struct ssl_ctx_st> context;
    int listener = -1, port = 0;
    std::atomic<bool> isOver = false;
    std::thread thread;
};
