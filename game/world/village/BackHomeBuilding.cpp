/*
 * Opens and closes one portal building and measures how long the hero stays in its sphere. The
 * trigger callbacks are empty; the caller polls TickInteraction with its own clock, and true tells
 * it that the time is up. Every way out of a stay goes through ResetInteraction, which also gives
 * back the hero's IsInBuilding. Closing, hiding and disabling share EndActivity, which may run
 * more than once.
 */
#include "game/world/village/BackHomeBuilding.h"

#include "engine/animation/Animation.h"
#include "engine/physics/Physics.h"
#include "engine/ui/Controls.h"
#include "game/actors/MainPlayer.h"
#include "game/core/Const.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/ui/AnimHelper.h"

#include <fmt/format.h>

COMPONENT_TYPE(BackHomeBuilding)

using EngineExtension::SetActiveBetter;

void BackHomeBuilding::OnMade() {
    Base3DUI::OnMade();
    Node& node = GetNode();
    point = node.Find("Point");
    range = node.Get<SphereCollider>();
    animation = node.GetInChildren<AnimHelper>();
    // Later methods use these three without testing them, so a badly built node has to fail here.
    if (!point || !range || !animation) throw InvalidOperation("传送建筑缺少 Point、范围球或动画组件：" + node.name);
    animation->Anim().realTime = true;
    progress = node.Get("UI/Base/Progress").Need<Image>();
    countdownRoot = node.Get("UI/Root/Time");
    countdownText = countdownRoot->GetInChildren<Label>();
    for (const char* unused : {"BG/Home", "BG/Back", "Click"}) SetActiveBetter(ShowTra->Find(unused), false);
    SetActiveBetter(node.Find("UI/Base/ProgressBG"), true);
    SetActiveBetter(countdownRoot, false);
    ResetInteraction();
}

void BackHomeBuilding::OnEnable() {
    ShowTra->SetLocalScale(InitRootScale);
    ShowTra->SetActive(false);
}

Vec3 BackHomeBuilding::InteractionPosition() const { return range->WorldCentre(); }

void BackHomeBuilding::Activate(bool replayOpening) {
    GetNode().SetActive(true);
    // Read before isOpen is set. A portal that is open already starts its stay anew, but plays the
    // opening only when asked to.
    const bool opens = replayOpening || !isOpen;
    isOpen = true;
    ResetInteraction();
    if (opens) animation->Play("Open_Start", {this, [this] { animation->Play("Open_Idle"); }});
}

void BackHomeBuilding::RefreshRemainingTime(float remainingTime) {
    // Rounded up: 59.2 seconds left show as 01:00, and the display goes only when nothing is left.
    const int seconds = std::max(0, int(std::ceil(remainingTime)));
    SetActiveBetter(countdownRoot, isOpen && seconds > 0);
    // The text is built only when the whole second has changed, though this may be called far more
    // often.
    if (std::exchange(displayedSeconds, seconds) != seconds)
        countdownText->SetText(fmt::format("{0:02}:{1:02}", seconds / 60, seconds % 60));
}

bool BackHomeBuilding::TickInteraction(MainPlayer& player, const Collider& body, double now) {
    if (!isOpen) return false;
    const bool isInside = Physics::Overlap(*range, body);
    // After ExpectArrival this holds until one tick finds him outside. Otherwise he would be sent
    // back from the portal he has just come out of.
    isArriving = isArriving && isInside;
    // An interrupted stay isn't paused but lost: the next one counts from zero.
    if (!isInside || isArriving || player.IsDeath || player.IsPausedBy(PlayerPauseSource::Presentation)) {
        ResetInteraction();
        return false;
    }
    // Runs once for each stay, as insidePlayer is empty until then and ResetInteraction empties it
    // again.
    if (!insidePlayer) {
        insidePlayer = &player;
        enteredAt = now;
        player.IsInBuilding = true;
        progress->GetNode().SetActive(true);
        LightRange(true);
        EvtDispatcher::Trigger(Events::OnOpen3DUI);
    }
    const double stayed = now - enteredAt;
    progress->SetFillAmount(float(stayed / Const::BackHomeTransferDuration));
    // It stays true on later ticks too, until the stay is reset.
    return stayed >= Const::BackHomeTransferDuration;
}

void BackHomeBuilding::ResetInteraction() {
    // Only a building that has set the flag takes it back. This runs on every tick while he is
    // outside, and would otherwise clear the flag that another building has set.
    if (insidePlayer) insidePlayer->IsInBuilding = false;
    insidePlayer = nullptr;
    progress->SetFillAmount(0);
    SetActiveBetter(&progress->GetNode(), false);
    LightRange(false);
}

void BackHomeBuilding::EndActivity() {
    isOpen = isArriving = false;
    RefreshRemainingTime(0);
    ResetInteraction();
}

void BackHomeBuilding::ClosePortal() {
    if (!isOpen) return;
    EndActivity();
    // The node stays active until the animation has ended. isOpen is false by now, so no new stay
    // begins meanwhile and a second call returns at once.
    animation->Play("Close_Start", {this, [this] { GetNode().SetActive(false); }});
}

// Unlike ClosePortal it also works on a portal that is closing already, and cuts its animation
// short.
void BackHomeBuilding::HideImmediately() {
    EndActivity();
    animation->Stop();
    GetNode().SetActive(false);
}

void BackHomeBuilding::OnDisable() { EndActivity(); }
