/*
 * Drives the game from one frame callback: it looks for a jump of the calendar, moves temporary
 * abilities on, then feeds the same frame time to the one-second tick and to the slower buckets.
 * Until Init has run, pauses just move flags and nothing is paid. Leaving records the active time
 * and saves; coming back asks the game model for the time away and announces it through
 * OnOfflineBack.
 */
#include "game/core/GameSupport.h"

#include "engine/base/Guard.h"
#include "engine/object/Node.h"
#include "engine/time/Time.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/models/GameModel.h"
#include "game/core/models/WorldModel.h"
#include "game/goals/TempAbilityModel.h"
#include "game/online/SDKManager.h"

COMPONENT_TYPE(GameSupport)

constexpr float TicksBetweenSaves = 60;
// At 60 frames a second a frame lasts 0.0167, too short, so a bucket runs every second frame; with
// five buckets a listener gets six calls a second.
constexpr float SecondsBetweenBuckets = 0.02f;
constexpr int64_t LongestFrame = 60;                     // seconds of the calendar

void GameSupport::OnCreate() {
    Inst = this;
    GetNode().SurviveScenes();
    for (int i = 0; i < FreeUpdateCount; i++) buckets.emplace_back("FreeUpdate");
}

void GameSupport::Init() {
    isTimeSystemInitialized = true;
    // A pause during the start was noted but not acted on, so the start itself may already count
    // as away.
    wasApplicationInactive = isApplicationPaused;
    float seconds = 0;
    if (DataContral::Game->TryConsumeInitialOfflineTime(seconds)) EvtDispatcher::Trigger(Events::OnOfflineBack, seconds);
    if (wasApplicationInactive) DataContral::Game->RecordActiveTime();
    Save();
}

void GameSupport::Save() { DataContral::SaveData(); }

void GameSupport::OnFrame() {
    const float seconds = Time::Delta();
    NoticeSleep();
    if (isTimeSystemInitialized && !wasApplicationInactive && DataContral::IsDataLoaded())
        Guarded("TempAbilityModel.Update", [&] { DataContral::CurrentWorld().TempAbilities->Update(seconds); });
    // With a frame time of 0 neither sum grows: the tick and the buckets rest while the two lists
    // below still run.
    Tick(seconds);
    OnUpdate();
    OnLaterUpdate();
    FreeUpdate(seconds);
}

// What is gathered beyond a second is dropped: there is at most one tick in a frame.
void GameSupport::Tick(float seconds) {
    secondTimeValue += seconds;
    if (secondTimeValue < 1) return;
    secondTimeValue = 0;
    if (!DataContral::IsDataLoaded()) return;
    DataContral::Game->OnTimeChange();
    EvtDispatcher::Trigger(Events::OnTimeChange);
    OnSecondUpdate();
    // Ticks 1 to 60 return here, the 61st saves.
    if (++saveTimeValue <= TicksBetweenSaves) return;
    saveTimeValue = 0;
    Save();
}

void GameSupport::FreeUpdate(float seconds) {
    freeTimeValue += seconds;
    if (freeTimeValue < SecondsBetweenBuckets || buckets.empty()) return;
    freeTimeValue = 0;
    buckets[size_t(runIndex)]();
    runIndex = (runIndex + 1) % int(buckets.size());
}

// Deals listeners out in turn: with five buckets the sixth lands in the first again. OnCreate must
// have set Inst and filled the buckets before.
void GameSupport::AddListener_FreeUpdate(Callback<> listener) {
    GameSupport& clock = *Inst;
    clock.addIndex %= int(clock.buckets.size());
    clock.buckets[size_t(clock.addIndex++)].Add(std::move(listener));
}

void GameSupport::RemoveListener_FreeUpdate(const Callback<>& listener) {
    if (!Inst) return;
    // Which bucket a listener went to is not kept, so all are searched.
    for (Listeners<>& bucket : Inst->buckets) bucket.Remove(listener);
}

// ---- the application comes and goes

void GameSupport::OnPause(bool isPaused) {
    isApplicationPaused = isPaused;
    RefreshActivity();
}

// On a desk another window may have the focus while the player watches: only being paused counts as away.
void GameSupport::RefreshActivity() {
    const bool isInactive = isApplicationPaused;
    const bool hasChanged = isInactive != wasApplicationInactive;
    wasApplicationInactive = isInactive;
    if (!isTimeSystemInitialized || !hasChanged || !DataContral::IsDataLoaded()) return;
    // Leaving for a reward advert sets the flag. The return then takes this branch too, which
    // clears the flag and records the time instead of paying.
    if (isInactive || wasInactiveForRewardAD) {
        const SDKManager* sdk = SDKManager::Inst();
        wasInactiveForRewardAD = isInactive && sdk && sdk->IsRewardADShowing();
        DataContral::Game->RecordActiveTime();
    } else PayTimeAway();
    if (isInactive) DataContral::SaveForGood();
    else Save();
}

void GameSupport::PayTimeAway() {
    if (float seconds = 0; DataContral::Game->TryCalculateOfflineTime(seconds)) EvtDispatcher::Trigger(Events::OnOfflineBack, seconds);
}

// A machine that is put to sleep tells nobody: between two frames the calendar has jumped.
void GameSupport::NoticeSleep() {
    // lastFrame moves on even when the next line returns. Its start at INT64_MAX makes the first
    // difference negative, so the first frame pays nothing.
    const int64_t now = Time::UtcSeconds(), passed = now - std::exchange(lastFrame, now);
    if (passed <= LongestFrame || !isTimeSystemInitialized || wasApplicationInactive || !DataContral::IsDataLoaded()) return;
    PayTimeAway();
    Save();
}

// Closed while it is away, the game was away since then.
void GameSupport::OnQuit() {
    if (!DataContral::IsDataLoaded()) return;
    // When already away, the time was recorded on leaving and is left alone here.
    if (!wasApplicationInactive) DataContral::Game->RecordActiveTime();
    DataContral::SaveForGood();
}
