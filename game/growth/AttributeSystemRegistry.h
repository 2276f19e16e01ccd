// All attribute systems that there are, by name, for tools that look into them.
#pragma once

#include "engine/object/Callback.h"

#include <string>

class BaseAttributeSystem;

class AttributeSystemRegistry {
public:
    struct RegistryEntry {
        Ref<BaseAttributeSystem> System;
        std::string DisplayName;
    };
    static inline Listeners<> RegistryChanged{"AttributeSystemRegistry.RegistryChanged"};

    static const std::vector<RegistryEntry>& Entries();  // those that are still there
    static void Register(BaseAttributeSystem& system, const std::string& displayName);       // again: gives it another name
    static void Unregister(const BaseAttributeSystem& system);
    static void CleanupNullEntries();                    // of systems that are gone
    static const RegistryEntry* FindEntry(const BaseAttributeSystem& system);
};
