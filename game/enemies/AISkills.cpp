// The skill of elites and kings: announced on the ground, cast between two blows.
#include "game/enemies/AI.h"

#include "game/actors/BasePlayer.h"
#include "game/combat/skills/SkillExecutor.h"
#include "game/core/Const.h"
#include "game/enemies/EnemyAnimController.h"

// A foe whose row has no skill gets neither component. If it had a caster from an earlier row, it
// is handed an empty list instead, so the old skill doesn't linger.
void AI::RebuildEnemySkillEntries() {
    const auto skill = SkillSourceEntryFactory::FromAIData(Data);
    if (!skill && !skillCaster) return;
    skillCaster = GetNode().GetOrAdd<SkillCaster>();
    skillExecutor = GetNode().GetOrAdd<SkillExecutor>();
    skillCaster->SetSkillEntries(skill ? std::vector{*skill} : std::vector<SkillSourceEntry>{});
}

void AI::TickSkillSystem(float deltaTime) {
    if (!skillCaster) return;
    // Cooldowns run on during a normal blow; only the start of a ready skill waits until the blow
    // is over.
    skillCaster->TickCooldown(deltaTime, [this](SkillRuntimeEntry&) { return CanContinueCombat(); });
    if (!IsPlayingNormalAttack()) TryStartQueuedEnemySkill();
}

SkillContextRef AI::MakeSkillContext(const SkillSourceEntry& source) {
    BasePlayer* const player = BasePlayer::Inst();
    const auto context = std::make_shared<SkillCastContext>();
    context->Caster = this;
    context->CasterTransform = GetNode();
    context->SetTargetTransform(player ? &player->GetNode() : nullptr);
    // Without an external value the skill builds on the damage of one full blow.
    context->DamageBase = source.DamageBaseMode == SkillDamageBaseMode::ExternalValue ? source.ExternalDamageBase : BasicAttackDamage();
    context->TargetLayerMask = Const::PlayerLayer;
    // The player is looked up again at each call. With none the comparison already fails, so
    // IsPause isn't read through null.
    context->CanHitTarget = [](const Attacked& unit) { return &unit == BasePlayer::Inst() && !BasePlayer::Inst()->IsPause; };
    context->ShootPointResolver = [foe = Ref<AI>(this)] {
        return foe ? CombatShootPointUtility::ResolveCached(&foe->GetNode(), foe->shootPoint, true) : nullptr;
    };
    // The context is shared and may outlive the foe, hence the Ref: a foe that is gone counts as
    // dead.
    context->IsCasterDead = [foe = Ref<AI>(this)] { return !foe || foe->IsDeath; };
    return context;
}

bool AI::TryStartQueuedEnemySkill() {
    if (!skillCaster) return false;
    const SkillRuntimeRef skill = skillCaster->TryStartNextQueuedSkill([this](SkillRuntimeEntry&) { return CanContinueCombat(); });
    if (!skill) return false;
    // Locked before the skill plays, and undone together with the cast if the executor refuses it.
    combatRuntime.SetExternalActionLocked(true);
    if (!skillExecutor->PlaySkill(skill, MakeSkillContext(skill->Source), Bind<&AI::OnEnemySkillFinished>(this))) {
        skillCaster->CancelCastingSkill(true);
        combatRuntime.SetExternalActionLocked(false);
        return false;
    }
    EndMove();
    // A skill that already ended within PlaySkill must not leave its animation running.
    if (enemyAnim && IsCastingSkill())
        enemyAnim->PlaySkillAnimation(skill->Definition->Animation.SkillAnimation, SkillExecutor::CalculateSkillDuration(*skill));
    return true;
}

void AI::OnEnemySkillFinished(const SkillRuntimeRef& skill) {
    skillCaster->NotifySkillFinished(skill);
    const bool canContinue = CanContinueCombat();
    // A follow-up skill takes over the lock and the animation, so neither is released between two
    // skills in a row.
    if (canContinue && TryStartQueuedEnemySkill()) return;
    combatRuntime.SetExternalActionLocked(false);
    if (!enemyAnim) return;
    enemyAnim->StopSkillAnimation(false);
    if (canContinue) enemyAnim->PlayIdle();
}

void AI::CancelSkill() {
    if (!skillCaster) return;
    skillExecutor->CancelCurrentSkill(false);
    skillCaster->CancelCastingSkill(true);
    // Skills that were ready but not yet begun are dropped too.
    skillCaster->ClearQueue();
}
