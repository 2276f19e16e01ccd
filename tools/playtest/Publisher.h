// The publisher's services, as far as the game speaks with them: gift codes, and one copy of the save for each player. It checks
// every signature with means of its own, and answers the game's requests without any network.
#pragma once

#include "engine/net/Http.h"

#include <filesystem>
#include <functional>
#include <map>
#include <mutex>
#include <set>

class Publisher : public HttpTransport {
public:
    static constexpr const char *AppID = "5d0c8a52-6f0e-4a55-9d35-0b8f6f0f7c11", *AppSecret = "00112233445566778899aabbccddeeff";

    // Where all of its services are: "https://play.test".
    explicit Publisher(std::string origin);
    void TellGame() const;                               // the game's settings for it; before the game has read them

    // One that lives as long as the program, with the codes of that file; what it knows of players lies in the other one.
    static void Open(const std::filesystem::path& codes, const std::filesystem::path& players);
    static inline bool IsReachable = true;               // or the phone has no network

    std::unique_ptr<HttpCall> Send(const HttpRequest& request) override;     // answers after half a second
    HttpAnswer Answer(HttpRequest request);              // its address may be only a path; it names its Host

    struct Copy { std::string saveId, text; int gameTime = 0; };
    std::map<std::string, Copy> copies;                  // by player
    std::string codes = R"({"codes": []})";
    int64_t clock = 0;                                   // UTC seconds; requests of another time are refused. 0: it has none
    std::vector<std::string> asked;                      // "GET /v1/sdk/saves", in order
    std::string complaints;                              // why requests were refused, a line each
    std::function<void(const HttpRequest& request, HttpAnswer& answer)> meddle;          // for tests: what arrives instead
    void DropTokens() { tokens.clear(); }

private:
    struct Upload { std::string player, saveId, key, text; bool isStored = false; };
    std::string Serve(const HttpRequest& request, const std::string& path, std::map<std::string, std::string>& query);
    std::string Login(const HttpRequest& request);
    std::string PlayerOf(const HttpRequest& request);
    void CheckNonce(const HttpRequest& request, const std::string& signature);
    std::string Record(const std::string& player, bool hasFile) const;
    std::string BeginUpload(const std::string& player, const std::string& body);
    void TakeObject(const HttpRequest& request, const std::string& path);
    std::string Commit(const std::string& player, const std::string& body);
    void Keep() const;

    std::mutex mutex;
    std::string origin;
    std::filesystem::path file;                          // empty: nothing is kept
    std::map<std::string, std::string> tokens;           // -> player
    std::map<std::string, Upload> uploads;               // by object
    std::set<std::string> nonces;
    int count = 0;                                       // of everything that got a number
};
