// The commands of the skill catalogue. Each adds a definition with the next free id, to be finished by hand.
#pragma once

#include "game/combat/skills/SkillDatabase.h"

namespace SkillDrafts {
int GetNextSkillId(const SkillDatabase& database);
SkillDefinition& AddSkill(SkillDatabase& database);
SkillDefinition& AddStandardRangeDirectSkill(SkillDatabase& database);
SkillDefinition& AddStandardRangeAreaDurationSkill(SkillDatabase& database);
SkillDefinition& AddDropTestSkill(SkillDatabase& database);
SkillDefinition& AddProjectileTestSkill(SkillDatabase& database);
void RebuildDefaultSkills(SkillDatabase& database);      // instead of all that were there
void NormalizeForFireMode(SkillDatabase& database);      // who shoots one by one has a Count of 1

std::string Text(const SkillDefinition& skill);          // for config/Skill/SkillDatabase.txt: what differs from a new one
// The text that a command gives on this catalogue: "new", "direct", "area", "drop", "projectile", "defaults", or "counts" for those
// whose Count was put right.
std::string Run(const std::string& command, SkillDatabase database);
}
