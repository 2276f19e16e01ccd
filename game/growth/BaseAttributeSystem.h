// Attributes as layers: a base value, and what every source of growth adds under a key of its own.
//
//     attributes.RefreshModifier(AttributeId::Attack, 50, ModifierSource::System, "BaseLevelUP");         // with 0 takes it away
//     attributes.ReplaceModifiersByPrefix("Skin_", {...});                  // all of a family at once
//     attributes.GetAttribute(AttributeId::Attack);                         // (base + all that is added) * (1 + percentage)
//
// Ids and their percentages: AttributeTypes.h.
// Each change ends with OnAttributeRefresh for every attribute that it touched.
#pragma once

#include "game/core/EvtDispatcher.h"
#include "game/growth/AttributeModifier.h"

#include <map>
#include <vector>

class BaseAttributeSystem : public Object {
public:
    virtual void Init();                                 // from nothing; may run again

    // ---- changes. A broken one is logged and changes nothing.
    void SetModifier(AttributeModifier modifier, bool autoSyncEnabled = true);
    void RefreshModifier(int typeID, float value, ModifierSource source, const std::string& sourceID,
        AttributeScope scope = AttributeScope::Global, AttributeApplyTarget applyTarget = AttributeApplyTarget::Owner,
        AttributeConditionType conditionType = AttributeConditionType::Always, int conditionValue = 0);
    // The keys that begin with `prefix` become exactly this list.
    void ReplaceModifiersByPrefix(const std::string& prefix, std::vector<AttributeModifier> modifiers, bool autoSyncEnabled = true);
    void RemoveModifier(const std::string& sourceID, int typeID, bool autoSyncEnabled = true);
    void RemoveModifiersBySource(ModifierSource source, bool autoSyncEnabled = true);
    void SetBaseValue(int typeID, float value) { baseValues[typeID] = value; }               // tells nobody

    // ---- values, to four places. The panel's context leaves out what only weapons get.
    float GetAttribute(int typeID, AttributeQueryContext context = AttributeQueryContext::OwnerPanel) const;
    // As if the base were larger: a weapon's own power. Only for values.
    float GetAttributeWithExternalBase(int typeID, float externalBaseValue, AttributeQueryContext context) const;
    int GetAttributeInt(int typeID) const { return int(GetAttribute(typeID)); }
    float GetBaseValue(int typeID) const;
    float GetAdditiveBonus(int typeID, AttributeQueryContext context = AttributeQueryContext::OwnerPanel) const;
    // Not rounded: without the percentage, and with it.
    float CalculateScaleOnly(int typeID, AttributeQueryContext context = AttributeQueryContext::OwnerPanel) const;
    float CalculateValueWithScale(int typeID, AttributeQueryContext context = AttributeQueryContext::OwnerPanel) const;
    bool HasAttributeData(int typeID) const { return baseValues.contains(typeID) || modifiersByType.contains(typeID); }
    static bool IsModifierActiveForContext(const AttributeModifier* modifier, AttributeQueryContext context) {
        return modifier && modifier->IsActiveFor(context);
    }

    static constexpr bool IsScaleAttribute(int typeID) { return typeID > 9999; }
    static constexpr int GetScaleIDFromValue(int typeID) { return typeID * 10; }
    static constexpr int GetValueIDFromScale(int typeID) { return typeID / 10; }

    // ---- texts
    std::string GetAttributeStr(int typeID) const { return GetAttributeValueStr(typeID, GetAttribute(typeID)); }
    static std::string GetAttributeValueStr(int typeID, float value);                        // "1.2K", "5%"
    // "攻击"; the percentage partner of a value without a name of its own: "攻击%".
    static std::string GetAttributeName(int typeID, bool useShortName = false, bool appendPercentSuffix = false);

    // ---- for a look inside, see AttributeInspection.cpp
    const std::map<std::string, AttributeModifier>& GetAllModifiers() const { return allModifiers; }
    int GetModifierCount() const { return int(allModifiers.size()); }
    int GetModifierCountBySource(ModifierSource source) const { return int(GetModifiersBySource(source).size()); }
    std::map<int, float> GetAllCachedValues() const;     // of the panel, by attribute
    float GetBaseValueForDebug(int typeID) const { return GetBaseValue(typeID); }
    std::vector<AttributeModifier> GetModifiersForAttribute(int typeID) const;    // also those that rest
    std::vector<AttributeModifier> GetModifiersForAttribute(int typeID, AttributeQueryContext context) const;
    std::vector<AttributeModifier> GetModifiersBySource(ModifierSource source) const;
    std::string GetAttributeTrace(int typeID, AttributeQueryContext context = AttributeQueryContext::OwnerPanel) const;
    void LogAllModifiers() const;
    void LogModifiersBySource(ModifierSource source) const;
    void LogLayerStatistics() const;
    void ValidateAttributes() const;                     // logs what can't be right
    bool EnableDebugLog = false;                         // writes down every change
    const std::vector<std::string>& GetAttributeHistory() const { return attributeChangeHistory; }
    void ClearAttributeHistory() { attributeChangeHistory.clear(); }

protected:
    virtual void InitializeBaseValues() {}
    virtual void SyncPersistentModifiersToPlayerInfo() {}
    virtual bool EvaluateCondition(AttributeConditionType, int) const { return false; }

private:
    struct Change;                                       // what a change touched
    void Insert(std::string key, AttributeModifier modifier, Change& change);
    void TakeOut(const std::string& key, Change& change);
    void Commit(const Change& change, bool autoSyncEnabled);
    void OnAttributeConditionChanged(const EvtArgs& args);
    void WriteDownChange(int typeID);

    std::map<std::string, AttributeModifier> allModifiers;
    std::map<int, std::vector<const AttributeModifier*>> modifiersByType;    // by key, so that sums survive a reload to the last digit
    std::map<ModifierSource, std::vector<const AttributeModifier*>> modifiersBySource;       // as they came
    std::map<int, float> baseValues;
    std::vector<std::string> attributeChangeHistory;
};
