/*
 * Shows one skin's growth on two pages, one for levels and one for stars. Init wires the buttons
 * and pages once; Show takes the skin, builds a row for each level effect and each star, then
 * opens the level page. RefreshUI repaints from the model and runs again on OnSkinItemChanged, so
 * the button callbacks only ask the skin model to act and leave the labels alone. Rows must be
 * made before a refresh lights them, since both walk the effect list by index.
 */
#include "game/screens/growth/SkinUpgradePanel.h"

#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/growth/PASystem.h"
#include "game/growth/SkinItemModel.h"
#include "game/growth/SkinModel.h"
#include "game/screens/growth/SkinRoot.h"
#include "game/screens/weapons/WeaponPanel.h"
#include "game/ui/BaseBuyButton.h"
#include "game/world/ShowPlayer.h"

COMPONENT_TYPE(SkinUpgradePanel)

void SkinUpgradePanel::Init() {
    PopUpPanel::Init();
    At<Button>("Root/Bottom/StarUpRoot/StarUp").onClick.Add(Bind<&SkinUpgradePanel::StarUpBtnCB>(this));
    BaseBuyButton& levelUp = At<BaseBuyButton>("Root/Bottom/LevelUpRoot/LevelUp");
    levelUp.SetCB(Bind<&SkinUpgradePanel::LevelUpBtnCB>(this));
    // No skin is set until Show, so the null test comes first.
    levelUp.SetCustomState([this] { return model && model->CanLevelUp(); });
    pages.Add(At<Toggle>("Root/RootToggleList/LevelUp"), GetNode().Get("Root/Bottom/LevelUpRoot"));
    pages.Add(At<Toggle>("Root/RootToggleList/StarUp"), GetNode().Get("Root/Bottom/StarUpRoot"));
    EvtDispatcher::AddListener(Events::OnSkinItemChanged, Bind<&SkinUpgradePanel::RefreshUI>(this));
}

void SkinUpgradePanel::Show(SkinItemModel& skin) {
    // A locked skin is turned away before model is set, so no row is built for it.
    if (!skin.IsUnlocked()) return CloseBtnCB();
    model = skin;
    if (ShowPlayer* hero = WeaponPanel::ShowHero(At<RawImage>("Root/Top/Player"))) hero->SelectSkin(skin.ID());
    CreateRows();
    pages.Show(0);
    RefreshUI();
}

// Texts are written once for each shown skin; of the rows only the lock marks change later, in
// RefreshUI.
void SkinUpgradePanel::CreateRows() {
    const auto& effects = model->EffectRows();
    Node& firstLevel = GetNode().Get("Root/Bottom/LevelUpRoot/Viewport/LevelUpContent/EffectItem");
    levelEffectItems = EngineExtension::CloneRows(firstLevel, int(effects.size()));
    for (size_t i = 0; i < effects.size(); i++) {
        const SkinEffectData& effect = *effects[i];
        const std::string name = PASystem::GetAttributeName(effect.Attribute, false, true);
        const std::string value = PASystem::GetAttributeValueStr(effect.Attribute, effect.Value);
        levelEffectItems[i]->Get("Lv").Need<Label>().SetText("等级." + std::to_string(effect.TargetLV));
        levelEffectItems[i]->Get("Info").Need<Label>().SetText(
            fmt::format("{0}{1}<color=#3d600b>+{2}</color>", effect.IsGlobal ? "全局" : "", name, value));
    }
    Node& firstStar = GetNode().Get("Root/Bottom/StarUpRoot/Viewport/StarUpContent/StartEffectItem");
    starEffectItems = EngineExtension::CloneRows(firstStar, SkinItemModel::MaxStar);
    const std::vector<int>& caps = model->Data().MaxLvList;
    for (size_t star = 1; star <= starEffectItems.size(); star++) {
        const Node& row = *starEffectItems[star - 1];
        // Star n raises the level cap from entry n-1 to entry n: with caps 10, 20, 35 the second
        // star reads +15. MaxLvList thus needs one entry more than there are star rows.
        row.Get("Info").Need<Label>().SetText(fmt::format("最大等级<color=#3d600b>+{0}</color>", caps[star] - caps[star - 1]));
        for (int i = 0; i < row.Get("StarShowList").ChildCount(); i++) row.Get("StarShowList").Child(i).SetActive(i < int(star));
    }
}

void SkinUpgradePanel::RefreshUI() {
    // The event may come before the first Show.
    if (!model) return;
    SkinRoot::ShowSkin(GetNode().Get("Root/Top"), *model);
    const auto light = [](const Node& row, bool isReached) {
        row.Get("Lock").SetActive(!isReached);
        row.Get("Unlcok").SetActive(isReached);
    };
    for (size_t i = 0; i < levelEffectItems.size(); i++)
        light(*levelEffectItems[i], model->DisplayLevel() >= model->EffectRows()[i]->TargetLV);
    // Rows count from 0 and stars from 1: two stars light rows 0 and 1.
    for (size_t i = 0; i < starEffectItems.size(); i++) light(*starEffectItems[i], int(i) < model->Star());
    RefreshLevelUp();
    RefreshStarUp();
}

void SkinUpgradePanel::RefreshLevelUp() {
    // Full is measured against the last cap in the list. Short of it, a skin that can't level up
    // is told to gain a star first.
    const bool isFull = model->DisplayLevel() >= model->Data().MaxLvList.back();
    At<Label>("Root/Bottom/LevelUpRoot/LevelUp/Info").SetText(isFull ? "已满级" : model->CanLevelUp() ? "升级" : "请先升星");
    // CurrentValueData is asked only while a level can be gained; otherwise the price is 0.
    const float price = model->CanLevelUp() ? float(model->CurrentValueData().Consume) : 0;
    At<BaseBuyButton>("Root/Bottom/LevelUpRoot/LevelUp").SetConsume(CurrencyType::Elixir, price);
}

void SkinUpgradePanel::RefreshStarUp() {
    // NextStarCards is asked only below MaxStar, here and in the text below.
    const bool isFull = model->Star() >= SkinItemModel::MaxStar, isEnough = !isFull && model->CardCount() >= model->NextStarCards();
    Label& cards = At<Label>("Root/Bottom/StarUpRoot/StarUp/ConsumeValue");
    cards.SetText(isFull ? "已满星" : fmt::format("{0}/{1}", model->CardCount(), model->NextStarCards()));
    cards.colour = isFull || isEnough ? Colour{1, 1, 1, 1} : Colour{1, 0, 0, 1};
    Node& icon = cards.GetNode().Get("ConsumeIcon");
    icon.Need<Image>().SetPicture(model->Icon());
    icon.SetActive(!isFull);
    At<Button>("Root/Bottom/StarUpRoot/StarUp").SetInteractable(isEnough);
}

void SkinUpgradePanel::LevelUpBtnCB() { DataContral::Skin().TryLevelUp(model->ID()); }
void SkinUpgradePanel::StarUpBtnCB() { DataContral::Skin().TryAdvance(model->ID()); }
