/*
 * Loads the floating weapons' settings once, at the first call, and hands out the same unchanging
 * object from then on, so pointers to its sets stay valid.
 */
#include "game/actors/SubWeaponConfig.h"

#include "engine/resources/DataAsset.h"

const SubWeaponConfig& SubWeaponConfig::LoadDefault() {
    static const SubWeaponConfig config = [] {
        SubWeaponConfig read = *LoadDataAsset<SubWeaponConfig>(ResourcesPath);
        for (SubWeaponAnimSet& set : read.AnimSets) {
            if (set.Events.empty() && set.AttackClip) set.Events = GetClipEvents(*set.AttackClip);
            // SubWeaponAgent fires events in this order and stops at the first not yet due; events
            // of equal time keep theirs.
            std::ranges::stable_sort(set.Events, {}, &CommonAnimActionEvent::NormalizedTime);
        }
        return read;
    }();
    return config;
}

const SubWeaponAnimSet* SubWeaponConfig::GetAnimSet(BaseWeaponType type) const {
    const auto found = std::ranges::find(AnimSets, type, &SubWeaponAnimSet::WeaponType);
    return found == AnimSets.end() ? nullptr : &*found;
}
