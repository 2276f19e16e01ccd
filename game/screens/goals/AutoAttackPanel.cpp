/*
 * Offers the timed auto attack, free or for an advert, and leaves all the rules to OtherModel.
 * Each change of the temporary abilities runs RefreshAbilityState, which picks what to show. A
 * successful claim closes the panel.
 */
#include "game/screens/goals/AutoAttackPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/models/OtherModel.h"
#include "game/core/models/WorldModel.h"
#include "game/goals/TempAbilityModel.h"
#include "game/ui/ADButton.h"

COMPONENT_TYPE(AutoAttackPanel)

static OtherModel& Model() { return *DataContral::CurrentWorld().Other; }

void AutoAttackPanel::Init() {
    PopUpPanel::Init();
    At<Button>("Root/Free").onClick.Add(Bind<&AutoAttackPanel::FreeBtnCB>(this));
    At<Button>("Root/ADButton").onClick.Add(Bind<&AutoAttackPanel::ADButtonBtnCB>(this));
    // The duration is kept in seconds and shown in minutes: 600 would read as 10.
    At<Label>("Root/Info").SetText(fmt::format("停止移动后，自动寻敌，自动攻击({0}分钟)", EngineExtension::ToNumString(Const::AutoAttackDuration / 60, 2)));
    DataContral::CurrentWorld().TempAbilities->StateChanged.Add(Bind<&AutoAttackPanel::RefreshAbilityState>(this));
    RefreshAbilityState();
}

void AutoAttackPanel::RefreshAbilityState() {
    const bool isRunning = Model().IsAutoAttackActive(), isFree = Model().CanClaimFreeAutoAttack();
    GetNode().Get("Root/Atciveing").SetActive(isRunning);
    GetNode().Get("Root/Free").SetActive(isFree);
    // The advert is offered when nothing runs and no free use is left. While the ability runs, the
    // sign for it takes the button's place.
    GetNode().Get("Root/ADButton").SetActive(!isRunning && !isFree);
    At<ADButton>("Root/ADButton").SetBusinessInteractable(Model().CanClaimAutoAttackAD());
}

void AutoAttackPanel::FreeBtnCB() { if (Model().ClaimFreeAutoAttack()) CloseBtnCB(); }

void AutoAttackPanel::ADButtonBtnCB() {
    ADButton& button = At<ADButton>("Root/ADButton");
    // The model gets the means to show the advert instead of showing it here, so it can decide on
    // the request itself and report back to OnAdvert.
    const auto show = [&button](const std::string& place, Callback<bool> answer) { button.ShowRewardAD(place, std::move(answer)); };
    Model().RequestAutoAttackAD(show, Bind<&AutoAttackPanel::OnAdvert>(this));
    RefreshAbilityState();
}

void AutoAttackPanel::OnAdvert(bool hasBegun) {
    if (hasBegun) CloseBtnCB();
    else RefreshAbilityState();
}
