/*
 * Turns a saved slot and its table row into one offer: what it gives, how much, and at which
 * price. The slot stores only ids and the sold flag, so names, prices and amounts are looked up
 * anew at each call. DrawAnew fills the slot, IsValid tells whether a saved one still fits the
 * tables, and TryPurchase sells it through the shop's TryCommit.
 */
#include "game/shop/ShopItemModel.h"

#include "engine/base/Errors.h"
#include "engine/base/Random.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/RewardBundle.h"
#include "game/shop/ShopInfo.h"
#include "game/shop/ShopModel.h"

static const GameConfigurations& Tables() { return DataContral::ExcleData(); }
static const WeaponItemData* Weapon(int id) { return FindRow(Tables().m_WeaponItemData, &WeaponItemData::ID, id); }
static const SkinItemData* Skin(int id) { return FindRow(Tables().m_SkinItemData, &SkinItemData::ID, id); }

const ShopDayRewardData* ShopItemModel::Row() const { return FindRow(Tables().m_ShopDayRewardData, &ShopDayRewardData::Id, slot.DataID); }

// For callers that can't go on without the row; IsValid uses Row instead, so that a vanished row
// leads to a new draw and not to an exception.
const ShopDayRewardData& ShopItemModel::Data() const {
    if (const ShopDayRewardData* row = Row()) return *row;
    throw InvalidOperation(fmt::format("限时商品配置不存在，DataID:{0}", slot.DataID));
}

int ShopItemModel::DataID() const { return slot.DataID; }
int ShopItemModel::RewardID() const { return slot.RewardID; }
bool ShopItemModel::IsSold() const { return slot.IsSold; }
BaseItemType ShopItemModel::RewardType() const { return BaseItemType(Data().ItemType); }
ShopBuyType ShopItemModel::BuyType() const { return ShopBuyType(Data().BuyType); }
float ShopItemModel::BuyConsume() const { return Data().BuyConsume; }
std::string ShopItemModel::AmountText() const { return EngineExtension::ToNumString(GetRewardAmount(), 0); }

bool ShopItemModel::CanBuy() const {
    return !IsSold() && BuyType() == ShopBuyType::Diamond && owner.World().IsCurrencyEnough(CurrencyType::Diamond, BuyConsume());
}

std::string ShopItemModel::Name() const {
    if (RewardType() == BaseItemType::Currency) return DataContral::Config().GetCurrencyName(CurrencyType(RewardID()));
    if (RewardType() == BaseItemType::Weapon) return Weapon(RewardID()) ? Weapon(RewardID())->Name : "";
    return Skin(RewardID()) ? Skin(RewardID())->Name : "";
}

int ShopItemModel::GetRewardAmount() const {
    const ShopDayRewardData& row = Data();
    if (RewardType() == BaseItemType::Weapon) return 1;
    const bool byLevel = ShopNumType(row.NumType) == ShopNumType::CurrencyBaseValue;
    // Num is a factor here: 2.5 with a base value of 100 gives 250. In other rows it is the amount
    // itself.
    const float amount = byLevel ? row.Num * float(owner.World().GetCurrencyBaseValue(CurrencyType(RewardID()))) : row.Num;
    // Written as a negation so that NaN fails too. The upper bound is 2 to the 31st, the first
    // float that no int can hold; the cast below would be undefined from there on.
    if (!(amount >= 1 && amount < 2147483648.f))
        throw InvalidOperation(fmt::format("限时商店奖励数量非法，DataID:{0} 数量:{1:f}", row.Id, amount));
    return int(amount);
}

bool ShopItemModel::IsValid() const {
    const ShopDayRewardData* row = Row();
    // A row that was moved to another seat counts as gone.
    if (!row || row->SeatID != seat) return false;
    const auto isGrade = [&](WeaponGradeType grade) { return int(grade) == row->CustomValue; };
    switch (BaseItemType(row->ItemType)) {
    // The weapon must still exist and still have the grade that the row offers, as either may have
    // changed since it was drawn.
    case BaseItemType::Weapon: return Weapon(RewardID()) && isGrade(Weapon(RewardID())->WeaponGrade);
    case BaseItemType::SkinShard: return Skin(RewardID()) && isGrade(Skin(RewardID())->SkinGrade);
    default: return RewardID() == row->CustomValue;
    }
}

// Changes only the slot; saving and telling listeners is left to the caller. The seat needs at
// least one row, since the pick indexes into the offers.
void ShopItemModel::DrawAnew() {
    std::vector<const ShopDayRewardData*> offers;
    for (const ShopDayRewardData& row : Tables().m_ShopDayRewardData) if (row.SeatID == seat) offers.push_back(&row);
    const ShopDayRewardData& row = *offers[size_t(Random().Int(0, int(offers.size())))];
    const WeaponGradeType grade{row.CustomValue};
    slot.DataID = row.Id;
    slot.IsSold = false;
    // Stands for rows whose CustomValue is the reward's own id. For weapons and skin shards it is
    // a grade, and the lines below replace it with an item of that grade.
    slot.RewardID = row.CustomValue;
    if (BaseItemType(row.ItemType) == BaseItemType::Weapon) slot.RewardID = RewardBundle::AnyWeapon(grade)->ID;
    if (BaseItemType(row.ItemType) == BaseItemType::SkinShard) slot.RewardID = RewardBundle::AnySkin(grade)->ID;
}

bool ShopItemModel::TryPurchase(ShopBuyType expected, ItemDisplayInfo& reward) {
    reward = {};
    if (IsSold() || BuyType() != expected) return false;
    // Fixed before the commit, so that the reward shown is the one granted.
    const ItemRewardInfo offer{RewardType(), RewardID(), GetRewardAmount()};
    RewardBundle bundle;
    const float price = expected == ShopBuyType::Diamond ? BuyConsume() : 0;
    // The slot is marked as sold within the commit, together with the reward. If the bundle
    // refuses the offer or the price can't be paid, the slot stays unsold and the reward empty.
    if (!bundle.Add(offer) || !owner.TryCommit(CurrencyType::Diamond, price, bundle, [&] { slot.IsSold = true; })) return false;
    reward = RewardBundle::Display(offer);
    StateChanged();
    return true;
}
