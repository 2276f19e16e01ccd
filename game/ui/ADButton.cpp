/*
 * Keeps a button's looks in step with whether a reward advert can be shown right now. Start,
 * enabling, the owner's gate, the state event and the end of an advert all lead to ChackBtnState,
 * which asks IsReady.
 */
#include "game/ui/ADButton.h"

#include "engine/ui/Controls.h"
#include "game/core/EvtDispatcher.h"
#include "game/online/SDKManager.h"

COMPONENT_TYPE(ADButton)

void ADButton::OnStart() {
    EvtDispatcher::AddListener(Events::OnRewardADStateChange, Bind<&ADButton::ChackBtnState>(this));
    ChackBtnState();
}

bool ADButton::IsReady() const {
    const SDKManager* const sdk = SDKManager::Inst();
    return BusinessInteractable && sdk && sdk->IsRewardADReady() && !sdk->IsRewardADShowing();
}

bool ADButton::IsAnswerDue() {
    const SDKManager* const sdk = SDKManager::Inst();
    return sdk && sdk->IsRewardADShowing();
}

void ADButton::ChackBtnState() {
    const bool isReady = IsReady();
    GetNode().Need<Button>().SetInteractable(isReady);
    GetNode().Get("Active").SetActive(isReady);
    GetNode().Get("UnActive").SetActive(!isReady);
}

void ADButton::SetBusinessInteractable(bool interactable) {
    BusinessInteractable = interactable;
    ChackBtnState();
}

void ADButton::ShowRewardAD(const std::string& evtName, Callback<bool> completed) {
    if (!IsReady()) return;
    GetNode().Need<Button>().SetInteractable(false);
    SDKManager::Inst()->ShowRewardAD(evtName, [self = Ref<ADButton>(this), completed](bool hasWatched) {
        // The owner hears first, so ChackBtnState already sees what the owner changed, such as its
        // gate. The copied callback is called even if the button is gone.
        completed(hasWatched);
        if (self) self->ChackBtnState();                 // its panel may have been closed
    });
}
