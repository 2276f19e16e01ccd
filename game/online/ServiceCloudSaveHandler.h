// The copy of the save at the publisher's service: one file for each player. It logs in by itself when it has to.
//
// What can't be reached is reported as failed; an answer that isn't as agreed raises InvalidOperation.
#pragma once

#include "game/online/CloudSave.h"

#include <nlohmann/json_fwd.hpp>

struct HttpAnswer;
struct HttpRequest;

class ServiceCloudSaveHandler : public BaseCloudSaveHandler {
public:
    bool IsSupported() const override { return true; }
    void ResetSession() override;
    Routine Initialize(std::string userId, Callback<CloudSaveResult> completed) override;
    Routine ReadSummary(Callback<CloudSaveResult, CloudSaveSummary> completed) override;
    Routine Upload(CloudSaveSnapshot snapshot, Callback<CloudSaveResult> completed) override;
    Routine Download(Callback<CloudSaveResult, CloudSaveSnapshot> completed) override;

private:
    // A call of the service and its answer. `body` is empty for a GET.
    struct Exchange;
    Routine Api(Exchange& exchange);
    Routine Login(CloudSaveResult& result);
    Routine UploadObject(const nlohmann::json& token, const std::string& bytes, CloudSaveResult& result);
    CloudSaveSummary ReadRecord(const nlohmann::json& record) const;

    std::string userId, accessToken, saveId;             // of this player; empty: not known yet
};

// Where there is no service.
class NoneCloudSaveHandler : public BaseCloudSaveHandler {
public:
    bool IsSupported() const override { return false; }
    void ResetSession() override {}
    Routine Initialize(std::string userId, Callback<CloudSaveResult> completed) override;
    Routine ReadSummary(Callback<CloudSaveResult, CloudSaveSummary> completed) override;
    Routine Upload(CloudSaveSnapshot snapshot, Callback<CloudSaveResult> completed) override;
    Routine Download(Callback<CloudSaveResult, CloudSaveSnapshot> completed) override;
};
