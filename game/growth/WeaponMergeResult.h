// One merge that happened. The three weapons are gone from the player's list, and can still be looked at here.
#pragma once

#include <memory>
#include <vector>

class WeaponItemModel;

struct WeaponMergeResult {
    std::vector<std::shared_ptr<WeaponItemModel>> Materials;
    std::shared_ptr<WeaponItemModel> Target;             // the new one
};
