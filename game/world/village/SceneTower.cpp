/*
 * Opens the tower's entry panel after the hero has stood in the range for a set time. Each frame
 * tests for him by overlap and either counts on, resets the count or ends the visit. One visit
 * opens the panel at most once, so he has to step out before it can count again.
 */
#include "game/world/village/SceneTower.h"

#include "engine/animation/Animation.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "game/actors/MainPlayer.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/screens/tower/TowerEnterPanel.h"
#include "game/tower/TowerModel.h"
#include "game/ui/UIRoot.h"

#include <fmt/format.h>

COMPONENT_TYPE(SceneTower)

void SceneTower::OnMade() {
    Base3DUI::OnMade();
    entryRange = GetNode().Need<Collider>();
    progress = GetNode().Get("UI/Base/Progress").Need<Image>();
    GetNode().Get("UI/Base/ProgressBG").SetActive(true);
    progress->GetNode().SetActive(false);
    HideInteractionUI(true);
}

// Behind every ten floors that were won burns a light.
void SceneTower::OnStart() {
    // Whole-number division: with ten floors to a box, 27 cleared floors give 2 lights.
    const int lights = DataContral::Tower().HighestClearedFloor() / TowerModel::FloorsPerBox;
    if (auto* const player = Model ? Model->Get<AnimationPlayer>() : nullptr)
        player->Play(1, Clip::Find(fmt::format("seal_tower/Floors_{0}", lights)));
}

void SceneTower::OnDisable() { EndVisit(); }

MainPlayer* SceneTower::HeroInside() const {
    auto* const hero = dynamic_cast<MainPlayer*>(BasePlayer::Inst());
    // An inactive hero counts as absent, which ends the visit.
    const Collider* const body = hero && hero->GetNode().IsActive() ? hero->GetNode().Get<Collider>() : nullptr;
    return body && entryRange->IsActive() && Physics::Overlap(*entryRange, *body) ? hero : nullptr;
}

void SceneTower::OnFrame() {
    MainPlayer* const hero = HeroInside();
    if (!hero) return EndVisit();
    // A panel opened from elsewhere uses up this visit too.
    if (UIRoot::Get<TowerEnterPanel>()) openedThisVisit = true;
    // Death, a pause or stopped time throws the progress away rather than holding it.
    if (openedThisVisit || hero->IsPause || hero->IsDeath || Time::Delta() <= 0) return ResetCountdown();
    Count(*hero);
}

void SceneTower::Count(MainPlayer& hero) {
    // The setup runs only in the first frame of a count; later frames just add their time.
    if (!std::exchange(isCounting, true)) {
        interactingPlayer = hero;
        hero.IsInBuilding = true;
        progress->GetNode().SetActive(true);
        LightRange(true);
        EvtDispatcher::Trigger(Events::OnOpen3DUI);
    }
    elapsedSeconds += Time::Delta();
    // The fill is the share of the time that has passed: 0.5 of 2 seconds would show a quarter.
    progress->SetFillAmount(elapsedSeconds / entryDuration);
    if (elapsedSeconds < entryDuration) return;
    // Set before the panel is added, so the next frame doesn't begin a new count.
    openedThisVisit = true;
    ResetCountdown();
    ownedPanel = UIRoot::Add<TowerEnterPanel>();
    ownedPanel->InitFromBuilding(Bind<&SceneTower::EndInteraction>(this));
}

void SceneTower::EndInteraction() {
    // openedThisVisit stays set, so closing the panel doesn't start another count while he still
    // stands there.
    ownedPanel = nullptr;
    ResetCountdown();
}

void SceneTower::EndVisit() {
    // Let go of before closing, so that a callback from the panel finds nothing owned. Only the
    // panel this tower opened is closed, not one that came from elsewhere.
    TowerEnterPanel* const opened = std::exchange(ownedPanel, nullptr).Get();
    if (opened && UIRoot::Get<TowerEnterPanel>() == opened) UIRoot::Close<TowerEnterPanel>();
    openedThisVisit = false;
    ResetCountdown();
}

void SceneTower::ResetCountdown() {
    // Returns at once if nothing is being counted, which lets OnFrame call it every frame without
    // touching the hero or the bubble.
    if (!std::exchange(isCounting, false)) return;
    if (interactingPlayer) interactingPlayer->IsInBuilding = false;
    interactingPlayer = nullptr;
    elapsedSeconds = 0;
    progress->SetFillAmount(0);
    progress->GetNode().SetActive(false);
    HideInteractionUI(true);
}
