// The skill that the hero's main weapon brings along.
#include "game/actors/BasePlayer.h"

#include "game/actors/WeaponShow.h"
#include "game/combat/skills/SkillExecutor.h"
#include "game/core/Const.h"
#include "game/growth/PASystem.h"
#include "game/growth/WeaponItemModel.h"

// A negative attribute counts as 0, so it can neither lengthen a cooldown nor weaken a skill.
static float MainHand(int attribute) { return std::max(0.f, PASystem::Inst().GetAttribute(attribute, AttributeQueryContext::MainHand)); }

void BasePlayer::InitSkills() {
    skillCaster = GetNode().GetOrAdd<SkillCaster>();
    skillExecutor = GetNode().GetOrAdd<SkillExecutor>();
    // The attribute is read at each call, so growth counts without setting this again. A reduction
    // of 0.2 turns 10 seconds into 8, as long as the cap isn't lower.
    skillCaster->SetCooldownCalculator([](float seconds) {
        return seconds * (1 - std::min(MainHand(AttributeId::SkillCooldown), SkillCaster::MostCooldownReduction));
    });
}

// The running cast is cancelled while the caster still has its old entries. A weapon that brings
// no skill leaves the list empty.
void BasePlayer::RebuildPlayerSkillEntries() {
    if (!skillCaster) return;
    CancelPlayerSkill();
    std::vector<SkillSourceEntry> entries;
    if (const auto skill = SkillSourceEntryFactory::FromWeapon(Weapon())) entries.push_back(*skill);
    skillCaster->SetSkillEntries(std::move(entries));
}

bool BasePlayer::CanUseSkill() const { return IsAttacking && !IsPause && !IsDeath && HasLiveTarget(); }

void BasePlayer::TickSkills(float seconds) {
    if (!skillCaster) return;
    skillCaster->TickCooldown(seconds, [this](SkillRuntimeEntry&) { return CanUseSkill(); });
    // In the middle of a blow the skill stays queued; OnActionFinished tries it again.
    const bool isStriking = animAttackController && animAttackController->CombatState() == PlayerAnimCombatState::PlayingAction;
    if (!isStriking) TryStartQueuedPlayerSkill();
}

SkillContextRef BasePlayer::MakeSkillContext() {
    const auto context = std::make_shared<SkillCastContext>();
    context->Caster = this;
    context->CasterTransform = GetNode();
    context->SetTargetTransform(AttackEnemy ? &AttackEnemy->GetNode() : nullptr);
    // Built on one basic blow without combo factor or DamageScale: a blow of 30 with SkillDamage
    // 0.5 gives 45.
    context->DamageBase = (1 + MainHand(AttributeId::SkillDamage)) * BasicAttackDamage();
    context->TargetLayerMask = Const::AILayer;
    context->ShootPointResolver = [show = weaponShow] { return show ? show->ResolveShootPoint() : nullptr; };
    context->AttributeContext = AttributeQueryContext::MainHand;
    // A skill may outlast the hero, hence the Ref and the test for a hero who is gone. A pause
    // counts as death here unless PreserveStartedSkills says otherwise.
    context->IsCasterDead = [hero = Ref<BasePlayer>(this)] {
        return !hero || (!hero->PreserveStartedSkills() && (hero->IsDeath || hero->IsPause));
    };
    return context;
}

bool BasePlayer::TryStartQueuedPlayerSkill() {
    if (!skillCaster || !skillExecutor) return false;
    const SkillRuntimeRef skill = skillCaster->TryStartNextQueuedSkill([this](SkillRuntimeEntry&) { return CanUseSkill(); });
    if (!skill) return false;
    // Locked before PlaySkill, because a skill that takes no time finishes inside that call and
    // OnPlayerSkillFinished unlocks again. Locking afterwards would leave him locked with nothing
    // to release him.
    if (animAttackController) animAttackController->SetExternalActionLocked(true);
    if (!skillExecutor->PlaySkill(skill, MakeSkillContext(), Bind<&BasePlayer::OnPlayerSkillFinished>(this))) {
        CancelPlayerSkill();
        return false;
    }
    // The finished skill may already have started the next one from its callback. Comparing with
    // this very skill keeps its clip from replacing that one's.
    const bool isCasting = skillCaster->CastingSkill() == skill;             // else it took no time, and is over
    if (!isCasting || !animAttackController) return true;
    const ClipRef& clip = skill->Definition->Animation.SkillAnimation;
    animAttackController->PlayExternalSkillAnimation(clip, SkillExecutor::CalculateSkillDuration(*skill), skill->GetDisplayName(), 0.08f);
    return true;
}

// The caster must hear of the end first, or it couldn't start the next skill. The lock stays on
// from one skill to the next and is lifted only when none follows; then the target is handed over
// again.
void BasePlayer::OnPlayerSkillFinished(const SkillRuntimeRef& skill) {
    skillCaster->NotifySkillFinished(skill);
    if (animAttackController) animAttackController->StopExternalSkillAnimation(false);
    if (TryStartQueuedPlayerSkill()) return;
    if (animAttackController) animAttackController->SetExternalActionLocked(false);
    SyncAttackTarget();
}

// Nobody else would tell the caster that this cast has ended, or let him strike again. It cools down as if it had been cast.
void BasePlayer::CancelPlayerSkill() {
    if (skillExecutor) skillExecutor->CancelCurrentSkill(false);
    // With no cast under way the lock and the animation are left as they are.
    if (!skillCaster || !skillCaster->IsCastingSkill()) return;
    skillCaster->CancelCastingSkill(true);
    if (!animAttackController) return;
    animAttackController->StopExternalSkillAnimation(false);
    animAttackController->SetExternalActionLocked(false);
}
