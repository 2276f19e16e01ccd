// Which template each foe has, and when it is loaded. The text asset "Config/EnemyTemplateCatalog".
#pragma once

#include "engine/base/Describe.h"

#include <string>
#include <vector>

struct EnemyTemplateCatalog {
    static constexpr const char* ResourcePath = "Config/EnemyTemplateCatalog";

    // Initial: needed while only the first area is open.
    enum class ResourceGroup : int { Enemy_Initial, Enemy_Remaining };
    DESCRIBE_NESTED_ENUM(ResourceGroup, Enemy_Initial, Enemy_Remaining)

    struct Entry {
        int EnemyID = 0;
        std::string Address;                             // "enemy/1001"
        ResourceGroup Group = ResourceGroup::Enemy_Initial;
        std::string TemplateGUID;                        // for authoring tools
    };

    std::vector<Entry> entries;

    const std::vector<Entry>& Entries() const { return entries; }
    // True when exactly one entry names the foe and says where it is. Otherwise both still tell what was found.
    bool TryGetUniqueAddress(int enemyID, std::string& address, int& matchCount) const;
    bool TryGetUniqueAddress(int enemyID, std::string& address) const;
    void GetProgressEnemyIDs(int unlockedAreaIndex, std::vector<int>& result) const;
};
DESCRIBE(EnemyTemplateCatalog::Entry, (), (EnemyID, Address, Group, TemplateGUID))
DESCRIBE(EnemyTemplateCatalog, (), (entries))
