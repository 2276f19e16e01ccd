// The silver and the gold box: weapons and scrolls. The first draws of each are written down.
#pragma once

#include "game/shop/ShopBoxModel.h"

struct ShopInfo;
struct ShopWeaponBoxData;

class ShopWeaponBoxModel : public ShopBoxModel {
public:
    ShopWeaponBoxModel(ShopModel& owner, const ShopWeaponBoxData& data, ShopInfo& info);

    int TenConsume() const override { return SingleConsume() * 10; }
    std::optional<CurrencyType> KeyCurrency() const override;

protected:
    bool Draw(int index, std::optional<WeaponGradeType> certain, RewardBundle& bundle, Displays& rewards) override;
    bool CanCount(int count) const override;
    void Count(int count, Payment payment) override;
    void SendEvents(int count, Payment payment) const override;

private:
    std::string DiamondDrawsKey() const { return fmt::format("Analytics.ShopWeaponBox.Diamond.{0}", BoxId()); }
    std::string AllDrawsKey() const;
    const ShopWeaponBoxData& data;
};
