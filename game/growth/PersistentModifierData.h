// Saved: an attribute modifier that outlives the run.
#pragma once

#include "game/growth/AttributeTypes.h"

#include <string>

// Keeps one modifier as plain values: the attribute and amount, the source it came from, whom it
// applies to and under which condition. Left at its defaults it is global, for the owner, and
// unconditional.
struct PersistentModifierData {
    int TypeID = 0;                                      // the attribute
    float Value = 0;
    std::string SourceID;
    AttributeScope Scope = AttributeScope::Global;
    AttributeApplyTarget ApplyTarget = AttributeApplyTarget::Owner;
    AttributeConditionType ConditionType = AttributeConditionType::Always;
    int ConditionValue = 0;
};
DESCRIBE(PersistentModifierData, (), (TypeID, Value, SourceID, Scope, ApplyTarget, ConditionType, ConditionValue))
