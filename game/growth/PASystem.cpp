/*
 * Turns upgrades, evolution, level, study, saved modifiers and weapons into attribute modifiers,
 * and reports changes in combat power. Evolution rewards, level, study and weapons are each
 * rebuilt as a full list that replaces the old group by its source prefix, so a refresh can be
 * repeated. Changes that bear on power set isDirty; at the end of the frame a routine compares the
 * new power with lastCombatPower and calls CombatPowerChanged. Init loads the sources first and
 * starts this tracking last.
 */
#include "game/growth/PASystem.h"

#include "game/core/DataContral.h"
#include "game/core/GameKey.h"
#include "game/core/GameSupport.h"
#include "game/core/loading/SceneControl.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/AttributeSystemRegistry.h"
#include "game/growth/BaseItemModel.h"
#include "game/growth/CombatPowerCalculator.h"
#include "game/growth/EvolveModel.h"
#include "game/growth/SkinModel.h"
#include "game/growth/StudyItemModel.h"
#include "game/growth/StudyModel.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"

PASystem& PASystem::Inst() {
    static PASystem& inst = *new PASystem;
    return inst;
}

void PASystem::Init() {
    // Tracking is off while the sources load, so MarkCombatPowerDirty starts no routine. A flush
    // still waiting from an earlier load is stopped too.
    isTrackingReady = false;
    flush.Stop();
    BaseAttributeSystem::Init();
    InitBaseLevelUp();
    RefreshAdvancedReward();
    RefreshExpLevelModifiers();
    RefreshStudyModifiers();
    LoadPersistentModifiers();
    DataContral::Skin().RefreshSkinAttribute();
    RefreshEquipmentModifiers();

    const auto listen = [](Events evt, const EvtDispatcher::Listener& listener) {
        EvtDispatcher::RemoveListener(evt, listener);    // from an earlier load
        EvtDispatcher::AddListener(evt, listener);
    };
    listen(Events::OnMainItemUp, Bind<&PASystem::OnMainItemUp>(this));
    listen(Events::OnCurrentWeaponChange, Bind<&PASystem::OnWeaponsChanged>(this));
    listen(Events::OnWeaponValueChange, Bind<&PASystem::OnWeaponsChanged>(this));
    listen(Events::OnWeaponUnlockChange, Bind<&PASystem::MarkCombatPowerDirty>(this));
    listen(Events::OnAttributeRefresh, Bind<&PASystem::OnAttributeRefresh>(this));

    // Taken once all sources are in, so the load itself isn't reported as a gain.
    lastCombatPower = GetMainlineCombatPower();
    isDirty = false;
    isTrackingReady = true;
}

void PASystem::InitializeBaseValues() {
    for (const AttributeTypeData& row : DataContral::ExcleData().m_AttributeTypeData) SetBaseValue(row.ID, row.BaseValue);
    AttributeSystemRegistry::Register(*this, "角色属性");
}

// ---- where it all comes from

void PASystem::InitBaseLevelUp() {
    for (const auto& item : DataContral::EvolveSystem().ItemModels()) RefreshUpgrade(item->ID());
    for (const auto& item : DataContral::EvolveSystem().AdvancedItemModels()) RefreshUpgrade(item->ID());
}

void PASystem::RefreshUpgrade(int itemID) {
    const BaseItemModel* item = DataContral::EvolveSystem().GetItemModel(itemID);
    if (!item) throw InvalidOperation(fmt::format("没有此升级项，ID:{0}", itemID));
    RefreshModifier(item->AttributeID(), item->Value(), ModifierSource::System,
        item->IsAdvancedItem() ? GameKey::Attribute::AdvancedUp : GameKey::Attribute::BaseUp);
}

void PASystem::RefreshAdvancedReward() {
    std::vector<AttributeModifier> modifiers;
    for (const AdvancedReward& reward : DataContral::EvolveSystem().CumulativeAdvancedRewards())
        modifiers.push_back({reward.AttributeID, reward.Value, ModifierSource::System, GameKey::Attribute::AdvancedReward});
    ReplaceModifiersByPrefix(GameKey::Attribute::AdvancedReward, std::move(modifiers));
}

void PASystem::RefreshExpLevelModifiers() {
    std::vector<AttributeModifier> modifiers;
    for (const int attribute : {AttributeId::Attack, AttributeId::Health}) {
        const float value = DataContral::CurrentWorld().GetAttributeValue(attribute);
        modifiers.push_back({attribute, value, ModifierSource::System, GameKey::Attribute::ExpLevel});
    }
    ReplaceModifiersByPrefix(GameKey::Attribute::ExpLevel, std::move(modifiers));
}

void PASystem::RefreshStudyModifiers() {
    const StudyModel& study = DataContral::Study();
    std::vector<AttributeModifier> modifiers;
    // The value comes from the whole study model, so an attribute shared by two items must enter
    // once; a second modifier would count it double.
    for (const auto& item : study.ItemList())
        for (const int attribute : item->Attributes())
            if (std::ranges::count(modifiers, attribute, &AttributeModifier::TypeID) == 0)
                modifiers.push_back({attribute, study.GetAttributeValue(attribute), ModifierSource::System, GameKey::Attribute::Study});
    ReplaceModifiersByPrefix(GameKey::Attribute::Study, std::move(modifiers));
}

// Weapon 12 with its first effect gives the prefix followed by 12_Effect_0. The shared prefix lets
// RefreshEquipmentModifiers replace the modifiers of all weapons together.
AttributeModifier PASystem::CreateEquipmentModifier(const WeaponItemModel& weapon, int typeID, float value, const std::string& rowID) {
    return {typeID, value, ModifierSource::Equipment, fmt::format("{0}{1}_{2}", GameKey::Attribute::EquipmentWeapon, weapon.ID(), rowID)};
}

void PASystem::RefreshEquipmentModifiers() {
    std::vector<AttributeModifier> modifiers;
    const WeaponModel& weapons = DataContral::Weapon();
    for (int seat = 0; seat < int(weapons.CurrentWeaponList().size()); seat++) {
        const WeaponItemModel* weapon = weapons.GetCurrentWeapon(seat);
        if (!weapon) continue;
        const auto add = [&](int attribute, float value, const std::string& rowID) {
            modifiers.push_back(CreateEquipmentModifier(*weapon, attribute, value, rowID));
        };
        for (size_t i = 0; i < weapon->Effects().size(); i++) {
            // An effect with TargetLV 5 is left out at DisplayLevel 4, and an IsOnlyMain effect in
            // any seat but 0. Its id uses the position in the full list, so it stays the same when
            // other effects open.
            const WeaponEffectData& effect = *weapon->Effects()[i];
            if (effect.TargetLV <= weapon->DisplayLevel() && (seat == 0 || !effect.IsOnlyMain))
                add(effect.Attribute, effect.Value, fmt::format("Effect_{0}", i));
        }
        for (int i = 0; i < weapon->AffixCount(); i++)
            add(weapon->GetAffixAttribute(i), weapon->GetAffixValue(i), fmt::format("Affix_{0}", i));
    }
    ReplaceModifiersByPrefix(GameKey::Attribute::EquipmentWeapon, std::move(modifiers));
}

// An empty main seat counts as BaseWeaponType::Empty, so a condition on that value holds without a
// weapon. Other condition types are false.
bool PASystem::EvaluateCondition(AttributeConditionType type, int conditionValue) const {
    if (type != AttributeConditionType::MainHandWeaponTypeMatch) return false;
    const WeaponItemModel* main = DataContral::Weapon().GetCurrentWeapon(0);
    return int(main ? main->WeaponType() : BaseWeaponType::Empty) == conditionValue;
}

// ---- modifiers that are saved

void PASystem::SyncPersistentModifiersToPlayerInfo() {
    auto& saved = DataContral::PlayerData().PersistentModifiers;
    saved.clear();
    for (const AttributeModifier& each : GetModifiersBySource(ModifierSource::Persistent))
        saved.push_back({each.TypeID, each.Value, each.SourceID, each.Scope, each.ApplyTarget, each.ConditionType, each.ConditionValue});
}

void PASystem::LoadPersistentModifiers() {
    for (const PersistentModifierData& each : DataContral::PlayerData().PersistentModifiers)
        SetModifier({each.TypeID, each.Value, ModifierSource::Persistent, each.SourceID,
            each.Scope, each.ApplyTarget, each.ConditionType, each.ConditionValue}, false);
    // Waits for the loop to end, because it clears the list that the loop reads.
    SyncPersistentModifiersToPlayerInfo();
}

// ---- combat power

void PASystem::OnWeaponsChanged() {
    MarkCombatPowerDirty();
    RefreshEquipmentModifiers();
}

void PASystem::OnAttributeRefresh(const EvtArgs& args) {
    if (CombatPowerCalculator::IsPowerAttribute(args.Get<int>(0, 0))) MarkCombatPowerDirty();
}

static bool IsInTower() { return SceneControl::CurrentScene == SceneType::TowerScene; }

float PASystem::GetMainlineCombatPower() const { return IsInTower() ? GetTotalCombatPower() : CombatPowerCalculator::Calculate(*this); }

float PASystem::GetTotalCombatPower() const {
    const WeaponModel& weapons = DataContral::Weapon();
    // Only open seats count, and a negative weapon value counts as 0. The sum enters as an
    // external base of the attack, not as a modifier.
    float external = 0;
    for (int seat = 0; seat < std::min(weapons.UnlockFightIndex(), int(weapons.CurrentWeaponList().size())); seat++)
        if (const WeaponItemModel* weapon = weapons.GetCurrentWeapon(seat)) external += std::max(weapon->Value(), 0.f);
    const float attack = std::max(GetAttributeWithExternalBase(AttributeId::Attack, external, AttributeQueryContext::OwnerPanel), 0.f);
    // An attack of 200 with a LifeSteal of 0.25 gives 50; a share above 1 is treated as 1.
    const float stolen = attack * std::clamp(GetAttribute(AttributeId::LifeSteal), 0.f, 1.f);
    return CombatPowerCalculator::CalculatePower(attack, GetAttribute(AttributeId::Health), GetAttribute(AttributeId::Recovery), stolen);
}

void PASystem::MarkCombatPowerDirty() {
    isDirty = true;
    // A flush already running will pick up this change too, so several changes in one frame lead
    // to one comparison.
    if (!isTrackingReady || flush.IsRunning() || !GameSupport::Inst) return;
    // self is a parameter, not a capture: the coroutine keeps its own copy of parameters, while
    // captures would vanish with the temporary lambda before the routine resumes.
    flush = GameSupport::Inst->StartRoutine([](PASystem* self) -> Routine {
        co_await FrameEnd();
        self->FlushCombatPowerChange();
    }(this));
}

// Takes the present power as the new baseline without a report: a waiting flush is dropped and a
// tip suspension ends.
void PASystem::ResetCombatPowerTipBaseline() {
    flush.Stop();
    lastCombatPower = GetMainlineCombatPower();
    isDirty = isTipSuspended = false;
}

void PASystem::FlushCombatPowerChange() {
    if (!isTrackingReady || !isDirty) return;
    isDirty = false;
    // The baseline moves even when the report is held back by a suspension or the tower, so that
    // change isn't reported later.
    const float before = std::exchange(lastCombatPower, GetMainlineCombatPower());
    // The tolerance is relative: at a power of 50000, a difference under about 0.05 counts as the
    // same. When both powers are 0 the tolerance is 0 as well, and the plain inequality test below
    // prevents a report.
    const bool isSame = std::fabs(lastCombatPower - before) < 1e-6f * std::max(before, lastCombatPower);
    if (!isSame && lastCombatPower != before && !isTipSuspended && !IsInTower()) CombatPowerChanged(before, lastCombatPower);
}
