// The hero, on the map and in the tower: he goes where he is sent, and strikes by himself whatever comes within reach.
#pragma once

#include "game/actors/PauseControl.h"
#include "game/actors/PlayerAnimAttackController.h"
#include "game/combat/Attacked.h"
#include "game/combat/LifeStealTipContext.h"
#include "game/combat/skills/SkillCastContext.h"
#include "game/core/EvtDispatcher.h"

class Joystick;
class PlayerTargetSensor;
class SceneBoxItemModel;
class SkillExecutor;
class SubWeaponManager;
class WeaponItemModel;
class WeaponShow;

class BasePlayer : public Attacked {
    COMPONENT(BasePlayer, Attacked, WeaponGroupTra, OffHandWeaponGroupTra, IsTestSpeed, TestSpeed, faceTargetWhenCanAttack, faceTargetLerp,
              moveFaceLerp, sceneBoxCarryPoint)
public:
    BasePlayer();
    static constexpr Colour ReceivedDamageTipColor{225 / 255.f, 60 / 255.f, 47 / 255.f};
    static constexpr Colour RecoveryTipColor{129 / 255.f, 212 / 255.f, 105 / 255.f};
    // Out of reach of everything: where enemies see a hero who is paused or dead.
    static constexpr Vec3 FarPoint{10000, 0, 0};
    static BasePlayer* Inst();                                               // the one created last; none when there is none

    Listeners<> ManualMoveInputReceived{"ManualMoveInputReceived"};          // every frame in which the player steers
    Listeners<bool> AutoAttackStateChanged{"AutoAttackStateChanged"}, AttackStateChanged{"AttackStateChanged"};

    void OnCreate() override;
    void OnStart() override;
    void OnDisable() override;
    void Init() override;

    // ---- where he is, and how he does
    Vec3 Pos() const override { return GetNode().Position(); }
    Vec3 CombatTargetPos() const { return IsPause || IsDeath ? FarPoint : Pos(); }
    Vec3 CenterPos() const { return Pos() + Vec3{0, H * 0.5f, 0}; }
    Vec3 TopPos() const override { return Pos() + Vec3{0, H, 0}; }
    float BeAttackDistance() const override { return Radius; }
    float GetAttribute(int typeID) const override;
    bool IsActivelyMoving() const { return IsMoveing && !IsPause && !IsDeath; }
    bool IsPause = false, IsInit = false, IsAttacking = false, IsMoveing = false;
    bool IsInBuilding = false;                                               // told by buildings; no auto-attack inside
    float H = 0, Radius = 0, Speed = 0;
    Ref<Node> WeaponGroupTra, OffHandWeaponGroupTra;
    Ref<Node> Tip;
    const std::vector<Ref<Node>>& FriendPointList() const { return friendPoints; }     // a seat for each follower

    // ---- standing still
    void SetPauseSource(PlayerPauseSource source, bool paused, const Object* holder = nullptr) {
        pauseControl.SetPaused(source, paused, holder);
    }
    bool IsPausedBy(PlayerPauseSource source) const { return pauseControl.IsPausedBy(source); }
    virtual void ApplyPause();
    virtual void ApplyRestore();

    // ---- moving
    virtual void SetInput(Vec2 input);                                       // x right, y forward, up to 1 long
    virtual void ResetInput();
    void ApplyAutoMove(Vec3 direction);
    void StopAutoMove();
    void ApplyKnockbackMovement(Vec3 delta) override;

    // ---- weapon, looks, attributes
    void SetWeapon(WeaponItemModel* weapon);
    void ClearWeapon();
    WeaponItemModel* Weapon() const { return weapon.Get(); }
    virtual void SelectSkin();
    bool SelectSkin(int skinID);
    virtual void RefreshSpeed() { Speed = 0; }
    virtual void RefreshMaxHealth() {}
    virtual void RefreshAttackSpeed();
    virtual float AttackSpeed(AttributeQueryContext hand) const;             // 1: as the tables have it
    SubWeaponManager* SubWeapons() const { return subWeaponManager.Get(); }

    // ---- being hit and healing
    void OnDamageReceived(const DamageResult& result) override;
    virtual float IncomingDamageMultiplier() const { return 1; }
    virtual bool AllowsPassiveRecovery() const { return true; }
    float ApplyRecovery(float amount, bool showTip);                         // returns what he really gained
    virtual void ShowRecoveryTip(float actualRecovery);
    void PlayDeathAnimation(Callback<> onComplete);
    void PlayReviveAnimation(Callback<> onComplete);
    void OnDeath() override;

    // ---- fighting
    Ref<Attacked> AttackEnemy;
    PlayerAnimAttackController* AnimAttackController() const { return animAttackController.Get(); }
    void StartAttack();
    void EndAttack(bool cancelAction = true);
    void SyncAttackTarget();
    void RefreshSensorEnemies();
    void CancelCurrentAction();
    bool CanAutoAttackControl() const;
    bool HasAttackableTargetInRange() const;
    void NotifyAutoAttackStateChanged(bool state) { AutoAttackStateChanged(state); }
    DamageResult ApplyCombatDamage(Attacked* target, float damage, CombatDamageSourceType sourceType, KnockbackData knockback,
        bool canCrit, LifeStealTipContext* tipContext);
    std::shared_ptr<LifeStealTipContext> CreateLifeStealTipContext(LifeStealTipMode mode);
    void OnDamageDealt(const DamageResult& result) override;
    virtual void OnEnemyDefeated(Attacked&) {}
    virtual bool TryFinishNormalHit(const DamageResult&) { return false; }
    virtual int AdditionalNormalProjectiles() const { return 0; }
    virtual float TotalDps() const;                                          // of the main hand
    float BasicAttackCycle() const;                                          // seconds from one attack to the next
    float BasicAttackDamage() const { return BasicAttackCycle() * std::max(0.f, TotalDps()); }
    float NormalAttackDamage(const PlayerAnimActionContext& context) const;
    KnockbackData NormalAttackKnockback() const;

    // ---- the skill of his main weapon, cast between two blows
    virtual bool PreserveStartedSkills() const { return false; }             // what he has cast goes on when he is paused or falls
    bool TryStartQueuedPlayerSkill();

    void OnUpdate() override;

    // ---- a treasure box over his head (BasePlayerCarry.cpp): he can't fight meanwhile
    bool HasSceneBox() const { return bool(carriedSceneBox); }
    bool TryCarrySceneBox(const std::shared_ptr<SceneBoxItemModel>& item);
    bool TryStoreCarriedSceneBox(int& slotIndex);        // on the first free shelf; -1 when there is none
    void OnDestroy() override;

protected:
    Joystick* GetJoystick() const { return joystick.Get(); }
    RigidBody* Body() const { return playerRigidbody.Get(); }

private:
    void OnAttributeRefresh(const EvtArgs& args);
    void SetCarrying(std::shared_ptr<SceneBoxItemModel> box);
    void TickMoveInput();
    void TickPassiveRecovery(float realSeconds);
    void TickFacing();
    void FaceDirection(Vec3 direction, float lerp);
    bool MayMove() const;
    void SetMoving(float value);
    bool HasLiveTarget() const;

    void OnActionStarted(const PlayerAnimActionContext& context);
    void OnActionEvent(const PlayerAnimActionEventContext& context);
    void OnActionFinished(const PlayerAnimActionContext& context);
    void OnActionCancelled(const PlayerAnimActionContext& context);
    void PlayHitSound(const DamageResult& result);

    void InitSkills();
    void RebuildPlayerSkillEntries();
    void TickSkills(float seconds);
    bool CanUseSkill() const;
    SkillContextRef MakeSkillContext();
    void OnPlayerSkillFinished(const SkillRuntimeRef& skill);
    void CancelPlayerSkill();
    void ApplyActionDamage(const PlayerAnimActionContext& context, LifeStealTipContext& tip);

    PauseControl pauseControl;
    Ref<PlayerAnimAttackController> animAttackController;
    Ref<Joystick> joystick;
    Ref<RigidBody> playerRigidbody;
    Ref<PlayerTargetSensor> targetSensor;
    Ref<WeaponShow> weaponShow;
    Ref<SubWeaponManager> subWeaponManager;
    Ref<SkillCaster> skillCaster;
    Ref<SkillExecutor> skillExecutor;
    Ref<::WeaponItemModel> weapon;
    Ref<Node> sceneBoxCarryPoint;
    std::shared_ptr<SceneBoxItemModel> carriedSceneBox;
    std::vector<Ref<Node>> friendPoints;

    bool IsTestSpeed = false, faceTargetWhenCanAttack = true, isAutoMoveInputActive = false;
    float TestSpeed = 2, faceTargetLerp = 0.15f, moveFaceLerp = 0.15f;
    float MoveValue = 0, recoveryElapsed = 0;
    Vec3 moveFaceDirection;

    std::vector<Ref<Attacked>> actionTargets;            // reused by every blow
    int lastHitSoundFrame = -1;
    std::vector<std::shared_ptr<LifeStealTipContext>> lifeStealTips;         // reused once nobody holds one any more
    std::shared_ptr<LifeStealTipContext> currentRangedLifeStealTipContext;
};
