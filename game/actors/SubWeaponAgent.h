// A weapon that floats at the hero's shoulder. It looks for foes, strikes and casts by itself, in its own rhythm; what it does
// counts as his doing. A blade flies out and comes back, a bow stays where it is and shoots.
#pragma once

#include "engine/object/Node.h"
#include "game/actors/SubWeaponConfig.h"
#include "game/combat/CombatActionShowPlayback.h"
#include "game/combat/skills/SkillCastContext.h"

class AnimationPlayer;
class BasePlayer;
class SkillExecutor;
class SpriteRenderer;
class SubWeaponManager;
class TrailRenderer;
class WeaponItemModel;
struct WeaponShowSet;

class SubWeaponAgent : public Component {
    COMPONENT(SubWeaponAgent, Component)
public:
    static constexpr float NoTargetSearchInterval = 0.1f;

    void Init(SubWeaponManager& manager, BasePlayer& player, WeaponItemModel& item, int seatIndex);
    void RefreshWeapon(WeaponItemModel& item);           // it may have changed
    // What it has cast before goes on when that is preserved.
    void StopCombat(bool playIdle, bool preserveStartedSkills);
    int SeatIndex() const { return seatIndex; }
    int WeaponId() const;                                // -1 without a weapon
    bool IsBusy() const { return isAttacking; }

    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    bool IsStoppedByOwner() const;
    float Attribute(int typeID) const;
    float AttackDuration() const;
    float AttackInterval() const;
    float BasicAttackDamage() const;
    float NormalAttackDamage() const;

    Vec3 Slot() const;
    void FollowSlot(bool turns);
    void Face(Vec3 point);
    void Idle(float fade);

    Attacked* FindTarget();
    int FindAround(Vec3 centre, float radius);           // how many colliders the buffer holds then

    void StartAttack(Attacked& target);
    void StepAttack(float seconds);
    bool FireEvents();                                   // false when one of them has stopped the attack
    void PlayShow(CombatActionEventType type, const std::string& customEvent, const std::shared_ptr<LifeStealTipContext>& tip);
    void Strike(LifeStealTipContext& tip);
    void MoveAlongAttack();
    Vec3 PlaceInAttack(float seconds) const;             // of a blade, so long after its start

    void RebuildSkill();
    bool CanQueueSkill(SkillRuntimeEntry& skill);
    bool TryStartQueuedSkill();
    SkillContextRef MakeSkillContext(const Attacked& target);

    Ref<SubWeaponManager> manager;
    Ref<BasePlayer> owner;
    Ref<WeaponItemModel> weapon;
    int seatIndex = -1;
    const SubWeaponAnimSet* animSet = nullptr;
    const WeaponShowSet* showSet = nullptr;

    Ref<Node> modelRoot, activeWeapon;                   // the second: the model that shows
    Ref<AnimationPlayer> animComponent;
    Ref<TrailRenderer> trail;
    Ref<SpriteRenderer> glow;                            // in the colour of its grade
    CombatShootPointUtility::Cache shootPoint;
    Ref<SkillCaster> skillCaster;
    Ref<SkillExecutor> skillExecutor;
    std::string skillId;

    // ---- the running attack
    bool isAttacking = false;
    float elapsed = 0, duration = 0;
    size_t nextEvent = 0;
    Vec3 start, strikePoint, aimPoint;
    TargetRef attackTarget;
    std::shared_ptr<LifeStealTipContext> rangedTip;
    float attackCooldownRemaining = 0;                   // below 0: how late the frame is. Its attack began back then

    // ---- who was found in this frame
    std::vector<Collider*> found;
    std::vector<Ref<Attacked>> hitTargets;
    TargetRef searchTarget;
    int searchFrame = -1;
    float searchRetryRemaining = 0;
};
