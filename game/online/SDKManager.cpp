/*
 * Connects the game with rewarded adverts, the cloud copy and whoever listens to analytics events.
 * Init runs once and starts the adverts, whose outcome arrives in OnStarted, and then the cloud
 * save. An advert goes from ShowRewardAD through OnNotice to Finish, which hands over the answer;
 * isShowing holds all that way, while the number in showing is dropped as soon as the outcome is
 * known. The first accepted cloud identity is kept and passed on once the cloud module is
 * initialized.
 */
#include "game/online/SDKManager.h"

#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/object/Scene.h"
#include "engine/time/Time.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/models/GameModel.h"
#include "game/core/models/WorldModel.h"
#include "game/growth/ExpItemModel.h"
#include "game/online/CloudSaveManager.h"
#include "game/online/ServiceSettings.h"
#include "game/screens/online/ADPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(SDKManager)

void SDKManager::OnCreate() {
    inst = this;
    GetNode().SurviveScenes();
}

void SDKManager::Init() {
    if (std::exchange(isInitialized, true)) return;
    // Added before the start, so that no notice sent during it is missed.
    Adverts::Notices().Add(Bind<&SDKManager::OnNotice>(this));
    const ServiceSettings& settings = ServiceSettings::Get();
    Adverts::Start({settings.AdvertAppID, settings.AdvertAppKey, settings.AdvertLog}, Bind<&SDKManager::OnStarted>(this));
    // An exception from the cloud part ends here, and the adverts that were started above stay
    // usable.
    try {
        InitCloudSave();
    } catch (const std::exception& error) {
        Log::Error(std::string("云存档初始化失败：") + error.what());
    }
}

void SDKManager::OnStarted(bool canShow) {
    // Without a video ID there is nothing to show, so this counts as failed even when the adverts
    // did start.
    isFailed = !canShow || ServiceSettings::Get().RewardedVideoID.empty();
    isReady = !isFailed;
    if (isReady) Adverts::KeepReady(ServiceSettings::Get().RewardedVideoID);
    else Log::Warning("广告初始化失败，本次运行不提供广告。");
}

// ---- rewarded adverts

bool SDKManager::IsRewardADReady() const { return isReady && Adverts::IsReady(ServiceSettings::Get().RewardedVideoID); }

void SDKManager::ShowRewardAD(const std::string& forPlace, Callback<bool> completed) {
    SendEvent("RewardAD", {{"placement", forPlace}});
    // Refused before anything changes: the place and answer of an advert that is still showing
    // stay as they are, and time isn't stopped.
    if (isShowing || !IsRewardADReady()) {
        completed(false);
        return SendEvent("RewardADResult", {{"placement", forPlace}, {"result", "NotReady"}});
    }
    if (UIRoot::Inst()) UIRoot::Add<ADPanel>();
    showing = Adverts::Show(ServiceSettings::Get().RewardedVideoID);
    isShowing = true;
    place = forPlace;
    answer = std::move(completed);
    Time::SetScale(0);
}

// Whichever comes first decides, reward or end. What comes later, or belongs to an older advert, answers nobody.
void SDKManager::OnNotice(Adverts::Notice notice, int number) {
    const bool isEnd = notice == Adverts::Notice::Rewarded || notice == Adverts::Notice::Closed;
    // If the advert has number 7, Rewarded 7 sets showing to 0 and starts Finish(true). A Closed 7
    // after it no longer matches, so the answer isn't given twice.
    if (isEnd && showing != 0 && number == showing) {
        showing = 0;
        UIRoot::Close<ADPanel>();
        Time::SetScale(DataContral::TimeScale);
        StartRoutine(Finish(notice == Adverts::Notice::Rewarded));
    }
    // Sent for every notice, also for those that don't end the awaited advert.
    EvtDispatcher::Trigger(Events::OnRewardADStateChange);
}

Routine SDKManager::Finish(bool isWatched) {
    // isShowing stays true during this wait, so ShowRewardAD can't overwrite the answer and place
    // that are still needed below.
    co_await RealSeconds(0.2f);
    isShowing = false;
    // The place is copied before the answer runs, because the answer may show the next advert and
    // put a new place into the member.
    EventParameters result{{"placement", place}};
    if (!isWatched) result["result"] = "";
    DataContral::CommitSaveBatch([&] {                   // what it pays, and that it was watched
        // The member is emptied before the call; otherwise clearing it afterwards would lose the
        // callback of an advert that is started from within.
        std::exchange(answer, {})(isWatched);            // may ask for the next one
        EvtDispatcher::Trigger(Events::OnRewardADStateChange);               // until now one was showing
        SendEvent("RewardADResult", std::move(result));
        if (isWatched) EvtDispatcher::Trigger(Events::OnFinishRewardVideo);
        return true;
    });
}

// ---- the copy of the save

void SDKManager::InitCloudSave() {
    if (!CloudSaveManager::Inst()) Node::Create("CloudSaveManager").Add<CloudSaveManager>();
    const CloudSaveResult result = CloudSaveManager::Inst()->Initialize();
    if (!result.IsSuccess()) return Log::Error("云存档初始化失败：" + result.Message);
    // Must come before the identity is bound: BindCloudSaveIdentity only stores the ID while this
    // is false.
    cloudSaveInitialized = true;
    if (!CloudSaveManager::Inst()->Status().IsSupported) return;
    if (cloudSaveIdentityMode == CloudSaveIdentityMode::ExternalAccount) {
        // The account may have been named before Init. Its caller was answered then, so nobody
        // waits for this one.
        if (!cloudSaveUserId.empty()) BindCloudSaveIdentity(cloudSaveUserId, {});
        return;
    }
    const std::string device = Device::Id();
    // The ID has to tell one device from another, so these two fixed texts are refused too.
    const bool isUsable = BaseCloudSaveHandler::IsValidUserId(device) && device != "n/a" && device != std::string(32, '0');
    if (isUsable) BindCloudSaveIdentity("device:" + device, {});
    else Log::Warning("设备标识不可用，云存档保持等待身份；不会生成替代身份。");
}

void SDKManager::BindCloudSaveIdentity(const std::string& stableUserId, Callback<CloudSaveResult> completed) {
    if (!BaseCloudSaveHandler::IsValidUserId(stableUserId)) return completed({CloudSaveResultCode::InvalidIdentity});
    // The first accepted ID stays for the run: naming it again goes through, another one is a
    // mismatch.
    if (!cloudSaveUserId.empty() && cloudSaveUserId != stableUserId) return completed({CloudSaveResultCode::IdentityMismatch});
    cloudSaveUserId = stableUserId;
    if (cloudSaveInitialized) CloudSaveManager::Inst()->BindUserId(stableUserId, std::move(completed));
    else completed({CloudSaveResultCode::Success, "身份已接收，云模块初始化后查询云状态。"});
}

void SDKManager::SetCloudSaveUserId(const std::string& stableUserId, Callback<CloudSaveResult> completed) {
    if (cloudSaveIdentityMode == CloudSaveIdentityMode::ExternalAccount) BindCloudSaveIdentity(stableUserId, std::move(completed));
    else completed({CloudSaveResultCode::InvalidIdentity, "当前渠道使用设备身份。"});
}

// ---- analytics

Listeners<const std::string&, const SDKManager::EventParameters&>& SDKManager::EventSent() {
    // Built at the first call, so that listeners can be added no matter in which order other
    // statics are set up.
    static Listeners<const std::string&, const EventParameters&> listeners("SDKManager.EventSent");
    return listeners;
}

void SDKManager::SendEvent(const std::string& name, EventParameters parameters) {
    if (!DataContral::HasWorld()) return;                // nobody plays while a save loads
    // These four replace entries of the same name from the caller. Rank and area count from 0 and
    // are sent from 1.
    parameters["PlayerLevel"] = std::to_string(DataContral::EXP().Rank() + 1);
    parameters["UnlockedArea"] = std::to_string(DataContral::CurrentWorld().CurrentAreaIndex() + 1);
    parameters["PlayTimeMinutes"] = std::to_string(DataContral::Game->GameTime() / 60);
    parameters["PlayDays"] = std::to_string(DataContral::Game->GameDay());
    EventSent()(name, parameters);
}

std::string SDKManager::Version() { return Device::ApplicationVersion(); }
