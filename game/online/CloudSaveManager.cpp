/*
 * Keeps the local save and one cloud copy in step through a single handler. Requests pass CanStart
 * or CanSync and become routines that StartOperation hands to RunOperation, one at a time under
 * isBusy. The routines leave their result in outcome, from which RunOperation fills lastResult,
 * tells listeners and answers the caller. Initialize and BindUserId must come first; then the
 * cloud summary is read, which sets isCalibrated and opens the way for Upload and Restore. OnFrame
 * repeats that reading while it is missing, and TryAutomaticUpload decides when to upload unasked.
 */
#include "game/online/CloudSaveManager.h"

#include "engine/base/Guard.h"
#include "engine/time/Time.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/save/GameInfo.h"
#include "game/online/ServiceCloudSaveHandler.h"
#include "game/online/ServiceSettings.h"

COMPONENT_TYPE(CloudSaveManager)

using Code = CloudSaveResultCode;

constexpr int AutoSaveIntervalSeconds = 600, MaximumAutomaticQueryAttempts = 3;
constexpr double QueryRetryDelaySeconds = 30;

template <class... Args>
static void Note(fmt::format_string<Args...> text, Args&&... args) { Log::Info("[云存档] " + fmt::format(text, std::forward<Args>(args)...)); }

static void NoteResult(std::string_view name, const CloudSaveResult& result) {
    Note("{0}，结果={1}{2}{3}。", name, EnumName(result.Code), result.RequiresRecalibration ? "，需要重新校准" : "",
        result.Message.empty() ? "" : "，说明=" + result.Message);
}

static int LocalGameTime() { return DataContral::GameData().GameTime; }

// ---- set up

void CloudSaveManager::OnCreate() {
    if (inst) return Destroy(GetNode());
    inst = this;
    GetNode().SurviveScenes();
    EvtDispatcher::AddListener(Events::OnTimeChange, Bind<&CloudSaveManager::OnTimeChange>(this));
    DataContral::DataLoaded().Add(Bind<&CloudSaveManager::OnDataLoaded>(this));
    DataContral::DataReset().Add(Bind<&CloudSaveManager::OnDataReset>(this));
}

CloudSaveResult CloudSaveManager::Initialize() {
    const bool hasService = Backend == CloudSaveBackend::Service && ServiceSettings::Get().HasSaveService();
    if (hasService) return Initialize(std::make_unique<ServiceCloudSaveHandler>(), AutoSaveIntervalSeconds);
    return Initialize(std::make_unique<NoneCloudSaveHandler>(), AutoSaveIntervalSeconds);
}

// Success here says only that a handler is in place; whether it is supported is left in
// lastResult. A second call fails and keeps the first handler.
CloudSaveResult CloudSaveManager::Initialize(std::unique_ptr<BaseCloudSaveHandler> saveHandler, int intervalSeconds) {
    if (handler) return {Code::Failed, "云存档已经初始化。"};
    if (!saveHandler || intervalSeconds <= 0) return {Code::Failed, "云存档实现或自动间隔无效。"};
    handler = std::move(saveHandler);
    autoSaveInterval = intervalSeconds;
    lastResult = {handler->IsSupported() ? Code::WaitingForIdentity : Code::NotSupported};
    Note("模块初始化完成，状态={0}；此阶段不访问网络。", EnumName(lastResult.Code));
    Announce();
    return {};
}

void CloudSaveManager::BindUserId(const std::string& stableUserId, Callback<CloudSaveResult> completed) {
    const auto refusal = [&]() -> std::optional<Code> {
        if (!handler) return Code::NotInitialized;
        if (!handler->IsSupported()) return Code::NotSupported;
        if (!BaseCloudSaveHandler::IsValidUserId(stableUserId)) return Code::InvalidIdentity;
        // Binding the same id again succeeds without a new query. A different id is refused, and
        // OnDataReset does not clear the bound one either.
        if (!userId.empty()) return userId == stableUserId ? Code::Success : Code::IdentityMismatch;
        if (DataContral::IsSaveBlocked()) return Code::RequiresRestart;
        return {};
    }();
    if (refusal) return Complete(*refusal, completed);
    userId = stableUserId;
    Note("用户身份已绑定，开始查询云摘要。");
    Complete(Code::Success, completed);
    TryAutomaticUpload(false);
}

// ---- how things stand

CloudSaveStatus CloudSaveManager::Status() const {
    CloudSaveStatus status;
    status.IsInitialized = bool(handler);
    status.IsSupported = handler && handler->IsSupported();
    status.IsBusy = isBusy;
    status.UserId = userId;
    status.IsCalibrated = isCalibrated;
    status.IsAutomaticSyncPaused = isAutomaticSyncPaused;
    status.HasCloudSave = hasCloudSave;
    status.CloudGameTime = cloudGameTime;
    status.IsRollbackProtected = isRollbackProtected;
    status.RequiresRestart = DataContral::IsSaveBlocked();
    status.LastResult = lastResult;
    return status;
}

void CloudSaveManager::Announce() { if (!StatusChanged.IsEmpty()) StatusChanged(Status()); }

// Answers at once, for requests that never become an operation. A running one is untouched: a
// refusal with Busy shows in lastResult only until that operation ends.
void CloudSaveManager::Complete(Code code, const Callback<CloudSaveResult>& completed) {
    lastResult = {code};
    Note("即时处理结果={0}。", EnumName(code));
    Announce();
    Guarded("CloudSaveManager", [&] { completed({code}); });
}

// True once per pause: the flag is flipped only while paused, and OnAutomaticQuery clears it when
// a pause begins.
bool CloudSaveManager::TryConsumeAutomaticPauseNotice() { return isAutomaticSyncPaused && !std::exchange(automaticPauseNoticeShown, true); }

void CloudSaveManager::OnDataLoaded() {
    // Rollback can be judged only with both the summary and the local data. Either may arrive
    // last, so ReadCloud makes the same call.
    DetectRollback();
    TryAutomaticUpload(false);
}

// Leaves userId and the automatic pause alone, so OnFrame can query again for the same player
// unless syncing is paused.
void CloudSaveManager::ResetCloudContext() {
    hasCloudSave = isCalibrated = handlerReady = isRollbackProtected = allowLocalCatchUp = hasAutomaticScheduleStarted = false;
    cloudGameTime = CloudSaveSummary::NoGameTime;
    elapsedSeconds = 0;
    if (handler) handler->ResetSession();
}

// What runs stops at its next step.
void CloudSaveManager::OnDataReset() {
    resetRevision++;
    Note("本地数据已重置，使正在执行的云操作失效并清除云会话状态。");
    ResetCloudContext();
    lastResult = {Code::Cancelled, "清档已使原云存档上下文失效。"};
    Announce();
}

// ---- operations

bool CloudSaveManager::CanStart(const Callback<CloudSaveResult>& completed) {
    // The first reason that applies wins, and it is sent to the caller here, so after false the
    // calling method just returns.
    const auto refusal = [this]() -> std::optional<Code> {
        if (!handler) return Code::NotInitialized;
        if (!handler->IsSupported()) return Code::NotSupported;
        if (DataContral::IsSaveBlocked()) return Code::RequiresRestart;
        if (userId.empty()) return Code::WaitingForIdentity;
        if (isBusy) return Code::Busy;
        return {};
    }();
    if (refusal) Complete(*refusal, completed);
    return !refusal;
}

bool CloudSaveManager::CanSync(const Callback<CloudSaveResult>& completed) {
    if (!CanStart(completed)) return false;
    // The pause blocks uploads and restores that were asked for as well; RefreshSummary and
    // AdoptLocalProgress pass only CanStart.
    const bool isReady = isCalibrated && !isAutomaticSyncPaused;
    if (isReady && DataContral::IsDataLoaded()) return true;
    Complete(isReady ? Code::LocalDataNotReady : Code::Failed, completed);
    return false;
}

void CloudSaveManager::StartOperation(const char* name, Routine operation, Callback<CloudSaveResult> completed) {
    Note("开始云操作：{0}。", name);
    isBusy = true;
    // An old outcome would otherwise pass for the result of an operation that ends without one.
    outcome.reset();
    Announce();
    StartRoutine(RunOperation(name, std::move(operation), std::move(completed)));
}

// Steps the operation by hand, once a frame, so that a reset is noticed between steps and a
// std::exception becomes a Failed result that demands recalibration.
Routine CloudSaveManager::RunOperation(const char* name, Routine operation, Callback<CloudSaveResult> completed) {
    const int revision = resetRevision;
    try {
        while (revision == resetRevision && operation.Step()) co_await NextFrame();
    } catch (const std::exception& error) {
        Note("云操作异常：{0}。", error.what());
        outcome = {Code::Failed, error.what(), true};
    }
    operation = {};                                      // a request that is still under way ends with it
    // Cleared before anyone is told, since a callback may start the next operation, as
    // OnAutomaticQuery does.
    isBusy = false;
    // A reset beats whatever the operation achieved. The context is cleared again because the step
    // that was running may have written cloud state after the reset.
    if (revision != resetRevision) {
        ResetCloudContext();
        outcome = {Code::Cancelled, "清档已取消原云存档操作。"};
    }
    const CloudSaveResult result = outcome.value_or(CloudSaveResult{Code::Failed, "云操作结束但没有返回结果。"});
    if (result.RequiresRecalibration) isCalibrated = false;
    lastResult = result;
    NoteResult(fmt::format("云操作结束：{0}", name), result);
    Announce();
    Guarded("CloudSaveManager", [&] { completed(result); });
}

Routine CloudSaveManager::EnsureHandler() {
    // Success is set first, so callers can read outcome even when the handler was ready already.
    End({});
    if (handlerReady) co_return;
    std::optional<CloudSaveResult> result;
    // Writes into this routine's own frame and keeps the first answer; a later one is ignored.
    const Callback<CloudSaveResult> take = [&](CloudSaveResult given) { if (!result) result = std::move(given); };
    co_await handler->Initialize(userId, take);
    End(result.value_or(CloudSaveResult{Code::Failed, "Handler 初始化未返回结果。"}));
    handlerReady = outcome->IsSuccess();
}

// What the cloud has at this moment: another device may have played on.
Routine CloudSaveManager::ReadCloud() {
    co_await EnsureHandler();
    if (!outcome->IsSuccess()) co_return;
    std::optional<CloudSaveResult> result;
    CloudSaveSummary summary;
    const Callback<CloudSaveResult, CloudSaveSummary> take = [&](CloudSaveResult given, CloudSaveSummary read) {
        if (result) return;
        result = std::move(given);
        summary = read;
    };
    co_await handler->ReadSummary(take);
    if (!result) throw InvalidOperation("Handler 未返回云摘要结果。");
    End(*result);
    // NoCloudSave goes on: knowing that there is no copy is a calibration too.
    if (!result->IsSuccess() && result->Code != Code::NoCloudSave) co_return;
    // Code, existence and time must agree: a copy with time -1, or NoCloudSave with time 0, is
    // thrown out.
    const bool isRight = summary.Exists == result->IsSuccess() && summary.Exists == (summary.GameTime >= 0)
        && summary.FormatVersion == CloudSaveSnapshot::CurrentFormatVersion;
    if (!isRight) throw InvalidOperation("云摘要缺失或格式无效。");
    hasCloudSave = summary.Exists;
    cloudGameTime = summary.GameTime;
    isCalibrated = true;
    // Only failures in a row count towards the pause.
    automaticQueryAttempts = 0;
    nextAutomaticQueryTime = 0;
    if (hasCloudSave) Note("云摘要校准完成，云端时长={0}秒。", cloudGameTime);
    else Note("云摘要校准完成，确认无云档。");
    DetectRollback();
}

Routine CloudSaveManager::RefreshRoutine() {
    // Dropped first, so a failed read leaves the manager uncalibrated. UploadRoutine calls
    // ReadCloud directly and keeps the old calibration unless the result demands a new one.
    isCalibrated = false;
    co_await ReadCloud();
}

void CloudSaveManager::RefreshSummary(Callback<CloudSaveResult> completed) {
    if (CanStart(completed)) StartOperation("RefreshRoutine", RefreshRoutine(), completed);
}

// ---- upload

void CloudSaveManager::StartCountdown() {
    elapsedSeconds = 0;
    hasAutomaticScheduleStarted = true;
}

void CloudSaveManager::Upload(Callback<CloudSaveResult> completed, bool overwriteOlderProgress) {
    if (!CanSync(completed)) return;
    if (LocalGameTime() <= MinimumUploadGameTimeSeconds) return Complete(Code::BelowMinimumPlayTime, completed);
    // Restarts the interval before the outcome is known, so after a refusal such as SameProgress
    // the next automatic attempt waits a full interval.
    StartCountdown();
    if (overwriteOlderProgress) Note("玩家已确认以本地较旧进度覆盖云存档，本次上传允许绕过回退保护。");
    StartOperation("UploadRoutine", UploadRoutine(overwriteOlderProgress), completed);
}

Routine CloudSaveManager::UploadRoutine(bool overwriteOlderProgress) {
    // The cloud time that the consent to overwrite refers to. Agreed at 5000 with 4000 played, but
    // 5600 found now: the consent lapses and the upload is refused.
    const int agreed = cloudGameTime;
    co_await ReadCloud();
    if (!outcome->IsSuccess() && outcome->Code != Code::NoCloudSave) co_return;
    if (cloudGameTime > agreed) overwriteOlderProgress = false;              // not the copy that the player was asked about
    DetectRollback();
    if (isRollbackProtected && !overwriteOlderProgress) co_return End({Code::RollbackProtected});

    const CloudSaveSnapshot snapshot = DataContral::ExportCloudSnapshot();
    if (hasCloudSave) Note("比较上传进度：本地={0}秒，云端={1}秒。", snapshot.GameTime, cloudGameTime);
    else Note("检查首次建档：本地={0}秒，无云档。", snapshot.GameTime);
    // The checks use the snapshot's own time, as play may have gone on while the cloud was read.
    if (snapshot.GameTime <= MinimumUploadGameTimeSeconds) co_return End({Code::BelowMinimumPlayTime});
    // Equal times are refused even with consent to overwrite.
    if (hasCloudSave && snapshot.GameTime == cloudGameTime) co_return End({Code::SameProgress});
    // Covers the time after AdoptLocalProgress, when the guard stays down: 4000 against 5000 still
    // does not upload.
    if (hasCloudSave && snapshot.GameTime < cloudGameTime && !overwriteOlderProgress) co_return End({Code::LocalProgressBehind});

    Note("开始上传快照，快照时长={0}秒。", snapshot.GameTime);
    std::optional<CloudSaveResult> result;
    const Callback<CloudSaveResult> take = [&](CloudSaveResult given) { if (!result) result = std::move(given); };
    co_await handler->Upload(snapshot, take);
    if (!result) throw InvalidOperation("Handler 未返回上传结果。");
    if (result->IsSuccess()) {
        hasCloudSave = true;
        cloudGameTime = snapshot.GameTime;
        allowLocalCatchUp = false;
        if (overwriteOlderProgress) isRollbackProtected = false;
        DetectRollback();
    }
    End(*result);
}

// ---- restore

void CloudSaveManager::Restore(Callback<CloudSaveResult> completed) {
    if (CanSync(completed)) StartOperation("RestoreRoutine", RestoreRoutine(), completed);
}

Routine CloudSaveManager::RestoreRoutine() {
    co_await RefreshRoutine();
    // NoCloudSave is no success either, so without a copy nothing local is touched.
    if (!outcome->IsSuccess()) co_return;
    std::optional<CloudSaveResult> result;
    CloudSaveSnapshot snapshot;
    const Callback<CloudSaveResult, CloudSaveSnapshot> take = [&](CloudSaveResult given, CloudSaveSnapshot read) {
        if (result) return;
        result = std::move(given);
        snapshot = std::move(read);
    };
    co_await handler->Download(take);
    if (!result) throw InvalidOperation("Handler 未返回下载结果。");
    if (!result->IsSuccess()) co_return End(*result);
    if (snapshot.Json.empty()) throw InvalidOperation("下载的云存档为空。");
    DataContral::RestoreCloudSnapshot(snapshot);
    Note("云存档已写入本地，恢复时长={0}秒，需要重启游戏。", snapshot.GameTime);
    hasCloudSave = true;
    cloudGameTime = snapshot.GameTime;
    isRollbackProtected = allowLocalCatchUp = false;
    // A restore that worked answers RequiresRestart, so IsSuccess is false for it and callers must
    // test the code.
    End({Code::RequiresRestart, "本地存档已替换，必须重启游戏。"});
}

// ---- the guard against older states

// Once raised it stays, also when the player has caught up: only his word, a restore or a reset takes it away.
void CloudSaveManager::DetectRollback() {
    if (isRollbackProtected || allowLocalCatchUp || !hasCloudSave || !DataContral::IsDataLoaded() || DataContral::IsSaveBlocked()) return;
    // Equal times are no rollback; 3000 against 5000 is.
    if (LocalGameTime() >= cloudGameTime) return;
    isRollbackProtected = true;
    Note("已启用回退保护：本地={0}秒，云端={1}秒。", LocalGameTime(), cloudGameTime);
    Announce();
}

void CloudSaveManager::AdoptLocalProgress(Callback<CloudSaveResult> completed) {
    if (!CanStart(completed)) return;
    if (!DataContral::IsDataLoaded()) return Complete(Code::LocalDataNotReady, completed);
    StartOperation("AdoptRoutine", AdoptRoutine(), completed);
}

Routine CloudSaveManager::AdoptRoutine() {
    if (!isCalibrated) co_await RefreshRoutine();
    if (!isCalibrated) co_return;
    // Set after the refresh, whose DetectRollback may have raised the guard a moment ago.
    isRollbackProtected = false;
    allowLocalCatchUp = true;
    Note("已解除回退保护，允许本地进度追赶；仍须超过云端时长才可覆盖。");
    End({});
}

// ---- by itself

void CloudSaveManager::OnFrame() {
    if (!isCalibrated && handler && handler->IsSupported() && !userId.empty() && !DataContral::IsSaveBlocked()) QueryAutomatically();
}

void CloudSaveManager::QueryAutomatically() {
    if (isBusy || isAutomaticSyncPaused || Time::RealNow() < nextAutomaticQueryTime) return;
    automaticQueryAttempts++;
    Note("开始自动查询云摘要，第{0}/{1}次。", automaticQueryAttempts, MaximumAutomaticQueryAttempts);
    StartOperation("RefreshRoutine", RefreshRoutine(), Bind<&CloudSaveManager::OnAutomaticQuery>(this));
}

void CloudSaveManager::OnAutomaticQuery(const CloudSaveResult& result) {
    // After a reset there is nothing to schedule or pause here; OnFrame asks again.
    if (result.Code == Code::Cancelled) return;
    if (isCalibrated) return TryAutomaticUpload(false);
    if (automaticQueryAttempts < MaximumAutomaticQueryAttempts) {
        // With a maximum of 3, the first two failures each wait 30 seconds and the third pauses
        // syncing.
        nextAutomaticQueryTime = Time::RealNow() + QueryRetryDelaySeconds;
        return Note("自动校准失败，{0}个真实秒后重试。", QueryRetryDelaySeconds);
    }
    isAutomaticSyncPaused = true;
    automaticPauseNoticeShown = false;
    Note("自动查询连续失败{0}次，停止自动查询和上传；最终结果={1}，说明={2}。", MaximumAutomaticQueryAttempts, EnumName(result.Code), result.Message);
    Announce();
}

std::string CloudSaveManager::ReasonToWait() const {
    if (!handler) return "模块未初始化";
    if (!handler->IsSupported()) return "当前实现不支持云存档";
    if (userId.empty()) return "等待用户身份";
    if (DataContral::IsSaveBlocked()) return "本地保存已阻止，需要重启";
    return isAutomaticSyncPaused ? "查询重试已耗尽，自动同步已暂停" : "";
}

// With counting once every second of play.
void CloudSaveManager::TryAutomaticUpload(bool advanceTimer) {
    const auto wait = [this](const std::string& reason) {
        // Logs a reason only when it changes, since this is asked again every second.
        if (std::exchange(lastAutomaticWaitReason, reason) != reason) Note("自动上传暂不执行：{0}。", reason);
    };
    if (const std::string reason = ReasonToWait(); !reason.empty()) return wait(reason);
    if (!isCalibrated) return QueryAutomatically();
    if (!DataContral::IsDataLoaded()) return wait("等待本地数据加载");
    DetectRollback();
    if (isRollbackProtected) return wait("处于回退保护中");
    // A copy past the minimum gets one full interval before the first automatic upload. Otherwise
    // the first upload goes out as soon as the local time exceeds the minimum.
    if (!hasAutomaticScheduleStarted && hasCloudSave && cloudGameTime > MinimumUploadGameTimeSeconds) {
        Note("成熟云档校准通过，等待{0}个游戏秒后首次自动上传。", autoSaveInterval);
        return StartCountdown();
    }
    if (LocalGameTime() <= MinimumUploadGameTimeSeconds) return wait(fmt::format("累计游戏时长必须严格大于{0}秒", MinimumUploadGameTimeSeconds));
    // Counts even while an operation runs and stops at the interval, so a due upload waits for
    // that operation to end. With an interval of 600, the 600th counted call makes it due.
    if (advanceTimer && hasAutomaticScheduleStarted && elapsedSeconds < autoSaveInterval) elapsedSeconds++;
    if (isBusy) return wait("已有云操作正在执行");
    if (hasAutomaticScheduleStarted && elapsedSeconds < autoSaveInterval) return wait("等待自动上传间隔");
    // Forgotten so that the next wait is logged even for the same reason.
    lastAutomaticWaitReason.clear();
    Note("到达自动上传节点，比较进度后决定是否上传。");
    Upload({});
}
