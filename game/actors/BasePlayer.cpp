/*
 * Runs the hero: movement by hand or by itself, facing, healing, reactions to hits, pause and
 * weapon changes. OnCreate gathers the components and binds their events, then Init applies skin
 * and weapon and sets IsInit, without which no input is taken. Each frame goes from input through
 * recovery, targets and skills to facing, and moveFaceDirection carries the direction of the walk
 * to the turn. Attack, hit, death and revival animations are handed to animAttackController, whose
 * action events come back through bound methods.
 */
#include "game/actors/BasePlayer.h"

#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/object/Scene.h"
#include "engine/render/Renderer.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "game/actors/CharacterModel.h"
#include "game/actors/PlayerTargetSensor.h"
#include "game/actors/PlayerWeaponModelUtility.h"
#include "game/actors/SubWeaponManager.h"
#include "game/actors/WeaponShow.h"
#include "game/core/AudioControl.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/effects/Pool_OBJ.h"
#include "game/core/save/PlayerInfo.h"
#include "game/growth/PASystem.h"
#include "game/growth/SkinItemModel.h"
#include "game/growth/SkinModel.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"
#include "game/ui/UIRoot.h"
#include "game/ui/world/Tip.h"

COMPONENT_TYPE(BasePlayer)

namespace {
constexpr float TurnFrameRate = 90;                      // the shares of a turn are those of such a frame

// The static is built on first use, so callers don't depend on the order in which globals are set
// up.
Ref<BasePlayer>& LastPlayer() {
    static Ref<BasePlayer> player;
    return player;
}
}

static void ShowFollowingTip(
    const BasePlayer& player, UITipType type, const std::string& text, Colour colour, std::optional<Colour> rim = {}) {
    Tip* const tip = Pool_OBJ::ShowTip(type, text, player.TopPos(), 1);
    if (!tip) return;
    tip->SetColor(colour);
    if (rim) tip->SetRim(*rim);
    tip->SetFollow(player.TopPos());
}

// The lambda holds this, so a copied player's control would still pause the first one.
BasePlayer::BasePlayer() : pauseControl([this](bool isPaused) { isPaused ? ApplyPause() : ApplyRestore(); }) {}

BasePlayer* BasePlayer::Inst() { return LastPlayer().Get(); }

// ---- life

void BasePlayer::OnCreate() {
    Attacked::OnCreate();
    // From here on Inst() gives the player created last, even before its Init.
    LastPlayer() = this;
    Tip = GetNode().Find("HeadObj/Head/Tip");
    if (const Node* const seats = GetNode().Find("FriendPointList"))
        for (int i = 0; i < seats->ChildCount(); i++) friendPoints.push_back(seats->Child(i));
    if (const auto* const capsule = GetNode().Get<CapsuleCollider>()) {
        H = capsule->Height();
        Radius = capsule->Radius();
    }
    playerRigidbody = GetNode().Get<RigidBody>();
    joystick = Scenes::Find<Joystick>();
    targetSensor = GetNode().GetInChildren<PlayerTargetSensor>();
    if (targetSensor) targetSensor->TargetsChanged.Add(Bind<&BasePlayer::RefreshSensorEnemies>(this));
    weaponShow = GetNode().GetOrAdd<WeaponShow>();
    weaponShow->Init(*this, WeaponGroupTra.Get());
    InitSkills();
    subWeaponManager = GetNode().GetOrAdd<SubWeaponManager>();
    subWeaponManager->Init(*this);
    animAttackController = GetNode().Get<PlayerAnimAttackController>();
    // Without the controller there is nothing left to bind. Later methods check for it again.
    if (!animAttackController) return;
    animAttackController->ActionStarted.Add(Bind<&BasePlayer::OnActionStarted>(this));
    animAttackController->ActionEventTriggered.Add(Bind<&BasePlayer::OnActionEvent>(this));
    animAttackController->ActionFinished.Add(Bind<&BasePlayer::OnActionFinished>(this));
    animAttackController->ActionCancelled.Add(Bind<&BasePlayer::OnActionCancelled>(this));
    animAttackController->SetMoveValue(0);
}

// A second look, for a joystick that wasn't there yet in OnCreate.
void BasePlayer::OnStart() { if (!joystick) joystick = Scenes::Find<Joystick>(); }

void BasePlayer::Init() {
    Attacked::Init();
    const auto listener = Bind<&BasePlayer::OnAttributeRefresh>(this);
    // Removing first keeps a repeated Init from registering the listener twice.
    EvtDispatcher::RemoveListener(Events::OnAttributeRefresh, listener);
    EvtDispatcher::AddListener(Events::OnAttributeRefresh, listener);
    SelectSkin();
    SetWeapon(DataContral::Weapon().GetCurrentWeapon(0));
    // Used without a check, so OnCreate must have run before Init.
    subWeaponManager->SyncFromEquipment();
    if (collider) collider->SetEnabled(true);
    // Opens MayMove only once skin and weapon are in place.
    IsInit = true;
    pauseControl.Initialize();
    if (UIRoot::Inst()) UIRoot::RefreshPlayerPauseState();
}

void BasePlayer::OnDisable() {
    Attacked::OnDisable();
    CancelPlayerSkill();
    MoveValue = 0;
    moveFaceDirection = {};
    // Stops the movement along the ground but keeps the vertical speed. A kinematic body is left
    // alone.
    if (playerRigidbody && !playerRigidbody->IsKinematic()) playerRigidbody->SetVelocity({0, playerRigidbody->Velocity().y, 0});
}

void BasePlayer::OnAttributeRefresh(const EvtArgs& args) {
    // Argument 0 is the attribute's id. Ids without a case are ignored.
    switch (args.Get<int>(0)) {
    case AttributeId::Health: return RefreshMaxHealth();
    case AttributeId::Speed: return RefreshSpeed();
    case AttributeId::AttackSpeed: return RefreshAttackSpeed();
    }
}

float BasePlayer::GetAttribute(int typeID) const { return PASystem::Inst().GetAttribute(typeID, AttributeQueryContext::OwnerPanel); }

float BasePlayer::AttackSpeed(AttributeQueryContext hand) const {
    // A negative bonus can't slow him: 0.25 gives 1.25, while -0.3 still gives 1.
    return 1 + std::max(0.f, PASystem::Inst().GetAttribute(AttributeId::AttackSpeed, hand));
}

void BasePlayer::RefreshAttackSpeed() {
    if (animAttackController) animAttackController->UpdateAttackSpeed(AttackSpeed(AttributeQueryContext::MainHand));
}

// ---- a frame

void BasePlayer::OnUpdate() {
    Attacked::OnUpdate();
    TickMoveInput();
    // Recovery counts real time and the skills below take Time::Delta. The floor of 0 keeps a
    // negative step from setting recovery back.
    TickPassiveRecovery(std::max(0.f, Time::RealDelta()));
    if (IsAttacking && !IsPause && !HasLiveTarget()) RefreshSensorEnemies();         // it fell by another hand
    TickSkills(Time::Delta());
    // Comes after the input, so that he turns by this frame's direction.
    TickFacing();
}

bool BasePlayer::MayMove() const { return IsInit && IsActive() && !IsPause && !IsDeath; }

void BasePlayer::TickMoveInput() {
    if (!MayMove()) return;
    const Vec2 pulled = joystick && joystick->IsActive() ? joystick->Direction() : Vec2{};     // also by a finger that rests
    // Opposite keys cancel each other: D and A together give 0.
    const auto axis = [](Key more, Key less) { return float(Device::IsKeyDown(more)) - float(Device::IsKeyDown(less)); };
    const Vec2 keys{axis(Key::D, Key::A), axis(Key::W, Key::S)};
    // Keys win over the joystick. They are normalised so that a diagonal isn't faster: W and D
    // give about (0.71, 0.71), of length 1, instead of (1, 1) with 1.41.
    const Vec2 input = keys == Vec2{} ? pulled : keys.Normalised();
    if (input != Vec2{}) {
        // Input by hand ends an auto move. With the flag down, a later StopAutoMove won't halt the
        // hand's movement.
        isAutoMoveInputActive = false;
        ManualMoveInputReceived();
        SetInput(input);
    } else if (!isAutoMoveInputActive) {
        // Reached only when nothing steers him. A running auto move has no input either and must
        // not be stopped here.
        ResetInput();
    }
}

void BasePlayer::SetInput(Vec2 input) {
    // The input's y becomes z in the world, so up on the stick is forward along z.
    moveFaceDirection = {input.x, 0, input.y};
    if (playerRigidbody) {
        playerRigidbody->SetVelocity(moveFaceDirection * (IsTestSpeed ? TestSpeed : Speed));
        MoveValue = playerRigidbody->Velocity().Length();
    }
    // In the first frame of a walk a MoveValue of 0 is replaced by 1, so that the controller
    // learns of the movement at once. Afterwards IsMoveing is set and the value is passed as it
    // is.
    SetMoving(IsMoveing || MoveValue > 0 ? MoveValue : 1);
    IsMoveing = true;
}

void BasePlayer::ResetInput() {
    isAutoMoveInputActive = false;
    if (playerRigidbody) {
        playerRigidbody->SetVelocity({});
        playerRigidbody->SetAngularVelocity({});
    }
    MoveValue = 0;
    moveFaceDirection = {};
    SetMoving(0);
    IsMoveing = false;
}

void BasePlayer::SetMoving(float value) {
    if (animAttackController) animAttackController->SetMoveValue(value);
}

void BasePlayer::ApplyAutoMove(Vec3 direction) {
    const Vec3 way = direction.Flat();
    // The limit is a squared length, so a flat direction of up to 0.01 counts as none and ends the
    // auto move.
    if (!CanAutoAttackControl() || way.LengthSquared() <= 0.0001f) return StopAutoMove();
    // Keeps the next TickMoveInput from resetting this movement when no key or stick is used.
    isAutoMoveInputActive = true;
    SetInput(way.Normalised().XZ());
}

void BasePlayer::StopAutoMove() {
    // Movement by hand is left alone, since only an auto move sets this flag.
    if (isAutoMoveInputActive) ResetInput();
}

void BasePlayer::ApplyKnockbackMovement(Vec3 delta) {
    // With a body, the knockback shifts the body's own position. Without one the base class
    // handles it.
    if (!playerRigidbody) return Attacked::ApplyKnockbackMovement(delta);
    if (delta == Vec3{}) return;
    playerRigidbody->SetPosition(playerRigidbody->Position() + delta);
    Physics::SyncTransforms();
}

void BasePlayer::TickFacing() {
    // He looks at the target only if the option is on and an armed controller has one in range.
    // Otherwise he looks where he walks.
    const bool facesTarget = faceTargetWhenCanAttack && animAttackController && animAttackController->HasWeapon()
        && animAttackController->IsTargetInRange();
    const Node* const target = facesTarget ? animAttackController->CurrentTarget() : nullptr;
    if (target) FaceDirection(target->Position() - Pos(), faceTargetLerp);
    else FaceDirection(moveFaceDirection, moveFaceLerp);
}

void BasePlayer::FaceDirection(Vec3 direction, float lerp) {
    // Standing still gives no direction, so he keeps his last rotation.
    if (direction.Flat().LengthSquared() <= 0.0001f) return;
    // Makes the turn independent of the frame rate. With a lerp of 0.2, a frame of 1/90 second
    // turns by 0.2 of what is left, and one of 1/45 by 1 - 0.8 * 0.8 = 0.36, as much as two short
    // ones. The lerp must not exceed 1, as a negative base would give NaN here.
    const float share = 1 - std::pow(1 - lerp, Time::Delta() * TurnFrameRate);
    GetNode().SetRotation(Slerp(GetNode().Rotation(), Quat::Look(direction.Flat()), share));
}

// ---- healing and being hit

void BasePlayer::TickPassiveRecovery(float realSeconds) {
    if (!AllowsPassiveRecovery()) return;
    recoveryElapsed += realSeconds;
    // A long frame can hold several intervals: with an interval of 5 and 11 seconds elapsed he
    // heals twice and 1 second is kept. The interval must be above 0, or the loop wouldn't end.
    while (recoveryElapsed >= Const::PlayerRecoveryInterval) {
        recoveryElapsed -= Const::PlayerRecoveryInterval;
        // An interval that ends while he is dead, paused or at full health is spent, so no burst
        // of healing follows later.
        if (IsDeath || IsPause || IsHpFull()) continue;
        ApplyRecovery(PASystem::Inst().GetAttribute(AttributeId::Recovery), true);
    }
}

float BasePlayer::ApplyRecovery(float amount, bool showTip) {
    const float before = HP;
    if (amount > 0) AdjustHP(amount);
    // Compares HP before and after, so the result and the tip show what AdjustHP really added and
    // not what was asked for.
    const float gained = std::max(0.f, HP - before);
    if (showTip && gained > 0) ShowRecoveryTip(gained);
    return gained;
}

void BasePlayer::ShowRecoveryTip(float actualRecovery) {
    constexpr float worthSaying = 0.01f;                 // of full health
    // Keeps small healing quiet: at 500 full health a gain below 5 shows nothing, while 7.2 is
    // rounded up to 8.
    if (actualRecovery < FullHP() * worthSaying) return;
    const int amount = int(std::ceil(actualRecovery));
    ShowFollowingTip(*this, UITipType::Recovery, EngineExtension::ToNumString(amount), RecoveryTipColor);
}

void BasePlayer::OnDamageReceived(const DamageResult& result) {
    AudioControl::ShowSFX("Hero_Hurt");
    constexpr Colour paleRim{1, 0.96f, 0.86f};           // his red can't be read on a dark one
    if (DataContral::PlayerData().HasFightTips)
        ShowFollowingTip(*this, UITipType::Attack, EngineExtension::ToNumString(result.FinalDamage), ReceivedDamageTipColor, paleRim);
    if (animAttackController) animAttackController->PlayHitReaction();
}

void BasePlayer::PlayDeathAnimation(Callback<> onComplete) {
    if (animAttackController) return animAttackController->PlayDeath(std::move(onComplete));
    Log::Error("[BasePlayer] 玩家缺少攻击动画控制器，死亡流程将直接进入下一阶段。");
    // Without an animation the callback runs at once, so that whoever waits for the end of the
    // death can go on.
    onComplete();
}

void BasePlayer::PlayReviveAnimation(Callback<> onComplete) {
    if (animAttackController) return animAttackController->PlayRevive(std::move(onComplete));
    Log::Error("[BasePlayer] 玩家缺少攻击动画控制器，复活流程将直接完成。");
    onComplete();
}

void BasePlayer::OnDeath() {
    Attacked::OnDeath();
    ResetInput();
    // The same answer decides whether his own skills are cancelled and what the sub weapons are
    // told about theirs.
    if (!PreserveStartedSkills()) CancelPlayerSkill();
    if (subWeaponManager) subWeaponManager->StopAllCombat(PreserveStartedSkills());
}

// ---- standing still

void BasePlayer::ApplyPause() {
    // Set first, so that MayMove already refuses input while the rest is stopped.
    IsPause = true;
    ResetInput();
    if (!PreserveStartedSkills()) CancelPlayerSkill();
    if (subWeaponManager) subWeaponManager->StopAllCombat(PreserveStartedSkills());
    if (!animAttackController) return;
    animAttackController->SetTarget(nullptr);
    animAttackController->CancelCurrentAction();
}

void BasePlayer::ApplyRestore() {
    IsPause = false;
    // ApplyPause took the controller's target away. A live one is synced again at once, otherwise
    // the sensor looks for new ones.
    if (HasLiveTarget() || !targetSensor) SyncAttackTarget();
    else targetSensor->RefreshTargets();
}

// ---- weapon and looks

void BasePlayer::SetWeapon(WeaponItemModel* item) {
    weapon = item;
    const PlayerWeaponAnimSet* set = nullptr;
    if (animAttackController) {
        // Comes first, because the weapon models below need the animation set that the controller
        // holds for the new item. Null stands for empty hands.
        animAttackController->SetWeapon(item ? item->WeaponType() : BaseWeaponType::Empty, item);
        set = animAttackController->CurrentWeapon();
    }
    PlayerWeaponModelUtility::Refresh(WeaponGroupTra.Get(), OffHandWeaponGroupTra.Get(), item, set);
    // The sensor reports changes through TargetsChanged, which is bound to RefreshSensorEnemies.
    // Without a sensor that has to be called directly.
    if (targetSensor) targetSensor->SetWeapon(item);
    else RefreshSensorEnemies();
    if (weaponShow) weaponShow->SetWeapon(item);
    RebuildPlayerSkillEntries();
    // Follows the change of weapon, so that the speed reaches the controller with the new one
    // already set.
    RefreshAttackSpeed();
}

void BasePlayer::ClearWeapon() {
    SetWeapon(nullptr);
    if (!animAttackController) return;
    // Empty hands need no target, and an attack begun with the old weapon must not run on.
    animAttackController->SetTarget(nullptr);
    animAttackController->CancelCurrentAction();
}

// Init takes this way, with the skin chosen at present. The other overload takes a given skin and
// returns CharacterModel's answer.
void BasePlayer::SelectSkin() { SelectSkin(DataContral::Skin().GetCurrentSkin().ID()); }

bool BasePlayer::SelectSkin(int skinID) {
    return CharacterModel::Select("BasePlayer", GetNode(), Model.Get(), skinID, WeaponGroupTra.Get(), OffHandWeaponGroupTra.Get());
}
