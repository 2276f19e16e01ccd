/*
 * Offers the hero in its trigger coins and diamonds for watching an advert, and pays once for each
 * time the box stands there. ClaimReward starts the advert and OnRewardFinished takes its outcome;
 * both ask ADBoxVisits whether the box can be claimed. Two flags, isWatchingAD and isClaimed, keep
 * a second click or a second outcome from counting.
 */
#include "game/world/village/ADBox.h"

#include "engine/physics/Physics.h"
#include "engine/ui/Controls.h"
#include "game/actors/MainPlayer.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/models/WorldModel.h"
#include "game/online/SDKManager.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/ADButton.h"
#include "game/ui/UIRoot.h"
#include "game/world/HeroBody.h"
#include "game/world/village/ADBoxVisits.h"

COMPONENT_TYPE(ADBox)

void ADBox::OnMade() {
    Base3DUI::OnMade();
    const Node& offer = ShowTra->Get("BG");
    coinText = offer.Get("Coin/Num").Need<Label>();
    diamondText = offer.Get("Diamond/Num").Need<Label>();
    rewardButton = offer.Get("ADButton").Need<ADButton>();
    offer.Get("ADButton").Need<Button>().onClick.Add(Bind<&ADBox::ClaimReward>(this));
}

void ADBox::OnTriggerEnter(Collider& other) {
    if (!IsHero(other)) return;
    interactingPlayer = HeroOf(other);
    // He may leave and come back during the advert; the amount he was promised then stays as it
    // is.
    if (!isWatchingAD) {
        coinReward = DataContral::CurrentWorld().GetADBoxCoinReward();
        coinText->SetText("x" + EngineExtension::ToNumString(coinReward));
        diamondText->SetText("x" + EngineExtension::ToNumString(DiamondReward));
    }
    Base3DUI::OnTriggerEnter(other);
}

void ADBox::OnTriggerExit(Collider& other) {
    if (!IsHero(other)) return;
    Base3DUI::OnTriggerExit(other);
    interactingPlayer = nullptr;
}

static bool MayPay(const ADBox& box) { return ADBoxVisits::Inst() && ADBoxVisits::Inst()->CanClaimADBox(box); }

void ADBox::ClaimReward() {
    const SDKManager* const adverts = SDKManager::Inst();
    if (isWatchingAD || isClaimed || !interactingPlayer || !MayPay(*this) || !adverts || !adverts->IsRewardADReady()) return;
    // Set before the call, because the outcome may arrive within it. OnRewardFinished has then
    // cleared the flag and freed the button, and the next test keeps it from being locked again.
    isWatchingAD = true;
    rewardButton->ShowRewardAD("ADBox", Bind<&ADBox::OnRewardFinished>(this));
    if (isWatchingAD) rewardButton->SetBusinessInteractable(false);
}

void ADBox::OnRewardFinished(bool succeeded) {
    // Each advert has one outcome: a repeated call finds the flag cleared and pays nothing.
    if (!isWatchingAD || isClaimed) return;
    isWatchingAD = false;
    rewardButton->SetBusinessInteractable(true);
    // Asked again, since the box may have been switched off while the advert ran.
    if (!succeeded || !MayPay(*this)) return;
    isClaimed = true;
    PayReward();
    // This comes last: it switches the node off, and OnDisable then clears isClaimed for the next
    // visit.
    ADBoxVisits::Inst()->CompleteADBoxClaim(*this);
}

void ADBox::PayReward() const {
    DataContral::CurrentWorld().Earn({{CurrencyType::Gold, float(coinReward)}, {CurrencyType::Diamond, float(DiamondReward)}});
    for (const CurrencyType type : {CurrencyType::Gold, CurrencyType::Diamond}) UIRoot::MainPanel->ShowCurrency(type, {});
}

// The box may vanish while the hero stands at it, so his flag is given back here as well.
// isWatchingAD is left as it is: the outcome of a running advert must still get through to free
// the button.
void ADBox::OnDisable() {
    if (interactingPlayer) interactingPlayer->IsInBuilding = false;
    interactingPlayer = nullptr;
    HideInteractionUI(true);
    isClaimed = false;
}
