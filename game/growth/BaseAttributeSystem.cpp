/*
 * Stores growth modifiers and calculates attribute values from them on each query: the base value
 * plus the active modifiers, and for plain values times one plus the matching fraction.
 * allModifiers holds the modifiers under their final keys; modifiersByType and modifiersBySource
 * only point into it, so Insert and TakeOut change all three together. A change collects the
 * touched attributes in a Change and ends in Commit, which sends the refresh events and syncs
 * persistent modifiers. Results of conditions are kept between queries and renewed when their
 * event comes.
 */
#include "game/growth/BaseAttributeSystem.h"

#include "engine/base/Log.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/tables/GameConfigurations.h"

namespace {
constexpr int ValuePlaces = 4;

float Rounded(float value) { return EngineExtension::NumRound(value, ValuePlaces); }
bool IsBlank(const std::string& text) { return text.find_first_not_of(" \t\r\n") == std::string::npos; }

// Skin_EquippedValue for attribute 1001 becomes Skin_EquippedValue_1001, and a key that already
// ends so stays as it is. Callers can therefore pass the short or the stored form.
std::string FinalSourceID(const std::string& sourceID, int typeID) {
    const std::string suffix = fmt::format("_{0}", typeID);
    return sourceID.ends_with(suffix) ? sourceID : sourceID + suffix;
}

void Refuse(const char* operation, const std::string& why) { Log::Error(fmt::format("[BaseAttributeSystem.{0}] {1}", operation, why)); }

// By final keys; none when an entry is broken.
std::optional<std::map<std::string, AttributeModifier>> Normalised(const std::string& prefix, std::vector<AttributeModifier>& modifiers) {
    const auto refuse = [](const std::string& why) {
        Refuse("ReplaceModifiersByPrefix", why);
        return std::nullopt;
    };
    if (IsBlank(prefix)) return refuse("prefix不能为空");
    std::map<std::string, AttributeModifier> batch;
    for (size_t i = 0; i < modifiers.size(); i++) {
        AttributeModifier& modifier = modifiers[i];
        if (IsBlank(modifier.SourceID)) return refuse(fmt::format("SourceID不能为空，prefix:{0}，index:{1}", prefix, i));
        if (!modifier.SourceID.starts_with(prefix))
            return refuse(fmt::format("SourceID必须以prefix开头，prefix:{0}，SourceID:{1}", prefix, modifier.SourceID));
        // A zero is left out of the batch, so a stored modifier under that key counts as outdated
        // and is removed.
        if (modifier.Value == 0) continue;
        std::string key = FinalSourceID(modifier.SourceID, modifier.TypeID);
        // Skin_A and Skin_A_1001, both for attribute 1001, end in the same key.
        if (batch.contains(key)) return refuse(fmt::format("存在重复的最终SourceID，prefix:{0}，SourceID:{1}", prefix, key));
        batch.emplace(std::move(key), std::move(modifier));
    }
    return batch;
}
}

struct BaseAttributeSystem::Change {
    std::vector<int> touched;
    bool isPersistent = false;

    // A fraction also moves the value it raises: touching 10010 adds 10010 and then 1001, so both
    // get a refresh. Each id is listed once.
    void Touch(int typeID) {
        if (std::ranges::count(touched, typeID) == 0) touched.push_back(typeID);
        if (IsScaleAttribute(typeID)) Touch(GetValueIDFromScale(typeID));
    }
    void Touch(const AttributeModifier& modifier) {
        Touch(modifier.TypeID);
        isPersistent |= modifier.Source == ModifierSource::Persistent;
    }
};

void BaseAttributeSystem::Init() {
    modifiersByType.clear();
    modifiersBySource.clear();
    allModifiers.clear();
    baseValues.clear();
    attributeChangeHistory.clear();
    const EvtDispatcher::Listener listener = Bind<&BaseAttributeSystem::OnAttributeConditionChanged>(this);
    // Taken off first, so a second Init doesn't leave the listener registered twice.
    EvtDispatcher::RemoveListener(Events::OnAttributeConditionChanged, listener);
    EvtDispatcher::AddListener(Events::OnAttributeConditionChanged, listener);
    InitializeBaseValues();
}

// ---- changes

void BaseAttributeSystem::Insert(std::string key, AttributeModifier modifier, Change& change) {
    modifier.CachedConditionResult.reset();
    if (modifier.ConditionType != AttributeConditionType::Always)
        modifier.CachedConditionResult = EvaluateCondition(modifier.ConditionType, modifier.ConditionValue);
    modifier.SourceID = key;
    const AttributeModifier& stored = allModifiers[std::move(key)] = std::move(modifier);
    auto& sameType = modifiersByType[stored.TypeID];
    // Sorted by SourceID, so floats are added in the same order however the modifiers came in, and
    // the sum doesn't vary in its last digits.
    sameType.insert(std::ranges::upper_bound(sameType, stored.SourceID, {}, &AttributeModifier::SourceID), &stored);
    modifiersBySource[stored.Source].push_back(&stored);
    change.Touch(stored);
}

void BaseAttributeSystem::TakeOut(const std::string& key, Change& change) {
    const auto found = allModifiers.find(key);
    if (found == allModifiers.end()) return;
    const AttributeModifier& modifier = found->second;
    change.Touch(modifier);
    // The pointers leave both lists before the entry is erased, since afterwards they would
    // dangle.
    std::erase(modifiersByType[modifier.TypeID], &modifier);
    std::erase(modifiersBySource[modifier.Source], &modifier);
    allModifiers.erase(found);
}

// Runs after all insertions and removals of a change, so listeners that ask for a value get the
// finished state. Without touched attributes no event is sent.
void BaseAttributeSystem::Commit(const Change& change, bool autoSyncEnabled) {
    for (const int typeID : change.touched) {
        if (EnableDebugLog) WriteDownChange(typeID);
        EvtDispatcher::Trigger(Events::OnAttributeRefresh, typeID);
    }
    if (change.isPersistent && autoSyncEnabled) SyncPersistentModifiersToPlayerInfo();
}

// A value of 0 means removal. Replacing touches the attribute twice, but Change lists it once, so
// one event goes out per id.
void BaseAttributeSystem::SetModifier(AttributeModifier modifier, bool autoSyncEnabled) {
    if (IsBlank(modifier.SourceID)) return Refuse("SetModifier", "SourceID不能为空");
    std::string key = FinalSourceID(modifier.SourceID, modifier.TypeID);
    Change change;
    TakeOut(key, change);
    if (modifier.Value != 0) Insert(std::move(key), std::move(modifier), change);
    Commit(change, autoSyncEnabled);
}

void BaseAttributeSystem::RefreshModifier(int typeID, float value, ModifierSource source, const std::string& sourceID, AttributeScope scope,
    AttributeApplyTarget applyTarget, AttributeConditionType conditionType, int conditionValue) {
    // Filled by position, so the order here has to follow the members of AttributeModifier.
    SetModifier({typeID, value, source, sourceID, scope, applyTarget, conditionType, conditionValue});
}

// Say Skin_A_1001 with 5 and Skin_B_1001 with 3 are stored, and A with 5 and C with 2 come in: A
// stays untouched, B is taken out, C is put in, and 1001 is refreshed once. A refused batch
// changes nothing.
void BaseAttributeSystem::ReplaceModifiersByPrefix(
    const std::string& prefix, std::vector<AttributeModifier> modifiers, bool autoSyncEnabled) {
    auto batch = Normalised(prefix, modifiers);
    if (!batch) return;
    Change change;
    std::vector<std::string> outdated;
    // Keys are ordered, so those with the prefix lie side by side from lower_bound on. Outdated
    // ones are only noted here, as TakeOut would erase the entry under the iterator.
    for (auto old = allModifiers.lower_bound(prefix); old != allModifiers.end() && old->first.starts_with(prefix); ++old) {
        const auto fresh = batch->find(old->first);
        if (fresh != batch->end() && fresh->second.IsSameAs(old->second)) batch->erase(fresh);
        else outdated.push_back(old->first);
    }
    for (const std::string& key : outdated) TakeOut(key, change);
    for (auto& [key, modifier] : *batch) Insert(key, std::move(modifier), change);
    Commit(change, autoSyncEnabled);
}

void BaseAttributeSystem::RemoveModifier(const std::string& sourceID, int typeID, bool autoSyncEnabled) {
    if (IsBlank(sourceID)) return Refuse("RemoveModifier", "SourceID不能为空");
    Change change;
    TakeOut(FinalSourceID(sourceID, typeID), change);
    Commit(change, autoSyncEnabled);
}

void BaseAttributeSystem::RemoveModifiersBySource(ModifierSource source, bool autoSyncEnabled) {
    Change change;
    for (const AttributeModifier& modifier : GetModifiersBySource(source)) TakeOut(modifier.SourceID, change);
    Commit(change, autoSyncEnabled);
}

void BaseAttributeSystem::OnAttributeConditionChanged(const EvtArgs& args) {
    if (args.Count() != 1 || !args.Is<AttributeConditionType>(0))
        return Refuse("OnAttributeConditionChanged", "事件参数必须为单个 AttributeConditionType");
    const auto condition = args.Get<AttributeConditionType>(0);
    Change change;
    // Changed in place: attribute, source and key stay, so the lists need no update.
    for (auto& [key, modifier] : allModifiers) {
        if (modifier.ConditionType != condition || condition == AttributeConditionType::Always) continue;
        const bool result = EvaluateCondition(condition, modifier.ConditionValue);
        if (modifier.CachedConditionResult == result) continue;
        modifier.CachedConditionResult = result;
        change.Touch(modifier.TypeID);
    }
    Commit(change, false);
}

// ---- values. All in 32-bit steps, as screens and saves expect them.

float BaseAttributeSystem::GetBaseValue(int typeID) const {
    const auto found = baseValues.find(typeID);
    return found == baseValues.end() ? 0 : found->second;
}

float BaseAttributeSystem::GetAdditiveBonus(int typeID, AttributeQueryContext context) const {
    const auto found = modifiersByType.find(typeID);
    float sum = 0;
    if (found != modifiersByType.end())
        for (const AttributeModifier* modifier : found->second)
            if (modifier->IsActiveFor(context)) sum += modifier->Value;
    return sum;
}

float BaseAttributeSystem::CalculateScaleOnly(int typeID, AttributeQueryContext context) const {
    return GetBaseValue(typeID) + GetAdditiveBonus(typeID, context);
}

float BaseAttributeSystem::CalculateValueWithScale(int typeID, AttributeQueryContext context) const {
    // With base 100, a modifier of 20 and a fraction of 0.5 this gives 120 * 1.5 = 180. The
    // fraction comes from GetAttribute, already rounded to four places, and the nesting ends there
    // because fractions take the other branch.
    return CalculateScaleOnly(typeID, context) * (1 + GetAttribute(GetScaleIDFromValue(typeID), context));
}

float BaseAttributeSystem::GetAttribute(int typeID, AttributeQueryContext context) const {
    return Rounded(IsScaleAttribute(typeID) ? CalculateScaleOnly(typeID, context) : CalculateValueWithScale(typeID, context));
}

float BaseAttributeSystem::GetAttributeWithExternalBase(int typeID, float externalBaseValue, AttributeQueryContext context) const {
    if (IsScaleAttribute(typeID)) throw ArgumentError("百分比属性不能使用外部基础值查询。", "typeID");
    // The outside base joins the sum before it is multiplied: 100 + 20 + 30 and a fraction of 0.5
    // give 225.
    const float sum = CalculateScaleOnly(typeID, context) + externalBaseValue;
    return Rounded(sum * (1 + GetAttribute(GetScaleIDFromValue(typeID), context)));
}

// ---- texts

std::string BaseAttributeSystem::GetAttributeValueStr(int typeID, float value) {
    return IsScaleAttribute(typeID) ? EngineExtension::ToPercentageString(value, 2) : EngineExtension::ToNumString(value, 2);
}

std::string BaseAttributeSystem::GetAttributeName(int typeID, bool useShortName, bool appendPercentSuffix) {
    const auto& rows = DataContral::ExcleData().m_AttributeTypeData;
    const AttributeTypeData* row = FindRow(rows, &AttributeTypeData::ID, typeID);
    const char* suffix = "";
    // The suffix is only for a borrowed name; a fraction with a row of its own is shown as the
    // table has it.
    if (!row && IsScaleAttribute(typeID)) {
        row = FindRow(rows, &AttributeTypeData::ID, GetValueIDFromScale(typeID));
        if (appendPercentSuffix) suffix = "%";
    }
    return row ? (useShortName ? row->ShortName : row->Name) + suffix : "未知";
}
