/*
 * Decides in which queries a modifier counts and whether two modifiers are equal, and describes
 * one as text.
 */
#include "game/growth/AttributeModifier.h"

#include <sstream>

bool AttributeModifier::IsActiveFor(AttributeQueryContext context) const {
    if (!IsActive()) return false;
    // Stricter than for the hands, where ApplyTarget isn't looked at: an active Global modifier
    // for the Weapon counts in either hand but not on the panel.
    if (context == AttributeQueryContext::OwnerPanel) return Scope == AttributeScope::Global && ApplyTarget == AttributeApplyTarget::Owner;
    const AttributeScope hand = context == AttributeQueryContext::MainHand ? AttributeScope::MainHand : AttributeScope::SubWeapon;
    return Scope == AttributeScope::Global || Scope == hand;
}

// SourceID isn't compared. Condition compares as a pointer: two separately made functions with the
// same body differ.
bool AttributeModifier::IsSameAs(const AttributeModifier& other) const {
    return TypeID == other.TypeID && Value == other.Value && Source == other.Source
        && Scope == other.Scope && ApplyTarget == other.ApplyTarget
        && ConditionType == other.ConditionType && ConditionValue == other.ConditionValue && Condition == other.Condition;
}

std::string AttributeModifier::ToString() const {
    const char* result = !CachedConditionResult ? "未初始化" : *CachedConditionResult ? "True" : "False";
    std::ostringstream text;
    text << '[' << EnumName(Source) << '/' << EnumName(Scope) << '/' << EnumName(ApplyTarget) << '/' << EnumName(ConditionType)
         << ':' << ConditionValue << "/条件结果:" << result << "] "
         << TypeID << ' ' << (Value >= 0 ? "+" : "") << Value << " (from " << SourceID << ')';
    return text.str();
}
