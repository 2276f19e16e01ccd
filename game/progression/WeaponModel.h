// All weapons of the player, and the seats they fight from.
#pragma once

#include "engine/object/Ref.h"

#include <memory>
#include <vector>

class WeaponForgeModel;
struct WeaponInfo;
struct WeaponItemData;

class WeaponModel : public Object {
public:
    WeaponModel();
    // Declared only, because WeaponForgeModel is still incomplete in this header.
    ~WeaponModel() override;
    void Init(WeaponInfo& info);
    void LaterInit();

    // Valid only after Init; before that the pointer is null.
    WeaponInfo& Info() const { return *info; }
    // Null until Init. It refers back to this model, so it must not be moved out to live longer.
    std::unique_ptr<WeaponForgeModel> Forge;

    void RefreshWeaponUnlock();
    bool HasQuickMergeWeapons() const;
    bool CanAllocateWeaponInstances(const std::vector<const WeaponItemData*>& datas) const;
    bool TryAddWeapons(const std::vector<const WeaponItemData*>& datas, bool notifyAcquisition);

private:
    WeaponInfo* info = nullptr;
};
