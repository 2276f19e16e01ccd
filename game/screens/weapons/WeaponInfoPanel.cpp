/*
 * Shows one owned weapon and runs the actions on it. Init without arguments wires the buttons
 * once; Init with a weapon then stores the model and draws what levels do not change, the name,
 * attributes and skill. RefreshUI draws the rest and runs again after a level up, and after a
 * reset through the callback given to the reset panel. Equipping and taking off both close the
 * panel.
 */
#include "game/screens/weapons/WeaponInfoPanel.h"

#include "engine/base/Log.h"
#include "engine/time/Tween.h"
#include "engine/ui/Controls.h"
#include "game/combat/skills/SkillDatabase.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/tables/WorldRows.h"
#include "game/core/tables/GrowthRows.h"
#include "game/growth/PASystem.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"
#include "game/ui/TipPanel.h"
#include "game/screens/weapons/BaseWeaponItem.h"
#include "game/screens/weapons/EquipRoot.h"
#include "game/screens/weapons/WeaponDetails.h"
#include "game/screens/weapons/WeaponPanel.h"
#include "game/screens/weapons/WeaponResetPanel.h"
#include "game/ui/BaseBuyButton.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(WeaponInfoPanel)

void WeaponInfoPanel::Init() {
    PopUpPanel::Init();
    EquipBtn = At<Button>("Root/Bottom/Equip");
    CloseBtn = At<Button>("Root/Close");
    EquipBtn->onClick.Add(Bind<&WeaponInfoPanel::EquipBtnCB>(this));
    At<Button>("BackGround").onClick.Add(Bind<&WeaponInfoPanel::CloseBtnCB>(this));
    At<Button>("Root/Bottom/UnEquip").onClick.Add(Bind<&WeaponInfoPanel::UnEquipBtnCB>(this));
    At<Button>("Root/Top/Reset").onClick.Add(Bind<&WeaponInfoPanel::ResetBtnCB>(this));
    BaseBuyButton& levelUp = At<BaseBuyButton>("Root/Bottom/LevelUp");
    levelUp.SetCB(Bind<&WeaponInfoPanel::LevelUpBtnCB>(this));
    // Until the second Init has set a weapon the model is null, and the button then counts as not
    // usable.
    levelUp.SetCustomState([this] { return model && model->CanUp(); });
}

void WeaponInfoPanel::Init(WeaponItemModel& weapon) {
    model = weapon;
    // The grade's number is the index of the child to show, so the children must stand in the
    // order of the enum.
    EngineExtension::ShowOnlyChild(GetNode().Get("Root/GradeList"), int(weapon.GradeType()));
    At<Label>("Root/Top/Name").SetText(weapon.Name());
    ShowAffixes();
    ShowSkill();
    RefreshUI();
}

void WeaponInfoPanel::ShowAffixes() {
    const std::vector<Node*> rows = At<WeaponDetails>("Root/Middle").ShowAffixes(model->AffixCount());
    for (int i = 0; i < model->AffixCount(); i++) {
        const int attribute = model->GetAffixAttribute(i);
        // The pool row is used for the range alone. Without it the rolled value still shows, with
        // a question mark at both ends.
        const WeaponAffixPoolData* const range = model->GetAffixPoolData(i);
        const auto text = [&](float value) { return PASystem::GetAttributeValueStr(attribute, value); };
        const std::string least = range ? text(range->MinValue) : "?", most = range ? text(range->MaxValue) : "?";
        const Node& row = *rows[size_t(i)];
        row.Get("AttributeName").Need<Label>().SetText(PASystem::GetAttributeName(attribute, false, true));
        row.Get("AttributeValue").Need<Label>().SetText(
            fmt::format("<color=#3d600b>{0}</color> ({1}~{2})", text(model->GetAffixValue(i)), least, most));
    }
}

void WeaponInfoPanel::ShowSkill() {
    WeaponDetails& details = At<WeaponDetails>("Root/Middle");
    // No skill ID is a normal case and shows the default text. An ID that cannot be resolved gets
    // another text and a warning, but the panel stays open.
    if (model->SkillId().empty()) return details.ShowNoSkill();
    const SkillData* row = nullptr;
    const bool hasRow = SkillDatabase::TryGetData(model->SkillId(), row);
    // The row is read only when the lookup succeeded; otherwise it is still null.
    const SkillDefinition* const skill = hasRow ? SkillDatabase::Get().GetSkill(row->SkillConfigID) : nullptr;
    if (skill)
        return details.ShowSkill(model->GradeType(), *row, *skill, "[WeaponInfoPanel] 技能 {0} 未配置有效的图标名称。",
            "[WeaponInfoPanel] 技能 {0} 的图标不存在：Resources/{1}。");
    details.ShowNoSkill("未找到技能配置");
    Log::Warning(fmt::format("[WeaponInfoPanel] Weapon {0} {1} uses missing skill id {2}.",
        model->DataID(), model->Name(), model->SkillId()));
}

void WeaponInfoPanel::RefreshUI() {
    At<BaseWeaponItem>("Root/Top/BaseWeaponItem").InitPicture(*model, model->DisplayLevel());
    At<Image>("Root/Top/LvProgressBG/LvProgress").SetFillAmount(model->Progress());
    At<Label>("Root/Top/LvProgressBG/LvScale").SetText(fmt::format("{0} / {1}", model->DisplayLevel(), model->MaxDisplayLevel()));
    At<Label>("Root/Top/CurrentDamage").SetText(EngineExtension::ToNumString(model->Value()));
    // A seat index of 0 or more means the weapon is worn, and exactly one of the two buttons is
    // active.
    const bool isWorn = model->SeatIndex() >= 0;
    EquipBtn->GetNode().SetActive(!isWorn);
    GetNode().Get("Root/Bottom/UnEquip").SetActive(isWorn);
    At<BaseBuyButton>("Root/Bottom/LevelUp").SetConsume({model->ConsumeTypes(), model->ConsumeNums()});
    At<Label>("Root/Bottom/LevelUp/Text").SetText(model->IsMax() ? "已满级" : "升级");
    At<WeaponDetails>("Root/Middle").ShowEffects(model->Effects(), model->DisplayLevel());
}

void WeaponInfoPanel::LevelUpBtnCB() {
    // Checked again at the tap, as the state may have changed since the button was drawn.
    if (!model->CanUp()) return;
    // Paid before the level rises, while the model still stands at the level whose price the
    // button showed.
    model->PayConsume();
    model->AddLV();
    RefreshUI();
    Node& power = GetNode().Get("Root/Top/CurrentDamage");
    // Ends a punch that is still running, so that quick taps do not start the next one from a
    // stretched scale.
    Tweens::FinishAll(power);
    Tweens::PunchScale(power, {0.2f, 0.2f, 0.2f}, 0.3f, 4, 0.5f).SetRealTime();
    AudioControl::ShowSFX("武器升级时");
}

void WeaponInfoPanel::ResetBtnCB() {
    if (model->LV() <= 0) return UIRoot::Add<TipPanel>().ShowNormalTip("无需重置");
    // This panel stays open underneath, so it passes RefreshUI along to show the new level once
    // the reset is done.
    UIRoot::Add<WeaponResetPanel>().Init(*model, Bind<&WeaponInfoPanel::RefreshUI>(this));
}

void WeaponInfoPanel::EquipBtnCB() {
    // Wearing needs a choice of seat, which the weapon screen offers. If that screen is not open,
    // the tap just closes this panel.
    if (WeaponPanel* screen = UIRoot::Get<WeaponPanel>()) screen->Equip->ShowSelect(*model);
    CloseBtnCB();
}

void WeaponInfoPanel::UnEquipBtnCB() {
    // RefreshUI shows this button only for a worn weapon, so the seat index is a real one here.
    DataContral::Weapon().UnEquip(model->SeatIndex());
    CloseBtnCB();
}
