#include "game/online/SDKManager.h"

#include "engine/base/Log.h"
#include "engine/object/Scene.h"
#include "engine/resources/DataAsset.h"
#include "engine/time/Time.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/online/ServiceSettings.h"
#include "game/screens/ADPanel.h"
#include "game/ui/UIRoot.h"

static const ServiceSettings& Settings() { return *LoadDataAsset<ServiceSettings>("Config/Services"); }

SDKManager* SDKManager::Inst() { return Scenes::Find<SDKManager>(); }

void SDKManager::OnCreate() { GetNode().SurviveScenes(); }

void SDKManager::Init() {
    if (std::exchange(isInitialized, true)) return;
    Adverts::Notices().Add(Bind<&SDKManager::OnNotice>(this));
    Adverts::Start({Settings().AdvertAppID, Settings().AdvertAppKey, Settings().AdvertLog}, Bind<&SDKManager::OnStarted>(this));
}

void SDKManager::OnStarted(bool canShow) {
    isFailed = !canShow || Settings().RewardedVideoID.empty();
    isReady = !isFailed;
    if (isReady) Adverts::KeepReady(Settings().RewardedVideoID);
    else Log::Warning("广告初始化失败，本次运行不提供广告。");
}

// ---- rewarded adverts

bool SDKManager::IsRewardADReady() const { return isReady && Adverts::IsReady(Settings().RewardedVideoID); }

void SDKManager::ShowRewardAD(const std::string& place, Callback<bool> completed) {
    SendEvent("RewardAD", {{"placement", place}});
    if (isShowing || !IsRewardADReady()) return completed(false);
    if (UIRoot::Inst()) UIRoot::Add<ADPanel>();
    showing = Adverts::Show(Settings().RewardedVideoID);
    isShowing = true;
    answer = std::move(completed);
    Time::SetScale(0);
}

// Whichever comes first decides, reward or end. What comes later, or belongs to an older advert, answers nobody.
void SDKManager::OnNotice(Adverts::Notice notice, int number) {
    const bool isEnd = notice == Adverts::Notice::Rewarded || notice == Adverts::Notice::Closed;
    if (isEnd && showing != 0 && number == showing) {
        showing = 0;
        UIRoot::Close<ADPanel>();
        Time::SetScale(DataContral::TimeScale);
        StartRoutine(Finish(notice == Adverts::Notice::Rewarded));
    }
    EvtDispatcher::Trigger(Events::OnRewardADStateChange);
}

Routine SDKManager::Finish(bool isWatched) {
    co_await RealSeconds(0.2f);
    isShowing = false;
    std::exchange(answer, {})(isWatched);
    if (isWatched) EvtDispatcher::Trigger(Events::OnFinishRewardVideo);
}

void SDKManager::SendEvent(const std::string&, std::map<std::string, std::string>) {}
