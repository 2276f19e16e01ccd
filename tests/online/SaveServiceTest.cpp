// The client of the save service, against a real server on this machine.
#include "engine/Frame.h"
#include "engine/net/WebAddress.h"
#include "game/online/ServiceCloudSaveHandler.h"
#include "game/online/ServiceSignature.h"
#include "tests/core/CoreTest.h"
#include "tests/online/HttpsServer.h"
#include "tools/playtest/Publisher.h"

using Code = CloudSaveResultCode;

// Checks signatures and addresses against fixed values, then runs the save client over real HTTPS.
// HttpsServer hands each request to a Publisher, which notes it in `asked` and may have its answer
// changed by `meddle`. Run drives a routine of the client to its end, while Say collects the
// result in `said`, so a test compares one string. Most slips are made by changing the publisher's
// answer on its way out, after which the text and the requests show how far the client went.
TEST(ServiceSignature, KnownValues) {
    const StorageToken token{"session/1==", "id-1", "key-1", 1700000000, 1700003600};
    EXPECT_EQ(ServiceSignature::OfNonce("app", "secret", "1700000000", "00000000-0000-4000-8000-000000000000"),
              "4eed679011f5f9e6d3eff53aba775c090df29806d20f0d677544f355a421873e");
    // The path has a space, characters beyond ASCII and a plus, so the signature also pins how
    // these are encoded.
    EXPECT_EQ(ServiceSignature::OfObject("players/存 档/1+save.json", "bucket.example:8443", token),
        "q-sign-algorithm=sha1&q-ak=id-1&q-sign-time=1700000000;1700003600&q-key-time=1700000000;1700003600"
        "&q-header-list=content-type;host;x-cos-security-token&q-url-param-list=&q-signature=350bec06f2ec46e926d881ab9229c1cd41372a8e");
    EXPECT_THROW(ServiceSignature::OfObject("a", "b", {"", "", "", 5, 5}), InvalidOperation);
}

TEST(WebAddress, NamesTheHostAsItIsSent) {
    EXPECT_EQ(WebAddress::Parse("https://a.example")->path, "/");
    // 443 is what https uses anyway, so it is left out of the host; 444 has to stay. The scheme
    // comes back in small letters.
    EXPECT_EQ(WebAddress::Parse("HTTPS://a.example:443/x")->host, "a.example");
    EXPECT_EQ(WebAddress::Parse("HTTPS://a.example:444/x")->host, "a.example:444");
    EXPECT_EQ(WebAddress::Parse("HTTPS://a.example/")->scheme, "https");
    EXPECT_TRUE(WebAddress::Parse("https://me@a.example/")->hasUser);
    // An @ after the first slash belongs to the path and names no user.
    EXPECT_FALSE(WebAddress::Parse("https://a.example/@")->hasUser);
    for (const char* const none : {"", "a.example/x", "/x", "https://a b/"}) EXPECT_FALSE(WebAddress::Parse(none)) << none;
}

class SaveServiceTest : public CoreTest {
protected:
    // Members are built in the order of their declaration, and the publisher needs the server's
    // Origin, so `server` has to stay above `publisher`. The answer and the trusted authorities
    // are set before the client runs for the first time.
    SaveServiceTest() : server(folder), publisher(server.Origin()) {
        server.answer = [this](const HttpRequest& request) { return publisher.Answer(request); };
        publisher.TellGame();
        Http::TrustOnly(server.Authorities());
        EXPECT_EQ(Run(client.Initialize("device:1", Take())), "Success");
    }

    // What a routine reports or raises, and the game time or text that came with it.
    std::string Run(Routine routine) {
        said.clear();
        try {
            // The server answers on a thread of its own, so real time has to pass between steps;
            // Frame::Run moves the game on meanwhile. An exception's text is put behind whatever
            // was already reported.
            while (routine.Step()) {
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
                Frame::Run(0.001f);
            }
        } catch (const std::exception& error) { said += error.what(); }
        return said;
    }
    Callback<CloudSaveResult> Take() { return [this](const CloudSaveResult& result) { Say(result); }; }
    std::string Summary() {
        return Run(client.ReadSummary([this](const CloudSaveResult& result, CloudSaveSummary read) {
            // The game time follows the result even on failure, where it is -1: "NoCloudSave -1".
            Say(result);
            said += " " + std::to_string(read.GameTime);
        }));
    }
    std::string Download() {
        return Run(client.Download([this](const CloudSaveResult& result, const CloudSaveSnapshot& read) {
            Say(result);
            said += " " + read.Json;
        }));
    }
    std::string Upload(const std::string& text, int gameTime) { return Run(client.Upload({text, gameTime}, Take())); }
    // Gives the code's name, then the message if there is one, then "!" if RequiresRecalibration
    // is set, as in "Failed 请求失败，HTTP 0!".
    void Say(const CloudSaveResult& result) {
        said += EnumName(result.Code);
        if (!result.Message.empty()) said += " " + result.Message;
        if (result.RequiresRecalibration) said += "!";
    }

    HttpsServer server;
    Publisher publisher;
    ServiceCloudSaveHandler client;
    std::string said;
};

TEST_F(SaveServiceTest, ACopyGoesThereAndComesBack) {
    EXPECT_EQ(Download(), "NoCloudSave ");
    EXPECT_EQ(Summary(), "NoCloudSave -1");
    EXPECT_EQ(Upload("{\"一\": 1}\n", 901), "Success");
    // Download and Summary together account for a single GET. The file goes to storage before its
    // record is posted, and its path is percent-encoded: a space becomes %20 and the plus %2B.
    EXPECT_EQ(publisher.asked, (std::vector<std::string>{"POST /v1/login/token", "GET /v1/sdk/saves", "POST /v1/sdk/saves/upload-token",
                                                        "PUT /players/%E5%AD%98%20%E6%A1%A3/2%2Bsave.json", "POST /v1/sdk/saves"}));
    EXPECT_EQ(Upload("{\"二\": 2}\n", 1500), "Success");                     // the same record again
    EXPECT_EQ(Summary(), "Success 1500");
    EXPECT_EQ(Download(), "Success {\"二\": 2}\n");
    EXPECT_EQ(publisher.complaints, "");

    publisher.asked.clear();
    publisher.DropTokens();                              // one more login, and the same call again
    EXPECT_EQ(Summary(), "Success 1500");
    EXPECT_EQ(publisher.asked.size(), 3u);
    publisher.asked.clear();
    // Now the new login doesn't help: GET, login, GET again, and then the client gives up instead
    // of going round in circles.
    publisher.meddle = [](const HttpRequest& request, HttpAnswer& answer) { if (request.method == "GET") answer.status = 401; };
    EXPECT_EQ(Summary(), "Failed 请求失败，HTTP 401 -1");
    EXPECT_EQ(publisher.asked.size(), 3u);
    // A client that was set up for device:1 can't be turned to another identity.
    EXPECT_EQ(Run(client.Initialize("device:2", Take())), "IdentityMismatch");
    EXPECT_FALSE(Logged(Publisher::AppSecret));
}

TEST_F(SaveServiceTest, WhatIsNotAsAgreedIsRefused) {
    // Replaces the first place where `from` stands and leaves other answers as they are. The texts
    // are captured by value, since the function outlives this call.
    const auto change = [](const std::string& from, const std::string& to) {
        return [=](const HttpRequest&, HttpAnswer& answer) {
            const size_t at = answer.body.find(from);
            if (at != std::string::npos) answer.body.replace(at, from.size(), to);
        };
    };
    // A record has to exist first, or there would be nothing in the answers to change.
    ASSERT_EQ(Summary(), "NoCloudSave -1");
    ASSERT_EQ(Upload("{}", 1000), "Success");
    struct Slip { std::string from, to, answer; };
    const std::string mismatch = "云存档归属或单档类型不匹配。", progress = "云存档进度无效或格式版本不支持。";
    // A game time may come as text or as a whole number, but not with a fraction or a space.
    // 2147483648 is one more than an int holds. The row with [{}, also takes `total` out, so that
    // the rule about several records answers and not the one about the count.
    const Slip summaries[]{
        {"device:1", "device:2", mismatch},
        {R"("main")", R"("other")", mismatch},
        {"LINEAR", "FREE", mismatch},
        {R"("personaId":"")", R"("personaId":"x")", mismatch},
        {R"("personaId":"")", R"("personaId":null)", "Success 1000"},
        {R"("1000")", "1000", "Success 1000"},
        {R"("1000")", "1000.5", "整数字段无效：gameTime"},
        {R"("1000")", R"(" 1000")", "整数字段无效：gameTime"},
        {R"("1000")", "-1", progress},
        {R"("1000")", "2147483648", progress},
        {R"("formatVersion":1)", R"("formatVersion":2)", progress},
        {R"("total": "1")", R"("total": 2)", "云档数量与记录列表不一致，不能按无档处理。"},
        {R"("saves")", R"("other")", "saves 不是数组。"},
        {"]}", "]} {}", "响应不是单个 JSON 对象。"},
        {R"({"total": "1", "saves": [)", R"({"saves": [{}, )", "固定命名空间存在多份云档，不能自动选择或覆盖。"},
        {R"("saveId")", R"("id")", "响应缺少字段 saveId"}};
    for (const auto& [from, to, answer] : summaries) {
        publisher.meddle = change(from, to);
        EXPECT_EQ(Summary(), answer) << from << " -> " << to;
    }
    // The first two rows touch the file's address: it has to be https and must not carry a user.
    const Slip downloads[]{
        {"https", "http", "文件地址无效。"},
        {"https://", "https://me@", "文件地址无效。"},
        {"UPLOADED", "PENDING", "云存档文件尚未完成上传。"},
        {R"("saveId":")", R"("saveId":"x)", "下载记录 ID 不匹配。"}};
    for (const auto& [from, to, answer] : downloads) {
        publisher.meddle = change(from, to);
        EXPECT_EQ(Download(), answer) << from << " -> " << to;
    }
    publisher.asked.clear();
    // The closing quote is part of the text, so this matches the bare root of the bucket and no
    // longer address.
    const std::string bucket = server.Origin() + "/\"";
    // In the last row the escapes become a real line break once the JSON is read. Sent as a header
    // it would start a second one, so Http throws.
    const Slip uploads[]{
        {bucket, "https://a.example/x\"", "返回的对象存储地址不是桶根地址。"},
        {bucket, "https://a.example/?\"", "返回的对象存储地址不是桶根地址。"},
        {"https", "http", "文件地址无效。"},
        {"save-", "other-", "上传凭据的存档 ID 不匹配。"},
        {"1700003600", "1600000000", "COS 临时凭据有效期无效。"},
        {"session", "a\\r\\nX: y", "[Http] A header has more than one line."}};
    for (const auto& [from, to, answer] : uploads) {
        publisher.meddle = change(from, to);
        EXPECT_EQ(Upload("{}", 1001), answer) << from << " -> " << to;
    }
    // Each of these slips has to be noticed before the file is sent.
    for (const std::string& request : publisher.asked) EXPECT_FALSE(request.starts_with("PUT")) << request;
}

// Nothing is taken for done that isn't, and nothing meant for one host reaches another.
TEST_F(SaveServiceTest, TroubleOnTheWayIsAFailure) {
    ASSERT_EQ(Summary(), "NoCloudSave -1");
    ASSERT_EQ(Upload("{}", 1000), "Success");
    // Starts a new list of requests and changes the answers whose method fits and whose address
    // begins with `path`. As it is a beginning, "/v1/sdk/saves" also takes in
    // "/v1/sdk/saves/upload-token".
    const auto when = [this](const char* method, const char* path, std::function<void(HttpAnswer&)> change) {
        publisher.asked.clear();
        publisher.meddle = [=](const HttpRequest& request, HttpAnswer& answer) {
            if (request.method == method && request.address.starts_with(path)) change(answer);
        };
    };
    const auto redirect = [this](HttpAnswer& answer) {
        answer = {.arrived = true, .status = 307, .headers = {{"Location", server.Origin() + "/elsewhere"}}};
    };
    const auto cut = [](HttpAnswer& answer) { answer.arrived = false; };
    const auto broken = [](HttpAnswer& answer) { answer.status = 503; };

    when("PUT", "/", redirect);
    EXPECT_EQ(Upload("{}", 1001), "Failed 上传云存档文件失败，HTTP 307");
    // The last request is still the PUT itself, so the file wasn't sent on to /elsewhere.
    EXPECT_EQ(publisher.asked.back().substr(0, 12), "PUT /players");
    when("GET", "/v1", redirect);
    EXPECT_EQ(Summary(), "Failed 请求失败，HTTP 307 -1");
    // This already hits the request for the upload token, before the file or its record is sent,
    // so the result has no "!".
    when("POST", "/v1/sdk/saves", broken);
    EXPECT_EQ(Upload("{}", 1001), "Failed 请求失败，HTTP 503");
    when("PUT", "/", cut);
    EXPECT_EQ(Upload("{}", 1001), "Failed 上传云存档文件失败，HTTP 0");
    // The address is compared as a whole here, so the token and the file get through and just the
    // answer to the final POST is cut.
    publisher.meddle = [](const HttpRequest& request, HttpAnswer& answer) {
        answer.arrived = request.address != "/v1/sdk/saves" || request.method != "POST";
    };
    EXPECT_EQ(Upload("{}", 1001), "Failed 请求失败，HTTP 0!");               // it may be stored or not
    when("GET", "/files", cut);
    EXPECT_EQ(Download(), "Failed 下载云存档失败，HTTP 0! ");
    when("GET", "/files", [this](HttpAnswer& answer) {
        answer = {.arrived = true, .status = 302, .headers = {{"Location", server.Origin() + "/api/public/config/KVT_RedeemCode"}}};
    });
    EXPECT_EQ(Download(), "Success " + publisher.codes);                     // a plain file may lie somewhere else
    // The way from https to plain http isn't followed, even for a file.
    when("GET", "/files", [](HttpAnswer& answer) {
        answer = {.arrived = true, .status = 302, .headers = {{"Location", "http://127.0.0.1/"}}};
    });
    EXPECT_EQ(Download().substr(0, 6), "Failed");

    publisher.meddle = {};
    // 100 << 20 is 104857600 bytes, far more than the client takes for an answer, so the call ends
    // without a status.
    server.padding = 100 << 20;
    EXPECT_EQ(Summary(), "Failed 请求失败，HTTP 0 -1");
    server.padding = 0;
    // 1001 and not 1000: the upload whose answer was cut had been stored after all, which is why
    // it was reported with "!".
    EXPECT_EQ(Summary(), "Success 1001");
}

TEST_F(SaveServiceTest, OnlyTheRightServerIsSpokenTo) {
    // Gives the status, or 0 if no answer came, be it refused or out of time after half a second.
    const auto ask = [](const HttpsServer& other) {
        const auto call = Http::Send({.address = other.Origin() + "/", .seconds = 0.5});
        while (!call->IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return call->Answer().status;
    };
    // Each server vouches for itself with its own authority, so TrustOnly decides which of them
    // can be reached.
    HttpsServer named(folder, "other.example"), silent(folder);
    for (HttpsServer* const other : {&named, &silent})
        other->answer = [](const HttpRequest&) { return HttpAnswer{.arrived = true, .status = 200}; };
    Http::TrustOnly(server.Authorities());
    EXPECT_EQ(ask(silent), 0);                           // an authority that nobody trusts
    Http::TrustOnly(named.Authorities());
    EXPECT_EQ(ask(named), 0);                            // a certificate for somebody else
    Http::TrustOnly(silent.Authorities());
    EXPECT_EQ(ask(silent), 200);
    // Without a status the server says nothing, so the 0 comes from the time limit, though its
    // certificate is accepted.
    silent.answer = [](const HttpRequest&) { return HttpAnswer{}; };
    EXPECT_EQ(ask(silent), 0);
}
