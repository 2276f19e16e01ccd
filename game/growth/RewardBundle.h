// What is paid together: currencies, cards and weapons. The player gets all of it or nothing.
//
//     RewardBundle bundle;
//     if (!bundle.Add(reward) || !bundle.TryGrant(world)) return false;
// Nothing here saves: who pays does.
#pragma once

#include "game/core/ItemDisplayInfo.h"
#include "game/core/ItemRewardInfo.h"

#include <map>
#include <vector>

class WorldModel;
struct GameConfigurations;
struct SkinItemData;
struct WeaponItemData;

class RewardBundle {
public:
    // False: there is no such thing, or it is more than can be counted.
    bool Add(const ItemRewardInfo& reward);
    bool AddCurrency(CurrencyType type, int amount) { return Add({BaseItemType::Currency, int(type), amount}); }
    void AddWeapon(const WeaponItemData& weapon) { weapons.push_back(&weapon); }
    bool TryGrant(WorldModel& world) const;

    const std::vector<std::pair<CurrencyType, int>>& Currencies() const { return currencies; }   // as they came first
    const std::vector<const WeaponItemData*>& Weapons() const { return weapons; }

    // What is wrong with a reward that stands in a table; empty when nothing is.
    static std::string Problem(const ItemRewardInfo& reward, const GameConfigurations& tables);
    static ItemDisplayInfo Display(const ItemRewardInfo& reward);
    static std::vector<ItemDisplayInfo> Displays(const std::vector<ItemRewardInfo>& rewards);

    // Any one of a grade, each as likely; none when there is none.
    static const WeaponItemData* AnyWeapon(WeaponGradeType grade);
    static const SkinItemData* AnySkin(WeaponGradeType grade);

private:
    std::vector<std::pair<CurrencyType, int>> currencies;
    std::map<int, int> cards;                            // by character
    std::vector<const WeaponItemData*> weapons;
};
