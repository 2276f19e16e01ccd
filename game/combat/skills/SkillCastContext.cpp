/*
 * Settles where a cast lands and which way it points. The owner sets caster and target, Prepare
 * ties them to a skill, and the first successful lock fixes place and direction for the rest of
 * the cast. A refused lock leaves the flag unset, so a later call may try again. Until then a
 * place that belongs to the caster is worked out afresh at each question.
 */
#include "game/combat/skills/SkillCastContext.h"

#include "game/combat/CombatActionShowPlayback.h"

using AttackRangeUtility::NormalizeForward;

namespace {
// Squared metres: a level distance of one centimetre or less gives no direction.
constexpr float MinTargetDirectionSqrMagnitude = 0.0001f;
}

void SkillCastContext::SetTargetTransform(Node* node) {
    targetTransform = node;
    Attacked* const unit = node ? node->GetInParents<Attacked>() : nullptr;
    target = unit;
    // Remembers that there was a unit, so that TargetTransform can tell a unit that is gone from a
    // node that never had one.
    hasTargetUnit = unit;
}

void SkillCastContext::SetLockedTargetPosition(Vec3 position) {
    // Kept in the same field that the lock fills; the lock then leaves it as it is, apart from the
    // offset, unless the skill lands at its caster.
    LockedReleasePosition = position;
    hasLockedTargetPosition = true;
}

Node* SkillCastContext::TargetTransform() const { return hasTargetUnit && !target ? nullptr : targetTransform.Get(); }

void SkillCastContext::Prepare(const SkillRuntimeRef& runtime, Node& fallbackCaster) {
    Runtime = runtime;
    Definition = runtime ? runtime->Definition : nullptr;
    // What the owner has set stays; the fallback fills only a gap. The caster's unit is looked for
    // from this node upwards, so the node must come first.
    if (!CasterTransform) CasterTransform = fallbackCaster;
    if (!Caster) Caster = CasterTransform->GetInParents<Attacked>();
    releaseParametersLocked = false;
    LockedReleaseDirection = {};
    // A refusal here does not end the cast: EnsureReleaseParametersLocked tries again when the
    // place is needed.
    if (Definition && Definition->LockReleaseParametersOnCastStart) LockReleaseParametersFromCurrent("cast start");
}

// ---- where it lands

// What a floating weapon casts happens on the ground that its owner stands on.
Vec3 SkillCastContext::CasterPosition() const {
    if (!CasterTransform) return LockedReleasePosition;
    Vec3 position = CasterTransform->Position();
    const auto* const unit = dynamic_cast<const Attacked*>(Caster.Get());
    // Only the height is the owner's; x and z stay with the weapon. Projectiles keep the weapon's
    // height as well.
    if (unit && !Definition->UsesProjectile()) position.y = unit->Pos().y;
    return position;
}

bool SkillCastContext::EnsureReleaseParametersLocked(std::string_view moment) {
    return releaseParametersLocked || LockReleaseParametersFromCurrent(moment);
}

bool SkillCastContext::LockReleaseParametersFromCurrent(std::string_view moment) {
    const auto refuse = [&](std::string_view lack) {
        Log::Warning(fmt::format("[SkillCastContext] {0} {1} before {2}.", Definition->GetDisplayName(), lack, moment));
        return false;
    };
    // The place comes first, then the direction, and last the offset, which is turned by that
    // direction.
    if (Definition->ReleasePosition == SkillReleasePositionType::CasterPosition) {
        LockedReleasePosition = CasterPosition();
    } else if (!hasLockedTargetPosition) {
        const Node* const aim = TargetTransform();
        if (!aim) return refuse("requires a target position");
        LockedReleasePosition = aim->Position();
    }
    switch (Definition->ReleaseDirection) {
    case SkillReleaseDirectionType::None: LockedReleaseDirection = {}; break;
    case SkillReleaseDirectionType::CasterForward: LockedReleaseDirection = NormalizeForward(CasterForward()); break;
    case SkillReleaseDirectionType::CasterToTargetDirection: LockedReleaseDirection = ResolveCasterToTargetDirection(moment); break;
    }
    // Checked before the offset is added, so that a refused try does not shift a place given by
    // the owner, and the next try adds the offset once.
    if (Definition->RequiresReleaseDirection() && Definition->ReleaseDirection == SkillReleaseDirectionType::None)
        return refuse("requires a release direction");
    if (!Definition->UsesProjectile()) LockedReleasePosition += ResolveReleasePositionOffset(LockedReleaseDirection);
    return releaseParametersLocked = true;
}

Vec3 SkillCastContext::ResolveCasterToTargetDirection(std::string_view moment) const {
    const Node* const aim = TargetTransform();
    const Vec3 way = aim ? (aim->Position() - CasterPosition()).Flat() : Vec3{};
    // A target that is missing or too near does not refuse the lock: the caster's forward is
    // taken, with a note in the log.
    if (way.LengthSquared() > MinTargetDirectionSqrMagnitude) return NormalizeForward(way);
    Log::Warning(fmt::format("[SkillCastContext] {0} {1} before {2}{3}. Falling back to caster forward.", Definition->GetDisplayName(),
        aim ? "target direction is too small" : "requires a target direction", moment, aim ? "" : ", but TargetTransform is null"));
    return NormalizeForward(CasterForward());
}

// Without a direction the offset counts in the world's axes.
Vec3 SkillCastContext::ResolveReleasePositionOffset(Vec3 direction) const {
    return AttackRangeUtility::ToWorldOffset(Definition->ReleasePositionOffset, direction);
}

Vec3 SkillCastContext::GetReleasePosition() const {
    // After the lock, and for a skill that lands at its target, the stored place is the answer.
    const bool isLive = !releaseParametersLocked && Definition && Definition->ReleasePosition == SkillReleasePositionType::CasterPosition;
    return isLive ? ResolveCurrentCasterReleasePosition() : LockedReleasePosition;
}

Vec3 SkillCastContext::ResolveCurrentCasterReleasePosition() const {
    if (Definition->UsesProjectile()) return CasterPosition();
    // Before the lock there is no locked direction, so the offset turns with the caster's present
    // forward.
    const bool isTurned = Definition->ReleaseDirection != SkillReleaseDirectionType::None;
    return CasterPosition() + ResolveReleasePositionOffset(isTurned ? CasterForward() : Vec3{});
}

Quat SkillCastContext::ReleaseRotation() const {
    // Looking along a zero vector has no meaning, so without a direction the rotation stays
    // neutral.
    const bool isTurned = Definition->ReleaseDirection != SkillReleaseDirectionType::None
        && LockedReleaseDirection.LengthSquared() > 0.0001f;
    return isTurned ? Quat::Look(LockedReleaseDirection.Flat()) : Quat{};
}

Node* SkillCastContext::ResolveShootPoint() const {
    // The owner's resolver goes first; when it is unset or finds nothing, the point is looked for
    // from the caster's node.
    if (Node* const point = ShootPointResolver ? ShootPointResolver() : nullptr) return point;
    return CombatShootPointUtility::Resolve(CasterTransform.Get(), true);
}
