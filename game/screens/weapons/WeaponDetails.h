// What a weapon can do, as its two popups list it: rolled attributes, its skill, and what its levels bring.
#pragma once

#include "engine/object/Component.h"
#include "game/core/GameTypes.h"

#include <vector>

struct SkillData;
struct SkillDefinition;
struct WeaponEffectData;

class WeaponDetails : public Component {
    COMPONENT(WeaponDetails, Component)
public:
    std::vector<Node*> ShowAffixes(int count);           // rows with AttributeName and AttributeValue
    // The two texts are logged when its picture has no name, or is missing; {0} is the skill, {1} the picture.
    void ShowSkill(WeaponGradeType grade, const SkillData& row, const SkillDefinition& skill, const char* unnamed, const char* missing);
    void ShowNoSkill(const std::string& why = "达到<color=#7e34b5>紫色</color>品质解锁武器技能");
    void ShowEffects(const std::vector<const WeaponEffectData*>& effects, int displayLevel); // lit up to that level
};
