// How the hero falls, and how he gets up again.
#include "game/actors/MainPlayer.h"

#include "engine/navigation/Navigation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Touches.h"
#include "game/actors/FollowerSeats.h"
#include "game/actors/SubWeaponManager.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/enemies/BaseEnemy.h"
#include "game/enemies/EnemyVisibilityManager.h"
#include "game/online/SDKManager.h"
#include "game/screens/DeathPanel.h"
#include "game/ui/TipPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeCameraControl.h"
#include "game/world/FreeControl.h"

// Shared by the camera's flight and the wait before the tip, so that the tip comes about when the
// camera arrives.
static constexpr float CameraWayHome = 1.1f;             // seconds

void MainPlayer::ReceiveDamage(const DamageResult& result) {
    const auto* const enemy = dynamic_cast<const BaseEnemy*>(result.Attacker);
    damageSourceMonsterID = enemy ? enemy->ID : 0;
    // Clears the id on every way out, exceptions included. OnDeath can read it while the base
    // handles the hit, and a death outside a hit names no killer.
    const struct Source { int& id; ~Source() { id = 0; } } source{damageSourceMonsterID};
    BasePlayer::ReceiveDamage(result);
}

void MainPlayer::OnDeath() {
    // Opens the choice anew for this defeat; whoever settles it first sets the flag.
    deathChoiceHandled = false;
    std::map<std::string, std::string> parameters;
    if (damageSourceMonsterID > 0) parameters["KillerMonsterID"] = std::to_string(damageSourceMonsterID);
    SDKManager::SendEvent("PlayerDeath", std::move(parameters));
    BasePlayer::OnDeath();
    EndAttack();
    // Claimed under his own name, and CompleteRevive must let go with the same source and holder,
    // or he would stay still for good.
    SetPauseSource(PlayerPauseSource::Presentation, true, this);
    ShowDeathEffect(BeAttackDistance());
    PlayDeathAnimation(Bind<&MainPlayer::OnDeathAnimationFinished>(this));
}

void MainPlayer::OnDeathAnimationFinished() { StartRoutine(DecideDeath()); }

// A king who fell with him is shown first: the camera and the screen are his until then.
Routine MainPlayer::DecideDeath() {
    co_await Until([] { return !FreeControl::Inst() || !FreeControl::Inst()->IsSceneFocusRunning(); });
    // He got up on the spot last time: not twice in a row.
    if (std::exchange(IsRevive, false)) {
        RespawnAtBirthPoint();
    } else if (UIRoot::Inst() && DataContral::CurrentWorld().CurrentAreaIndex() > 0) {       // the first land is kind: nobody is asked
        UIRoot::Add<DeathPanel>().Init(Bind<&MainPlayer::OnDeathChoiceFinished>(this));
    } else if (!std::exchange(deathChoiceHandled, true)) {
        RespawnAtBirthPoint();
        co_await Seconds(CameraWayHome);                 // he reads it while he gets up
        // Asked again, because the screen may have gone during the wait.
        if (UIRoot::Inst()) UIRoot::Add<TipPanel>().ShowNormalTip("倒下了，钱袋空了。练强再来！");
    }
}

void MainPlayer::OnDeathChoiceFinished(bool shouldRevive) {
    // Only the first answer counts; a second would start another revival.
    if (std::exchange(deathChoiceHandled, true)) return;
    IsRevive = shouldRevive;
    if (shouldRevive) BeginRevive();
    else RespawnAtBirthPoint();
}

void MainPlayer::NotifyPlayerLeaveArea() { EvtDispatcher::Trigger(Events::OnPlayerLeaveArea); }

Vec3 MainPlayer::BirthPoint() const {
    return DataContral::Player->IsBuilt(UnlockBuildType::HomeArea) ? BuiltHomeBirthPoint : InitPos;
}

void MainPlayer::RespawnAtBirthPoint() {
    // The order matters: he leaves the area and loses his load, the camera lets go before he jumps
    // so that it can fly after him, and enemies are refreshed once he is at the new place. Without
    // a camera the revival begins at once, otherwise when the flight ends.
    NotifyPlayerLeaveArea();
    CleanAllResources();
    FreeCameraControl* const camera = FreeCameraControl::Inst();
    if (camera) camera->StopFollow();
    TeleportTo(BirthPoint());
    EnemyVisibilityManager::RefreshAllNow();
    if (camera) camera->MoveTo(BirthPoint(), CameraWayHome, Bind<&MainPlayer::OnCameraAtBirthPoint>(this));
    else BeginRevive();
}

void MainPlayer::OnCameraAtBirthPoint() {
    // Once more, now that the camera has come to its new place as well.
    EnemyVisibilityManager::RefreshAllNow();
    if (FreeCameraControl* const camera = FreeCameraControl::Inst()) camera->StartFollow();
    BeginRevive();
}

void MainPlayer::BeginRevive() { PlayReviveAnimation(Bind<&MainPlayer::CompleteRevive>(this)); }

// Both ways end here, on the spot and at the birth point. Letting go drops only this claim;
// another pause source still holds him.
void MainPlayer::CompleteRevive() {
    HP = FullHP();
    RefreshHP();
    ResetForNewSpawn();                                  // before he is let go: he looks for a target then
    SetPauseSource(PlayerPauseSource::Presentation, false, this);
}

void MainPlayer::TeleportTo(Vec3 position) {
    GetNode().SetPosition(position);
    // Body and agent are moved along with the node so that neither is left at the old place. Warp
    // is only asked of an agent that stands on the mesh.
    if (Body()) Body()->SetPosition(position);
    if (navMeshAgent && navMeshAgent->IsOnMesh()) navMeshAgent->Warp(position);
    // Lets physics queries see the new place at once, before weapons and companions are set around
    // him.
    Physics::SyncTransforms();
    if (SubWeapons()) SubWeapons()->ResetAgentTransforms();
    if (FollowerSeats::Inst()) FollowerSeats::Inst()->ResetFriendPos();
}

// ---- standing still

void MainPlayer::ApplyPause() {
    BasePlayer::ApplyPause();
    if (GetJoystick()) GetJoystick()->Reset();
    if (triggerTra) triggerTra->SetLayer(Const::IgnoreRaycastLayerIndex);
    SetBodyPhysicsSuspended(true);
}

// Body and sensor first: he takes a target in the base, and what he does to it may hold him again.
void MainPlayer::ApplyRestore() {
    SetBodyPhysicsSuspended(false);
    if (triggerTra) triggerTra->SetLayer(Const::PlayerTriggerLayerIndex);
    BasePlayer::ApplyRestore();
    // IsPause is read again because the base call may have paused him meanwhile; then the joystick
    // takes up no finger.
    if (GetJoystick() && !IsPause) Touches::TakeUp(*GetJoystick());
}

void MainPlayer::SetBodyPhysicsSuspended(bool suspended) {
    // A repeated call changes nothing, so a walking hero doesn't lose his speed to a second
    // release.
    if (!Body() || isBodyPhysicsSuspended == suspended) return;
    isBodyPhysicsSuspended = suspended;
    Body()->SetVelocity({});
    Body()->SetAngularVelocity({});
    // Only the outer two axes of the first set follow the pause; the middle one and the whole
    // second set stay frozen either way.
    Body()->Freeze({suspended, true, suspended}, {true, true, true});
}
