// Plays one skill at a time for whoever has it: the clip's time, the warning on the ground, the moment it takes effect, the end.
#pragma once

#include "game/combat/skills/RangeWarning.h"
#include "game/combat/skills/SkillEffects.h"

class SkillExecutor : public Component {
    COMPONENT(SkillExecutor, Component)
public:
    Listeners<SkillRuntimeEntry&> SkillStarted{"SkillStarted"}, SkillFinished{"SkillFinished"};
    Listeners<const SkillHitResult&> SkillHit{"SkillHit"};                   // each hit, also of nobody

    // False while another one is played. A skill that takes no time is over, and `onFinished` was called, when this returns.
    bool PlaySkill(const SkillRuntimeRef& skill, const SkillContextRef& context, Callback<const SkillRuntimeRef&> onFinished);
    // Ends the cast and everything that earlier ones have left. A cast whose caster dies ends the same way, without a word.
    void CancelCurrentSkill(bool notifyFinished);
    bool IsCasting() const { return isCasting; }
    static float CalculateSkillDuration(const SkillRuntimeEntry& skill, bool forceInstantCast = false);      // seconds

    void OnDisable() override;

private:
    Routine Cast(SkillContextRef context, int number);
    void TriggerSkillEffect(const SkillContextRef& context, const DropSkillExecutor::BatchRef& falling);
    void ShowWarning(const SkillCastContext& context, float skillDuration);
    void ClearWarning();
    void FinishCurrentSkill(bool notifyFinished);

    StandardRangeSkillExecutor ranges{*this};
    DropSkillExecutor drops{*this};
    ProjectileSkillExecutor projectiles{*this};

    bool isCasting = false;
    int castNumber = 0;                                  // rises with each cast and each end: an old one has no say
    RoutineHandle executeRoutine;
    SkillRuntimeRef currentRuntime;
    Callback<const SkillRuntimeRef&> finishCallback;
    Ref<RangeWarning> currentWarning;
};
