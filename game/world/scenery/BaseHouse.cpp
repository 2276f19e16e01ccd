/*
 * Fades a house out while the hero is inside or an encounter hides it, and back in when neither
 * holds. RefreshFade works out the look from both flags, so ending one reason doesn't close a
 * house that the other keeps open. LeaveHouse is the common way out for the last trigger exit, the
 * event for leaving an area, and OnDisable.
 */
#include "game/world/scenery/BaseHouse.h"

#include "engine/physics/Physics.h"
#include "game/core/EvtDispatcher.h"
#include "game/world/FreeCameraControl.h"
#include "game/world/HeroBody.h"
#include "game/world/scenery/OcclusionObstacle.h"

COMPONENT_TYPE(BaseHouse)

static void ShowOutside(bool isShown) { if (FreeCameraControl::Inst()) FreeCameraControl::Inst()->SetOutsideLayerVisible(isShown); }

void BaseHouse::OnCreate() { if (fade.Find(Target.Get())) fade.Set(1); }

bool BaseHouse::ContainsBossPosition(Vec3 position) const {
    if (!IsActive()) return false;
    const Vec3 local = GetNode().ToLocal(position);
    return std::ranges::any_of(GetNode().GetAll<BoxCollider>(), [&](const BoxCollider* box) {
        // Measured in the house's own space, so a turned house works too, and without the height:
        // a box 6 wide with its centre at x 1 reaches from -2 to 4.
        const Vec3 from = local - box->Centre(), half = box->Size() * 0.5f;
        return box->IsEnabled() && box->IsTrigger() && std::abs(from.x) <= half.x && std::abs(from.z) <= half.z;
    });
}

// Who stands behind it shines through; once it is open there is nothing left that could hide anybody.
void BaseHouse::RefreshFade(float seconds) {
    const bool isOpen = isPlayerInside || isEncounterHidden;
    if (auto* const occluder = Target ? Target->GetInChildren<OcclusionObstacle>() : nullptr) occluder->SetEnabled(!isOpen);
    fade.To(isOpen ? 0 : 1, seconds);
}

// ---- the hero

void BaseHouse::OnTriggerEnter(Collider& other) {
    if (!IsHero(other)) return;
    touchedBoxes++;
    if (std::exchange(isPlayerInside, true)) return;
    EvtDispatcher::AddListener(Events::OnPlayerLeaveArea, Bind<&BaseHouse::LeaveHouse>(this));
    RefreshFade(FadeDuration);
    ShowOutside(false);
}

void BaseHouse::OnTriggerExit(Collider& other) {
    // The hero can stand in several boxes at once: stepping from one into an overlapping one
    // counts 1, 2, 1, and the house stays open.
    if (!IsHero(other) || --touchedBoxes > 0) return;
    // Keeps an exit that arrives after OnDisable has cleared the count from leaving it below zero.
    touchedBoxes = 0;
    LeaveHouse();
}

void BaseHouse::LeaveHouse() {
    // Only the first call of a visit gets past here, whichever way out comes first.
    if (!std::exchange(isPlayerInside, false)) return;
    EvtDispatcher::RemoveListener(Events::OnPlayerLeaveArea, Bind<&BaseHouse::LeaveHouse>(this));
    RefreshFade(FadeDuration);
    ShowOutside(true);
}

void BaseHouse::OnDisable() {
    // Cleared before LeaveHouse so that its RefreshFade finds no reason left to stay open; the
    // last RefreshFade then closes the house without a fade.
    isEncounterHidden = false;
    LeaveHouse();
    touchedBoxes = 0;
    RefreshFade(0);
}

// ---- a boss inside

bool BaseHouse::TryBeginEncounterHide() {
    // A house that has already faded out has nothing to hide. True tells the caller that this very
    // call hid it.
    const bool isGone = fade.Value() <= 0 && !fade.IsRunning();
    if (isPlayerInside || isEncounterHidden || isGone || fade.Renderers().empty()) return false;
    isEncounterHidden = true;
    RefreshFade(0);
    return true;
}

void BaseHouse::EndEncounterHide() {
    if (std::exchange(isEncounterHidden, false)) RefreshFade(FadeDuration);
}
