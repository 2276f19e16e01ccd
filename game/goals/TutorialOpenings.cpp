// A new feature is presented before its place in the HUD opens: by a step of the main line, or as soon as there is time for it.
#include "engine/base/Log.h"
#include "game/core/DataContral.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/goals/BaseTutorial.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TutorialManager.h"
#include "game/screens/goals/UnlockNewPanel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/FeatureEntry.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"

static FeatureUnlockModel& Features() { return *DataContral::Player->Features; }
static std::string NameOf(FeatureId feature) { return std::string(EnumName(feature)); }

// Whether it was presented; none for features that the main line opens.
static bool* FindFlag(FeatureId feature) {
    // The result points into the saved data, so FinishOpening can write through it and then save.
    PlayerInfo& saved = DataContral::PlayerData();
    if (feature == FeatureId::Challenge) return &saved.HasCompletedChallengePresentation;
    if (feature == FeatureId::BackHome) return &saved.HasCompletedBackHomePresentation;
    return feature == FeatureId::AutoAttack ? &saved.HasCompletedAutoAttackPresentation : nullptr;
}

static FeatureEntry* FindEntry(FeatureId feature) {
    FeatureEntry* found = nullptr;
    for (FeatureEntry* entry : UIRoot::MainPanel->GetNode().GetAllInChildren<FeatureEntry>()) {
        // Only entries with Demonstration count. Two for one feature raise, since the choice
        // between them would be arbitrary; none gives null.
        if (!entry->Demonstration || entry->Feature != feature) continue;
        if (found) throw InvalidOperation("功能存在多个演示入口：" + NameOf(feature));
        found = entry;
    }
    return found;
}

// True in two cases: the feature is being presented now, or it is open while its flag is still
// unset. Features without a flag know only the first.
bool TutorialManager::IsOpeningFeature(FeatureId feature) const {
    const bool* const wasPresented = FindFlag(feature);
    return openingFeature == feature || (wasPresented && !*wasPresented && Features().IsOpen(feature));
}

bool TutorialManager::IsScreenBusy() const {
    return exclusive || FreeControl::Inst()->IsSceneFocusRunning() || UIRoot::Get<UnlockNewPanel>();
}

void TutorialManager::PresentOpening(OpeningTutorial& step) { StartRoutine(IPresentOpening(step)); }

// It opens in any case; where there is no room for a presentation it goes without.
Routine TutorialManager::IPresentOpening(Ref<OpeningTutorial> step) {
    const FeatureId feature = step->Feature;
    // Decided once, at the start: a step that finds the screen taken doesn't wait for it, but
    // unlocks its feature and finishes.
    const bool hasRoom = !openingFeature && !IsScreenBusy();
    if (hasRoom) {
        openingFeature = feature;
        openingStep = step;
    } else Log::Warning("功能开启演示因强制表现占用而跳过：" + NameOf(feature));
    // Comes after openingFeature is set, so whoever asks IsOpeningFeature during the unlock still
    // hears that the feature looks closed.
    Features().Unlock(feature);
    while (step && step->IsReady()) {
        // Looked at anew each frame: if something else takes the screen during the wait, the
        // presentation is given up.
        FeatureEntry* const entry = hasRoom && !IsScreenBusy() ? FindEntry(feature) : nullptr;
        if (!entry) {
            FinishOpening(feature);
            // Needed where another feature is being presented: FinishOpening then returns at once
            // and leaves this step unfinished, which would hold up its tutorial.
            step->Finish();
            co_return;
        }
        if (entry->CanPresent() && UIRoot::Inst()->ChackIsMainPanel()) {
            exclusive = step;
            UIRoot::Add<UnlockNewPanel>().Init(*entry);
            co_return;
        }
        co_await NextFrame();
    }
}

Routine TutorialManager::PresentTaskEntryOpening(FeatureId feature) {
    // Only for features that FindFlag knows, as the pointer is followed at once. Being a
    // reference, it shows the loop when FinishOpening sets the flag.
    const bool& wasPresented = *FindFlag(feature);
    while (!wasPresented) {
        co_await Until([this, feature] { return Features().IsOpen(feature) && IsScreenFree(); });
        FeatureEntry* const entry = FindEntry(feature);
        if (!entry) throw InvalidOperation("主界面缺少功能演示入口：" + NameOf(feature));
        if (!entry->CanPresent()) continue;
        // No step belongs to this presentation, so openingStep stays empty.
        openingFeature = feature;
        UIRoot::Add<UnlockNewPanel>().Init(*entry);
        co_await Until([this, feature] { return openingFeature != feature; });
    }
}

void TutorialManager::FinishOpening(FeatureId feature) {
    // A call for a feature that isn't being presented changes nothing, so a second call for the
    // same one does no harm.
    if (openingFeature != feature) return;
    if (bool* const wasPresented = FindFlag(feature)) {
        *wasPresented = true;
        DataContral::SaveData();
    }
    openingFeature.reset();
    // Emptied before Finish, so that a ReleaseStep that follows finds no opening and doesn't come
    // back here.
    if (OpeningTutorial* const step = std::exchange(openingStep, nullptr).Get()) {
        if (exclusive == step) exclusive = nullptr;
        step->Finish();
    }
    // Runs after the flag and openingFeature are settled, so an entry that asks IsOpeningFeature
    // now is told no.
    FeatureEntry::InitializeIn(GetNode());
    if (UIRoot::MainPanel) FeatureEntry::InitializeIn(UIRoot::MainPanel->GetNode());
}
