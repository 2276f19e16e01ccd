/*
 * Shows one companion in a popup and lets the player raise it, give it a seat beside the hero or
 * take it off again. The Init without arguments wires the buttons; the Init with a model has to
 * follow before anything is tapped, since the redraws and the seat and level callbacks all read
 * Model. While open, the popup borrows the one stage from the FriendPanel below it, if there is
 * one, and Close hands it back.
 */
#include "game/screens/growth/FriendInfoPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/tables/GrowthRows.h"
#include "game/growth/FriendItemModel.h"
#include "game/growth/FriendModel.h"
#include "game/growth/PASystem.h"
#include "game/screens/growth/FriendPanel.h"
#include "game/ui/BaseBuyButton.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(FriendInfoPanel)

using EngineExtension::SetActiveBetter;
using EngineExtension::ToNumString;

void FriendInfoPanel::Init() {
    PopUpPanel::Init();
    At<Button>("BackGround").onClick.Add(Bind<&FriendInfoPanel::CloseBtnCB>(this));
    At<Button>("Root/Equip").onClick.Add(Bind<&FriendInfoPanel::EquipBtnCB>(this));
    At<Button>("Root/UnEquip").onClick.Add(Bind<&FriendInfoPanel::UnEquipBtnCB>(this));
    At<BaseBuyButton>("Root/LevelUp").SetCB(Bind<&FriendInfoPanel::LevelUpBtnCB>(this));
}

void FriendInfoPanel::Init(FriendItemModel& model) {
    Model = model;
    EngineExtension::ShowOnlyChild(GetNode().Get("Root/Top/GradeList"), int(model.GradeType()));
    At<Label>("Root/Top/Name").SetText(model.Name());
    // The button gets a question instead of an answer: the lambda reads the model afresh whenever
    // it is called. Level 0 means not met yet, and such a companion can't be raised here.
    At<BaseBuyButton>("Root/LevelUp").SetCustomState([companion = Model] { return companion->LV() > 0 && companion->CanAdvanced(); });
    RefreshUI();
    // The hut's picture goes off before this popup puts its own scene on the stage, where just the
    // model of this companion is left standing.
    if (FriendPanel* const hut = UIRoot::Get<FriendPanel>()) hut->ShowCompanions(false);
    if (const Node* const stage = FreeControl::ShowScene({"Show_FriendModel", "Show_Friend"}))
        EngineExtension::SetAllChildActiveState(stage->Get("ModelList"), false, std::vector{model.ModelName()});
}

void FriendInfoPanel::RefreshUI() {
    const FriendItemModel& companion = *Model;
    const bool isOwned = companion.LV() > 0, isSeated = companion.SeatIndex() >= 0;
    At<Slider>("Root/LvProgress").SetValue(companion.Progress());
    // Rank counts from 0 but is shown from 1, so rank 0 reads as level 1.
    At<Label>("Root/LvProgress/LvText").SetText(fmt::format("等级<size=85>{0}", companion.Rank() + 1));
    At<Label>("Root/LvProgress/LvScale").SetText(fmt::format("{0} / {1}", companion.LocalLV(), companion.LocalMaxLV()));
    std::string now = ToNumString(companion.Value()), next = ToNumString(companion.NextValue());
    EngineExtension::TellApart(now, companion.Value(), next, companion.NextValue());
    At<Label>("Root/Info/CurrentDamage").SetText(now);
    At<Label>("Root/Info/NextDamage").SetText(next);
    SetActiveBetter(GetNode().Find("Root/LvProgress/Icon_Up"), companion.CanAdvanced());
    SetActiveBetter(GetNode().Find("Root/Equip"), !isSeated);
    SetActiveBetter(GetNode().Find("Root/UnEquip"), isSeated);
    At<Button>("Root/Equip").SetInteractable(isOwned);
    At<Label>("Root/Equip/Text").SetText(isOwned ? "同行" : "还没遇见");
    At<BaseBuyButton>("Root/LevelUp").SetConsume(CurrencyType::Gold, companion.Consume());
    RefreshEffects();
}

void FriendInfoPanel::RefreshEffects() {
    const auto& effects = Model->Effects();
    const std::vector<Node*> rows = EngineExtension::CloneRows(GetNode().Get("Root/EffectList/EffectItem"), int(effects.size()));
    for (size_t i = 0; i < rows.size(); i++) {
        const FriendEffectData& effect = *effects[i];
        std::string gains;
        // The two lists run side by side, and the shorter one sets the count, so an attribute
        // without a value is left out instead of being read past the end.
        for (size_t k = 0; k < std::min(effect.AttributeList.size(), effect.ValueList.size()); k++) {
            const std::string value = PASystem::GetAttributeValueStr(effect.AttributeList[k], effect.ValueList[k]);
            gains += fmt::format("{0}{1} +{2}", k ? "  " : "", PASystem::GetAttributeName(effect.AttributeList[k]), value);
        }
        rows[i]->Get("Lv").Need<Label>().SetText(fmt::format("等级{0}", effect.TargetLV));
        rows[i]->Get("Info").Need<Label>().SetText(gains);
        // TargetLV is compared with the rank as shown, counted from 1: at Rank 2 an effect for 3
        // is open and one for 4 stays locked. Level 0 locks the effect even if the rank alone
        // would reach it.
        SetActiveBetter(rows[i]->Find("Lock"), Model->LV() == 0 || Model->Rank() + 1 < effect.TargetLV);
    }
}

void FriendInfoPanel::EquipBtnCB() {
    // With a free seat the companion takes it at once. Otherwise the hut is asked to let the
    // player choose whose seat it gets, and the popup closes in both cases, which leaves the beds
    // in reach.
    if (DataContral::Friend().HasFreeAttackSeat()) DataContral::Friend().Equip(Model->ID());
    else if (FriendPanel* const hut = UIRoot::Get<FriendPanel>()) hut->ShowSelect(*Model);
    CloseBtnCB();
}

void FriendInfoPanel::UnEquipBtnCB() {
    DataContral::Friend().UnEquip(Model->SeatIndex());
    RefreshUI();
}

void FriendInfoPanel::LevelUpBtnCB() {
    if (Model->TryAdvance()) RefreshUI();
}

void FriendInfoPanel::Close() {
    PopUpPanel::Close();
    GetNode().Get("Root/Top/RawImage").SetActive(false);
    // If the hut is still open it gets its own scene back; without it nobody else here needs the
    // stage, so the scene is hidden.
    if (FriendPanel* const hut = UIRoot::Get<FriendPanel>()) hut->ShowCompanions(true);
    else FreeControl::HideScene();
}
