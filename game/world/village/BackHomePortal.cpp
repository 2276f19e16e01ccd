/*
 * Keeps a pair of linked portals in step with one ability record, the one under BackHomeKey. A
 * request, free or paid by an advert, only adds that record; the model's change event then opens
 * both ends, or closes them once the record is gone. At each frame's end the remaining time is
 * passed to the buildings and a finished interaction at one end moves the hero to the other. Init
 * has to come first, since it sets the hero and subscribes to the model.
 */
#include "game/world/village/BackHomePortal.h"

#include "engine/navigation/Navigation.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/actors/MainPlayer.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/enemies/EnemyVisibilityManager.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TempAbilityModel.h"
#include "game/online/SDKManager.h"
#include "game/world/FreeCameraControl.h"
#include "game/world/village/BackHomeBuilding.h"

COMPONENT_TYPE(BackHomePortal)

static TempAbilityModel& Abilities() { return *DataContral::CurrentWorld().TempAbilities; }

void BackHomePortal::Init(MainPlayer& hero) {
    // Both ends must be set and must differ, or the hero would be sent to where he already stands.
    // The throw comes before inst and the subscription are set.
    if (!backHomeBuilding || !outsideBackHomeBuilding || backHomeBuilding == outsideBackHomeBuilding)
        throw InvalidOperation("FreeControl 必须配置不同的家旁和外部传送建筑。");
    inst = this;
    player = &hero;
    Abilities().StateChanged.Add(Bind<&BackHomePortal::OnAbilityChanged>(this));
    // A record that is already running is opened by hand, without replaying the opening; later
    // changes come through the listener.
    if (const TempAbilityRecord* const running = Abilities().GetAbility(TempAbility::BackHomeKey))
        Open(TempAbility::ArrivalPosition(*running), false);
    else ClearBackHome();
}

// ---- asking for it

bool BackHomePortal::IsTooCloseToBackHome() const {
    // Standing at exactly the minimum distance still counts as too close.
    return EngineExtension::DistanceXZ(player->Pos(), backHomeBuilding->Pos()) <= Const::BackHomeMinimumDistance;
}

bool BackHomePortal::TryUseBackHome(bool useAD, Callback<bool> completed) {
    // A reference into the player data, so that setting it below changes what SaveData writes.
    bool& hasUsedFree = DataContral::PlayerData().HasUsedFreeBackHome;
    const bool isOpen = DataContral::Player->Features->IsOpen(FeatureId::BackHome);
    // useAD must match the state of the free use: with the free one unspent only false is
    // accepted, afterwards only true. A refusal returns before anything changes.
    if (!isOpen || backHomeADPending || IsTooCloseToBackHome() || useAD != hasUsedFree) return false;
    // Taken now, so that the portal opens where he asked for it even if he has moved by the time
    // the advert ends.
    const Vec3 position = player->Pos();
    if (!useAD) {
        hasUsedFree = true;
        ActivateBackHome(position);
        DataContral::SaveData();
        completed(true);
        return true;
    }
    // Refuses further requests until the answer arrives or ClearBackHome resets it.
    backHomeADPending = true;
    // The answer carries the session number from the time of asking. If that was 3 and
    // ClearBackHome has since made it 4, the answer is dropped and completed is not called.
    const auto answer = [this, position, completed, asked = backHomeSessionVersion](bool hasWatched) {
        if (!IsActive() || asked != backHomeSessionVersion) return;
        backHomeADPending = false;
        if (hasWatched) ActivateBackHome(position);
        completed(hasWatched);
    };
    // Without an SDKManager the answer is false at once, so completed has already run when this
    // method returns true. True means that the request was accepted, not that the portal is open.
    if (SDKManager* const adverts = SDKManager::Inst()) adverts->ShowRewardAD("BackHome", {this, answer});
    else answer(false);
    return true;
}

// Touches no building itself: OnAbilityChanged opens them when the model reports the key.
void BackHomePortal::ActivateBackHome(Vec3 position) { Abilities().AddAbility(TempAbility::BackHome(position)); }

// ---- open and shut, as the ability says

void BackHomePortal::OnAbilityChanged(const std::string& key) {
    if (key != TempAbility::BackHomeKey || !IsActive()) return;
    // A record that is present, new or changed, opens the portal again at its own arrival
    // position; a missing one means that the ability has ended, and both ends close.
    if (const TempAbilityRecord* const running = Abilities().GetAbility(key)) return Open(TempAbility::ArrivalPosition(*running), true);
    backHomeActive = false;
    backHomeBuilding->ClosePortal();
    outsideBackHomeBuilding->ClosePortal();
}

void BackHomePortal::Open(Vec3 arrival, bool replayOpening) {
    backHomeBuilding->ResetInteraction();
    outsideBackHomeBuilding->ResetInteraction();
    // An open portal that isn't replayed keeps its place. Moving comes before activation, and the
    // transforms are synced afterwards so that physics works with the new position.
    if (replayOpening || !backHomeActive) PlaceOutside(arrival);
    backHomeBuilding->Activate(false);
    outsideBackHomeBuilding->Activate(replayOpening);
    Physics::SyncTransforms();
    backHomeActive = true;
}

void BackHomePortal::PlaceOutside(Vec3 arrival) {
    arrivalPosition = arrival;
    // The order matters: aligning the arrival point moves the building, and only then does
    // InteractionPosition give the spot that the next line tries to make reachable.
    // arrivalPosition keeps the unadjusted place for the way back.
    outsideBackHomeBuilding->AlignArrivalPoint(arrival);
    outsideBackHomeBuilding->AlignInteractionPosition(ResolveBackHomeInteractionPosition(outsideBackHomeBuilding->InteractionPosition()));
}

// As far from him as was meant, or nearer: where he can walk to.
Vec3 BackHomePortal::ResolveBackHomeInteractionPosition(Vec3 initialPosition) const {
    constexpr int BackHomePositionAttempts = 3;
    constexpr float BackHomeNavMeshSampleDistance = 0.5f;
    const Vec3 hero = player->Pos();
    Vec3 start, place;
    NavPath way;
    // With no walkable ground within half a unit of the hero no path can be tested, so his own
    // position is used.
    if (!Navigation::Sample(hero, BackHomeNavMeshSampleDistance, Areas::All, start)) return hero;
    for (int i = BackHomePositionAttempts; i > 0; i--) {
        // Tries the full distance first, then two thirds, then one third: for a spot 6 units away
        // that is 6, 4 and 2 units from the hero.
        const Vec3 candidate = Lerp(hero, initialPosition, float(i) / BackHomePositionAttempts);
        if (!Navigation::Sample(candidate, BackHomeNavMeshSampleDistance, Areas::All, place)) continue;
        // A walkable point may lie on ground that is cut off from him, so only a complete path is
        // accepted.
        if (Navigation::FindPath(start, place, Areas::All, way) && way.status == NavPath::Complete) return place;
    }
    return hero;
}

void BackHomePortal::ClearBackHome() {
    backHomeActive = backHomeADPending = false;
    // Makes the answer of an advert that is still running count for nothing.
    backHomeSessionVersion++;
    // The buildings may be unset here, because OnDisable doesn't depend on Init having accepted
    // them.
    if (backHomeBuilding) backHomeBuilding->HideImmediately();
    if (outsideBackHomeBuilding) outsideBackHomeBuilding->HideImmediately();
}

void BackHomePortal::OnDisable() {
    // Abilities() reads the current world, so it may only be asked while there is one.
    if (DataContral::HasWorld()) Abilities().RemoveAbility(TempAbility::BackHomeKey);
    ClearBackHome();
}

// ---- going through it

void BackHomePortal::OnFrameEnd() {
    if (!backHomeActive || !player) return;
    const TempAbilityRecord* const running = Abilities().GetAbility(TempAbility::BackHomeKey);
    // The record is gone but the ends are still open: the change handler is run by hand to close
    // them.
    if (!running) return OnAbilityChanged(TempAbility::BackHomeKey);
    for (const Ref<BackHomeBuilding>& end : {backHomeBuilding, outsideBackHomeBuilding}) end->RefreshRemainingTime(running->RemainingTime);
    const Collider& body = player->GetNode().Need<CapsuleCollider>();
    const double now = Time::RealNow();
    // The outer end is asked first and the home end only if that one isn't finished, so at most
    // one transfer happens in a frame. The way home leads to the building's arrival point, the way
    // out to the place where the portal was opened.
    if (outsideBackHomeBuilding->TickInteraction(*player, body, now))
        TransferBackHome(*backHomeBuilding, backHomeBuilding->ArrivalPosition());
    else if (backHomeBuilding->TickInteraction(*player, body, now)) TransferBackHome(*outsideBackHomeBuilding, arrivalPosition);
}

void BackHomePortal::TransferBackHome(BackHomeBuilding& destination, Vec3 place) {
    backHomeBuilding->ResetInteraction();
    outsideBackHomeBuilding->ResetInteraction();
    // The destination is told before the hero lands in it, and the area is left while he still
    // stands there. Camera and enemy visibility follow the teleport because they depend on his new
    // position.
    destination.ExpectArrival();
    player->NotifyPlayerLeaveArea();
    player->TeleportTo(place);
    if (FreeCameraControl* const camera = FreeCameraControl::Inst()) camera->SnapToPlayer();
    EnemyVisibilityManager::RefreshAllNow();
}
