/*
 * Fills a weapon's card from the configuration tables alone, by its ID. The public Init hands the
 * work to Fill, which returns an empty string on success or the text of the first fault it meets;
 * on a fault the panel logs it and closes itself. The base Init has to run first, as it wires the
 * background tap.
 */
#include "game/screens/weapons/WeaponInfoDisplayPanel.h"

#include "engine/base/Log.h"
#include "engine/ui/Controls.h"
#include "game/combat/skills/SkillDatabase.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/weapons/WeaponDetails.h"
#include "game/ui/BaseItemUI.h"

COMPONENT_TYPE(WeaponInfoDisplayPanel)

using EngineExtension::ToNumString;

void WeaponInfoDisplayPanel::Init() {
    PopUpPanel::Init();
    At<Button>("BackGround").onClick.Add(Bind<&WeaponInfoDisplayPanel::CloseBtnCB>(this));
}

void WeaponInfoDisplayPanel::Init(int weaponDataID) {
    const std::string fault = Fill(weaponDataID);
    if (fault.empty()) return;
    Log::Error("武器展示界面初始化失败：" + fault);
    CloseBtnCB();
}

std::string WeaponInfoDisplayPanel::Fill(int weaponDataID) {
    // The table checks come before the first widget is touched, so a bad row leaves the card as it
    // was. A missing icon is the one fault found later.
    if (!DataContral::HasTables() || DataContral::ExcleData().m_WeaponItemData.empty()) return "武器配置表未初始化。";
    const WeaponItemData* const data = FindRow(DataContral::ExcleData().m_WeaponItemData, &WeaponItemData::ID, weaponDataID);
    if (!data) return fmt::format("不存在武器配置 ID {0}。", weaponDataID);
    const std::string_view gradeName = EnumName(data->WeaponGrade);
    const WeaponGradeData* const grade = WeaponModel::FindGradeData(data->WeaponGrade);
    if (!grade) return fmt::format("缺少武器品质配置 {0}。", gradeName);
    if (grade->MaxLv <= 0 || grade->AffixNum < 0 || !WeaponModel::IsValidRandomKRange(grade->RandomK))
        return fmt::format("武器品质的最大等级、随机属性数量或战力区间非法，品质：{0}。", gradeName);
    if (DataContral::ExcleData().m_WeaponEffectData.empty()) return "武器等级奖励配置表未初始化。";
    const SkillData* row = nullptr;
    const SkillDefinition* skill = nullptr;
    // An empty SkillId is a valid weapon without a skill and leaves both pointers null. An ID that
    // is set but leads nowhere is a fault.
    if (!data->SkillId.empty()) {
        if (!SkillDatabase::TryGetData(data->SkillId, row)) return fmt::format("找不到技能版本配置 {0}，武器 ID：{1}。", data->SkillId, weaponDataID);
        skill = SkillDatabase::Get().GetSkill(row->SkillConfigID);
        if (!skill) return fmt::format("找不到技能定义 {0}，技能版本：{1}。", row->SkillConfigID, data->SkillId);
    }

    if (!At<BaseItemUI>("Root/Top/BaseItemUI").Init({BaseItemType::Weapon, weaponDataID, ""}, false))
        return fmt::format("武器 {0} 没有图标。", weaponDataID);
    EngineExtension::ShowOnlyChild(GetNode().Get("Root/GradeList"), int(data->WeaponGrade));
    At<Label>("Root/Top/Name").SetText(data->Name);
    // Both ends of the range share one power: a base of 100 and an extra of 20 with RandomK from
    // 0.9 to 1.1 give 108 to 132.
    const float power = grade->BaseDPS + grade->ExtraDPS;
    At<Label>("Root/Top/DamageRange").SetText(ToNumString(power * grade->RandomK[0]) + "~" + ToNumString(power * grade->RandomK[1]));
    WeaponDetails& details = At<WeaponDetails>("Root/Middle");
    details.ShowAffixes(grade->AffixNum);
    if (!skill) details.ShowNoSkill();
    else
        details.ShowSkill(data->WeaponGrade, *row, *skill, "武器展示界面初始化技能图标失败：技能 {0} 未配置有效的图标名称。",
            "武器展示界面初始化技能图标失败：技能 {0} 找不到 Resources/{1}。");
    // Both zeros stand for a weapon that is not owned yet: its effects are taken at level 0 and
    // lit up to level 0.
    details.ShowEffects(WeaponItemModel::Preview(*data, 0)->Effects(), 0);
    return {};
}
