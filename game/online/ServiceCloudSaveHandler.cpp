/*
 * Keeps one save per user at the save service, with its content as a file in object storage.
 * Initialize only binds the user; ReadSummary then finds the record and remembers its saveId,
 * which Download needs and Upload uses to replace that save. All calls to the service pass through
 * Api, which logs in whenever there is no access token. HTTP failures are handed to the callback
 * as a result, but an answer that isn't as agreed throws out of the routine before the callback is
 * called. The handler for no service refuses everything.
 */
#include "game/online/ServiceCloudSaveHandler.h"

#include "engine/net/Digest.h"
#include "engine/net/Http.h"
#include "engine/net/WebAddress.h"
#include "engine/time/Time.h"
#include "game/online/ServiceAnswer.h"
#include "game/online/ServiceSettings.h"
#include "game/online/ServiceSignature.h"

#include <climits>

using Json = nlohmann::ordered_json;                     // members are written in the order in which they are given
using Answer = nlohmann::json;
using ServiceAnswer::Has, ServiceAnswer::Integer, ServiceAnswer::Required, ServiceAnswer::Text;
using Code = CloudSaveResultCode;

constexpr const char *SaveNamespace = "main", *ContentType = "application/json";
constexpr size_t LargestSave = 32 << 20;                 // bytes; a long game has less than one million

// One call to the service. The caller fills in the request, Api the result; the answer is only set
// when the call succeeded.
struct ServiceCloudSaveHandler::Exchange {
    std::string method, path, body;
    bool isCommit = false;
    CloudSaveResult result;
    Answer answer;
};

// The flag is passed as true where a file download or a commit fails, and stays false for a failed
// login or file upload.
static CloudSaveResult Failed(const std::string& message, const HttpAnswer& answer, bool recalibrate = false) {
    return {Code::Failed, message + std::to_string(answer.status), recalibrate};
}

static void Require(bool isRight, const char* otherwise) { if (!isRight) throw InvalidOperation(otherwise); }

// Checks an address that came from the service before a request goes there: HTTPS, and no user
// name in it.
static WebAddress RequireHttps(const std::string& url) {
    const std::optional<WebAddress> address = WebAddress::Parse(url);
    Require(address && address->scheme == "https" && !address->hasUser, "文件地址无效。");
    return *address;
}

// Takes references, so request and answer must live in the waiting routine until this one is done.
static Routine Send(const HttpRequest& request, HttpAnswer& answer) {
    const auto call = Http::Send(request);
    co_await Until([&] { return call->IsDone(); });
    answer = call->Answer();
}

// Each request has its own, also one that is sent again.
static void AddNonceHeaders(HttpRequest& request, bool isLogin) {
    const ServiceSettings& settings = ServiceSettings::Get();
    const std::string time = std::to_string(Time::UtcSeconds()), nonce = Digest::NewGuid();
    // Time and nonce are signed as the same texts that go into the headers below; formed anew
    // there, they wouldn't match the signature.
    const std::string signature = ServiceSignature::OfNonce(settings.SaveAppID, settings.SaveAppSecret, time, nonce);
    request.headers.insert(request.headers.end(), {{"X-TIMESTAMP", time}, {"X-NONCE", nonce}, {"X-APPID", settings.SaveAppID}});
    // Other calls need the Authorization header for the access token, so their signature travels
    // in a header of its own.
    if (isLogin) request.headers.emplace_back("Authorization", "nonce " + signature);
    else request.headers.emplace_back("X-NONCE-TOKEN", signature);
}

static HttpRequest CreateRequest(const std::string& method, const std::string& address, const std::string& body) {
    HttpRequest request{.method = method, .address = address, .body = body};
    if (!body.empty()) request.headers.emplace_back("Content-Type", ContentType);
    return request;
}

// ---- the session

void ServiceCloudSaveHandler::ResetSession() { userId = accessToken = saveId = ""; }

// Sends nothing. The same ID again succeeds and keeps token and saveId; another one is refused
// until ResetSession has cleared the first.
Routine ServiceCloudSaveHandler::Initialize(std::string stableUserId, Callback<CloudSaveResult> completed) {
    CloudSaveResult result;
    if (!IsValidUserId(stableUserId)) result.Code = Code::InvalidIdentity;
    else if (!userId.empty() && userId != stableUserId) result.Code = Code::IdentityMismatch;
    else if (!ServiceSettings::Get().HasSaveService()) result = {Code::Failed, "云存档配置不完整。"};
    else userId = stableUserId;
    completed(result);
    co_return;
}

Routine ServiceCloudSaveHandler::Login(CloudSaveResult& result) {
    HttpRequest request = CreateRequest("POST", ServiceSettings::Get().SaveLoginEndpoint, Json{{"userID", userId}}.dump());
    AddNonceHeaders(request, true);
    HttpAnswer answer;
    co_await Send(request, answer);
    // An answer without a usable token throws here, and the member stays empty.
    if (answer.Succeeded()) accessToken = Text(ServiceAnswer::ParseObject(answer.body), "accessToken");
    result = answer.Succeeded() ? CloudSaveResult{} : Failed("玩家鉴权失败，HTTP ", answer);
}

Routine ServiceCloudSaveHandler::Api(Exchange& exchange) {
    Require(!userId.empty(), "Handler 尚未绑定身份。");
    HttpAnswer answer;
    // An old token can have run out. A 401 clears it, so the second round logs in again and
    // repeats the request. A second 401 ends the loop as a failure, with the token cleared for the
    // next call.
    for (int attempt = 0; attempt < 2; attempt++) {
        if (accessToken.empty()) {
            co_await Login(exchange.result);
            // The result of the failed login becomes that of the whole exchange.
            if (!exchange.result.IsSuccess()) co_return;
        }
        HttpRequest request = CreateRequest(exchange.method, ServiceSettings::Get().SaveEndpoint + exchange.path, exchange.body);
        AddNonceHeaders(request, false);
        request.headers.emplace_back("Authorization", "Bearer " + accessToken);
        co_await Send(request, answer);
        if (answer.status != 401) break;
        accessToken.clear();
    }
    if (answer.Succeeded()) exchange.answer = ServiceAnswer::ParseObject(answer.body);
    // A commit that seems to have failed may still have been carried out, so its failure asks for
    // a new look at the cloud.
    exchange.result = answer.Succeeded() ? CloudSaveResult{} : Failed("请求失败，HTTP ", answer, exchange.isCommit);
}

// ---- what the service has

CloudSaveSummary ServiceCloudSaveHandler::ReadRecord(const Answer& record) const {
    const auto is = [&](const char* key, const std::string& wanted) { return Text(record, key) == wanted; };
    // Called only for its check: a record without a saveId throws.
    Text(record, "saveId");
    const bool isOurs = is("userId", userId) && is("namespace", SaveNamespace) && is("progressType", "LINEAR");
    // A missing, null or empty personaId all count as none.
    const bool hasPersona = Has(record, "personaId") && !record["personaId"].is_null() && record["personaId"] != "";
    Require(isOurs && !hasPersona, "云存档归属或单档类型不匹配。");
    const Answer& properties = Required(record, "properties");
    const int64_t gameTime = Integer(properties, "gameTime"), format = Integer(properties, "formatVersion");
    // The range is checked in 64 bits before the cast, so 3000000000 is refused instead of
    // becoming a negative time.
    Require(gameTime >= 0 && gameTime <= INT_MAX && format == CloudSaveSnapshot::CurrentFormatVersion, "云存档进度无效或格式版本不支持。");
    return {true, int(gameTime), int(format)};
}

// Two are asked for, so that a second one is noticed.
Routine ServiceCloudSaveHandler::ReadSummary(Callback<CloudSaveResult, CloudSaveSummary> completed) {
    const std::string wanted = "userId=" + Digest::EscapeUri(userId) + "&namespaces=" + SaveNamespace + "&progressType=LINEAR";
    Exchange list{.method = "GET", .path = "/v1/sdk/saves?" + wanted + "&start=0&count=2"};
    co_await Api(list);
    if (!list.result.IsSuccess()) {
        completed(list.result, {});
        co_return;
    }
    Require(Has(list.answer, "saves") && list.answer["saves"].is_array(), "saves 不是数组。");
    const Answer& saves = list.answer["saves"];
    // Without a total the length of the list counts. A total of 2 with one record is refused, as
    // is a total of 1 with an empty list: taken for "no save", it would let the next upload create
    // a second one.
    const int64_t count = Has(list.answer, "total") ? Integer(list.answer, "total") : int64_t(saves.size());
    Require(count == int64_t(saves.size()), "云档数量与记录列表不一致，不能按无档处理。");
    Require(count <= 1, "固定命名空间存在多份云档，不能自动选择或覆盖。");
    if (count == 0) {
        // Forgets a record that is gone, so that the next upload asks for a new one.
        saveId.clear();
        completed({Code::NoCloudSave}, {});
        co_return;
    }
    // The record is checked in full before its ID is kept; if it throws, saveId stays as it was.
    const CloudSaveSummary summary = ReadRecord(saves[0]);
    saveId = Text(saves[0], "saveId");
    completed({}, summary);
}

Routine ServiceCloudSaveHandler::Download(Callback<CloudSaveResult, CloudSaveSnapshot> completed) {
    // The ID comes from an earlier ReadSummary or Upload; this routine doesn't look for it.
    if (saveId.empty()) {
        completed({Code::NoCloudSave}, {});
        co_return;
    }
    const std::string wanted = Digest::EscapeUri(saveId) + "?includeDownloadURL=true&userId=" + Digest::EscapeUri(userId);
    Exchange record{.method = "GET", .path = "/v1/sdk/saves/" + wanted};
    co_await Api(record);
    if (!record.result.IsSuccess()) {
        completed(record.result, {});
        co_return;
    }
    const Answer& save = Required(record.answer, "save");
    const CloudSaveSummary summary = ReadRecord(save);
    Require(Text(save, "saveId") == saveId, "下载记录 ID 不匹配。");
    const Answer& file = Required(save, "file");
    Require(Text(file, "status") == "UPLOADED", "云存档文件尚未完成上传。");
    // The file has an address of its own and is fetched without the headers for the service. The
    // limit is 32 << 20 = 33554432 bytes.
    HttpRequest request{.address = Text(file, "fileURL"), .largestAnswer = LargestSave};
    RequireHttps(request.address);
    HttpAnswer answer;
    co_await Send(request, answer);
    // Game time and format come from the record, not from the file, whose text is passed on
    // unread.
    if (answer.Succeeded()) completed({}, {answer.body, summary.GameTime, summary.FormatVersion});
    else completed(Failed("下载云存档失败，HTTP ", answer, true), {});
}

// ---- upload: the right to store a file, the file, and the word that it is the save from now on

Routine ServiceCloudSaveHandler::Upload(CloudSaveSnapshot snapshot, Callback<CloudSaveResult> completed) {
    Require(!snapshot.Json.empty() && snapshot.FormatVersion == CloudSaveSnapshot::CurrentFormatVersion && snapshot.GameTime >= 0,
        "上传快照无效。");
    Json asked{{"userId", userId}};
    // With an ID the permit is for the known save, without one for a new save.
    if (!saveId.empty()) asked["saveId"] = saveId;
    asked["fileUploadRequest"] = {{"format", "json"}, {"originalName", "SaveFile.json"}};
    Exchange permit{.method = "POST", .path = "/v1/sdk/saves/upload-token", .body = asked.dump()};
    co_await Api(permit);
    if (!permit.result.IsSuccess()) {
        completed(permit.result);
        co_return;
    }
    const std::string uploadId = Text(permit.answer, "saveId");
    // For a known save the permit must name the same ID, or the file would go to another record.
    Require(saveId.empty() || saveId == uploadId, "上传凭据的存档 ID 不匹配。");
    const Answer& token = Required(permit.answer, "fileUploadToken");
    const std::string objectId = Text(token, "objectId");
    CloudSaveResult stored;
    co_await UploadObject(token, snapshot.Json, stored);
    // Nothing has been committed at this point, so after a failure here no record has been told to
    // use the new file.
    if (!stored.IsSuccess()) {
        completed(stored);
        co_return;
    }

    Json record{{"userId", userId}, {"saveId", uploadId}, {"name", "游戏存档"}, {"namespace", SaveNamespace}, {"progressType", "LINEAR"}};
    record["properties"] = {{"gameTime", snapshot.GameTime}, {"formatVersion", snapshot.FormatVersion}};
    record["fileUploadRequest"] = {{"clearExisting", false}, {"objectId", objectId}};
    // Only this call names the stored file as the save, so it must come after the file is
    // complete.
    Exchange commit{.method = "POST", .path = "/v1/sdk/saves", .body = record.dump(), .isCommit = true};
    co_await Api(commit);
    if (commit.result.IsSuccess()) {
        const std::string committed = Text(commit.answer, "saveId");
        // Checked only for being there. A commit without a file ID, or with another save ID,
        // throws before saveId is changed.
        Text(commit.answer, "fileId");
        Require(committed == uploadId, "提交确认缺失或存档 ID 不匹配，必须重新校准。");
        saveId = uploadId;
    }
    completed(commit.result);
}

// Puts the bytes into the bucket with the short-lived rights from the permit. It doesn't go
// through Api, so a 401 isn't tried again.
Routine ServiceCloudSaveHandler::UploadObject(const Answer& token, const std::string& bytes, CloudSaveResult& result) {
    std::string folder = Text(token, "objectDir");
    while (folder.starts_with('/')) folder.erase(0, 1);
    while (folder.ends_with('/')) folder.pop_back();
    // With the outer slashes removed, "/a/b/" and "f.json" give "a/b/f.json".
    const std::string key = folder + "/" + Text(token, "objectName");
    const std::string bucketUrl = Text(token, "bucketUrl");
    const WebAddress bucket = RequireHttps(bucketUrl);
    // Only the host is used to build the address below, so a path or query in this one would be
    // lost without notice.
    Require(bucket.path == "/" && bucketUrl.find_first_of("?#") == std::string::npos, "返回的对象存储地址不是桶根地址。");
    const StorageToken right{Text(token, "token"), Text(token, "tmpSecretId"), Text(token, "tmpSecretKey"),
        Integer(token, "startTimeEpoch"), Integer(token, "expiredTimeEpoch")};

    std::string address = "https://" + bucket.host + "/";
    // Escaped byte by byte, so that the slashes between folders stay slashes. The signature below
    // is given the key unescaped.
    for (const char c : key) address += c == '/' ? "/" : Digest::EscapeUri({&c, 1});
    HttpRequest request = CreateRequest("PUT", address, bytes);
    request.headers.emplace_back("x-cos-security-token", right.token);
    // Lets the storage notice when the bytes it received aren't those that were sent.
    request.headers.emplace_back("Content-MD5", Digest::Base64(Digest::Md5(bytes)));
    request.headers.emplace_back("Authorization", ServiceSignature::OfObject(key, bucket.host, right));
    HttpAnswer answer;
    co_await Send(request, answer);
    result = answer.Succeeded() ? CloudSaveResult{} : Failed("上传云存档文件失败，HTTP ", answer);
}

// ---- no service

template <class... Nothing>
static Routine Refuse(Callback<CloudSaveResult, Nothing...> completed) {
    // Further arguments are made empty by default, so that the callbacks of ReadSummary and
    // Download can be answered by the same template.
    completed({Code::NotSupported}, Nothing()...);
    co_return;
}

// These four aren't coroutines themselves: they move the callback into the routine of Refuse and
// return that one.
Routine NoneCloudSaveHandler::Initialize(std::string, Callback<CloudSaveResult> completed) { return Refuse(std::move(completed)); }
Routine NoneCloudSaveHandler::ReadSummary(Callback<CloudSaveResult, CloudSaveSummary> completed) { return Refuse(std::move(completed)); }
Routine NoneCloudSaveHandler::Upload(CloudSaveSnapshot, Callback<CloudSaveResult> completed) { return Refuse(std::move(completed)); }
Routine NoneCloudSaveHandler::Download(Callback<CloudSaveResult, CloudSaveSnapshot> completed) { return Refuse(std::move(completed)); }
