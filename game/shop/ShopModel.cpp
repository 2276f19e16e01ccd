/*
 * Builds the parts of the shop from tables and save, and is the one place where they pay. Boxes,
 * daily offers and free diamonds each prepare a bundle and a small function that changes their own
 * state, and TryCommit applies price, rewards and that function in one save batch. Init must run
 * before LaterInit, which hooks the red points to the boxes that Init made. From then on each
 * change of a box or of the free diamonds refreshes them.
 */
#include "game/shop/ShopModel.h"

#include "engine/base/Errors.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/RedPointNames.h"
#include "game/core/RedPointTree.h"
#include "game/core/models/GameModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/RewardBundle.h"
#include "game/shop/ShopDayRewardModel.h"
#include "game/shop/ShopInfo.h"
#include "game/shop/ShopItemModel.h"
#include "game/shop/ShopSkinBoxModel.h"
#include "game/shop/ShopTables.h"
#include "game/shop/ShopWeaponBoxModel.h"

static constexpr int DiamondSteps = int(Const::ShopDiamondRewardAmounts.size());
// Both arrays are indexed by the same step, so they must be equally long.
static_assert(Const::ShopDiamondRewardRequiresAdvertisement.size() == DiamondSteps);

ShopModel::ShopModel() = default;
ShopModel::~ShopModel() = default;

void ShopModel::Init(ShopInfo& saved, WorldModel& owner) {
    info = &saved;
    world = &owner;
    const GameConfigurations& tables = DataContral::ExcleData();
    // Comes before any model is built, since the models rely on tables that keep the rules.
    CheckShopTables(tables);
    const bool isNewDay = DataContral::Game->IsNewDay();
    // DiamondSteps itself is allowed: it is one past the last step and means that all were
    // claimed.
    info->FreeDiamondRewardIndex = isNewDay ? 0 : std::clamp(info->FreeDiamondRewardIndex, 0, DiamondSteps);
    for (const ShopWeaponBoxData& row : tables.m_ShopWeaponBoxData)
        weaponBoxes.push_back(std::make_unique<ShopWeaponBoxModel>(*this, row, saved));
    for (const ShopSkinBoxData& row : tables.m_ShopSkinBoxData) skinBoxes.push_back(std::make_unique<ShopSkinBoxModel>(*this, row, saved));
    DayReward = std::make_unique<ShopDayRewardModel>(*this, saved, isNewDay);
}

template <class Visitor>
void ShopModel::ForEachBox(Visitor&& visit) const {
    for (const auto& box : weaponBoxes) visit(*box);
    for (const auto& box : skinBoxes) visit(*box);
}

void ShopModel::LaterInit() {
    StateChanged.Add(Bind<&ShopModel::RefreshRedPoints>(this));
    ForEachBox([this](ShopBoxModel& box) {
        // Done before the first refresh of the red points, so that a box whose adverts are used up
        // has a countdown running by then.
        box.EnsureQuotaReturns();
        box.StateChanged.Add(Bind<&ShopModel::RefreshRedPoints>(this));
    });
    RefreshRedPoints();
}

void ShopModel::RefreshRedPoints() {
    RedPointTree& tree = RedPointTree::Inst();
    tree.SetRedPointCnt(RedPointNames::Shop_FreeDiamond, CanClaimFreeDiamond());
    ForEachBox([&](const ShopBoxModel& box) {
        tree.SetRedPointCnt(RedPointNames::ShopBox(box.BoxType(), box.BoxId()), box.CanDrawAdvertisement());
    });
}

// ---- buying

bool ShopModel::TryCommit(CurrencyType costCurrency, float cost, const RewardBundle& rewards, const std::function<void()>& applyShopState) {
    // NaN fails the comparison and infinity the second test, so neither can reach the balance.
    if (!(cost >= 0 && std::isfinite(cost))) {
        const std::string_view name = costCurrency == CurrencyType::Diamond ? "钻石" : EnumName(costCurrency);
        throw InvalidOperation(fmt::format("商店交易失败：{0}消耗非法，值:{1:f}", name, cost));
    }
    // Free and advert purchases pass 0 and skip the currency, whichever one they name.
    if (cost > 0 && !world->IsCurrencyEnough(costCurrency, cost)) return false;
    return DataContral::CommitSaveBatch([&] {
        // Granting comes first: if it fails, the batch ends before anything was paid or the shop's
        // state was changed.
        if (!rewards.TryGrant(*world)) return false;
        // The amount is a change and not a new balance, so a price of 30 is passed as -30.
        if (cost > 0) world->SetCurrency(costCurrency, -cost);
        applyShopState();
        return true;
    });
}

// ---- free diamonds

int ShopModel::FreeDiamondRewardIndex() const { return info->FreeDiamondRewardIndex; }
bool ShopModel::HasFreeDiamondReward() const { return FreeDiamondRewardIndex() < DiamondSteps; }

bool ShopModel::CurrentFreeDiamondRequiresAdvertisement() const {
    // The first test also guards the index: after the last step it would lie one past the end of
    // the array.
    return HasFreeDiamondReward() && Const::ShopDiamondRewardRequiresAdvertisement[size_t(FreeDiamondRewardIndex())];
}

int ShopModel::CurrentFreeDiamondAmount() const {
    return HasFreeDiamondReward() ? Const::ShopDiamondRewardAmounts[size_t(FreeDiamondRewardIndex())] : 0;
}

bool ShopModel::TryClaimFreeDiamond(bool afterAdvertisement, ItemDisplayInfo& reward) {
    reward = {};
    // Both ways must match: an advert step can't be claimed without the advert, nor a free step
    // with one.
    if (!HasFreeDiamondReward() || CurrentFreeDiamondRequiresAdvertisement() != afterAdvertisement) return false;
    const ItemRewardInfo diamonds{BaseItemType::Currency, int(CurrencyType::Diamond), CurrentFreeDiamondAmount()};
    RewardBundle bundle;
    // The step moves on only inside the commit, so a failed claim can be tried again for the same
    // amount.
    if (!bundle.Add(diamonds) || !TryCommit(CurrencyType::Diamond, 0, bundle, [this] { info->FreeDiamondRewardIndex++; })) return false;
    reward = RewardBundle::Display(diamonds);
    StateChanged();
    return true;
}

// ---- adverts for boxes

const char* ShopModel::GetAdvertisementRefreshEventKey(ShopBoxType boxType, int boxId) {
    // The type is compared along with the id, because boxes of weapons and of characters may share
    // ids. A box that gives adverts needs a line here, or asking for its countdown throws.
    if (boxType == ShopBoxType::Weapon && boxId == Const::SilverWeaponBoxID) return Const::Key_SilverWeaponBoxADRefreshTime;
    if (boxType == ShopBoxType::Weapon && boxId == Const::GoldWeaponBoxID) return Const::Key_GoldWeaponBoxADRefreshTime;
    if (boxType == ShopBoxType::Skin && boxId == Const::SkinBoxID) return Const::Key_SkinBoxADRefreshTime;
    throw InvalidOperation(fmt::format("[ShopModel] 初始化失败: 宝箱广告冷却未配置对应计时 Key，类型:{0} ID:{1}", EnumName(boxType), boxId));
}

void ShopModel::ResetAdvertisementQuota(ShopBoxType boxType, int boxId) {
    ForEachBox([&](ShopBoxModel& box) { if (box.BoxType() == boxType && box.BoxId() == boxId) box.ResetAdvertisementQuota(); });
    // The box only resets its count and tells its listeners, so the save is made here.
    DataContral::SaveData();
}
