// What every foe has, however it behaves: its row, its hit points and bar, its reach, its loot, its death and return.
#pragma once

#include "engine/object/Callback.h"
#include "game/combat/Attacked.h"
#include "game/core/EnemyCurrencyReward.h"
#include "game/core/IEnumeratorItem.h"
#include "game/enemies/EnemyBehaviorProfile.h"

#include <limits>

class AIMap;
class CapsuleCollider;
class EnemyTip;
class EnemySpawnArea;
class EvtArgs;
struct AIData;

class BaseEnemy : public Attacked {
    COMPONENT(BaseEnemy, Attacked, ID, useBossTip)
public:
    int ID = 0;                                          // of its row
    const AIData* Data = nullptr;                        // none until it was set up
    EnemyBehaviorProfile BehaviorProfile;
    Ref<EnemyTip> Tip, bossTip;                          // over its head; fixed on the screen
    Ref<AIMap> m_Map;                                    // none in the tower
    Ref<EnemySpawnArea> SpawnArea;                       // the circle that it comes from
    Vec3 InitPos;                                        // home
    bool IsSleep = false;                                // dead and away, until it returns
    float RuntimeKnockbackScale = 1;                     // on what the player's weapons push
    std::vector<EnemyCurrencyReward> CurrencyRewards;

    Listeners<BaseEnemy&> LogicalDied{"LogicalDied"};    // the moment it dies

    // ---- life
    using Attacked::Init;
    // A row of its own, as the tower gives, is copied. An id without a row is logged and the foe switched off.
    virtual void Init(AIMap* map, const AIData* runtimeData = nullptr);
    virtual void Revive(bool isRestorePos);
    virtual void DestroySelf();                          // removed after its death, to return later
    virtual void Hide();
    virtual void Show();
    void SetSpawnArea(EnemySpawnArea* spawnArea);
    void SetUseBossTip(bool useFixedTip) { useBossTip = useFixedTip; }       // from the next set-up on
    void SetArrowState(bool isShow);

    // ---- fights
    virtual bool IsInCombat() const { return false; }
    float BasicAttackDamage() const;                     // of one full blow
    float TotalDps() const;
    int64_t Exp() const;                                 // for whoever kills it
    virtual bool IsSleepOffline() const;

    // Reach is measured from body edge to body edge.
    virtual float RawAttackRange() const;
    virtual float RawAttFollowRange() const;
    virtual float RawFearRange() const { return RawAttFollowRange(); }
    virtual float BodyRadius() const;
    virtual float TargetBodyRadius() const;
    virtual float AttackRange() const { return BodyRadius() + TargetBodyRadius() + RawAttackRange(); }
    virtual float AttFollowRange() const { return BodyRadius() + TargetBodyRadius() + RawAttFollowRange(); }
    virtual float FearRange() const { return BodyRadius() + TargetBodyRadius() + RawFearRange(); }
    virtual Vec3 CenterPos() const;
    Vec3 TopPos() const override;
    static constexpr float OutOfReach = std::numeric_limits<float>::max();
    float DistanceToTargetXZ(const Attacked* target) const;                  // OutOfReach without one
    bool IsTargetInAttackRange(const Attacked* target, float rangeScale = 1, float extraRange = 0) const;
    bool IsTargetInFollowRange(const Attacked* target) const { return DistanceToTargetXZ(target) <= AttFollowRange(); }
    bool IsTargetInFearRange(const Attacked* target) const { return DistanceToTargetXZ(target) <= FearRange(); }
    static bool IsPlayerWeaponAttack(const DamageResult& result);

    // ---- loot
    void RefreshCurrencyRewards();
    int GetFinalGoldAmount() const;
    virtual Vec3 GetCurrencyDropPosition() const { return CenterPos(); }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    float BeAttackDistance() const override { return BodyRadius(); }
    float FullHP() const override { return Data ? runtimeFullHP : Attacked::FullHP(); }
    float Weight() const override;
    void ReceiveDamage(const DamageResult& result) override;
    void OnDamageReceived(const DamageResult& result) override;
    void RefreshHP() override;
    void OnUpdate() override;
    void OnDeath() override;

protected:
    void BeginSleep();                                   // its time away begins, though it may still be seen falling

private:
    void RefreshFullHP();
    void SetUpBossTip();
    void ShowDamageTip(const DamageResult& result) const;
    void ShowHitEffect();
    void TryAddCurrencyReward(CurrencyType type, int amount, int objectCount, bool rejectGoldType, const char* fieldName);
    void DropCurrencies();
    void OnAttributeRefresh(const EvtArgs& args);
    void CompleteAreaBoss();
    Routine ISleep(float seconds);

    bool useBossTip = false;
    std::shared_ptr<const AIData> runtimeRow;
    float runtimeFullHP = 0;
    float recoveryDelayRemaining = 0;
    double lastHitEffectTime = -std::numeric_limits<double>::infinity();
    Ref<CapsuleCollider> bodyCollider;
    Ref<Node> arrow;
    IEnumeratorItem iSleep;                              // on the game clock: it runs on while the foe is switched off
};
