/*
 * Joins one saved weapon with its table rows and works out its attack figures, level prices,
 * refunds and attributes. Init finds the rows and throws if any is missing or unusable; the other
 * methods follow those pointers unchecked, so it has to run first. Levels change through SetLV,
 * which keeps the price of the next one in step. The record is shared with whoever passed it in,
 * so a new level shows there at once.
 */
#include "game/growth/WeaponItemModel.h"

#include "engine/object/Template.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/WeaponModel.h"
#include "game/online/SDKManager.h"

namespace {
// The message is built before the call even when all is well, so it may only use what earlier
// checks have shown to exist.
void Demand(bool isFine, const std::string& why) { if (!isFine) throw InvalidOperation(why); }
}

void WeaponItemModel::Init(std::shared_ptr<WeaponItemInfo> saved) {
    info = std::move(saved);
    const GameConfigurations& tables = DataContral::ExcleData();
    data = FindRow(tables.m_WeaponItemData, &WeaponItemData::ID, info->DataID);
    Demand(data, fmt::format("武器实例引用了不存在的 WeaponItemData，DataID:{0}", info->DataID));
    typeData = FindRow(tables.m_WeaponTypeData, &WeaponTypeData::WeaponType, data->WeaponType);
    gradeData = FindRow(tables.m_WeaponGradeData, &WeaponGradeData::WeaponGrade, data->WeaponGrade);
    Demand(typeData, fmt::format("WeaponTypeData 缺少武器类型:{0}", EnumName(data->WeaponType)));
    Demand(gradeData, fmt::format("WeaponGradeData 缺少武器品质:{0}", EnumName(data->WeaponGrade)));
    Demand(gradeData->MaxLv > 0, fmt::format("WeaponGradeData.MaxLv 必须为正数，品质:{0}", EnumName(data->WeaponGrade)));
    // A RandomK of 0, as InitDefault leaves it, means that the weapon was never rolled. The factor
    // scales the whole DPS.
    Demand(info->RandomK > 0 && std::isfinite(info->RandomK),
        fmt::format("武器实例 RandomK 非法，实例ID:{0} 值:{1:f}", info->ID, info->RandomK));
    Demand(typeData->AttAnimationTime > 0 && typeData->AttWaitTime >= 0 && typeData->DamageMultiplier >= 0,
        fmt::format("WeaponTypeData 攻击参数非法，武器类型:{0}", EnumName(data->WeaponType)));
    Demand(data->MaxComboNum > 0 && data->LastHitMultiplier >= 0, fmt::format("WeaponItemData 连击参数非法，武器ID:{0}", data->ID));

    // Cleared so that a repeated Init doesn't count effects twice. Those beyond the grade's top
    // level are dropped, as they could never come into force.
    effects.clear();
    for (const WeaponEffectData& row : tables.m_WeaponEffectData)
        if (row.EffectID == data->EffectID && row.TargetLV <= gradeData->MaxLv) effects.push_back(&row);
    // With a MaxLv of 3 this asks for rows 1 and 2, since nothing is paid beyond the last level.
    // CostOf relies on it when it dereferences the row.
    for (int level = 1; level < gradeData->MaxLv; level++)
        Demand(FindRow(tables.m_WeaponValueData, &WeaponValueData::LV, level), fmt::format("WeaponValueData 缺少升级消耗，显示等级:{0}", level));
    // Has to follow the checks, because it works out a price from the rows just verified.
    SetLV(std::max(info->Lv, 0));
}

// The record belongs to the preview alone, with -1 as its ID, so nothing done to it reaches a
// save. It passes the same Init and throws for the same bad tables.
std::shared_ptr<WeaponItemModel> WeaponItemModel::Preview(const WeaponItemData& data, int internalLevel) {
    auto record = std::make_shared<WeaponItemInfo>();
    record->InitID(-1, data.ID);
    record->RandomK = WeaponModel::GetPreviewRandomK(data.WeaponGrade);
    record->Lv = internalLevel;
    auto preview = std::make_shared<WeaponItemModel>();
    preview->Init(std::move(record));
    return preview;
}

const std::string& WeaponItemModel::Name() const { return data->Name; }
const std::string& WeaponItemModel::ModelName() const { return data->Image; }
TemplateRef WeaponItemModel::ModelTra() const {
    return Template::Parse(fmt::format("{0} | ModelRenderer model={0} grade={1}", ModelName(), int(GradeType())), ModelName());
}
const std::string& WeaponItemModel::SkillId() const { return data->SkillId; }
WeaponGradeType WeaponItemModel::GradeType() const { return data->WeaponGrade; }
BaseWeaponType WeaponItemModel::WeaponType() const { return data->WeaponType; }

// ---- how it strikes

float WeaponItemModel::AttRange() const { return typeData->AttRange; }
float WeaponItemModel::AttAnimationTime() const { return typeData->AttAnimationTime; }
float WeaponItemModel::AttWaitTime() const { return typeData->AttWaitTime; }
float WeaponItemModel::DamageMultiplier() const { return typeData->DamageMultiplier; }
int WeaponItemModel::MaxComboNum() const { return data->MaxComboNum; }
KnockbackData WeaponItemModel::NormalAttackKnockback() const { return {typeData->KnockbackX, typeData->KnockbackY}; }

float WeaponItemModel::GetMainHandNormalAttackMultiplier(int comboIndex) const {
    // comboIndex counts from 0: in a combo of 3, index 2 is the last hit and gets the extra
    // multiplier.
    return DamageMultiplier() * (comboIndex + 1 == data->MaxComboNum ? data->LastHitMultiplier : 1);
}

// ---- levels

int WeaponItemModel::MaxDisplayLevel() const { return gradeData->MaxLv; }

float WeaponItemModel::CalculateDps(int internalLevel) const {
    // RandomK scales the base as well as the growth. With 1.1, 5 per level and 120 for both bases
    // together, level 10 gives 1.1 * (50 + 120) = 187.
    return info->RandomK * (gradeData->LVDPSAdd * float(internalLevel) + (gradeData->ExtraDPS + gradeData->BaseDPS));
}

// The price of going from this level to the next. Saved levels start at 0 and the rows at 1, so
// level 0 reads row 1; at the top the cost is empty.
CurrencyCost WeaponItemModel::CostOf(int internalLevel) const {
    CurrencyCost cost;
    if (internalLevel >= MaxLv()) return cost;
    const WeaponValueData& row = *FindRow(DataContral::ExcleData().m_WeaponValueData, &WeaponValueData::LV, internalLevel + 1);
    cost.Add(CurrencyType::Gold, row.CoinConsume);
    // Gold has its own column and was added above, so an entry for it in the list is skipped
    // rather than charged twice.
    for (size_t i = 0; i < std::min(row.ConsumeType.size(), row.OtherConsume.size()); i++)
        if (row.ConsumeType[i] != int(CurrencyType::Gold)) cost.Add(row.ConsumeType[i], row.OtherConsume[i]);
    return cost;
}

void WeaponItemModel::SetLV(int level) {
    info->Lv = level;
    nextCost = CostOf(level);
}

void WeaponItemModel::AddLV() {
    SetLV(info->Lv + 1);
    SDKManager::SendEvent(
        "WeaponLevelUp", {{"WeaponLevel", std::to_string(DisplayLevel())}, {"WeaponType", std::to_string(int(WeaponType()))}});
    // Triggered after SetLV, so that listeners already read the new level and price.
    EvtDispatcher::Trigger(Events::OnWeaponValueChange, ID());
    EvtDispatcher::Trigger(Events::OnWeaponLevelUp, ID());
}

CurrencyCost WeaponItemModel::GetResetRefunds() const {
    CurrencyCost all;
    // A weapon at level 3 gets back the prices of levels 0, 1 and 2. They come from the present
    // tables, not from a record of what was paid. The cap leaves out levels above the maximum,
    // which have no price.
    for (int level = 0; level < std::min(info->Lv, MaxLv()); level++) {
        const CurrencyCost cost = CostOf(level);
        for (size_t i = 0; i < cost.Types.size(); i++) {
            // Each currency keeps a single entry in the total, with Types and Nums matched by
            // position.
            const auto known = std::ranges::find(all.Types, cost.Types[i]);
            if (known == all.Types.end()) all.Add(cost.Types[i], cost.Nums[i]);
            else all.Nums[size_t(known - all.Types.begin())] += cost.Nums[i];
        }
    }
    return all;
}

CurrencyCost WeaponItemModel::ResetLevelAndRefund(bool triggerValueChange) {
    // Has to come before SetLV, since at level 0 there would be nothing left to refund.
    const CurrencyCost refunds = GetResetRefunds();
    SetLV(0);
    refunds.Refund();
    // With false the caller has to announce the change.
    if (triggerValueChange) EvtDispatcher::Trigger(Events::OnWeaponValueChange, ID());
    return refunds;
}

// ---- attributes

const WeaponAffixPoolData* WeaponItemModel::GetAffixPoolData(int index) const {
    // The save holds only attribute and value, so the pool row is found again by grade and
    // attribute. Null means that the table no longer lists it.
    for (const WeaponAffixPoolData& row : DataContral::ExcleData().m_WeaponAffixPoolData)
        if (row.RankID == GradeType() && row.AttributeList == GetAffixAttribute(index)) return &row;
    return nullptr;
}

// Effects count once the shown level reaches their TargetLV, affixes at any level. Several sources
// of the same attribute add up.
float WeaponItemModel::GetAttributeValue(int type) const {
    float sum = 0;
    for (const WeaponEffectData* effect : effects)
        if (effect->Attribute == type && effect->TargetLV <= DisplayLevel()) sum += effect->Value;
    for (int i = 0; i < AffixCount(); i++) if (GetAffixAttribute(i) == type) sum += GetAffixValue(i);
    return sum;
}
