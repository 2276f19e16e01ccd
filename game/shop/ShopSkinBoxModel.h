// The box of characters: some cards of one with each draw.
#pragma once

#include "game/shop/ShopBoxModel.h"

struct ShopInfo;
struct ShopSkinBoxData;

class ShopSkinBoxModel : public ShopBoxModel {
public:
    ShopSkinBoxModel(ShopModel& owner, const ShopSkinBoxData& data, ShopInfo& info);

    int TenConsume() const override { return int(float(SingleConsume()) * 9.5f); }

protected:
    bool Draw(int index, std::optional<WeaponGradeType> certain, RewardBundle& bundle, Displays& rewards) override;

private:
    const ShopSkinBoxData& data;
};
