/*
 * Keeps one entry for each registered attribute system and fires RegistryChanged when entries
 * come, go or are named.
 */
#include "game/growth/AttributeSystemRegistry.h"

#include "game/growth/BaseAttributeSystem.h"

static std::vector<AttributeSystemRegistry::RegistryEntry> entries;

static auto Find(const BaseAttributeSystem& system) {
    return std::ranges::find(entries, &system, [](const auto& entry) { return entry.System.Get(); });
}

// Reading may itself fire RegistryChanged; a listener that calls Entries again finds the dead
// entries already erased.
const std::vector<AttributeSystemRegistry::RegistryEntry>& AttributeSystemRegistry::Entries() {
    CleanupNullEntries();
    return entries;
}

void AttributeSystemRegistry::CleanupNullEntries() {
    if (std::erase_if(entries, [](const RegistryEntry& entry) { return !entry.System; }) > 0) RegistryChanged();
}

// The pointer goes into the vector, so it holds only until the next registration or removal.
const AttributeSystemRegistry::RegistryEntry* AttributeSystemRegistry::FindEntry(const BaseAttributeSystem& system) {
    const auto found = Find(system);
    return found == entries.end() ? nullptr : &*found;
}

void AttributeSystemRegistry::Register(BaseAttributeSystem& system, const std::string& displayName) {
    const auto known = Find(system);
    if (known == entries.end()) entries.push_back({system, displayName});
    else known->DisplayName = displayName;
    // Also fires when the same name is given again.
    RegistryChanged();
}

void AttributeSystemRegistry::Unregister(const BaseAttributeSystem& system) {
    if (std::erase_if(entries, [&](const RegistryEntry& entry) { return entry.System.Get() == &system; }) > 0) RegistryChanged();
}
