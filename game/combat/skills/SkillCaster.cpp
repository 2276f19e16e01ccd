/*
 * Keeps the skills of one caster and leads them round: cooldown, queue, cast and cooldown again.
 * Entries are resolved through the tables and the database into runtime skills, which begin on
 * cooldown. TickCooldown puts those that are ready into the queue, and TryStartNextQueuedSkill
 * takes the front one while no other is being cast. The caller must report the end with
 * NotifySkillFinished or CancelCastingSkill, or no further skill will start.
 */
#include "game/combat/skills/SkillCaster.h"

#include "engine/time/Time.h"
#include "game/combat/ProjectileObj.h"
#include "game/core/DataContral.h"
#include "game/core/tables/WorldRows.h"

COMPONENT_TYPE(SkillCaster)

void SkillRuntimeEntry::StartCooldown() {
    State = SkillRuntimeState::CoolingDown;
    CooldownRemaining = std::max(0.f, Cooldown);
    // The calculator is asked at each start, so a changed value counts from the next cooldown on.
    // It gets no less than 0, and a negative answer becomes 0: a cooldown of 10 that it halves
    // starts at 5.
    if (cooldownCalculator) CooldownRemaining = std::max(0.f, cooldownCalculator(CooldownRemaining));
    QueueTime = 0;
}

// ---- which skills there are

void SkillCaster::SetDatabase(const SkillDatabase& database) {
    skillDatabase = &database;
    RebuildRuntimeSkills();
}

void SkillCaster::SetSkillEntries(std::vector<SkillSourceEntry> entries) {
    skillEntries = std::move(entries);
    RebuildRuntimeSkills();
}

void SkillCaster::RebuildRuntimeSkills() {
    // All three are emptied together, as queue and cast point to entries of the old list. Whoever
    // still holds such an entry keeps it alive, but it is no longer found here.
    runtimeSkills.clear();
    skillQueue.clear();
    castingSkill = nullptr;
    // Without entries or loaded tables the caster is left with no skills, and nothing is logged.
    if (skillEntries.empty() || !DataContral::HasTables()) return;
    if (!skillDatabase) skillDatabase = &SkillDatabase::Get();
    // A bad entry is skipped and the others stay. SourceIndex still counts in the entries: if the
    // second of three fails, the third has SourceIndex 2 but stands at 1 in runtimeSkills.
    for (size_t i = 0; i < skillEntries.size(); i++)
        if (SkillRuntimeRef skill = TryResolveSkillConfig(int(i), skillEntries[i])) runtimeSkills.push_back(std::move(skill));
    if (runtimeSkills.empty())
        Log::Error(fmt::format("[SkillCaster] {0} 的技能来源共 {1} 条，但没有成功构建运行时技能。", GetNode().name, skillEntries.size()));
}

SkillRuntimeRef SkillCaster::TryResolveSkillConfig(int sourceIndex, const SkillSourceEntry& source) const {
    const SkillData* row = nullptr;
    if (!SkillDatabase::TryGetData(source.SkillId, row)) {
        Log::Error(fmt::format("[SkillCaster] 找不到有效的技能版本 SkillID '{0}'，已阻止构建该技能。", source.SkillId));
        return nullptr;
    }
    // The way goes from SkillId to the table's row, and from the row's SkillConfigID to the
    // definition.
    const SkillDefinition* const definition = skillDatabase->GetSkill(row->SkillConfigID);
    if (!definition) {
        Log::Error(fmt::format("[SkillCaster] 技能版本 '{0}' 引用不存在的 SkillConfigID {1}，已阻止构建该技能。", source.SkillId, row->SkillConfigID));
        return nullptr;
    }

    auto skill = std::make_shared<SkillRuntimeEntry>();
    skill->SourceIndex = sourceIndex;
    skill->SkillId = source.SkillId;
    skill->SkillName = row->Name.empty() ? definition->SkillName : row->Name;
    skill->Source = source;
    skill->Definition = definition;
    skill->Data = row;
    skill->Cooldown = row->Cooldown;
    skill->DamageMultiplier = row->DamageMultiplier;
    skill->SkillDuration = row->SkillDuration;
    skill->CastVfx = definition->Visual.CastVfx;
    // A skill without a loop effect uses the definition's cast effect; a CastVfxName in the row
    // does not change that.
    skill->AreaLoopVfx = definition->Visual.AreaLoopVfx ? definition->Visual.AreaLoopVfx : definition->Visual.CastVfx;
    skill->ProjectileTemplate = definition->Projectile.ProjectileTemplate;
    skill->cooldownCalculator = cooldownCalculator;
    // Comes after the defaults, because a name that is not found leaves them standing.
    ResolveResourceOverrides(*skill);
    // The calculator must be set by now. Starting on cooldown keeps a fresh skill from being ready
    // at once, unless its cooldown is 0.
    skill->StartCooldown();
    return skill;
}

void SkillCaster::ResolveResourceOverrides(SkillRuntimeEntry& skill) const {
    const auto take = [&](const char* field, const std::string& name, TemplateRef& target) {
        // Looked up into a variable of its own, so that a failed search can't spoil the default.
        TemplateRef found;
        if (name.empty()) return;
        if (skillDatabase->ResourceCatalog.TryGetTemplate(name, found)) target = std::move(found);
        else Log::Error(fmt::format("[SkillCaster] 技能 {0} 的 {1} '{2}' 无效，已保留默认资源。", skill.SkillId, field, name));
    };
    take("CastVfxName", skill.Data->CastVfxName, skill.CastVfx);
    take("AreaLoopVfxName", skill.Data->AreaLoopVfxName, skill.AreaLoopVfx);

    const std::string& projectile = skill.Data->ProjectileName;
    TemplateRef found;
    if (projectile.empty()) return;
    // A projectile needs more than a known name: its prototype must carry a ProjectileObj, or the
    // default stays.
    if (skillDatabase->ResourceCatalog.TryGetTemplate(projectile, found) && found->Prototype().Get<ProjectileObj>())
        skill.ProjectileTemplate = std::move(found);
    else Log::Error(fmt::format("[SkillCaster] 技能 {0} 的 ProjectileName '{1}' 无效，已保留默认发射物。", skill.SkillId, projectile));
}

SkillRuntimeRef SkillCaster::FindRuntimeBySkillId(std::string_view skillId) const {
    for (const SkillRuntimeRef& skill : runtimeSkills) if (skill->SkillId == skillId) return skill;
    return nullptr;
}

// ---- from one cast to the next

void SkillCaster::TickCooldown(float deltaTime, const Predicate& canJoinQueue) {
    for (size_t i = 0; i < runtimeSkills.size(); i++) {                      // a listener may set other skills
        // A copy and not a reference: it keeps the entry alive if a listener rebuilds the list.
        const SkillRuntimeRef skill = runtimeSkills[i];
        if (skill->State == SkillRuntimeState::CoolingDown)
            skill->CooldownRemaining = std::max(0.f, skill->CooldownRemaining - std::max(0.f, deltaTime));
        // A skill whose cooldown runs out in this tick can join in the same tick.
        if (skill->CanJoinQueue() && (!canJoinQueue || canJoinQueue(*skill))) EnqueueSkill(skill);
    }
}

bool SkillCaster::EnqueueSkill(const SkillRuntimeRef& skill) {
    // A skill stands in the queue once at most; a second call changes nothing, not even its
    // QueueTime.
    if (!skill || std::ranges::count(skillQueue, skill) > 0) return false;
    skill->State = SkillRuntimeState::Queued;
    skill->CooldownRemaining = 0;
    skill->QueueTime = Time::Now();
    // State and queue are complete before the listeners hear of it, so they may look at both.
    skillQueue.push_back(skill);
    SkillQueued(*skill);
    return true;
}

SkillRuntimeRef SkillCaster::TryStartNextQueuedSkill(const Predicate& canCastSkill) {
    // Only the front is asked. If it may not be cast, those behind it wait too, even if they could
    // be.
    if (castingSkill || skillQueue.empty() || (canCastSkill && !canCastSkill(*skillQueue.front()))) return nullptr;
    // Copied before the pop, which would otherwise take the entry from under the reference.
    const SkillRuntimeRef skill = skillQueue.front();
    skillQueue.pop_front();
    skill->State = SkillRuntimeState::Casting;
    castingSkill = skill;
    SkillCastStarted(*skill);
    return skill;
}

void SkillCaster::NotifySkillFinished(const SkillRuntimeRef& skill) {
    if (!skill) return;
    // The end of a skill that is not the current one restarts its own cooldown but leaves the
    // current cast alone.
    if (skill == castingSkill) castingSkill = nullptr;
    // The cooldown counts from the end of the cast, not from its start, and is running before the
    // listeners are called.
    skill->StartCooldown();
    SkillCastFinished(*skill);
}

void SkillCaster::CancelCastingSkill(bool restartCooldown) {
    // Unlike a finished cast, a cancelled one does not call SkillCastFinished.
    if (const SkillRuntimeRef skill = std::exchange(castingSkill, nullptr); skill && restartCooldown) skill->StartCooldown();
}

void SkillCaster::ClearQueue() {
    // The queue is emptied first, then each skill that waited in it begins a full cooldown again.
    for (const SkillRuntimeRef& skill : std::exchange(skillQueue, {})) skill->StartCooldown();
}
