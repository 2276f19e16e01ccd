// The game clock. It outlives every scene, and ticks, saves and pays for the time away.
//
//     GameSupport::OnUpdate.Add(Bind<&BaseFriend::OnUpdate>(this));         // every frame
//     GameSupport::AddListener_FreeUpdate(Bind<&BaseFriend::OnFreeUpdate>(this));    // some six times a second, spread over the frames
// How often depends on the phone: who needs seconds takes them from Time, and never counts calls.
// While game time stands still, only OnUpdate and OnLaterUpdate run on.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Component.h"

class GameSupport : public Component {
    COMPONENT(GameSupport, Component, FreeUpdateCount)
public:
    static inline Ref<GameSupport> Inst;
    static inline Listeners<> OnUpdate{"OnUpdate"}, OnLaterUpdate{"OnLaterUpdate"}, OnSecondUpdate{"OnSecondUpdate"};

    static void AddListener_FreeUpdate(Callback<> listener);
    static void RemoveListener_FreeUpdate(const Callback<>& listener);

    void Init();                                         // at the end of the start: pays for the time away
    void Save();

    void OnCreate() override;
    void OnFrame() override;
    void OnPause(bool isPaused) override;
    void OnQuit() override;

    int FreeUpdateCount = 5;

private:
    void Tick(float seconds);
    void FreeUpdate(float seconds);
    void RefreshActivity();
    void PayTimeAway();
    void NoticeSleep();

    std::vector<Listeners<>> buckets;
    float saveTimeValue = 0;                             // ticks since the last save
    float secondTimeValue = 0, freeTimeValue = 0;
    int addIndex = 0, runIndex = 0;
    int64_t lastFrame = INT64_MAX;                       // by the calendar
    bool isTimeSystemInitialized = false;
    bool isApplicationPaused = false;
    bool wasApplicationInactive = false;
    bool wasInactiveForRewardAD = false;                 // coming back from an advert pays nothing
};
