/*
 * Answers the game's HTTP requests inside the process, in the part of a login, save storage and
 * gift-code service. Send takes the origin off an address and hands the rest to Answer, which
 * holds the mutex, splits the query and lets Serve choose the handler. A handler refuses by
 * throwing, and Answer turns that into a status and a line in complaints. A save goes up in a
 * fixed order: Login gives a token, BeginUpload reserves an object, TakeObject stores its bytes,
 * and Commit makes them the player's copy and writes it to disk. Signatures are computed again
 * from the request and compared as text.
 */
#include "tools/playtest/Publisher.h"

#include "engine/base/Errors.h"
#include "engine/device/Device.h"
#include "engine/time/Time.h"

#include <nlohmann/json.hpp>
#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <cstdlib>
#include <fstream>
#include <sstream>

using Json = nlohmann::json;

namespace {
// Not a std::exception, so Answer can catch it apart and keep its status; what the JSON library
// throws inside Serve, for a missing key for example, becomes 400.
struct Refusal { int status; std::string why; };
[[noreturn]] void Refuse(int status, const std::string& why) { throw Refusal{status, why}; }
void Expect(bool isRight, const std::string& what, int status = 400) { if (!isRight) Refuse(status, what); }

// Two lowercase digits a byte, so 20 bytes give 40 characters. Each snprintf also writes a null,
// which the next pair overwrites; the last one falls on the string's own terminator.
std::string HexOf(const unsigned char* bytes, size_t size) {
    std::string text(size * 2, 0);
    for (size_t i = 0; i < size; i++) std::snprintf(&text[i * 2], 3, "%02x", bytes[i]);
    return text;
}

std::string Hash(const EVP_MD* kind, const std::string& data) {
    unsigned char bytes[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(data.data(), data.size(), bytes, &size, kind, nullptr);
    return HexOf(bytes, size);
}

// Returns the code as hex text, not as raw bytes. TakeObject uses that text as the key of a second
// round, so another form here would change its signatures.
std::string Keyed(const std::string& key, const std::string& data) {
    unsigned char bytes[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    HMAC(EVP_sha1(), key.data(), int(key.size()), reinterpret_cast<const unsigned char*>(data.data()), data.size(), bytes, &size);
    return HexOf(bytes, size);
}

// A plus stays a plus, unlike in form encoding; the object keys end in "+save.json" and depend on
// it. "%2B" becomes "+", and i then skips the two digits.
std::string Decoded(const std::string& text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); i++) {
        const bool isCode = text[i] == '%';
        plain += isCode ? char(std::stoi(text.substr(i + 1, 2), nullptr, 16)) : text[i];
        if (isCode) i += 2;
    }
    return plain;
}

// The hex digits are capitals because the result goes into signed text: "session/7==" becomes
// "session%2F7%3D%3D". The cast keeps bytes of UTF-8 above 127 from reaching isalnum as negative
// numbers.
std::string Encoded(const std::string& text) {
    std::string escaped;
    for (const char c : text) {
        char code[4];
        std::snprintf(code, sizeof code, "%%%02X", static_cast<unsigned char>(c));
        escaped += std::isalnum(static_cast<unsigned char>(c)) || std::strchr("-._~", c) ? std::string(1, c) : code;
    }
    return escaped;
}

std::string Small(std::string text) {
    for (char& c : text) c = char(std::tolower(c));
    return text;
}

// Names match in any case. A header sent twice gives "a,b", which then fails a comparison with a
// single value, and a missing one gives an empty text.
std::string Header(const HttpRequest& request, const std::string& name) {
    std::string value;
    for (const auto& [each, text] : request.headers) if (Small(each) == Small(name)) value += (value.empty() ? "" : ",") + text;
    return value;
}

// Empty as well when the start isn't there, so a login of another scheme fails at the comparison
// or lookup that follows: "Bearer token-3" gives "token-3", "Basic x" gives nothing.
std::string After(const std::string& text, const std::string& start) { return text.starts_with(start) ? text.substr(start.size()) : ""; }

// The answer is complete before Send returns; only IsDone holds it back. What a request changes in
// the publisher has therefore happened at once, not half a second later.
struct Late : HttpCall {
    HttpAnswer answer;
    double at = Time::RealNow() + 0.5;
    bool IsDone() const override { return Time::RealNow() >= at; }
    const HttpAnswer& Answer() const override { return answer; }
};
}

Publisher::Publisher(std::string origin) : origin(std::move(origin)) {}

void Publisher::TellGame() const {
    const std::map<std::string, std::string> settings{
        {"ConfigEndpoint", origin}, {"SaveEndpoint", origin}, {"SaveLoginEndpoint", origin + "/v1/login/token"},
        {"SaveAppID", AppID}, {"SaveAppSecret", AppSecret}};
    // The 1 replaces a value that the environment already has, so settings from the shell don't
    // win over these.
    for (const auto& [name, value] : settings) setenv(("EMBERWALK_" + name).c_str(), value.c_str(), 1);
}

// Of the earlier state only the copies come back. Tokens, uploads and nonces live in memory, so
// after a restart in a new process the game has to log in again.
void Publisher::Open(const std::filesystem::path& codes, const std::filesystem::path& players) {
    const auto opened = std::make_shared<Publisher>("https://play.test");
    std::ifstream list(codes), known(players);
    opened->codes.assign(std::istreambuf_iterator<char>(list), {});
    opened->file = players;
    // Without the file, as on a first run, there are no players yet.
    const Json saved = known ? Json::parse(known) : Json::object();
    for (const auto& [player, copy] : saved.items())
        opened->copies[player] = {copy["saveId"].get<std::string>(), copy["text"].get<std::string>(), copy["gameTime"].get<int>()};
    opened->TellGame();
    Http::SetTransport(opened);
    Device::SetId("5e884898da28047151d0e56f8dc62927");   // some machines have none
}

// Writes all players anew each time. One made directly by the constructor has no file and stays in
// memory.
void Publisher::Keep() const {
    if (file.empty()) return;
    Json players = Json::object();
    for (const auto& [player, copy] : copies) players[player] = {{"saveId", copy.saveId}, {"text", copy.text}, {"gameTime", copy.gameTime}};
    std::ofstream(file) << players;
}

std::unique_ptr<HttpCall> Publisher::Send(const HttpRequest& request) {
    auto call = std::make_unique<Late>();
    HttpRequest sent = request;
    if (request.address.starts_with(origin + "/")) {
        sent.address = request.address.substr(origin.size());
        // The signature of an upload covers Host, so TakeObject needs it among the headers.
        sent.headers.emplace_back("Host", After(origin, "https://"));
        if (IsReachable) call->answer = Answer(sent);
    }
    // Also reached when meddle has cleared arrived, which lets a test lose a single answer.
    if (!call->answer.arrived) call->answer.error = "There is no network";
    return call;
}

HttpAnswer Publisher::Answer(HttpRequest request) {
    const std::lock_guard guard(mutex);
    // Without a "?" find gives npos, and min makes it the length: the path is then the whole
    // address and the query is empty. "/v1/sdk/saves?start=0" is cut at 13.
    const size_t question = std::min(request.address.find('?'), request.address.size());
    const std::string path = request.address.substr(0, question);
    std::map<std::string, std::string> query;
    std::istringstream parts(request.address.substr(std::min(question + 1, request.address.size())));
    for (std::string name, value; std::getline(parts, name, '=') && std::getline(parts, value, '&');) query[name] = Decoded(value);
    // Noted before Serve runs, because both handlers below name the request by asked.back().
    asked.push_back(request.method + " " + path);
    HttpAnswer answer{.arrived = true, .status = 200};
    try {
        answer.body = Serve(request, path, query);
    } catch (const Refusal& refusal) {
        answer.status = refusal.status;
        complaints += asked.back() + ": " + refusal.why + "\n";
    } catch (const std::exception& error) {
        answer.status = 400;
        complaints += asked.back() + ": " + error.what() + "\n";
    }
    // Runs after refusals too, and under the lock: the mutex isn't recursive, so a meddle that
    // calls Answer would block itself.
    if (meddle) meddle(request, answer);
    return answer;
}

// The order of the cases matters. Those above PlayerOf bring their own proof or need none; what
// comes below it needs a fresh nonce and a known token. The query isn't const because [] adds an
// empty value for a missing name, which then fails the comparison.
std::string Publisher::Serve(const HttpRequest& request, const std::string& path, std::map<std::string, std::string>& query) {
    const std::string& method = request.method;
    if (method == "GET" && path == "/api/public/config/KVT_RedeemCode") return codes;
    if (method == "POST" && path == "/v1/login/token") return Login(request);
    if (method == "PUT") {
        TakeObject(request, path);
        return "";
    }
    if (method == "GET" && path.starts_with("/files/")) {
        Expect(Header(request, "Authorization").empty() && Header(request, "X-APPID").empty(), "a file needs no login");
        for (const auto& [player, copy] : copies) if (copy.saveId == path.substr(7)) return copy.text;
        Refuse(404, "no such file");
    }

    const std::string player = PlayerOf(request);
    if (method == "POST" && path == "/v1/sdk/saves/upload-token") return BeginUpload(player, request.body);
    if (method == "POST" && path == "/v1/sdk/saves") return Commit(player, request.body);
    Expect(method == "GET" && query["userId"] == player, "somebody else's saves", 403);
    if (path == "/v1/sdk/saves") {
        Expect(query["namespaces"] == "main" && query["progressType"] == "LINEAR" && query["start"] == "0" && query["count"] == "2",
            "another list was meant");
        // Record gives finished JSON text, so it is joined as text. The list has one save at most,
        // since Commit replaces a player's copy.
        return copies.contains(player) ? R"({"total": "1", "saves": [)" + Record(player, false) + "]}" : R"({"saves": []})";
    }
    // contains has to come first: copies[player] would otherwise add an empty copy for a player
    // who has none.
    Expect(copies.contains(player) && path == "/v1/sdk/saves/" + copies[player].saveId && query["includeDownloadURL"] == "true",
        "no such save", 404);
    return R"({"save": )" + Record(player, true) + "}";
}

void Publisher::CheckNonce(const HttpRequest& request, const std::string& signature) {
    const std::string time = Header(request, "X-TIMESTAMP"), nonce = Header(request, "X-NONCE");
    Expect(Header(request, "X-APPID") == AppID, "unknown application", 401);
    // insert tells whether the nonce is new. It is used up even when a later check fails, so a
    // repeated request needs another one.
    Expect(nonce.size() == 36 && nonces.insert(nonce).second, "an old nonce", 401);
    // With a clock, 299 seconds of difference pass and 300 don't. With 0 the time isn't even
    // parsed.
    Expect(clock == 0 || std::abs(std::stoll(time) - clock) < 300, "its clock is wrong", 401);
    Expect(signature == Hash(EVP_sha256(), std::string(AppID) + ":" + AppSecret + ":" + time + ":" + nonce), "a wrong signature", 401);
    Expect(request.method == "GET" || Header(request, "Content-Type") == "application/json", "no JSON");
}

std::string Publisher::Login(const HttpRequest& request) {
    CheckNonce(request, After(Header(request, "Authorization"), "nonce "));
    // One counter numbers tokens, objects and saves, so no token repeats; a player's earlier
    // tokens stay valid until DropTokens.
    const std::string token = "token-" + std::to_string(++count);
    tokens[token] = Json::parse(request.body).at("userID").get<std::string>();
    return Json{{"accessToken", token}}.dump();
}

// Authorization carries the token here, so the signature comes in a header of its own, unlike in
// Login.
std::string Publisher::PlayerOf(const HttpRequest& request) {
    CheckNonce(request, Header(request, "X-NONCE-TOKEN"));
    const auto known = tokens.find(After(Header(request, "Authorization"), "Bearer "));
    Expect(known != tokens.end(), "an unknown token", 401);
    return known->second;
}

// The player must have a copy, or at throws; the callers check that. gameTime goes out as text
// though Commit takes a number, and the file's address ends in the saveId that Serve looks for.
std::string Publisher::Record(const std::string& player, bool hasFile) const {
    const Copy& copy = copies.at(player);
    Json record{{"saveId", copy.saveId}, {"userId", player}, {"namespace", "main"}, {"progressType", "LINEAR"}, {"personaId", ""},
                {"properties", {{"gameTime", std::to_string(copy.gameTime)}, {"formatVersion", 1}}}};
    if (hasFile) record["file"] = {{"status", "UPLOADED"}, {"fileURL", origin + "/files/" + copy.saveId}};
    return record.dump();
}

std::string Publisher::BeginUpload(const std::string& player, const std::string& body) {
    const Json asked = Json::parse(body);
    Expect(asked.at("userId") == player, "somebody else's save", 403);
    Expect(asked.at("fileUploadRequest") == Json{{"format", "json"}, {"originalName", "SaveFile.json"}}, "another file");
    const bool isKnown = copies.contains(player);
    // A player with a copy must name its id, and one without must name none; so a second save
    // can't arise beside the first.
    Expect(asked.contains("saveId") ? isKnown && asked["saveId"] == copies[player].saveId : !isKnown, "the save's id is wrong");
    const std::string id = std::to_string(++count);
    // With count at 5 this is "object-5", and "save-5" for a new player. The key has a space,
    // Chinese characters and a plus, so a path that isn't escaped properly finds no object.
    uploads["object-" + id] = {player, isKnown ? copies[player].saveId : "save-" + id, "players/存 档/" + id + "+save.json", {}};
    // TakeObject rebuilds the token, the key and both times from the id and its own constants;
    // change them in both places. objectDir and objectName together must give "/" and the key.
    const Json token{{"objectId", "object-" + id}, {"objectDir", "/players/存 档/"}, {"objectName", id + "+save.json"},
        {"bucketUrl", origin + "/"}, {"token", "session/" + id + "=="}, {"tmpSecretId", "id-" + id}, {"tmpSecretKey", "key-" + id},
        {"startTimeEpoch", 1700000000}, {"expiredTimeEpoch", "1700003600"}};
    return Json{{"saveId", uploads["object-" + id].saveId}, {"fileUploadToken", token}}.dump();
}

void Publisher::TakeObject(const HttpRequest& request, const std::string& path) {
    const auto found = std::ranges::find_if(uploads, [&](const auto& each) { return "/" + each.second.key == Decoded(path); });
    Expect(found != uploads.end(), "no such object", 404);
    // The id is what follows "object-", seven characters.
    const std::string id = found->first.substr(7), token = "session/" + id + "==", time = "1700000000;1700003600";
    Expect(Header(request, "x-cos-security-token") == token, "a wrong token", 403);
    // The names stand in lowercase and in the same order as in q-header-list below; another order
    // would give another signature.
    const std::string headers = "content-type=application%2Fjson&host=" + Encoded(Header(request, "Host"))
        + "&x-cos-security-token=" + Encoded(token);
    // Method, decoded path, an empty line for the query, then the headers.
    const std::string asked = "put\n/" + found->second.key + "\n\n" + headers + "\n";
    // Two rounds: the secret key signs the time span, and the hex of that signs the hash of the
    // request.
    const std::string signature = Keyed(Keyed("key-" + id, time), "sha1\n" + time + "\n" + Hash(EVP_sha1(), asked) + "\n");
    const std::string signedBy = "q-sign-algorithm=sha1&q-ak=id-" + id + "&q-sign-time=" + time + "&q-key-time=" + time
        + "&q-header-list=content-type;host;x-cos-security-token&q-url-param-list=&q-signature=" + signature;
    Expect(Header(request, "Authorization") == signedBy, "a wrong signature", 403);
    unsigned char digest[32] = {};
    const std::string sum = Header(request, "Content-MD5");
    // 24 characters of Base64 decode to 18 bytes. MD5 has 16, and EVP_DecodeBlock counts the two
    // of the padding as zeros, hence 18 here and 16 in the comparison.
    Expect(sum.size() == 24 && EVP_DecodeBlock(digest, reinterpret_cast<const unsigned char*>(sum.data()), 24) == 18, "no checksum");
    Expect(HexOf(digest, 16) == Hash(EVP_md5(), request.body), "a wrong checksum");
    // Stored only after the checks have passed; isStored is what lets Commit accept the object.
    found->second.text = request.body;
    found->second.isStored = true;
}

std::string Publisher::Commit(const std::string& player, const std::string& body) {
    const Json asked = Json::parse(body);
    const std::string object = asked.at("fileUploadRequest").at("objectId");
    // An unknown object makes at throw, which Answer reports as 400.
    const Upload& upload = uploads.at(object);
    Expect(asked.at("userId") == player && upload.player == player && upload.isStored && asked.at("saveId") == upload.saveId,
        "nothing to commit");
    Expect(asked.at("name") == "游戏存档" && asked.at("namespace") == "main" && asked.at("progressType") == "LINEAR"
            && asked.at("fileUploadRequest").at("clearExisting") == false && asked.at("properties").at("formatVersion") == 1,
        "another kind of save");
    // Replaces the old copy whole, and Keep writes it at once, so it outlasts a restart of the
    // game.
    copies[player] = {upload.saveId, upload.text, asked["properties"].at("gameTime").get<int>()};
    Keep();
    return Json{{"saveId", upload.saveId}, {"fileId", object}}.dump();
}
