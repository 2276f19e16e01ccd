// Where the values of attributes come from, for developers: traces, lists, and a search for what can't be right.
#include "game/growth/BaseAttributeSystem.h"

#include "engine/base/Log.h"
#include "engine/time/Time.h"

#include <sstream>

namespace {
constexpr size_t HistoryLength = 1000;

// Asks for the long name with the percent suffix: a fraction without a table row of its own gets
// its value's name and a "%".
std::string Title(int typeID) { return fmt::format("{0}(ID:{1})", BaseAttributeSystem::GetAttributeName(typeID, false, true), typeID); }
}

// Gives copies, so the caller can keep them when the system changes; the index itself holds
// pointers into the stored modifiers.
std::vector<AttributeModifier> BaseAttributeSystem::GetModifiersForAttribute(int typeID) const {
    std::vector<AttributeModifier> all;
    const auto found = modifiersByType.find(typeID);
    if (found != modifiersByType.end()) for (const AttributeModifier* modifier : found->second) all.push_back(*modifier);
    return all;
}

// Conditions are asked at this moment, so two calls can differ although no modifier was set in
// between.
std::vector<AttributeModifier> BaseAttributeSystem::GetModifiersForAttribute(int typeID, AttributeQueryContext context) const {
    std::vector<AttributeModifier> active = GetModifiersForAttribute(typeID);
    std::erase_if(active, [context](const AttributeModifier& modifier) { return !modifier.IsActiveFor(context); });
    return active;
}

// No cache is read, despite the name: each value is calculated now. The second loop adds
// attributes that have modifiers but no base value; ids in both maps are simply written twice.
std::map<int, float> BaseAttributeSystem::GetAllCachedValues() const {
    std::map<int, float> values;
    for (const auto& [typeID, value] : baseValues) values[typeID] = GetAttribute(typeID);
    for (const auto& [typeID, modifiers] : modifiersByType) values[typeID] = GetAttribute(typeID);
    return values;
}

// RemoveModifiersBySource relies on this being a copy: it takes modifiers out while it walks
// through the list.
std::vector<AttributeModifier> BaseAttributeSystem::GetModifiersBySource(ModifierSource source) const {
    std::vector<AttributeModifier> layer;
    const auto found = modifiersBySource.find(source);
    if (found != modifiersBySource.end()) for (const AttributeModifier* modifier : found->second) layer.push_back(*modifier);
    return layer;
}

std::string BaseAttributeSystem::GetAttributeTrace(int typeID, AttributeQueryContext context) const {
    std::vector<AttributeModifier> active = GetModifiersForAttribute(typeID, context);
    // Brings each layer together for the headings below. A stable sort keeps the order by SourceID
    // that the index has within a layer.
    std::ranges::stable_sort(active, {}, &AttributeModifier::Source);
    std::ostringstream text;
    text.precision(2);
    text << std::fixed << "=== " << Title(typeID) << " 追溯 [" << EnumName(context) << "] ===\n"
         << "最终值: " << GetAttribute(typeID, context) << "\n基础值: " << GetBaseValue(typeID) << " (来自配置表)\n"
         << "生效修改器 (" << active.size() << "):\n";
    if (active.empty()) text << "  无\n";
    for (size_t i = 0; i < active.size(); i++) {
        if (i == 0 || active[i].Source != active[i - 1].Source) text << "  [" << EnumName(active[i].Source) << "] 层:\n";
        text << "    " << active[i].ToString() << '\n';
    }
    if (active.empty()) return text.str();
    // Numbers are shown with two places while the result is calculated from longer ones: a
    // fraction of 0.126 is printed as 0.13.
    text << "计算过程:\n  " << GetBaseValue(typeID);
    if (const float added = GetAdditiveBonus(typeID, context); added != 0) text << " + " << added;
    if (!IsScaleAttribute(typeID)) text << " × (1 + " << GetAttribute(GetScaleIDFromValue(typeID), context) << ")";
    text << " = " << GetAttribute(typeID, context) << '\n';
    return text.str();
}

void BaseAttributeSystem::LogAllModifiers() const {
    Log::Info(fmt::format("=== 所有修改器 ({0}) ===", allModifiers.size()));
    for (const auto& [key, modifier] : allModifiers) Log::Info("  " + modifier.ToString());
}

void BaseAttributeSystem::LogModifiersBySource(ModifierSource source) const {
    const std::vector<AttributeModifier> modifiers = GetModifiersBySource(source);
    const std::string count = modifiers.empty() ? "无修改器" : fmt::format("{0} 个修改器", modifiers.size());
    Log::Info(fmt::format("[AttributeSystem] {0} 层：{1}", EnumName(source), count));
    for (const AttributeModifier& modifier : modifiers) Log::Info("  " + modifier.ToString());
}

void BaseAttributeSystem::LogLayerStatistics() const {
    Log::Info("=== 属性系统层级统计 ===");
    Log::Info(fmt::format("总修改器数: {0}", allModifiers.size()));
    // TakeOut leaves empty lists behind, and those layers are passed over.
    for (const auto& [source, modifiers] : modifiersBySource)
        if (!modifiers.empty()) Log::Info(fmt::format("  [{0}] {1} 个", EnumName(source), modifiers.size()));
}

void BaseAttributeSystem::ValidateAttributes() const {
    Log::Info("=== 属性异常检测 ===");
    bool isFine = true;
    // The limits are exclusive: 10000, -1000 and a fraction of 10 still pass. The rules are
    // independent, so a fraction of 10001 breaks the first and the third and is logged twice, each
    // time with its trace.
    for (const auto& [typeID, value] : GetAllCachedValues()) {
        const std::pair<bool, const char*> rules[]{
            {value > 10000, "值过大"}, {value < -1000, "值过小"}, {IsScaleAttribute(typeID) && value > 10, "Scale值过大，超过1000%"}};
        for (const auto& [isBroken, why] : rules) {
            if (!isBroken) continue;
            isFine = false;
            Log::Info(fmt::format("[异常] {0} = {1:f} ({2})", Title(typeID), value, why));
            Log::Info(GetAttributeTrace(typeID));
        }
    }
    if (isFine) Log::Info("未检测到异常属性值");
}

// Commit calls this after the change is made, so the value read here is the new one. The two-place
// precision applies to the time only, as the message is already text.
void BaseAttributeSystem::WriteDownChange(int typeID) {
    const std::string message = fmt::format("[AttributeSystem] {0} 改变 → {1:f}", Title(typeID), GetAttribute(typeID));
    Log::Info(message);
    std::ostringstream line;
    line.precision(2);
    line << std::fixed << Time::Now() << "s - " << message;
    attributeChangeHistory.push_back(line.str());
    // With 1001 lines the oldest goes, which brings the history back to 1000.
    if (attributeChangeHistory.size() > HistoryLength) attributeChangeHistory.erase(attributeChangeHistory.begin());
}
