/*
 * Draws weapons and scrolls for the two weapon boxes. A written first reward goes before a
 * guaranteed grade, and that before the weights. The numbers of draws live in the player's event
 * counters: Draw reads them, Count raises them and SendEvents reports them. So Count must follow
 * the draws that it counts and precede their events.
 */
#include "game/shop/ShopWeaponBoxModel.h"

#include "engine/base/Errors.h"
#include "engine/base/Random.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/RewardBundle.h"
#include "game/online/SDKManager.h"
#include "game/shop/ShopInfo.h"

#include <climits>

static constexpr int ScrollIndex = 6;                    // behind the grades

// OtherWeight must stay last: its place, 6, is ScrollIndex, and the places before it are read as
// grades.
static std::vector<int> WeightsOf(const ShopWeaponBoxData& data) {
    return {data.Weight0, data.Weight1, data.Weight2, data.Weight3, data.Weight4, data.Weight5, data.OtherWeight};
}

ShopWeaponBoxModel::ShopWeaponBoxModel(ShopModel& owner, const ShopWeaponBoxData& data, ShopInfo& info)
    : ShopBoxModel(owner, ShopBoxType::Weapon, {data.Id, data.Name, data.Key, WeightsOf(data), data.Consume, data.FreeADNum, data.PityInfo},
        {info.WeaponBoxADUsedCounts, info.WeaponBoxPityCounts, info.WeaponBoxPitySignatures}), data(data) {}

std::optional<CurrencyType> ShopWeaponBoxModel::KeyCurrency() const {
    if (BoxId() == Const::SilverWeaponBoxID) return CurrencyType::SilverKey;
    if (BoxId() == Const::GoldWeaponBoxID) return CurrencyType::GoldKey;
    return {};
}

std::string ShopWeaponBoxModel::AllDrawsKey() const {
    return GameConfigurations::GetInitialRewardCounterKey(Const::InitialRewardSourceShopBox, BoxId());
}

bool ShopWeaponBoxModel::CanCount(int count) const {
    const auto hasRoom = [&](const std::string& key) {
        const int draws = DataContral::Player->GetEventNum(key, 0);
        // Subtracting avoids the overflow that draws + count could cause. For ten draws the
        // highest number allowed is 2,147,483,637. A negative number is refused as well.
        return draws >= 0 && draws <= INT_MAX - count;
    };
    return hasRoom(AllDrawsKey()) && hasRoom(DiamondDrawsKey());
}

bool ShopWeaponBoxModel::Draw(int index, std::optional<WeaponGradeType> certain, RewardBundle& bundle, Displays& rewards) {
    const GameConfigurations& tables = DataContral::ExcleData();
    // Draws made before this one. With 12 counted and index 3 it is 15, so this is the sixteenth
    // draw, hence the + 1 in the message below. The index is needed because the counter stands
    // still until Count.
    const int before = DataContral::Player->GetEventNum(AllDrawsKey(), 0) + index;
    ItemRewardInfo reward{BaseItemType::Weapon, 0, 1};
    if (const InitialRewardData* first = tables.TryGetInitialReward(Const::InitialRewardSourceShopBox, BoxId(), before)) {
        // A written reward can't promise the guaranteed grade as well, so the clash throws instead
        // of letting one silently win.
        if (certain) throw InvalidOperation(fmt::format("初始奖励次数与商店保底冲突，BoxId:{0} 次数:{1}", BoxId(), before + 1));
        const WeaponItemData* weapon = nullptr;
        ItemDisplayInfo display;
        // Gives up before anything has gone into the list or the bundle for this draw.
        if (!tables.TryResolveInitialReward(*first, weapon, display)) return false;
        reward = {first->RewardType, first->RewardID, first->Amount};
    } else if (const int drawn = certain ? int(*certain) : AnyIndex(); drawn == ScrollIndex) {
        const int scrolls = int(Random().Between(data.OtherValue[0], data.OtherValue[1]));
        reward = {BaseItemType::Currency, int(CurrencyType::WeaponUpgradeTicket), scrolls};
    } else {
        reward.ItemID = RewardBundle::AnyWeapon(WeaponGradeType(drawn))->ID;
    }
    rewards.push_back(RewardBundle::Display(reward));
    return bundle.Add(reward);
}

void ShopWeaponBoxModel::Count(int count, Payment payment) {
    DataContral::Player->AddEventNum(AllDrawsKey(), count);
    // Draws by key or advert count only towards the first counter, which places the written
    // rewards.
    if (payment == Payment::Diamonds) DataContral::Player->AddEventNum(DiamondDrawsKey(), count);
}

void ShopWeaponBoxModel::SendEvents(int count, Payment payment) const {
    const bool isDiamonds = payment == Payment::Diamonds;
    const char* const event = Key() == "Treasure_Silver" ? "ShopSilverBoxOpen" : "ShopGoldBoxOpen";
    const char* const how = isDiamonds ? "钻石" : payment == Payment::Keys ? "钥匙" : "广告";
    const int diamondDraws = DataContral::Player->GetEventNum(DiamondDrawsKey(), 0);
    for (int i = 1; i <= count; i++) {
        // Relies on Count having run: if the counter stands at 30 after ten draws for diamonds,
        // the events carry 21 to 30. For keys and adverts it hasn't moved, and each event carries
        // the same number.
        const int paid = isDiamonds ? diamondDraws - count + i : diamondDraws;
        SDKManager::SendEvent(event, {{"OpenType", how}, {"DiamondOpenCount", std::to_string(paid)}});
    }
}
