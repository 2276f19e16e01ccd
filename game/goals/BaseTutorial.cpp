/*
 * Supplies the tutorial steps that need more than a condition: a camera flight, a forced click and
 * the opening of a feature.
 */
#include "game/goals/BaseTutorial.h"

#include "game/core/DataContral.h"
#include "game/core/models/PlayerModel.h"
#include "game/goals/EventPermeate.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TutorialManager.h"
#include "game/screens/hud/MainPanel.h"
#include "game/world/FreeControl.h"

// Also when the flight was cut short, by a king's fall: what it showed isn't worth a second one.
bool CamMoveTutorial::IsFinish() const { return BaseTutorial::IsFinish() || (IsReady() && !FreeControl::Inst()->IsSceneFocusRunning()); }

bool CamMoveTutorial::TryStart() {
    // Remembered so that End cancels the flight to this very node, even if GetTarget has changed
    // since.
    focused = GetTarget();
    if (!FreeControl::Inst()->TryStartSceneFocus(focused.Get(), MainPanelHideType::Middle, 2, {}, {}, {}, 1)) return false;
    Start();
    return true;
}

void CamMoveTutorial::End() {
    // Before the base End, which clears the flag that IsReady reads.
    if (IsReady() && FreeControl::Inst()) FreeControl::Inst()->CancelSceneFocus(focused.Get());
    BaseTutorial::End();
}

bool ClickTutorial::IsBlocking() const { return IsForced && EventPermeate::CanInteract(GetTarget()); }

// A feature already open ends the step only before it starts; afterwards the presentation has to
// finish.
bool OpeningTutorial::IsFinish() const { return isPresented || (!IsReady() && DataContral::Player->Features->IsUnlocked(Feature)); }

void OpeningTutorial::Start() {
    BaseTutorial::Start();
    TutorialManager::Instance()->PresentOpening(*this);
}
