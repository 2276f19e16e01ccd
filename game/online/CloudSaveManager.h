// Keeps one copy of the save at the publisher's service, by itself every ten minutes of play, and brings it back when asked.
//
// An older state never replaces a newer one unless the player says so. Whatever fails, the game goes on: who wants to know looks
// at Status() and LastResult. One operation runs at a time; each `completed` hears exactly once.
#pragma once

#include "engine/object/Component.h"
#include "game/online/CloudSave.h"

class CloudSaveManager : public Component {
    COMPONENT(CloudSaveManager, Component)
public:
    static CloudSaveManager* Inst() { return inst.Get(); }
    static inline CloudSaveBackend Backend = CloudSaveBackend::Service;      // without settings for it: none

    CloudSaveStatus Status() const;
    Listeners<const CloudSaveStatus&> StatusChanged{"CloudSaveManager.StatusChanged"};

    CloudSaveResult Initialize();                        // without the network
    CloudSaveResult Initialize(std::unique_ptr<BaseCloudSaveHandler> saveHandler, int intervalSeconds);
    void BindUserId(const std::string& stableUserId, Callback<CloudSaveResult> completed);

    // `overwriteOlderProgress`: the player has agreed that the copy, as far as it is known, is replaced by less.
    void Upload(Callback<CloudSaveResult> completed, bool overwriteOlderProgress = false);
    void Restore(Callback<CloudSaveResult> completed);   // ends with RequiresRestart when the copy has taken the save's place
    void RefreshSummary(Callback<CloudSaveResult> completed);
    void AdoptLocalProgress(Callback<CloudSaveResult> completed);            // the copy may be caught up with, and replaced from then on
    bool TryConsumeAutomaticPauseNotice();               // true once after the service couldn't be reached again and again

    static constexpr int MinimumUploadGameTimeSeconds = 900;                 // what isn't worth a copy

    void OnCreate() override;
    void OnFrame() override;

private:
    void OnTimeChange() { TryAutomaticUpload(true); }
    void OnDataLoaded();
    void OnDataReset();
    void Complete(CloudSaveResultCode code, const Callback<CloudSaveResult>& completed);
    void Announce();

    bool CanStart(const Callback<CloudSaveResult>& completed);
    bool CanSync(const Callback<CloudSaveResult>& completed);
    void StartOperation(const char* name, Routine operation, Callback<CloudSaveResult> completed);
    Routine RunOperation(const char* name, Routine operation, Callback<CloudSaveResult> completed);
    // These leave their result in `outcome`.
    Routine EnsureHandler();
    Routine ReadCloud();
    Routine RefreshRoutine();
    Routine UploadRoutine(bool overwriteOlderProgress);
    Routine RestoreRoutine();
    Routine AdoptRoutine();
    void End(CloudSaveResult result) { outcome = std::move(result); }

    void ResetCloudContext();
    void DetectRollback();
    void QueryAutomatically();
    void OnAutomaticQuery(const CloudSaveResult& result);
    void TryAutomaticUpload(bool advanceTimer);
    std::string ReasonToWait() const;
    void StartCountdown();

    static inline Ref<CloudSaveManager> inst;
    std::unique_ptr<BaseCloudSaveHandler> handler;
    std::string userId;
    int cloudGameTime = CloudSaveSummary::NoGameTime;
    bool hasCloudSave = false, isRollbackProtected = false, allowLocalCatchUp = false;
    int autoSaveInterval = 0, elapsedSeconds = 0;        // game seconds
    bool isBusy = false, isCalibrated = false, handlerReady = false;
    bool hasAutomaticScheduleStarted = false;
    int automaticQueryAttempts = 0;
    double nextAutomaticQueryTime = 0;                   // real seconds since the start
    bool isAutomaticSyncPaused = false, automaticPauseNoticeShown = false;
    int resetRevision = 0;                               // operations that began before a reset are cancelled
    CloudSaveResult lastResult;
    std::optional<CloudSaveResult> outcome;              // of the operation that runs
    std::string lastAutomaticWaitReason;
};
