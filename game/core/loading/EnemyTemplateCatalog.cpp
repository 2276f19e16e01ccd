/*
 * Answers two questions by going through the catalog's entries: where a foe's template is, and
 * which foes the current progress needs.
 */
#include "game/core/loading/EnemyTemplateCatalog.h"

bool EnemyTemplateCatalog::TryGetUniqueAddress(int enemyID, std::string& address, int& matchCount) const {
    address.clear();
    matchCount = 0;
    for (const Entry& entry : entries) {
        if (entry.EnemyID != enemyID) continue;
        // With several matches the last address remains, but the count makes the result false.
        address = entry.Address;
        matchCount++;
    }
    return matchCount == 1 && address.find_first_not_of(" \t\r\n") != std::string::npos;
}

bool EnemyTemplateCatalog::TryGetUniqueAddress(int enemyID, std::string& address) const {
    int matchCount;
    return TryGetUniqueAddress(enemyID, address, matchCount);
}

// The caller's list is emptied first, and the order of the catalog is kept.
void EnemyTemplateCatalog::GetProgressEnemyIDs(int unlockedAreaIndex, std::vector<int>& result) const {
    result.clear();
    for (const Entry& entry : entries)
        if (unlockedAreaIndex > 0 || entry.Group == ResourceGroup::Enemy_Initial) result.push_back(entry.EnemyID);
}
