// The words that everything around the cloud copy shares, and what a service for it must be able to do.
#pragma once

#include "engine/base/Describe.h"
#include "engine/object/Callback.h"
#include "engine/time/Routine.h"
#include "game/online/CloudSaveSnapshot.h"

enum class CloudSaveResultCode : int {
    Success,
    NoCloudSave,                                         // an answer, though no success
    SameProgress, LocalProgressBehind, RollbackProtected,                    // refused uploads
    WaitingForIdentity, Busy,
    RequiresRestart,                                     // the local save was replaced
    NotSupported, NotInitialized, LocalDataNotReady, InvalidIdentity, IdentityMismatch,
    Failed,                                              // the message says why
    BelowMinimumPlayTime,
    Cancelled                                            // the local data was reset meanwhile
};
DESCRIBE_ENUM(CloudSaveResultCode, Success, NoCloudSave, SameProgress, LocalProgressBehind, RollbackProtected,
    WaitingForIdentity, Busy, RequiresRestart, NotSupported, NotInitialized, LocalDataNotReady, InvalidIdentity, IdentityMismatch,
    Failed, BelowMinimumPlayTime, Cancelled)

struct CloudSaveResult {
    CloudSaveResultCode Code = CloudSaveResultCode::Success;
    std::string Message;                                 // for the log
    bool RequiresRecalibration = false;                  // what the cloud holds must be read again first

    bool IsSuccess() const { return Code == CloudSaveResultCode::Success; }
};

// What the cloud has of this player.
struct CloudSaveSummary {
    static constexpr int NoGameTime = -1;

    bool Exists = false;
    int GameTime = NoGameTime;                           // seconds played
    int FormatVersion = CloudSaveSnapshot::CurrentFormatVersion;

    CloudSaveSummary() = default;
    CloudSaveSummary(bool exists, int gameTime, int formatVersion)
        : Exists(exists), GameTime(exists ? gameTime : NoGameTime), FormatVersion(formatVersion) {}
};

// How things stand, for the settings.
struct CloudSaveStatus {
    bool IsInitialized = false, IsSupported = false, IsBusy = false;
    std::string UserId;                                  // empty = none yet
    bool IsCalibrated = false;                           // the summary was read
    bool IsAutomaticSyncPaused = false;                  // for this run, after too many failures
    bool HasCloudSave = false;
    int CloudGameTime = CloudSaveSummary::NoGameTime;
    bool IsRollbackProtected = false, RequiresRestart = false;
    CloudSaveResult LastResult;
};

enum class CloudSaveBackend : int { None, Service };

// Each routine answers exactly once, at its end at the latest.
class BaseCloudSaveHandler : public Object {
public:
    virtual bool IsSupported() const = 0;
    virtual void ResetSession() = 0;                     // forgets player, token and record
    virtual Routine Initialize(std::string userId, Callback<CloudSaveResult> completed) = 0;           // without the network
    virtual Routine ReadSummary(Callback<CloudSaveResult, CloudSaveSummary> completed) = 0;            // Success or NoCloudSave
    virtual Routine Upload(CloudSaveSnapshot snapshot, Callback<CloudSaveResult> completed) = 0;
    virtual Routine Download(Callback<CloudSaveResult, CloudSaveSnapshot> completed) = 0;

    // Not empty, and no blank or control character of any alphabet in it.
    static bool IsValidUserId(std::string_view userId);
};
