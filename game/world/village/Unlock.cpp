/*
 * Takes payment for a building and raises it. Reserve books coins when they set out and SetValue
 * when they land, so the saved counter runs ahead of the sign by onTheWay. When enough has landed,
 * OnUnlock replaces the count with the built mark, swaps the models and tells the game. Ground
 * paid with adverts skips Reserve and sends each watched advert straight to SetValue.
 */
#include "game/world/village/Unlock.h"

#include "engine/physics/Physics.h"
#include "engine/time/Tween.h"
#include "engine/ui/Controls.h"
#include "game/actors/MainPlayer.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/models/PlayerModel.h"
#include "game/ui/ADButton.h"
#include "game/world/FreeControl.h"
#include "game/world/HeroBody.h"
#include "game/world/village/Bubble.h"

COMPONENT_TYPE(Unlock)

using EngineExtension::Find;
using EngineExtension::SetActiveBetter;

static MainPlayer* Hero() { return FreeControl::Inst() ? FreeControl::Inst()->Player.Get() : nullptr; }


int Unlock::SaveNum() const { return DataContral::Player->GetEventNum(SaveKey(), 0); }

void Unlock::FindReferences() {
    // Both OnCreate and Init come here, in either order; a second pass would add the button's
    // handler twice.
    if (std::exchange(referencesInitialized, true)) return;
    const Node& node = GetNode();
    uiTra = node.Find("UI");
    lockTra = node.Find("Lock");
    unlockTra = node.Find("Unlock");
    rangeImg = Find<Image>(node, "UI/Range");
    progressImg = Find<Image>(node, "UI/Root/Progress");
    consumeText = Find<Label>(node, "UI/Root/Consume");
    SetActiveBetter(node.Find("UI/Root"), !IsAD);
    SetActiveBetter(node.Find("UI/ADRoot"), IsAD);
    if (!IsAD) return;
    adShowTra = node.Get("UI/ADRoot/Show");
    // Must be read before OnEnable shrinks the offer to zero, or it would open to nothing.
    showScale = adShowTra->LocalScale();
    adBtn = adShowTra->Get("BG/ADButton").Need<ADButton>();
    adBtn->GetNode().Need<Button>().onClick.Add(Bind<&Unlock::ADBtnCB>(this));
}

void Unlock::OnEnable() {
    if (rangeImg) rangeImg->colour = {1, 1, 1, 1};
    if (adShowTra) {
        adShowTra->SetLocalScale({});
        adShowTra->SetActive(false);
    }
}

void Unlock::Init() {
    FindReferences();
    // Paid in full and yet not built, as after a price was cut: tasks and features count what is built.
    if (CanBeBuilt() && SaveNum() != GameKey::Built && IsUnlock()) return OnUnlock();
    RefreshState();
    RefreshUI();
}

void Unlock::RefreshState() {
    const bool isUnlock = IsUnlock();
    SetActiveBetter(unlockTra, isUnlock);
    SetActiveBetter(lockTra, !isUnlock);
    if (!isUnlock) return;
    // Goes one way: nothing here brings the sign or the collider back once the building stands.
    SetActiveBetter(uiTra, false);
    if (Collider* const ground = GetNode().Get<Collider>()) ground->SetEnabled(false);
}

void Unlock::RefreshUI() {
    if (IsAD) return;
    const int arrived = SaveNum() - onTheWay;
    if (progressImg) progressImg->SetFillAmount(float(arrived) / float(NeedNum()));
    if (consumeText) consumeText->SetText(EngineExtension::ToNumString(NeedNum() - arrived));
}

void Unlock::Reserve(int value) {
    onTheWay += value;
    // Saved at once, though the coin is still flying; IsUnlock and the sign subtract it until it
    // lands.
    DataContral::Player->SetEventNum(SaveKey(), SaveNum() + value);
}

void Unlock::SetValue(int value) {
    // With 3 on their way and 5 arriving, 3 were already saved by Reserve and only the other 2 are
    // added. An advert reserves nothing, so its 1 is added whole.
    const int expected = std::min(value, onTheWay);
    onTheWay -= expected;
    if (SaveNum() == GameKey::Built) return;             // a late coin
    if (value > expected) DataContral::Player->SetEventNum(SaveKey(), SaveNum() + value - expected);
    // Drawn before OnUnlock, while the counter still holds an amount and not the built mark.
    RefreshUI();
    if (IsUnlock()) OnUnlock();
}

void Unlock::OnUnlock() {
    DataContral::Player->SetEventNum(SaveKey(), GameKey::Built);
    RefreshState();
    if (unlockTra) {
        AudioControl::ShowSFX("Building_Rises");
        // Flattened first, then raised to full height in half a second.
        unlockTra->SetLocalScale({1, 0, 1});
        Tweens::ScaleAxis(*unlockTra, 1, 1, 0.5f).SetEase(Ease::OutBack);
    }
    // Told directly, since RefreshState has just switched off the collider he stands in.
    if (MainPlayer* const hero = Hero()) hero->TriggerExit();
    EvtDispatcher::Trigger(Events::OnBuildUnlock, int(BuildType));
}

void Unlock::OnTriggerEnter(Collider& other) {
    if (!IsHero(other)) return;
    if (rangeImg) rangeImg->colour = {0, 1, 0, 1};
    if (IsAD) return ShowAdvertOffer(true);
    if (MainPlayer* const hero = Hero()) hero->TriggerEnter(*this);
}

void Unlock::OnTriggerExit(Collider& other) {
    if (!IsHero(other)) return;
    if (rangeImg) rangeImg->colour = {1, 1, 1, 1};
    if (IsAD) return ShowAdvertOffer(false);
    if (MainPlayer* const hero = Hero()) hero->TriggerExit();
}

void Unlock::ShowAdvertOffer(bool isShown) { isShown ? Bubble::Open(*adShowTra, showScale) : Bubble::Close(*adShowTra); }

void Unlock::ADBtnCB() { adBtn->ShowRewardAD("Unlock", {this, [this](bool hasWatched) { if (hasWatched) SetValue(1); }}); }
