/*
 * Runs one floating weapon: each frame counts down its cooldowns, then carries on a running
 * attack, starts a queued skill or a new attack, or else drifts to its slot. Nothing happens
 * before Init has given it an owner and a weapon. StartAttack sets up the state of an attack,
 * StepAttack advances it, and FireEvents plays the shows and deals the blade's hits. Those may
 * call StopCombat midway, so callers go on only if FireEvents returns true. Skills and attacks
 * share the target that FindTarget keeps for the frame.
 */
#include "game/actors/SubWeaponAgent.h"

#include "engine/animation/Animation.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "engine/time/Time.h"
#include "game/actors/BasePlayer.h"
#include "game/actors/PlayerWeaponModelUtility.h"
#include "game/actors/SubWeaponManager.h"
#include "game/actors/WeaponShowSet.h"
#include "game/combat/CombatDamageResolver.h"
#include "game/combat/skills/SkillExecutor.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/ResourcesConfig.h"
#include "game/growth/PASystem.h"
#include "game/growth/WeaponItemModel.h"

COMPONENT_TYPE(SubWeaponAgent)

namespace {
constexpr float Near = 0.01f;                            // level distance without a direction

// Height is dropped first. At 0.01 or less there is no direction worth normalising, so the
// caller's fallback comes back; Face passes zero and reads it as "don't turn".
Vec3 LevelWay(Vec3 from, Vec3 to, Vec3 otherwise) {
    const Vec3 way = (to - from).Flat();
    return way.Length() > Near ? way.Normalised() : otherwise;
}

// How far from the weapon a skill still meets somebody.
float Reach(const SkillDefinition& skill) {
    const SkillRangeConfig& range = skill.SkillRange;
    // Cast at the target's own place, so no distance is too far.
    if (skill.ReleasePosition == SkillReleasePositionType::TargetPosition) return std::numeric_limits<float>::max();
    if (skill.UsesProjectile()) return skill.Projectile.ProjectileSet ? skill.Projectile.ProjectileSet->MaxDistance : 0;
    switch (range.ShapeType) {
    // With a reach of 0, CanQueueSkill passes only while the weapon is within the foe's
    // BeAttackDistance.
    case AttackRangeShapeType::Point: return 0;
    case AttackRangeShapeType::Circle: return range.Radius;
    case AttackRangeShapeType::Sector: return range.SectorRadius;
    case AttackRangeShapeType::Rectangle: return range.Length;
    case AttackRangeShapeType::Line: return range.LineLength;
    }
    return 0;
}
}

// ---- life

void SubWeaponAgent::OnCreate() {
    // Without a "Model" child the weapon's own node serves as root, so modelRoot is set from here
    // on.
    Node* const model = GetNode().Find("Model");
    modelRoot = model ? model : &GetNode();
    animComponent = modelRoot->GetInChildren<AnimationPlayer>();
    trail = GetNode().GetInChildren<TrailRenderer>();
    if (Node* const light = GetNode().Find("Glow")) glow = light->Get<SpriteRenderer>();
    skillCaster = GetNode().GetOrAdd<SkillCaster>();
    skillExecutor = GetNode().GetOrAdd<SkillExecutor>();
    // FindAround grows this by doubling, so it must not start empty: twice 0 is still 0 and its
    // loop would not end.
    found.resize(32);
}

void SubWeaponAgent::Init(SubWeaponManager& newManager, BasePlayer& player, WeaponItemModel& item, int seat) {
    manager = newManager;
    owner = player;
    seatIndex = seat;
    // Asked for each cooldown, so a changed attribute counts from the next one on. A reduction of
    // 0.2, if the cap allows it, turns 10 s into 8 s; a negative one counts as 0.
    skillCaster->SetCooldownCalculator([agent = Ref<SubWeaponAgent>(this)](float seconds) {
        const float reduction = agent ? agent->Attribute(AttributeId::SkillCooldown) : 0;
        return seconds * (1 - std::clamp(reduction, 0.f, SkillCaster::MostCooldownReduction));
    });
    // Owner and seat must be set by now: AttackInterval asks the owner for his attack speed, and
    // RebuildSkill staggers the cooldowns by seat.
    RefreshWeapon(item);
    Idle(0);
    // They don't breathe in step.
    if (ClipState* const idle = animComponent ? animComponent->Current() : nullptr) idle->SetNormalisedTime(float(seat) * 0.38f);
}

// Skills that have started are cancelled too, whatever the owner would preserve.
void SubWeaponAgent::OnDisable() { StopCombat(false, false); }

int SubWeaponAgent::WeaponId() const { return weapon ? weapon->ID() : -1; }

void SubWeaponAgent::RefreshWeapon(WeaponItemModel& item) {
    weapon = item;
    animSet = SubWeaponConfig::LoadDefault().GetAnimSet(item.WeaponType());
    showSet = WeaponShowSet::Find(item.WeaponType(), item.GradeType());
    // This picks the branch by the type's number, the search below by its name; the model tree has
    // to satisfy both.
    PlayerWeaponModelUtility::RefreshSingleRoot(modelRoot.Get(), item.WeaponType(), &item);
    Node* const branch = modelRoot->Find(EnumName(item.WeaponType()));
    if (!branch)
        Log::Warning(fmt::format("[SubWeaponAgent] Missing model branch {0} for {0} on {1}.", EnumName(item.WeaponType()), GetNode().name));
    // A grade beyond the branch's children falls back to the whole branch, and a missing branch to
    // null, which later users replace with the weapon's node.
    activeWeapon = branch && int(item.GradeType()) < branch->ChildCount() ? &branch->Child(int(item.GradeType())) : branch;
    if (glow && activeWeapon) {
        // Moved at each refresh, since a glow left under the former grade's model would be hidden
        // with it.
        glow->GetNode().SetParent(activeWeapon.Get(), false);
        // A fifth of the way from the grade's colour to the default one; the sprite keeps its own
        // alpha.
        glow->colour = Lerp(DataContral::Config().GetGradeColor(item.GradeType()), Colour{}, 0.2f).WithAlpha(glow->colour.a);
    }
    // The cached point belongs to the former model and must be looked up again.
    shootPoint = {};
    // A refresh never shortens the wait: with an interval of 0.8 s, 0.3 s left becomes 0.8 s,
    // while 1.2 s left stays. A new weapon thus waits one interval before its first attack.
    attackCooldownRemaining = std::max(attackCooldownRemaining, AttackInterval());
    if (skillId != item.SkillId()) RebuildSkill();       // a higher level costs no cooldown
}

// Can be called at any moment, also from within FireEvents, whose loop then ends because
// isAttacking is false.
void SubWeaponAgent::StopCombat(bool playIdle, bool preserveStartedSkills) {
    isAttacking = false;
    attackTarget = {};
    rangedTip = nullptr;
    hitTargets.clear();
    // Forgets this frame's search, so that the next FindTarget doesn't hand out the old target.
    searchFrame = -1;
    if (trail) trail->isEmitting = false;
    if (!preserveStartedSkills && skillExecutor) skillExecutor->CancelCurrentSkill(false);
    if (skillCaster) {
        skillCaster->CancelCastingSkill(true);
        skillCaster->ClearQueue();
    }
    if (playIdle) Idle(0.08f);
}

// ---- how hard and how fast

bool SubWeaponAgent::IsStoppedByOwner() const { return !owner || owner->IsDeath || owner->IsPause; }

float SubWeaponAgent::Attribute(int typeID) const { return PASystem::Inst().GetAttribute(typeID, AttributeQueryContext::SubWeapon); }

// Attack speed shortens both the attack and the wait after it: 0.6 s at speed 1.5 takes 0.4 s.
float SubWeaponAgent::AttackDuration() const { return weapon->AttAnimationTime() / owner->AttackSpeed(AttributeQueryContext::SubWeapon); }
float SubWeaponAgent::AttackInterval() const { return weapon->AttWaitTime() / owner->AttackSpeed(AttributeQueryContext::SubWeapon); }

// Turns damage per second into damage per attack: 50 a second with a cycle of 1.2 s gives 60. A
// negative attribute gives 0, not healing.
float SubWeaponAgent::BasicAttackDamage() const {
    const float dps = PASystem::Inst().GetAttributeWithExternalBase(AttributeId::Attack, weapon->Value(), AttributeQueryContext::SubWeapon);
    return std::max(0.f, dps) * weapon->BasicAttackCycle();
}

// Only normal attacks take the weapon's multiplier; skills start from BasicAttackDamage.
float SubWeaponAgent::NormalAttackDamage() const { return BasicAttackDamage() * weapon->DamageMultiplier(); }

// ---- a frame

void SubWeaponAgent::OnFrame() {
    if (!owner || !weapon) return;
    const float seconds = Time::Delta();
    if (IsStoppedByOwner()) {
        // Only a running attack is broken off here. Cooldowns stand still meanwhile, as they are
        // counted further down.
        if (isAttacking) StopCombat(true, owner->PreserveStartedSkills());
        return FollowSlot(true);
    }
    if (seconds <= 0) return;
    searchRetryRemaining = std::max(0.f, searchRetryRemaining - seconds);
    // Falls below 0 only in the frame in which it runs out: 0.01 s left and a frame of 0.03 s give
    // -0.02, which StartAttack makes up for. The next frame resets it to 0, so time spent without
    // a target doesn't add up.
    attackCooldownRemaining = attackCooldownRemaining > 0 ? attackCooldownRemaining - seconds : 0;
    skillCaster->TickCooldown(seconds, [this](SkillRuntimeEntry& skill) { return CanQueueSkill(skill); });
    // Before skills and new attacks, so neither can break into a running attack.
    if (isAttacking) return StepAttack(seconds);
    // A ready skill goes first; a normal attack gets its chance only when none could be cast.
    if (TryStartQueuedSkill()) return;
    if (attackCooldownRemaining <= 0)
        if (Attacked* const target = FindTarget()) return StartAttack(*target);
    FollowSlot(true);
}

// Without a manager its slot is where it is, so it simply stays there.
Vec3 SubWeaponAgent::Slot() const { return manager ? manager->GetSlotWorldPosition(seatIndex) : GetNode().Position(); }

void SubWeaponAgent::FollowSlot(bool turns) {
    const SubWeaponConfig& config = SubWeaponConfig::LoadDefault();
    // A rate of 12 closes a fifth of the gap in a frame of 1/60 s. The clamp keeps a long frame
    // from overshooting: from 1/12 s on it arrives at once.
    const auto share = [](float rate) { return Clamp01(rate * Time::Delta()); };
    Quat rotation = GetNode().Rotation();
    // Left out during a ranged attack, where Face holds the aim instead of the hero's direction.
    if (turns) rotation = Slerp(rotation, Quat::Look(owner->GetNode().Forward()), share(config.RotationLerp));
    GetNode().SetPose(Lerp(GetNode().Position(), Slot(), share(config.FollowLerp)), rotation);
}

void SubWeaponAgent::Face(Vec3 point) {
    const Vec3 way = LevelWay(GetNode().Position(), point, {});
    // A point straight above or below gives no level direction, and the rotation stays as it was.
    if (way != Vec3{}) GetNode().SetRotation(Quat::Look(way));
}

void SubWeaponAgent::Idle(float fade) {
    if (animComponent && animSet && animSet->IdleClip) animComponent->Play(0, animSet->IdleClip, fade);
}

// ---- whom it strikes

int SubWeaponAgent::FindAround(Vec3 centre, float radius) {
    while (true) {
        const int count = Physics::OverlapSphere(centre, radius, Const::AILayer, true, found);
        // A full buffer may have left somebody out, so even exactly 32 hits in 32 places lead to
        // another search with 64. The results stay in found only until the next call.
        if (count < int(found.size())) return count;
        found.resize(found.size() * 2);
    }
}

// Once a frame at most, and less often while nobody is there.
Attacked* SubWeaponAgent::FindTarget() {
    const auto isAlive = [](const Attacked* unit) { return unit && !unit->IsDeath && unit->IsActive(); };
    // The frame's target may have died since it was found, so it is checked again; no second
    // search follows in this frame.
    if (searchFrame == Time::Frame()) return isAlive(searchTarget.Get()) ? searchTarget.Get() : nullptr;
    if (searchRetryRemaining > 0) return nullptr;
    // Foes are sought around the hero, but the nearest is measured from the weapon, so weapons on
    // either side may choose differently.
    const int count = FindAround(owner->Pos(), SubWeaponConfig::LoadDefault().TargetSearchRadius);
    Attacked* nearest = nullptr;
    float best = 0;
    for (int i = 0; i < count; i++) {
        // The collider may sit on a child of the unit. Several colliders of one unit do no harm
        // here, as they give the same distance.
        Attacked* const unit = found[size_t(i)]->GetNode().GetInParents<Attacked>();
        if (!isAlive(unit)) continue;
        const float distance = (unit->Pos() - GetNode().Position()).Flat().LengthSquared();
        if (!nearest || distance < best) {
            nearest = unit;
            best = distance;
        }
    }
    searchTarget = nearest;
    searchFrame = Time::Frame();
    if (!nearest) searchRetryRemaining = NoTargetSearchInterval;
    return nearest;
}

// ---- an attack from its first move to its end

void SubWeaponAgent::StartAttack(Attacked& target) {
    // Without a clip the wait starts anew, so the warning comes once an interval and not in each
    // frame.
    if (!animSet || !animSet->AttackClip) {
        Log::Warning(fmt::format("[SubWeaponAgent] Missing attack animation for {0} on {1}.",
            EnumName(weapon->WeaponType()), GetNode().name));
        attackCooldownRemaining = AttackInterval();
        return;
    }
    isAttacking = true;
    // The cooldown is 0 or below here, so -0.02 starts the attack 0.02 s in, and a late frame
    // costs no time.
    elapsed = -attackCooldownRemaining;
    duration = AttackDuration();
    nextEvent = 0;
    attackTarget = &target;
    aimPoint = target.AttackPoint();
    start = GetNode().Position();
    const Vec3 way = LevelWay(start, target.Pos(), GetNode().Forward());
    // Stops short of the foe on the weapon's side: with the foe 5 away and an offset of 0.75 it
    // flies 4.25 along the ground, then the height is added.
    strikePoint = target.Pos() - way * animSet->MeleeFrontOffset + Vec3::Up() * animSet->MeleeHeightOffset;
    // One context for all shots of a ranged attack; a blade gets a new one for each hit event.
    if (!animSet->IsMelee) rangedTip = owner->CreateLifeStealTipContext(LifeStealTipMode::RangedAttack);
    Face(target.Pos());
    if (trail) trail->isEmitting = animSet->IsMelee;
    if (ClipState* const clip = animComponent ? animComponent->Play(0, animSet->AttackClip, 0.05f) : nullptr) {
        // Fits the clip into the attack: 1 s of clip in 0.4 s plays at 2.5 times its speed.
        clip->speed = duration > 0 ? animSet->AttackClip->length / duration : 1;
        // Skips what the late start has missed, in clip time: 0.02 s at speed 2.5 is 0.05 s.
        clip->SetTime(elapsed * clip->speed);
    }
    // Events may be due at once, at time 0 or within the late part. If one ends the attack, the
    // weapon must not be moved along it any more.
    if (FireEvents()) MoveAlongAttack();
}

void SubWeaponAgent::StepAttack(float seconds) {
    elapsed += seconds;
    // Events come before the end is checked, so those due in the last frame still fire.
    if (!FireEvents()) return;
    if (elapsed < duration) return MoveAlongAttack();
    isAttacking = false;
    rangedTip = nullptr;
    // The wait counts from the attack's true end: with an interval of 0.8 s and an end 0.01 s ago,
    // 0.79 s remain.
    attackCooldownRemaining = AttackInterval() - (elapsed - duration);
    if (trail) trail->isEmitting = false;
    // Home exactly, even if the way back has no duration of its own.
    if (animSet->IsMelee) GetNode().SetPosition(Slot());
    Idle(0.08f);
}

void SubWeaponAgent::MoveAlongAttack() {
    // A blade keeps to its path and the direction it had at the start; only a ranged weapon goes
    // on following the hero and turning to its aim.
    if (animSet->IsMelee) return GetNode().SetPosition(PlaceInAttack(elapsed));
    FollowSlot(false);
    Face(aimPoint);
}

Vec3 SubWeaponAgent::PlaceInAttack(float seconds) const {
    const float out = Clamp01(animSet->MeleeFlyDurationRatio), back = Clamp01(animSet->MeleeReturnDurationRatio);
    // Ratios that add up to more than 1 are scaled down together: 0.8 and 0.8 become half of the
    // attack each. Below that, the rest is spent at the strike point.
    const float whole = std::max(1.f, out + back);
    const float flyTime = out / whole * duration, returnTime = back / whole * duration;
    // With no flying time this is never true for a time of 0 or more, so nothing is divided by 0.
    if (seconds < flyTime) return Lerp(start, strikePoint, seconds / flyTime);
    // With 0.4 s in all and 0.1 s for the return, 0.2 s in gives 2, clamped to 1: still at the
    // strike point. At 0.35 s it is halfway home. The slot is asked anew each time, so the blade
    // returns to where the hero is now.
    return Lerp(Slot(), strikePoint, returnTime > 0 ? Clamp01((duration - seconds) / returnTime) : 1);
}

// What an event sets off may kill, open a panel and so end the attack, or take the weapon out of its seat.
bool SubWeaponAgent::FireEvents() {
    while (isAttacking && nextEvent < animSet->Events.size()) {
        const CommonAnimActionEvent& event = animSet->Events[nextEvent];
        const float due = Clamp01(event.NormalizedTime) * duration;
        // Events are sorted by time, so the first that isn't due ends the search. Once the
        // duration is over the rest all fire, and a long frame drops none.
        if (elapsed < duration && elapsed < due) return true;
        // Counted before it is played, because the branches below continue the loop and would
        // otherwise repeat the same event.
        nextEvent++;
        if (animSet->IsMelee) GetNode().SetPosition(PlaceInAttack(due));     // the frame may be late, and the blade fast
        if (event.Type != CommonAnimActionEventType::Hit) {
            PlayShow(event.Type, event.CustomEventName, rangedTip);
            continue;
        }
        // Its own share of the context, which lives on when the show ends the attack and
        // StopCombat lets go of rangedTip.
        const auto tip = rangedTip ? rangedTip : owner->CreateLifeStealTipContext(LifeStealTipMode::MeleeHitEvent);
        // If the target is gone, the last known point stays the aim.
        if (const Attacked* const target = attackTarget.Get()) aimPoint = target->AttackPoint();     // it has walked on since
        PlayShow(event.Type, event.CustomEventName, tip);
        // A ranged weapon deals no blow of its own here; the show has done its part.
        if (!animSet->IsMelee) continue;
        Strike(*tip);
        tip->CompleteMeleeHitEvent();
    }
    return isAttacking;
}

void SubWeaponAgent::PlayShow(CombatActionEventType type, const std::string& customEvent, const std::shared_ptr<LifeStealTipContext>& tip) {
    // No show for this action is allowed: nothing is played, but a blade's Strike still follows.
    const CombatActionShow* const show = showSet ? showSet->FindAction(animSet->ActionKey, type, customEvent) : nullptr;
    if (!show) return;
    CombatActionShowContext played;
    played.RoutineHost = this;
    played.Attacker = owner.Get();
    // The weapon is the owner in space, while the attacker above is the hero, who is credited with
    // the hit.
    played.Owner = GetNode();
    played.ActionAnchor = activeWeapon ? activeWeapon.Get() : &GetNode();
    // Looked up only for shows that shoot; the cache saves searching the model at each shot.
    if (show->Shot.HasProjectile) played.ProjectileAnchor = CombatShootPointUtility::ResolveCached(activeWeapon.Get(), shootPoint, true);
    played.HasTargetPosition = true;
    played.TargetPosition = aimPoint;
    played.AnimationSpeed = duration > 0 ? animSet->AttackClip->length / duration : 1;
    played.DamageBase = NormalAttackDamage();
    played.DamageFlags = WeaponHitFlags;
    played.AttributeContext = AttributeQueryContext::SubWeapon;
    played.DefaultTargetLayer = Const::AILayer;
    played.CanFireProjectile = true;
    played.CanContinueProjectileBatch = [this] { return !IsStoppedByOwner(); };          // a volley is this component's routine
    played.Knockback = weapon->NormalAttackKnockback();
    played.LifeStealTipContext = tip;
    CombatActionShowPlayback::Play(show, played);
}

// Works in two passes, first collecting the units and then hitting them, because damage may set
// off code that searches again and overwrites found.
void SubWeaponAgent::Strike(LifeStealTipContext& tip) {
    const Vec3 centre = GetNode().Position();
    // A range of 0 or less still leaves a sector of 0.01 to test.
    const float radius = std::max(Near, weapon->AttRange()), damage = NormalAttackDamage();
    const AttackRangeQuery edge = AttackRangeUtility::Sector(centre, GetNode().Forward(), radius, animSet->MeleeAreaAngle, true);
    const KnockbackData knockback = weapon->NormalAttackKnockback();
    const int count = FindAround(centre, radius);
    hitTargets.clear();
    for (int i = 0; i < count; i++) {
        Attacked* const unit = found[size_t(i)]->GetNode().GetInParents<Attacked>();
        // A unit with several colliders is found several times but must be hit once.
        if (!unit || unit->IsDeath || std::ranges::count(hitTargets, unit) > 0) continue;
        // Takes the foe's BeAttackDistance into account, not just the point it stands on.
        if (AttackRangeUtility::Contains(edge, {unit->Pos(), unit->BeAttackDistance()})) hitTargets.push_back(unit);
    }
    for (size_t i = 0; i < hitTargets.size(); i++) {     // a hit may end the attack, and the list with it
        Attacked* const unit = hitTargets[i].Get();
        // An earlier hit of the same blow may have removed this unit or the owner, so both are
        // checked before each hit.
        if (!unit || unit->IsDeath || !owner) continue;
        DamageRequest request(owner.Get(), unit, damage, CombatDamageSourceType::NormalAttack, knockback, centre, false);
        request.Flags = WeaponHitFlags;
        request.AttributeContext = AttributeQueryContext::SubWeapon;
        request.LifeStealTipContext = &tip;
        CombatDamageResolver::ApplyDamage(request);
    }
}

// ---- its skill

void SubWeaponAgent::RebuildSkill() {
    skillId = weapon->SkillId();
    std::vector<SkillSourceEntry> entries;
    // A weapon without a skill leaves the list empty, which clears the former weapon's skill from
    // the caster.
    if (const auto skill = SkillSourceEntryFactory::FromWeapon(weapon.Get())) entries.push_back(*skill);
    // The running skill belongs to the old entries and has to end before they are replaced.
    skillExecutor->CancelCurrentSkill(false);
    // Must come before the loop, which shortens what the new entries have left: at seat 2, 10 s
    // become 10 * 0.7 = 7 s.
    skillCaster->SetSkillEntries(std::move(entries));
    // Weapons of one grade cast equally often: one after the other, not all at once.
    for (const SkillRuntimeRef& skill : skillCaster->RuntimeSkills()) skill->CooldownRemaining *= 1 - 0.15f * float(seatIndex);
}

// A blade's skill waits until somebody stands where it will reach.
bool SubWeaponAgent::CanQueueSkill(SkillRuntimeEntry& skill) {
    if (!skill.Definition || isAttacking) return false;
    if (skill.Definition->Charge.Enabled) {
        Log::Warning(fmt::format("[SubWeaponAgent] {0} uses charge and is skipped for sub weapon {1}.",
            skill.GetDisplayName(), GetNode().name));
        // Starting the cooldown keeps the skill from coming up, and the warning from being logged,
        // in each frame.
        skill.StartCooldown();
        return false;
    }
    const Attacked* const target = FindTarget();
    // Measured to the foe's edge: at a distance of 3 with a BeAttackDistance of 0.5, a circle of
    // radius 3 reaches it, as 2.5 < 3.
    return target && (target->Pos() - GetNode().Position()).Flat().Length() - target->BeAttackDistance() < Reach(*skill.Definition);
}

bool SubWeaponAgent::TryStartQueuedSkill() {
    // Checked again on leaving the queue, since the foe may have died or walked out of reach while
    // the skill waited.
    const SkillRuntimeRef skill = skillCaster->TryStartNextQueuedSkill([this](SkillRuntimeEntry& next) { return CanQueueSkill(next); });
    if (!skill) return false;
    const Attacked* const target = FindTarget();
    const auto onFinished = Bind<&SkillCaster::NotifySkillFinished>(skillCaster.Get());
    // The caster learns of the end through onFinished, so it has to be handed over with the skill.
    const bool isCast = target && skillExecutor->PlaySkill(skill, MakeSkillContext(*target), onFinished);
    // The skill has left the queue but isn't played, so the caster must let go of it; OnFrame then
    // goes on to a normal attack.
    if (!isCast) skillCaster->CancelCastingSkill(true);
    return isCast;
}

SkillContextRef SubWeaponAgent::MakeSkillContext(const Attacked& target) {
    // Turns first, so that the skill starts out facing its target.
    Face(target.Pos());
    const auto context = std::make_shared<SkillCastContext>();
    // The hero is the caster, but the skill starts from the weapon's transform.
    context->Caster = owner.Get();
    context->CasterTransform = GetNode();
    // 60 with a bonus of 0.25 makes 75; a negative bonus is ignored.
    context->DamageBase = BasicAttackDamage() * (1 + std::max(0.f, Attribute(AttributeId::SkillDamage)));
    context->TargetLayerMask = Const::AILayer;
    // Resolved when asked, so a model changed by then gives its own point. The Ref covers a skill
    // that outlasts the weapon.
    context->ShootPointResolver = [agent = Ref<SubWeaponAgent>(this)] {
        return agent ? CombatShootPointUtility::ResolveCached(agent->activeWeapon.Get(), agent->shootPoint, true) : nullptr;
    };
    context->AttributeContext = AttributeQueryContext::SubWeapon;
    // With preserved skills only the loss of the weapon or its owner counts as death; otherwise
    // the owner's death or pause does too.
    context->IsCasterDead = [agent = Ref<SubWeaponAgent>(this)] {
        return !agent || !agent->owner || (!agent->owner->PreserveStartedSkills() && agent->IsStoppedByOwner());
    };
    context->ForceInstantCast = true;
    // Both points are taken now and don't follow the foe afterwards.
    context->AimPoint = target.AttackPoint();
    context->SetLockedTargetPosition(target.Pos());
    return context;
}
