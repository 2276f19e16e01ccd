/*
 * Reads the weapon show sets once, on the first lookup, and picks one by weapon type and grade.
 * The list is static and isn't changed afterwards, so the pointers handed out stay good while the
 * program runs.
 */
#include "game/actors/WeaponShowSet.h"

#include "engine/resources/DataAsset.h"
#include "engine/resources/Files.h"

#include <filesystem>

const CombatActionShow* WeaponShowSet::FindAction(
    CombatActionKey actionKey, CombatActionEventType eventType, std::string_view customEventName) const {
    return CombatActionShowUtility::Find(Actions, actionKey, eventType, customEventName);
}

const WeaponShowSet* WeaponShowSet::Find(BaseWeaponType type, WeaponGradeType grade) {
    static const std::vector<std::shared_ptr<const WeaponShowSet>> sets = [] {
        std::vector<std::shared_ptr<const WeaponShowSet>> read;
        for (const std::string& file : Files::List("config/WeaponShow", ".txt"))
            read.push_back(LoadDataAsset<WeaponShowSet>("Config/WeaponShow/" + std::filesystem::path(file).stem().string()));
        return read;
    }();
    const WeaponShowSet* found = nullptr;
    for (const auto& set : sets) {
        if (set->WeaponType != type) continue;
        // A grade's own set wins at once, wherever it stands in the list.
        if (!set->IsDefault && set->GradeType == grade) return set.get();
        // Only remembered, as an own set may still follow.
        if (set->IsDefault) found = set.get();
    }
    return found;
}
