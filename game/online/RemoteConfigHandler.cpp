/*
 * Fetches the redeem codes over HTTP and keeps them once they have been read. Init creates the
 * single component and sends the first request; LoadRedeemConfig sends another only while there
 * are no codes and no request runs. Load waits for the text, has it checked and then answers,
 * whether or not that worked.
 */
#include "game/online/RemoteConfigHandler.h"

#include "engine/net/Digest.h"
#include "engine/net/Http.h"
#include "game/online/ServiceSettings.h"

COMPONENT_TYPE(RemoteConfigHandler)

constexpr const char* RedeemCodeKey = "KVT_RedeemCode";

void RemoteConfigHandler::Init() {
    if (inst) return;
    inst = Node::Create("RemoteConfigHandler").Add<RemoteConfigHandler>();
    inst->GetNode().SurviveScenes();
    inst->LoadRedeemConfig({});
}

void RemoteConfigHandler::LoadRedeemConfig(Callback<bool> completed) {
    if (config || isLoading || ServiceSettings::Get().ConfigEndpoint.empty()) return completed(config.has_value());
    isLoading = true;
    StartRoutine(Load(std::move(completed)));
}

Routine RemoteConfigHandler::Load(Callback<bool> completed) {
    std::optional<std::string> document;
    co_await RequestConfig(RedeemCodeKey, document);
    try {
        if (document) {
            // Read throws before the assignment, so a refused document leaves the config empty and
            // a later call can try again.
            config = RedeemCodeConfig::Read(*document);
            Log::Info(fmt::format("兑换码配置获取成功（Key: {0}，共 {1} 条）。", RedeemCodeKey, config->codes.size()));
        }
    } catch (const std::exception& error) {
        Log::Error(std::string("兑换码配置解析或校验失败：") + error.what());
    }
    // Cleared before the answer, so that the callback itself can start a new request.
    isLoading = false;
    completed(config.has_value());
}

Routine RemoteConfigHandler::RequestConfig(std::string key, std::optional<std::string>& document) {
    const auto call = Http::Send({.address = ServiceSettings::Get().ConfigEndpoint + "/api/public/config/" + Digest::EscapeUri(key)});
    co_await Until([&] { return call->IsDone(); });
    const HttpAnswer& answer = call->Answer();
    if (answer.Succeeded()) document = answer.body;
    else Log::Error(fmt::format("远程配置获取失败（{0}，HTTP {1}）：{2}", key, answer.status, answer.error));
}
