/*
 * Leads from the entrance animation to Arm, which unlocks the buttons and starts the countdown.
 * Timeout, close button and advert answer all meet in CloseBtnCB, which reports Result and closes
 * the panel.
 */
#include "game/screens/DeathPanel.h"

#include "engine/base/Log.h"
#include "engine/time/Tween.h"
#include "engine/ui/Controls.h"
#include "game/ui/ADButton.h"
#include "game/ui/AnimHelper.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(DeathPanel)

void DeathPanel::OnCreate() {
    CloseBtn = At<Button>("Root/Close");
    TimeText = At<Label>("Root/Time");
    ReviveADButton = At<ADButton>("Root/ADButton");
    Entrance = GetNode().Get<AnimHelper>();
}

void DeathPanel::Init() {
    BasePanel::Init();
    At<Button>("Root/ADButton").onClick.Add(Bind<&DeathPanel::ADButtonBtnCB>(this));
    CloseBtn->onClick.Add(Bind<&DeathPanel::CloseBtnCB>(this));
}

void DeathPanel::Init(Callback<bool> finished) {
    FinishCB = std::move(finished);
    Result = IsClosing = false;
    TimeText->SetText("10");
    ReviveADButton->SetBusinessInteractable(false);
    CloseBtn->SetInteractable(false);
    if (!Entrance) Log::Error("死亡界面缺少 AnimHelper，跳过入场动画。");
    // Without an animation to wait for, Arm is called directly; otherwise the buttons would stay
    // locked.
    if (!Entrance || !Entrance->PlayFirst(Bind<&DeathPanel::Arm>(this))) return Arm();
    Entrance->Anim().Evaluate(0);                        // no flash of how it looks in the end
}

void DeathPanel::Arm() {
    // The animation may report back after the panel began to close; no countdown may start then.
    if (IsClosing) return;
    ReviveADButton->SetBusinessInteractable(true);
    CloseBtn->SetInteractable(true);
    countdown = StartRoutine(CountDown());
}

Routine DeathPanel::CountDown() {
    // Init already shows 10, so the first second ends with 9. After ten seconds 0 is written and
    // the panel closes at once.
    for (int left = 9; left >= 0; left--) {
        co_await RealSeconds(1);
        TimeText->SetText(std::to_string(left));
        // Ends the last punch first, so that the next doesn't start from a half-changed scale.
        Tweens::FinishAll(TimeText->GetNode());
        Tweens::PunchScale(TimeText->GetNode(), {0.2f, 0.2f, 0.2f}, 0.2f, 1, 1).SetRealTime();
    }
    CloseBtnCB();
}

void DeathPanel::ADButtonBtnCB() {
    if (IsClosing) return;
    // Otherwise the time could run out while the advert is on.
    countdown.Stop();
    ReviveADButton->ShowRewardAD("Rebirth", Bind<&DeathPanel::OnAdvert>(this));
}

void DeathPanel::OnAdvert(bool hasWatched) {
    if (IsClosing) return;
    Result = hasWatched;
    CloseBtnCB();
}

void DeathPanel::CloseBtnCB() {
    // The advert is asked about first, so a call that is turned away leaves IsClosing unset and a
    // later one can still close.
    if (ADButton::IsAnswerDue() || std::exchange(IsClosing, true)) return;   // the advert's answer decides
    if (Entrance) Entrance->Stop();
    countdown.Stop();
    // The callback is taken out of the member before it runs, so it can't be called twice.
    std::exchange(FinishCB, {})(Result);
    UIRoot::Close<DeathPanel>();
}
