// One number for how strong the player is: what his hand and the floating weapons deal in a second, and how long he stands.
#pragma once

#include <string>

class PASystem;
class WeaponItemModel;
struct SkillDefinition;

namespace CombatPowerCalculator {
float Calculate(const PASystem& attributes);
float GetDps(const PASystem& attributes);                // of hand and floating weapons together, to one foe who stays
bool IsPowerAttribute(int typeID);                       // changes it

// ---- its parts
float CalculatePower(float dps, float hp, float recovery, float lifeStealPerSecond);
// How much more a blow deals on average, with critical, double and triple ones.
float GetNormalAttackFactor(float critRate, float critDamage, float attackSpeed, float doubleRate, float tripleRate);
float GetMainAttackScale(const WeaponItemModel* weapon); // of one combo, on average; 0 without animations
float GetSubAttackScale(const WeaponItemModel& weapon);  // of one attack of a floating weapon
float GetSkillHitScale(const SkillDefinition& skill);    // how many full hits one cast deals to somebody who stays
}
