/*
 * Owns the character models, changes their saved records and passes what they give on to PASystem.
 * The constructor builds one model per table row, and SyncInfo then binds each to its record,
 * which has to happen before anything else is asked of them. The Try functions check, pay, change
 * the record and then report: new attributes first, events after. Card counts, stars, levels and
 * the worn ID live in the SkinInfo handed in, which must therefore outlive the model.
 */
#include "game/growth/SkinModel.h"

#include "engine/base/Log.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/GameKey.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/PASystem.h"
#include "game/growth/SkinItemModel.h"

#include <climits>

void SkinModel::FailInit(const std::string& why) {
    const std::string text = "[SkinModel] 初始化失败: " + why;
    Log::Error(text);
    throw InvalidOperation(text);
}

SkinModel::SkinModel(SkinInfo& info) : info(info) {
    for (const SkinItemData& row : DataContral::ExcleData().m_SkinItemData) {
        if (std::ranges::any_of(items, [&](const auto& item) { return item->ID() == row.ID; }))
            FailInit(fmt::format("SkinItemData.ID 重复，皮肤ID:{0}", row.ID));
        // The item keeps a reference to this model but must not ask it anything until SyncInfo has
        // run.
        items.push_back(std::make_unique<SkinItemModel>(*this, row));
    }
    SyncInfo();
}

SkinModel::~SkinModel() = default;

// The record changes only once everything has been found in order.
void SkinModel::SyncInfo() {
    const auto find = [this](int id) { return std::ranges::find(items, id, [](const auto& item) { return item->ID(); }); };
    // Everything else falls back on this character, so the tables must have it.
    if (find(DefaultSkinID) == items.end()) FailInit(fmt::format("缺少默认皮肤，皮肤ID:{0}", DefaultSkinID));
    // Built from the table rows, so a saved character without a row is dropped and a new row gets
    // a fresh record.
    std::map<int, SkinItemInfo> records;
    for (const auto& item : items) {
        const auto saved = info.ItemDictionary.find(item->ID());
        SkinItemInfo& record = records[item->ID()];
        if (saved != info.ItemDictionary.end()) record = saved->second;
        else record.InitDefault(item->ID() == DefaultSkinID);
        // The item keeps the address of the record. Adding to a std::map does not move its other
        // entries, so addresses handed out earlier in the loop stay good.
        item->BindInfo(record);
    }
    const auto current = find(info.CurrentSkinID);
    // Needs the records bound above, since IsUnlocked reads them. The default is a sound choice
    // because BindInfo gives it at least one star.
    if (current == items.end() || !(*current)->IsUnlocked()) info.CurrentSkinID = DefaultSkinID;
    info.ItemDictionary.swap(records);                   // the records stay where they are
}

// ---- who there is

SkinItemModel* SkinModel::Find(int skinID, const char* operation) const {
    for (const auto& item : items) if (item->ID() == skinID) return item.get();
    Log::Error(fmt::format("[SkinModel.{0}] 未找到皮肤，皮肤ID:{1}", operation, skinID));
    return nullptr;
}

SkinItemModel* SkinModel::GetItem(int skinID) const { return Find(skinID, "GetItem"); }
int SkinModel::CurrentSkinID() const { return info.CurrentSkinID; }
// Can be dereferenced because SyncInfo and TryEquip only leave an ID here that has a model.
SkinItemModel& SkinModel::GetCurrentSkin() const { return *GetItem(info.CurrentSkinID); }

void SkinModel::TellChange(int skinID, SkinChangeType change) {
    // Card counts feed no modifier, so they need no refresh. For the rest it comes before the
    // event, so that listeners find the new attributes.
    if (change != SkinChangeType::Cards) RefreshSkinAttribute();
    EvtDispatcher::Trigger(Events::OnSkinItemChanged, skinID, change);
}

// ---- cards

bool SkinModel::CanAddCards(int skinID, int count) const {
    const SkinItemModel* item = Find(skinID, "CanAddCards");
    if (!item) return false;
    const int have = item->CardCount();
    // The first two branches only log and then drop to the false at the end. The first also makes
    // sure that count is positive, which keeps INT_MAX - count in range.
    if (count <= 0) Log::Error(fmt::format("[SkinModel.CanAddCards] 数量必须为正数，皮肤ID:{0} 数量:{1}", skinID, count));
    else if (have > INT_MAX - count) Log::Error(fmt::format("[SkinModel.CanAddCards] 卡片数量溢出，皮肤ID:{0} 当前:{1} 增加:{2}", skinID, have, count));
    else return true;
    return false;
}

bool SkinModel::TryAddCards(const std::map<int, int>& cards) {
    if (cards.empty()) return false;
    // Three passes: all are checked before one is changed, and all are changed before one is told,
    // so a listener sees the complete sums.
    for (const auto& [skinID, count] : cards) if (!CanAddCards(skinID, count)) return false;
    for (const auto& [skinID, count] : cards) GetItem(skinID)->info->CardCount += count;
    for (const auto& [skinID, count] : cards) TellChange(skinID, SkinChangeType::Cards);
    return true;
}

bool SkinModel::TryPayCards(SkinItemModel& item) {
    const int needed = item.NextStarCards();
    // 0 means that the last star is reached, not that the next one is free.
    if (needed == 0 || item.CardCount() < needed) return false;
    // The price was read before the star rises, as it depends on the star. A locked character with
    // 12 cards and a price of 10 ends with 2 cards and star 1. Telling others is left to the
    // caller.
    item.info->CardCount -= needed;
    item.info->Star++;
    return true;
}

bool SkinModel::TryUnlock(int skinID) {
    SkinItemModel* item = Find(skinID, "TryUnlock");
    // TryPayCards already pays when it succeeds, so it must stay the last test.
    if (!item || item->IsUnlocked() || !TryPayCards(*item)) return false;
    TellChange(skinID, SkinChangeType::Unlock);
    return true;
}

bool SkinModel::TryAdvance(int skinID) {
    SkinItemModel* item = Find(skinID, "TryAdvance");
    if (!item || !item->IsUnlocked() || !TryPayCards(*item)) return false;
    TellChange(skinID, SkinChangeType::Star);
    return true;
}

// ---- levels, and who is worn

bool SkinModel::TryLevelUp(int skinID) {
    SkinItemModel* item = Find(skinID, "TryLevelUp");
    if (!item || !item->CanLevelUp()) return false;
    WorldModel& world = DataContral::CurrentWorld();
    // Read before the level rises: a step is paid from the row of the level one leaves. From shown
    // level 4 to 5 that is the row of level 4.
    const float cost = item->CurrentValueData().Consume;
    if (!world.IsCurrencyEnough(CurrencyType::Elixir, cost)) return false;
    // Stays within the value rows, because CanLevelUp keeps the shown level below the limit of the
    // star.
    item->info->Level++;
    world.SetCurrency(CurrencyType::Elixir, -cost);
    TellChange(skinID, SkinChangeType::Level);
    return true;
}

bool SkinModel::TryEquip(int skinID) {
    const SkinItemModel* item = Find(skinID, "TryEquip");
    if (!item || !item->IsUnlocked() || item->IsEquipped()) return false;
    // Has to change before the refresh, which reads the worn character from here; the old ID is
    // kept for the event.
    const int before = std::exchange(info.CurrentSkinID, skinID);
    RefreshSkinAttribute();
    EvtDispatcher::Trigger(Events::OnCurrentSkinChanged, before, skinID);
    return true;
}

// ---- attributes

void SkinModel::RefreshSkinAttribute() {
    using namespace GameKey::Attribute;
    std::vector<AttributeModifier> modifiers;
    // The reference returned is good only until the next add, which may move the vector's
    // contents.
    const auto add = [&](int attribute, float value, std::string source) -> AttributeModifier& {
        return modifiers.emplace_back(AttributeModifier{attribute, value, ModifierSource::System, std::move(source)});
    };
    const SkinItemModel& worn = GetCurrentSkin();
    add(AttributeId::Attack, worn.CurrentValueData().DPSValue, SkinEquippedValue);
    add(AttributeId::Health, worn.CurrentValueData().HPValue, SkinEquippedValue);
    if (worn.WeaponName() != BaseWeaponType::Empty) {
        // Counts only while the main hand holds the character's weapon type; one with the type
        // Empty gets no such modifier.
        AttributeModifier& special = add(worn.Data().AttributeID, worn.Data().AttributeValue, SkinWeaponSpecialization);
        special.ConditionType = AttributeConditionType::MainHandWeaponTypeMatch;
        special.ConditionValue = int(worn.WeaponName());
    }
    for (const auto& item : items) {
        for (size_t i = 0; i < item->EffectRows().size(); i++) {
            const SkinEffectData& effect = *item->EffectRows()[i];
            // Unlocked characters give their global effects even when not worn, the others only
            // while worn. TargetLV is a shown level: 10 is reached at a saved level of 9.
            if (!item->IsUnlocked() || effect.TargetLV > item->DisplayLevel() || (!effect.IsGlobal && !item->IsEquipped())) continue;
            const auto sourceOf = effect.IsGlobal ? GetSkinGlobalEffect : GetSkinEquippedEffect;
            // The row's index goes into the source, which tells several effects of one character
            // apart.
            add(effect.Attribute, effect.Value, sourceOf(item->ID(), int(i)));
        }
    }
    // The whole list is handed over at once, so what no longer applies is simply not in it.
    PASystem::Inst().ReplaceModifiersByPrefix(Skin, std::move(modifiers));
}
