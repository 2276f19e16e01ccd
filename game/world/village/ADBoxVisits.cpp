/*
 * Shows the scene's one ADBox when its waiting time is over and the feature is open. Either can
 * come last, so the routine and the event handler both end in TryShowADBox. A completed claim
 * hides the box and starts the next wait.
 */
#include "game/world/village/ADBoxVisits.h"

#include "game/core/DataContral.h"
#include "game/core/models/PlayerModel.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/world/village/ADBox.h"

COMPONENT_TYPE(ADBoxVisits)

void ADBoxVisits::OnCreate() {
    inst = this;
    const std::vector<ADBox*> boxes = GetNode().GetAllInChildren<ADBox>();
    // Waiting and claiming are kept for a single box, so none or several stop the setup here.
    if (boxes.size() != 1) throw InvalidOperation("主场景必须配置且仅配置一个固定点位 ADBox 广告宝箱。");
    adBox = boxes.front();
    adBox->GetNode().SetActive(false);
}

void ADBoxVisits::Begin() {
    EvtDispatcher::AddListener(Events::OnFeatureStateChanged, Bind<&ADBoxVisits::OnADBoxFeatureStateChanged>(this));
    wait = StartRoutine(WaitForADBox(FirstDelay));
}

Routine ADBoxVisits::WaitForADBox(float delay) {
    co_await RealSeconds(delay);
    adBoxDelayFinished = true;
    TryShowADBox();
}

void ADBoxVisits::OnADBoxFeatureStateChanged(const EvtArgs& args) { if (args.Get<FeatureId>(0) == FeatureId::ADBox) TryShowADBox(); }

void ADBoxVisits::TryShowADBox() {
    // It may be called at any time and as often as one likes: a box that is already out isn't
    // shown again.
    if (!adBoxDelayFinished || adBoxAvailable || !DataContral::Player->Features->IsOpen(FeatureId::ADBox)) return;
    adBoxAvailable = true;
    adBox->GetNode().SetActive(true);
}

bool ADBoxVisits::CanClaimADBox(const ADBox& target) const { return adBox == &target && adBoxAvailable && target.GetNode().IsActive(); }

void ADBoxVisits::CompleteADBoxClaim(const ADBox& target) {
    if (!CanClaimADBox(target)) return;
    // Both flags have to fall. If adBoxDelayFinished stayed set, a feature event during the 300
    // seconds would bring the box back early.
    adBoxAvailable = adBoxDelayFinished = false;
    adBox->GetNode().SetActive(false);
    wait = StartRoutine(WaitForADBox(RespawnDelay));
}
