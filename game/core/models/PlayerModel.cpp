/*
 * Keeps the player's saved data and world, and runs the named countdowns, counters and redeem
 * codes on them. After construction InitTask must come before LaterInit, which uses the tasks.
 * Played seconds and time away both end up in CountDown, which calls ResetAfter for a countdown
 * that reaches zero. A redeem code passes the cheap refusals in TryRedeemCode first, then Redeem
 * tests the whole bundle before it grants anything.
 */
#include "game/core/models/PlayerModel.h"

#include "engine/base/Guard.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/GameKey.h"
#include "game/core/RedPointNames.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TaskModel.h"
#include "game/growth/RewardBundle.h"
#include "game/growth/SkinModel.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/growth/WeaponModel.h"
#include "game/online/RedeemCodeConfig.h"
#include "game/shop/ShopModel.h"

PlayerModel::PlayerModel(std::shared_ptr<PlayerInfo> saved) : data(std::move(saved)), world(std::make_unique<WorldModel>()) {
    // The world is set up before the listeners are added, so no tick can reach a world without its
    // models.
    world->Init(1, data->WorldInfos.at(0));
    EvtDispatcher::AddListener(Events::OnTimeChange, Bind<&PlayerModel::OnTimeChange>(this));
    EvtDispatcher::AddListener(Events::OnOfflineBack, Bind<&PlayerModel::OnOfflineBack>(this));
}

PlayerModel::~PlayerModel() = default;

void PlayerModel::InitTask() {
    world->Weapon->RefreshWeaponUnlock();
    Task = std::make_unique<TaskModel>(data->taskInfo);
}

void PlayerModel::LaterInit() {
    world->LaterInit();
    // The red point conditions take the features by reference, so these must exist first.
    Features = std::make_unique<FeatureUnlockModel>(*data);
    RedPointNames::InitializeOpenConditions(*Features);
    Task->InitializeRedPoints();
}

// ---- countdowns

static void ResetAfter(const std::string& name, WorldModel& world) {
    const auto resetBox = [&](ShopBoxType type, int id) { world.Shop->ResetAdvertisementQuota(type, id); };
    if (name == Const::Key_ADRefreshTime) world.ResetADNum();
    else if (name == Const::Key_SilverWeaponBoxADRefreshTime) resetBox(ShopBoxType::Weapon, Const::SilverWeaponBoxID);
    else if (name == Const::Key_GoldWeaponBoxADRefreshTime) resetBox(ShopBoxType::Weapon, Const::GoldWeaponBoxID);
    else if (name == Const::Key_SkinBoxADRefreshTime) resetBox(ShopBoxType::Skin, Const::SkinBoxID);
    else if (name == Const::Key_ForgeADRefreshTime) world.Weapon->Forge->ResetAdvertisementQuota();
}

void PlayerModel::OnOfflineBack(const EvtArgs& args) {
    const float away = args.Get<float>(0);
    // Converting a float beyond the range of int is undefined, so long absences are capped at two
    // billion seconds. Zero and negative times are ignored.
    if (away > 0) CountDown(away < 2e9f ? int(away) : 2'000'000'000);
}

void PlayerModel::CountDown(int seconds) {
    // Names are collected first, so that a reset may add or change entries without disturbing the
    // walk. Entries already at zero are left out, which keeps a finished countdown from resetting
    // again every second.
    std::vector<std::string> running;
    for (const auto& [name, left] : data->EventTime) if (left > 0) running.push_back(name);
    for (const std::string& name : running) {
        int& left = data->EventTime[name];
        // Stops at zero, so an hour away with 30 seconds left brings one reset, however long the
        // rest was.
        left = std::max(left - seconds, 0);
        if (left > 0) continue;
        // A reset that fails is tried again in a second.
        if (!Guarded("PlayerModel." + name, [&] { ResetAfter(name, *world); })) data->EventTime[name] = 1;
    }
}

// ---- named values

static int Stored(std::map<std::string, int>& values, const std::string& name, int defaultValue) {
    // Inserts the default only if the name is missing, and returns the stored value either way. A
    // later call with another default therefore still gets the first one.
    return values.try_emplace(name, defaultValue).first->second;
}

int PlayerModel::GetEventTime(const std::string& name, int defaultValue) { return Stored(data->EventTime, name, defaultValue); }
void PlayerModel::SetEventTime(const std::string& name, int seconds) { data->EventTime[name] = seconds; }
int PlayerModel::GetEventNum(const std::string& name, int defaultValue) { return Stored(data->EventNum, name, defaultValue); }
// A name not stored yet counts from 0 here, whatever default its readers use.
int PlayerModel::AddEventNum(const std::string& name, int value) { return data->EventNum[name] += value; }
int PlayerModel::SetEventNum(const std::string& name, int num) { return data->EventNum[name] = num; }
bool PlayerModel::IsBuilt(UnlockBuildType type) { return GetEventNum(GameKey::UnlockPad(type), 0) == GameKey::Built; }
int PlayerModel::GetCustomInfo(const std::string& name, int defaultValue) { return Stored(data->CustomInfo, name, defaultValue); }
void PlayerModel::AddCustomInfo(const std::string& name) { data->CustomInfo[name]++; }
void PlayerModel::SetCustomInfo(const std::string& name, int value) { data->CustomInfo[name] = value; }

// ---- redeem codes

bool PlayerModel::HasRedeemedCode(const std::string& code) const {
    // Input and lookup share one normalised form, so different spellings of a code count as the
    // same one.
    const std::string normalised = RedeemCodeData::Normalised(code);
    if (normalised.empty()) return false;
    const auto found = data->RewardState.find("RedeemCode:" + normalised);
    return found != data->RewardState.end() && found->second;
}

bool PlayerModel::TryRedeemCode(
    const std::string& input, const RedeemCodeConfig* config, std::vector<ItemDisplayInfo>& displays, std::string& message) {
    displays.clear();
    message.clear();
    const std::string code = RedeemCodeData::Normalised(input);
    const auto refuse = [&](const char* why) {
        message = why;
        return false;
    };
    if (code.empty()) return refuse("请输入兑换码");
    if (HasRedeemedCode(code)) return refuse("该兑换码已领取");
    if (isRedeeming) return refuse("兑换处理中，请稍后重试");
    if (!config) return refuse("配置获取失败，请稍后重试");
    // Compares with the normalised input as it stands, so a code in the configuration is found
    // only if it is written in normalised form.
    const auto entry = std::ranges::find(config->codes, code, &RedeemCodeData::code);
    if (entry == config->codes.end()) return refuse("兑换码无效");

    // Raises the flag now and lowers it in the destructor, so that a return or an exception can't
    // leave redeeming blocked.
    struct Redeeming { bool& flag; ~Redeeming() { flag = false; } } redeeming{isRedeeming = true};
    try {
        Redeem(*entry);
        for (const ItemRewardInfo& reward : entry->Rewards) displays.push_back(RewardBundle::Display(reward));
        return true;
    } catch (const std::exception& error) {
        Log::Error(fmt::format("兑换失败，兑换码 {0}：{1}", code, error.what()));
        return refuse("兑换失败，请检查配置或存档错误");
    }
}

void PlayerModel::Redeem(const RedeemCodeData& entry) {
    // Its exception ends Redeem and is turned into a general refusal by TryRedeemCode; the
    // detailed rule goes to the log only.
    const auto demand = [&](bool isFine, const std::string& rule) {
        if (!isFine) throw InvalidOperation(fmt::format("兑换码 {0} {1}", entry.code, rule));
    };
    RewardBundle bundle;
    for (const ItemRewardInfo& reward : entry.Rewards) {
        // Collects without granting. A reward that fails a test here stops the code before the
        // world has changed.
        const bool isCounted = bundle.Add(reward);
        if (reward.ItemType == BaseItemType::Currency)
            demand(isCounted, fmt::format("货币数量超出范围：{0}", EnumName(CurrencyType(reward.ItemID))));
        else if (reward.ItemType == BaseItemType::Weapon) demand(isCounted, "武器入账失败。");
        else demand(isCounted && world->Skin->CanAddCards(reward.ItemID, reward.Amount), fmt::format("碎片数量超出范围：{0}", reward.ItemID));
    }
    demand(world->Weapon->CanAllocateWeaponInstances(bundle.Weapons()), "武器实例ID不可分配。");
    // The grant and the mark are made in one batch. A refused grant throws before the mark is set,
    // so the code doesn't count as used. The entry's code equals the normalised input, which makes
    // this the key that HasRedeemedCode looks up.
    DataContral::CommitSaveBatch([&] {
        demand(bundle.TryGrant(*world), "武器入账失败。");
        return data->RewardState["RedeemCode:" + entry.code] = true;
    });
}
