// How the hero fights: whom he strikes, how hard, and what it does to him.
#include "game/actors/BasePlayer.h"

#include "engine/time/Time.h"
#include "game/actors/PlayerTargetSensor.h"
#include "game/actors/WeaponShow.h"
#include "game/combat/CombatDamageResolver.h"
#include "game/core/AudioControl.h"
#include "game/growth/PASystem.h"
#include "game/growth/WeaponItemModel.h"

namespace {
void PlaySwing(BaseWeaponType type) {
    static const std::string bow = "弓攻击音效", other = "近战武器+飞镖攻击";
    if (type == BaseWeaponType::Empty) return;
    if (type == BaseWeaponType::Crossbow) AudioControl::ShowSFX(bow);
    else AudioControl::ShowRandomSFX(other, 3, 0);
}

// An enemy almost on top of the hero (within 0.01) has no useful direction and counts as inside
// whatever the angle.
bool IsWithin(float halfAngle, Vec3 offset, Vec3 forward) {
    return offset.LengthSquared() <= 0.0001f || AngleBetween(offset, forward) <= halfAngle;
}
}

// ---- whom he strikes

bool BasePlayer::HasLiveTarget() const { return AttackEnemy && !AttackEnemy->IsDeath && AttackEnemy->IsActive(); }

// Chooses the nearest target afresh, even if he already has one. A dead or carrying hero has his
// blow cut short; when there is merely nobody left, the blow may play to its end.
void BasePlayer::RefreshSensorEnemies() {
    if (IsDeath || HasSceneBox()) return EndAttack(true);
    AttackEnemy = targetSensor ? targetSensor->GetNearestTarget(Pos()) : nullptr;
    if (!AttackEnemy) return EndAttack(false);
    SyncAttackTarget();
    StartAttack();
}

// Unlike RefreshSensorEnemies this keeps the target he has and looks for one only when there is
// none. Listeners hear of the attack only when it begins, not on repeated calls.
void BasePlayer::StartAttack() {
    if (IsDeath) return EndAttack(true);
    if (!AttackEnemy && targetSensor) AttackEnemy = targetSensor->GetNearestTarget(Pos());
    if (!AttackEnemy) return EndAttack(false);
    if (!IsAttacking) {
        IsAttacking = true;
        AttackStateChanged(true);
    }
    SyncAttackTarget();
    // No time passes with 0, but the queue is tried. It has to come after IsAttacking is set,
    // because CanUseSkill asks for it.
    TickSkills(0);                                       // one that is ready has waited long enough
}

// Tells the animation controller whom to strike. A pause or a box withholds the target there but
// leaves AttackEnemy alone, so a later call can hand the same enemy over again.
void BasePlayer::SyncAttackTarget() {
    if (!animAttackController) return;
    const bool mayStrike = !IsPause && !HasSceneBox() && HasLiveTarget();
    animAttackController->SetTarget(mayStrike ? &AttackEnemy->GetNode() : nullptr);
}

void BasePlayer::EndAttack(bool cancelAction) {
    if (!IsAttacking && !AttackEnemy) return;
    // Remembered so that listeners are told only of a real change, and only after target and state
    // have been cleared.
    const bool wasAttacking = IsAttacking;
    IsAttacking = false;
    AttackEnemy = nullptr;
    if (animAttackController) {
        animAttackController->SetTarget(nullptr);
        if (cancelAction) animAttackController->CancelCurrentAction();
    }
    if (wasAttacking) AttackStateChanged(false);
}

void BasePlayer::CancelCurrentAction() {
    if (animAttackController) animAttackController->CancelCurrentAction();
}

bool BasePlayer::CanAutoAttackControl() const {
    const bool isFree = IsInit && !IsPause && !IsDeath && !IsInBuilding && !HasSceneBox();
    return isFree && playerRigidbody && animAttackController && animAttackController->HasWeapon();
}

bool BasePlayer::HasAttackableTargetInRange() const { return CanAutoAttackControl() && targetSensor && targetSensor->HasValidTarget(); }

// ---- how hard

float BasePlayer::TotalDps() const {
    // The weapon's value is the base that the attributes work on; bare hands start from 0, and the
    // result never falls below 0.
    const float own = weapon ? weapon->Value() : 0;
    return std::max(0.f, PASystem::Inst().GetAttributeWithExternalBase(AttributeId::Attack, own, AttributeQueryContext::MainHand));
}

// The weapon's own figure comes first, then the animation set, then 1.5 seconds. In a set, an
// AttackTime that isn't positive counts as 1 and a negative interval as 0: time 0 with interval
// 0.5 gives 1.5.
float BasePlayer::BasicAttackCycle() const {
    if (weapon) return weapon->BasicAttackCycle();
    const PlayerWeaponAnimSet* const set = animAttackController ? animAttackController->CurrentWeapon() : nullptr;
    return set ? (set->AttackTime > 0 ? set->AttackTime : 1) + std::max(0.f, set->AttackInterval) : 1.5f;
}

// One blow carries the damage of a whole cycle, so a slower weapon strikes harder for the same
// DPS. With 20 DPS and a cycle of 1.5 the base is 30; a combo factor of 1.2 and a DamageScale of
// 0.5 make it 18.
float BasePlayer::NormalAttackDamage(const PlayerAnimActionContext& context) const {
    const float combo = weapon ? weapon->GetMainHandNormalAttackMultiplier(context.ComboIndex) : 1;
    return combo * (context.Action ? context.Action->DamageScale : 1) * BasicAttackDamage();
}

KnockbackData BasePlayer::NormalAttackKnockback() const { return weapon ? weapon->NormalAttackKnockback() : KnockbackData{}; }

// ---- a blow from its first move to its end

void BasePlayer::OnActionStarted(const PlayerAnimActionContext& context) {
    currentRangedLifeStealTipContext = nullptr;
    if (!context.Action) return;
    PlaySwing(context.Weapon ? context.Weapon->WeaponType : BaseWeaponType::Empty);
    // Such a blow deals no area damage through ApplyActionDamage. Its tip context is made once
    // here and shared by all events of the blow.
    if (context.Action->DamageMode == CommonActionDamageMode::None)
        currentRangedLifeStealTipContext = CreateLifeStealTipContext(LifeStealTipMode::RangedAttack);
}

void BasePlayer::OnActionEvent(const PlayerAnimActionEventContext& context) {
    const PlayerAnimActionContext& action = context.ActionContext;
    const bool isArea = action.Action && action.Action->DamageMode == CommonActionDamageMode::Area;
    const bool isHit = context.EventType == PlayerAnimActionEventType::Hit;
    // An area blow gets a context of its own for each hit event; any other passes on the one made
    // at its start, which may be null.
    std::shared_ptr<LifeStealTipContext> tip = isArea ? nullptr : currentRangedLifeStealTipContext;
    if (isArea && isHit) tip = CreateLifeStealTipContext(LifeStealTipMode::MeleeHitEvent);
    if (weaponShow) weaponShow->HandleEvent(context, AttackEnemy.Get(), tip);
    // Past this point it is an area hit, so tip was created above and may be dereferenced.
    if (!isArea || !isHit) return;
    ApplyActionDamage(action, *tip);
    // Comes after the whole sweep, so that the gains OnDamageDealt records for the enemies struck
    // belong to one event.
    tip->CompleteMeleeHitEvent();
}

void BasePlayer::OnActionFinished(const PlayerAnimActionContext&) {
    currentRangedLifeStealTipContext = nullptr;
    // The gap after a finished blow is where a waiting skill gets its turn; a cancelled blow
    // doesn't offer one.
    TryStartQueuedPlayerSkill();
}

void BasePlayer::OnActionCancelled(const PlayerAnimActionContext&) { currentRangedLifeStealTipContext = nullptr; }

void BasePlayer::ApplyActionDamage(const PlayerAnimActionContext& context, LifeStealTipContext& tip) {
    if (!targetSensor) return;
    // AreaAngle is the full width of the sweep and is halved to measure from straight ahead: 120
    // reaches 60 degrees to either side, 360 reaches all around.
    const float damage = NormalAttackDamage(context), halfAngle = std::clamp(context.Action->AreaAngle, 0.f, 360.f) / 2;
    const KnockbackData knockback = NormalAttackKnockback();
    targetSensor->GetValidTargets(actionTargets);
    bool hasHit = false;
    // By index and looked at anew: each hit may kill, and what that sets off may change the list.
    for (size_t i = 0; i < actionTargets.size(); i++) {
        Attacked* const enemy = actionTargets[i].Get();
        if (!enemy || enemy->IsDeath || !IsWithin(halfAngle, (enemy->Pos() - Pos()).Flat(), GetNode().Forward())) continue;
        hasHit |= ApplyCombatDamage(enemy, damage, CombatDamageSourceType::NormalAttack, knockback, true, &tip).IsHit;
    }
    // Once for the blow, however many enemies it reached.
    if (hasHit && animAttackController) animAttackController->HoldOnContact();
}

// What the weapon sounds like on what it meets: once for a blow, however many it reaches.
void BasePlayer::PlayHitSound(const DamageResult& result) {
    const bool isWeapon = result.AttributeContext == AttributeQueryContext::MainHand && result.SourceType != CombatDamageSourceType::Skill;
    // The order of the tests matters: the frame is stored only for a hit that may sound, so a
    // skill's hit doesn't silence the weapon. The first such hit in frame 100 gets an older number
    // back and plays; the second gets 100 and returns.
    if (!isWeapon || !weapon || std::exchange(lastHitSoundFrame, Time::Frame()) == Time::Frame()) return;
    AudioControl::ShowSFX(fmt::format("Hit_{0}", EnumName(weapon->WeaponType())));
}

DamageResult BasePlayer::ApplyCombatDamage(Attacked* target, float damage, CombatDamageSourceType sourceType, KnockbackData knockback,
    bool canCrit, LifeStealTipContext* tipContext) {
    if (!target || target->IsDeath) return {};
    DamageRequest request(this, target, damage, sourceType, knockback, Pos(), false);
    // canCrit chooses the whole set of flags, WeaponHitFlags or none at all.
    request.Flags = canCrit ? WeaponHitFlags : CombatDamageFlags::None;
    request.AttributeContext = AttributeQueryContext::MainHand;
    request.LifeStealTipContext = tipContext;
    return CombatDamageResolver::ApplyDamage(request);
}

// A count of 1 means that only the list still holds the context, so it can be overwritten and
// handed out again. The list grows only when all are in use, and a caller must keep the pointer
// for as long as it needs the context.
std::shared_ptr<LifeStealTipContext> BasePlayer::CreateLifeStealTipContext(LifeStealTipMode mode) {
    const LifeStealTipContext fresh(mode, Bind<&BasePlayer::ShowRecoveryTip>(this));
    for (const auto& each : lifeStealTips) {
        if (each.use_count() > 1) continue;
        *each = fresh;
        return each;
    }
    return lifeStealTips.emplace_back(std::make_shared<LifeStealTipContext>(fresh));
}

void BasePlayer::OnDamageDealt(const DamageResult& result) {
    if (Has(result.Flags, CombatDamageFlags::CanLifeSteal) && !IsDeath && result.ActualDamage > 0) {
        // The rate is held between 0 and 1, so he can't draw more than the damage done: 0.1 of 50
        // asks for 5. What is recorded is what ApplyRecovery says he gained, which may be less. It
        // shows no tip itself, as the context has its own callback for that.
        const float rate = Clamp01(PASystem::Inst().GetAttribute(AttributeId::LifeSteal, result.AttributeContext));
        const float gained = ApplyRecovery(rate * result.ActualDamage, false);
        if (result.LifeStealTipContext) result.LifeStealTipContext->Record(result.Defender, gained);
    }
    PlayHitSound(result);
    // The rest concerns only a killed defender that is an Attacked; anything else ends here.
    auto* const enemy = result.WasKilled ? dynamic_cast<Attacked*>(result.Defender) : nullptr;
    if (!enemy) return;
    OnEnemyDefeated(*enemy);
    if (targetSensor) targetSensor->RemoveTarget(*enemy);
    else RefreshSensorEnemies();
}
