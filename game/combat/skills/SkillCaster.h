// The skills that somebody has: how each cools down, which are ready, and which one is being cast. It plays nothing itself.
// Its owner asks it each frame, and plays what it hands out with his SkillExecutor:
//
//     skillCaster->TickCooldown(Time::Delta(), canQueue);
//     if (SkillRuntimeRef skill = skillCaster->TryStartNextQueuedSkill(canCast)) skillExecutor->PlaySkill(skill, context, onFinished);
//
// and tells it NotifySkillFinished at the end, or CancelCastingSkill when the cast was broken off.
#pragma once

#include "engine/object/Component.h"
#include "game/combat/skills/SkillDatabase.h"

#include <deque>

enum class SkillRuntimeState : int { CoolingDown, Queued, Casting };

struct SkillRuntimeEntry {
    int SourceIndex = 0;                                 // in its caster's list of entries
    std::string SkillId, SkillName;
    SkillSourceEntry Source;
    const SkillDefinition* Definition = nullptr;
    const SkillData* Data = nullptr;
    SkillRuntimeState State = SkillRuntimeState::CoolingDown;
    float CooldownRemaining = 0;                         // seconds
    double QueueTime = 0;                                // when it became ready, in game time; 0: it isn't
    float Cooldown = 0, DamageMultiplier = 1, SkillDuration = 0;
    TemplateRef CastVfx, AreaLoopVfx, ProjectileTemplate;                    // the definition's, unless the row names others

    bool CanJoinQueue() const { return State == SkillRuntimeState::CoolingDown && CooldownRemaining <= 0; }
    std::string GetDisplayName() const { return SkillId + " - " + SkillName; }
    void StartCooldown();                                // a full one

    std::function<float(float)> cooldownCalculator;      // its caster's, when it was built
};
using SkillRuntimeRef = std::shared_ptr<SkillRuntimeEntry>;

class SkillCaster : public Component {
    COMPONENT(SkillCaster, Component)
public:
    static constexpr float MostCooldownReduction = 0.8f;
    using Predicate = std::function<bool(SkillRuntimeEntry&)>;

    Listeners<SkillRuntimeEntry&> SkillQueued{"SkillQueued"}, SkillCastStarted{"SkillCastStarted"}, SkillCastFinished{"SkillCastFinished"};

    // What a cooldown becomes for this owner. Before the skills are set.
    void SetCooldownCalculator(std::function<float(float)> calculator) { cooldownCalculator = std::move(calculator); }
    void SetDatabase(const SkillDatabase& database);     // the game's own unless told otherwise
    void SetSkillEntries(std::vector<SkillSourceEntry> entries);             // each begins with a full cooldown
    void RebuildRuntimeSkills();

    void TickCooldown(float deltaTime, const Predicate& canJoinQueue);
    bool EnqueueSkill(const SkillRuntimeRef& skill);
    // The one that has waited longest, or none: nobody is served out of turn.
    SkillRuntimeRef TryStartNextQueuedSkill(const Predicate& canCastSkill);
    void NotifySkillFinished(const SkillRuntimeRef& skill);
    void CancelCastingSkill(bool restartCooldown);       // without: it isn't cast again until the skills are rebuilt
    void ClearQueue();

    const std::vector<SkillRuntimeRef>& RuntimeSkills() const { return runtimeSkills; }
    SkillRuntimeRef FindRuntimeBySkillId(std::string_view skillId) const;
    const SkillRuntimeRef& CastingSkill() const { return castingSkill; }
    bool IsCastingSkill() const { return bool(castingSkill); }
    bool HasQueuedSkill() const { return !skillQueue.empty(); }

private:
    SkillRuntimeRef TryResolveSkillConfig(int sourceIndex, const SkillSourceEntry& source) const;
    void ResolveResourceOverrides(SkillRuntimeEntry& skill) const;

    const SkillDatabase* skillDatabase = nullptr;
    std::vector<SkillSourceEntry> skillEntries;
    std::vector<SkillRuntimeRef> runtimeSkills;
    std::deque<SkillRuntimeRef> skillQueue;
    SkillRuntimeRef castingSkill;
    std::function<float(float)> cooldownCalculator;
};
