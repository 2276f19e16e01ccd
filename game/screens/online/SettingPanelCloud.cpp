// The settings' part about the copy of the save.
#include "engine/device/Device.h"
#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/save/GameInfo.h"
#include "game/online/CloudSaveManager.h"
#include "game/screens/online/ConfirmPanel.h"
#include "game/screens/online/SettingPanel.h"
#include "game/screens/online/WaitPanel.h"
#include "game/ui/UIRoot.h"

using Code = CloudSaveResultCode;

// In real seconds. When they are over only the wait panel closes: the operation itself goes on,
// and its result is still handled by OnCloudResult.
constexpr double CloudWaitTimeoutSeconds = 60;

// Without a manager a default status stands in, so the callers can read its fields without asking
// whether there is one.
static CloudSaveStatus StatusNow() { return CloudSaveManager::Inst() ? CloudSaveManager::Inst()->Status() : CloudSaveStatus{}; }
static bool CanSync(const CloudSaveStatus& status) { return status.IsCalibrated && !status.IsAutomaticSyncPaused; }
// Gives 0 until the save is loaded. Where 0 would pass for a real time, as in ShowCloudResult,
// IsDataLoaded has to be asked as well.
static int SecondsPlayed() { return DataContral::IsDataLoaded() ? DataContral::GameData().GameTime : 0; }

void SettingPanel::InitCloud() {
    At<Button>("Root/ID/IDCopy").onClick.Add(Bind<&SettingPanel::IDCopy>(this));
    At<Button>("Root/SaveYunData").onClick.Add(Bind<&SettingPanel::SaveYunData>(this));
    At<Button>("Root/LoadYunData").onClick.Add(Bind<&SettingPanel::LoadYunData>(this));
    CloudSaveManager* const cloud = CloudSaveManager::Inst();
    if (cloud) cloud->StatusChanged.Add(Bind<&SettingPanel::ShowCloudStatus>(this));
    // The event tells only of later changes, so what holds now is shown once by hand.
    ShowCloudStatus(StatusNow());
    // The restart notice goes first. The pause notice is consumed only when the save is not
    // blocked, so it isn't used up behind the other one.
    if (DataContral::IsSaveBlocked()) UIRoot::Add<WaitPanel>().ShowRestartRequired("本次运行已停止保存，请完全关闭并重新启动游戏。");
    else if (cloud && cloud->TryConsumeAutomaticPauseNotice()) Tell("云存档连接失败，自动同步已暂停，本地进度正常保存，请重新启动游戏后重试。");
}

void SettingPanel::ShowCloudStatus(const CloudSaveStatus& status) {
    if (!isOpen) return;
    // A known ID is shown and can be copied whatever the rest of the status says; support only
    // chooses between the two texts for a missing ID.
    const bool isSupported = status.IsInitialized && status.IsSupported, isKnown = !status.UserId.empty();
    At<Label>("Root/ID").SetText(isKnown ? "ID：" + status.UserId : isSupported ? "ID：获取中" : "云存档暂不可用");
    At<Button>("Root/ID/IDCopy").GetNode().SetActive(isKnown);
    // One flag for both buttons: an operation that is running, a pause or a pending restart locks
    // upload and restore alike.
    const bool isReady = isKnown && isSupported && CanSync(status) && !status.IsBusy && !status.RequiresRestart;
    for (const char* const each : {"Root/SaveYunData", "Root/LoadYunData"}) At<Button>(each).SetInteractable(isReady);
    GetNode().Get("Root/Paused").SetActive(status.IsAutomaticSyncPaused);
}

void SettingPanel::IDCopy() {
    const std::string id = StatusNow().UserId;
    if (!id.empty()) Device::SetClipboard(id);
    Tell(id.empty() ? "用户 ID 尚未就绪" : "用户 ID 已复制");
}

// ---- up and down

void SettingPanel::SaveYunData() {
    // Returns without a word: the buttons are already locked in this state, and Root/Paused shows
    // a pause.
    if (!CanSync(StatusNow())) return;
    if (!DataContral::IsDataLoaded()) return Tell(GetCloudResultMessage(Code::LocalDataNotReady));
    // Exactly the minimum is still too short; the first time that may be uploaded is one second
    // more.
    if (DataContral::GameData().GameTime <= CloudSaveManager::MinimumUploadGameTimeSeconds)
        return Tell(GetCloudResultMessage(Code::BelowMinimumPlayTime));
    Ask("是否上传当前进度到云端？当前进度低于云端时，需要再次确认覆盖。", CloudStep::Upload);
}

void SettingPanel::LoadYunData() {
    const CloudSaveStatus status = StatusNow();
    if (!CanSync(status)) return;
    const int played = SecondsPlayed();
    std::string question = "是否读取云存档？读取成功后将替换本地存档，必须重启游戏；当前尚未上传的进度可能丢失。";
    // Only a cloud copy that is really behind gets the sharper question. With 7200 seconds played
    // and 3600 in the cloud both numbers are named; with 7200 in both, the general question stays.
    if (status.HasCloudSave && status.CloudGameTime < played)
        question = fmt::format("本地累计游玩时长为{0}秒，高于云存档的{1}秒。\n读取后必须重启游戏，本地较新进度将被替换，并另外保留。是否仍要读取？",
            played, status.CloudGameTime);
    Ask(question, CloudStep::Restore);
}

void SettingPanel::Ask(const std::string& question, CloudStep step) {
    // `this` in front of the lambda makes the panel the owner of the callback, unlike the one in
    // Run that has to outlive it.
    UIRoot::Add<ConfirmPanel>().ShowConfirmation(question, {this, [this, step] { Run(step); }});
}

void SettingPanel::Run(CloudStep step) {
    CloudSaveManager* const cloud = CloudSaveManager::Inst();
    // Asked again here, because the question may have stood open for long: the settings may be
    // closed or the sync paused by now.
    if (!isOpen || !cloud || !CanSync(cloud->Status())) return;
    const bool restores = step == CloudStep::Restore;
    const char* const message = restores ? "正在读取云存档，请稍候……" : "正在上传云存档，请稍候……";
    const auto onTimeout = [this] { if (isOpen) Tell("等待超时，请稍后查看云存档操作结果"); };
    // The wait begins before the operation, so its number and its panel exist even if the manager
    // answers at once.
    const int wait = UIRoot::Add<WaitPanel>().ShowWaiting(message, CloudWaitTimeoutSeconds, {this, onTimeout});
    // Without an owner: that the game must be started again is said even when the settings are closed by then.
    const Callback<CloudSaveResult> completed = [panel = Ref<SettingPanel>(this), wait, step](const CloudSaveResult& result) {
        OnCloudResult(panel, wait, result, step);
    };
    if (restores) cloud->Restore(completed);
    else cloud->Upload(completed, step == CloudStep::Overwrite);
}

// The order matters. Both cases that need a restart return before EndWaiting and don't ask for the
// panel, so the notice appears even over closed settings. Only an ordinary result ends the wait
// and is then told by the settings, if they are still open.
void SettingPanel::OnCloudResult(const Ref<SettingPanel>& panel, int wait, const CloudSaveResult& result, CloudStep step) {
    if (result.Code == Code::Failed) Log::Error("云存档操作失败：" + result.Message);
    if (result.Code == Code::RequiresRestart)
        return UIRoot::Add<WaitPanel>().ShowRestartRequired("云存档已恢复，请完全关闭并重新启动游戏。");
    if (DataContral::IsSaveBlocked())
        return UIRoot::Add<WaitPanel>().ShowRestartRequired("云存档恢复写入异常，本次运行已停止保存。请完全关闭并重新启动游戏。");
    WaitPanel::EndWaiting(wait);
    if (panel && panel->isOpen) panel->ShowCloudResult(result, step);
}

// Less may replace more when the player wants it. He is asked for each copy, also when another device has just left a newer one.
void SettingPanel::ShowCloudResult(const CloudSaveResult& result, CloudStep step) {
    // Read anew rather than kept from before the upload, since the cloud copy may have changed in
    // the meantime.
    const CloudSaveStatus status = StatusNow();
    const bool isBehind = result.Code == Code::LocalProgressBehind || result.Code == Code::RollbackProtected;
    const int played = SecondsPlayed();
    // The question to overwrite comes only when an upload was refused as behind and the numbers
    // bear that out. With 3000 seconds played against 5000 in the cloud it is asked; with 5000
    // against 5000, or after a restore, the plain message is told.
    if (step == CloudStep::Restore || !isBehind || !DataContral::IsDataLoaded() || !status.HasCloudSave || played >= status.CloudGameTime)
        return Tell(GetCloudResultMessage(result.Code));
    Ask(fmt::format("本地累计游玩时长为{0}秒，低于云存档的{1}秒。\n继续上传会用当前较旧进度覆盖云存档，云端较新进度将被替换。是否仍要上传？", played, status.CloudGameTime),
        CloudStep::Overwrite);
}

std::string SettingPanel::GetCloudResultMessage(Code code) {
    static const std::map<Code, const char*> texts{
        {Code::Success, "云存档上传成功"},
        {Code::NoCloudSave, "当前用户暂无云存档"},
        {Code::SameProgress, "当前进度与云存档相同，无需上传"},
        {Code::LocalProgressBehind, "当前进度低于云存档，无法上传"},
        {Code::RollbackProtected, "当前进度处于回退保护，请先读取云存档"},
        {Code::WaitingForIdentity, "用户 ID 尚未就绪，请稍后重试"},
        {Code::Busy, "云存档操作进行中，请稍后重试"},
        {Code::RequiresRestart, "请完全关闭并重新启动游戏"},
        {Code::NotSupported, "当前渠道不支持云存档"},
        {Code::NotInitialized, "云存档尚未初始化"},
        {Code::LocalDataNotReady, "本地存档尚未加载完成"},
        {Code::InvalidIdentity, "用户身份异常，无法操作云存档"},
        {Code::IdentityMismatch, "用户身份异常，无法操作云存档"},
        {Code::BelowMinimumPlayTime, "游玩时间太短"},
        {Code::Cancelled, "存档已重置，本次云操作已取消"},
    };
    const auto found = texts.find(code);
    // A code without a text of its own, such as Failed, gets the general one; the details of
    // Failed went to the log in OnCloudResult.
    return found == texts.end() ? "云存档操作失败，请稍后重试" : found->second;
}
