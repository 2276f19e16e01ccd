/*
 * Plays the opening of a feature and then reports it as done. Init stores the entry and starts
 * IStart, which runs for 3.6 seconds and closes the panel. Close and OnDestroy both go through
 * Complete, so those who wait are told even if the panel goes away early. isCompleted makes sure
 * that happens once for each Init.
 */
#include "game/screens/goals/UnlockNewPanel.h"

#include "engine/time/Tween.h"
#include "engine/ui/Graphics.h"
#include "game/core/AudioControl.h"
#include "game/core/EvtDispatcher.h"
#include "game/goals/TutorialManager.h"
#include "game/ui/FeatureEntry.h"

COMPONENT_TYPE(UnlockNewPanel)

void UnlockNewPanel::Init(FeatureEntry& featureEntry) {
    entry = featureEntry;
    feature = featureEntry.Feature;
    isCompleted = false;
    for (const char* part : {"Root/RewardShow", "Root/Info"}) GetNode().Get(part).SetLocalScale({0, 0, 0});
    At<Label>("Root/Info/Name").SetText(featureEntry.DisplayName);
    At<Image>("Root/FeatureIcon").SetPicture(featureEntry.Icon);
    StartRoutine(IStart());
}

Routine UnlockNewPanel::IStart() {
    Node &lock = GetNode().Get("Root/LockIcon"), &icon = GetNode().Get("Root/FeatureIcon");
    co_await Seconds(0.2);
    // The shake lasts until 1.7 seconds, but the lock vanishes at 1.6, so it is never seen coming
    // to rest.
    Tweens::ShakeRotation(lock, 1.5f, {0, 0, 30}, 40).SetEase(Ease::Linear);
    co_await Seconds(1.4);

    AudioControl::ShowSFX("获得弹窗");
    AudioControl::ShowSFX("功能开启");
    lock.SetActive(false);
    Tweens::PunchScale(icon, {0.2f, 0.2f, 0.2f}, 0.25f, 1, 1);
    for (const char* part : {"Root/RewardShow", "Root/Info"}) Tweens::Scale(GetNode().Get(part), 1, 0.3f).SetEase(Ease::OutBack);
    co_await Seconds(1);

    // With no entry or no target to fly to, the icon shrinks where it stands.
    if (entry && entry->FlyTarget) Tweens::Move(icon, entry->FlyTarget->Position(), 1).SetEase(Ease::InBack);
    Tweens::Scale(icon, 0.5f, 1).SetEase(Ease::Linear);
    co_await Seconds(1);
    CloseBtnCB();
}

void UnlockNewPanel::Close() {
    Complete();
    BasePanel::Close();
}

void UnlockNewPanel::Complete() {
    // Closing is normally followed by OnDestroy, and the second call ends here.
    if (std::exchange(isCompleted, true)) return;
    StopRoutines();
    Tweens::StopBelow(GetNode());
    // The feature was copied in Init, so this and the event still work when the entry is gone.
    if (TutorialManager* const tutorial = TutorialManager::Instance()) tutorial->FinishOpening(feature);
    if (entry) entry->CompletePresentation();
    EvtDispatcher::Trigger(Events::OnUnlcokNewFinish, feature);
}
