// What one source of growth adds to an attribute.
#pragma once

#include "game/growth/AttributeTypes.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

struct AttributeModifier {
    int TypeID = 0;                                      // the attribute
    float Value = 0;
    ModifierSource Source = ModifierSource::System;
    std::string SourceID;                                // who gives it; once stored with the attribute behind: Skin_EquippedValue_1001
    AttributeScope Scope = AttributeScope::Global;
    AttributeApplyTarget ApplyTarget = AttributeApplyTarget::Owner;
    AttributeConditionType ConditionType = AttributeConditionType::Always;
    int ConditionValue = 0;
    std::optional<bool> CachedConditionResult = {};      // as last evaluated; empty while it isn't stored
    std::shared_ptr<const std::function<bool()>> Condition = {};             // one more, asked anew for every value; mostly none

    bool IsActive() const {
        return (!Condition || (*Condition)()) && (ConditionType == AttributeConditionType::Always || CachedConditionResult.value_or(false));
    }
    bool IsActiveFor(AttributeQueryContext context) const;
    bool IsSameAs(const AttributeModifier& other) const; // apart from the cached result
    std::string ToString() const;
};
