/*
 * Opens a one-button bubble while the hero's body is in the trigger, and lets subclasses decide
 * through virtual methods what the button, the contact and the unlocking do. A building that is
 * locked at Init listens for experience gains until it finds itself unlocked.
 */
#include "game/world/village/BaseMachine.h"

#include "engine/physics/Physics.h"
#include "engine/ui/Controls.h"
#include "game/world/HeroBody.h"
#include "game/world/village/Bubble.h"

COMPONENT_TYPE(BaseMachine)

static constexpr float BubbleTime = 0.5f;

void BaseMachine::OnMade() {
    const Node& node = GetNode();
    Model = node.Find("Model");
    ShowUITra = node.Get("ShowUI");
    node.Get("ShowUI/Root/Show/BG/Get").Need<Button>().onClick.Add(Bind<&BaseMachine::OnGetButton>(this));
}

void BaseMachine::OnEnable() { ShowUITra->SetLocalScale({}); }

void BaseMachine::Init() { if (!IsUnlock()) EvtDispatcher::AddListener(Events::OnPlayerExpUP, Bind<&BaseMachine::OnPlayerExpUP>(this)); }

void BaseMachine::OnPlayerExpUP() {
    if (!IsUnlock()) return;
    // The listener goes before Unlock runs, so that one unlocking is handled once.
    EvtDispatcher::RemoveListener(Events::OnPlayerExpUP, Bind<&BaseMachine::OnPlayerExpUP>(this));
    Unlock();
}

Routine BaseMachine::IReleaseResources() { co_await Seconds(1); }

void BaseMachine::OnTriggerEnter(Collider& other) {
    if (!IsHero(other)) return;
    // Remembered even if the bubble may not open yet, so that a later Offer can still reach a hero
    // who is waiting there.
    isHeroThere = true;
    Offer();
}

void BaseMachine::Offer() {
    if (!isHeroThere || !MayOpen()) return;
    Bubble::Open(*ShowUITra, Vec3::One(), {this, [] { EvtDispatcher::Trigger(Events::OnOpen3DUI); }}, BubbleTime);
    ContactEnterCB();
}

void BaseMachine::OnTriggerExit(Collider& other) {
    if (!IsHero(other)) return;
    isHeroThere = false;
    Bubble::Close(*ShowUITra, false, BubbleTime);
    ContactExitCB();
}
