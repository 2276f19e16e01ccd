/*
 * Offers the way back to the shrine, free the first time and for an advert afterwards. FreeControl
 * does the work and answers through OnAnswer. Until the way is open, the choices are worked out
 * anew each frame from the hero's distance and the saved free use.
 */
#include "game/screens/goals/BackHomePanel.h"

#include "engine/ui/Controls.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/save/PlayerInfo.h"
#include "game/ui/ADButton.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(BackHomePanel)

using EngineExtension::SetActiveBetter;

void BackHomePanel::Init() {
    PopUpPanel::Init();
    At<Button>("BackGround").onClick.Add(Bind<&BackHomePanel::CloseBtnCB>(this));
    At<Button>("Root/Free").onClick.Add(Bind<&BackHomePanel::FreeBtnCB>(this));
    At<Button>("Root/ADButton").onClick.Add(Bind<&BackHomePanel::ADButtonBtnCB>(this));
    At<Label>("Root/Info").SetText(fmt::format("召唤一张回城卷轴，快速回到神龛({0}s)", EngineExtension::ToNumString(Const::BackHomeDuration, 1)));
    RefreshUsage();
}

// Each frame: the hero may still be carried somewhere.
void BackHomePanel::RefreshUsage() {
    const FreeControl& scene = *FreeControl::Inst();
    const bool isTooClose = scene.IsTooCloseToBackHome(), hasUsedFree = DataContral::PlayerData().HasUsedFreeBackHome;
    // Exactly one of these three shows: the tip when too close, else the free button, or the
    // advert button once the free use is spent.
    SetActiveBetter(GetNode().Find("Root/DistanceTip"), isTooClose);
    SetActiveBetter(GetNode().Find("Root/Free"), !isTooClose && !hasUsedFree);
    SetActiveBetter(GetNode().Find("Root/ADButton"), !isTooClose && hasUsedFree);
    At<ADButton>("Root/ADButton").SetBusinessInteractable(!scene.IsBackHomeADPending());
}

void BackHomePanel::FreeBtnCB() { FreeControl::Inst()->TryUseBackHome(false, Bind<&BackHomePanel::OnAnswer>(this)); }
void BackHomePanel::ADButtonBtnCB() { FreeControl::Inst()->TryUseBackHome(true, Bind<&BackHomePanel::OnAnswer>(this)); }

void BackHomePanel::OnAnswer(bool isOpen) {
    // Set before closing, because OnFrame stops refreshing on it. Otherwise a free use just spent
    // would turn the button into the advert one while the panel goes away.
    isOpened = isOpen;
    if (isOpen) CloseBtnCB();
    else RefreshUsage();
}
