/*
 * Reads the animation sets of all weapon types from the config folder on first use and looks them
 * up by type. The static map never changes afterwards, so pointers from Find stay valid.
 */
#include "game/actors/PlayerWeaponAnimSet.h"

#include "engine/resources/DataAsset.h"
#include "engine/resources/Files.h"

#include <filesystem>

const std::map<BaseWeaponType, PlayerWeaponAnimSet>& PlayerWeaponAnimSet::All() {
    static const std::map<BaseWeaponType, PlayerWeaponAnimSet> sets = [] {
        std::map<BaseWeaponType, PlayerWeaponAnimSet> read;
        for (const std::string& file : Files::List("config/WeaponConfig", ".txt")) {
            const std::string name = std::filesystem::path(file).stem().string();
            PlayerWeaponAnimSet set = *LoadDataAsset<PlayerWeaponAnimSet>("Config/WeaponConfig/" + name);
            // The file name decides the type, as with "Sword"; a name that is no enum value leaves
            // the type from the file.
            set.WeaponType = EnumFromName<BaseWeaponType>(name).value_or(set.WeaponType);
            set.TakeClipEvents();
            read[set.WeaponType] = std::move(set);
        }
        return read;
    }();
    return sets;
}

const PlayerWeaponAnimSet* PlayerWeaponAnimSet::Find(BaseWeaponType type) {
    const auto found = All().find(type);
    return found == All().end() ? nullptr : &found->second;
}
