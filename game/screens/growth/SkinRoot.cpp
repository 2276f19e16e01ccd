/*
 * Lists the characters, shows the selected one in detail and lets the player unlock, equip or
 * upgrade it. Init builds the cells and starts listening for skin changes; Enter has to come after
 * it, and selects the skin being worn. SelectSkin sets the selection for both Enter and the cells,
 * moves the preview along and redraws. The buttons act on that selection through SkinModel or by
 * opening another panel, and changes come back to RefreshUI as events.
 */
#include "game/screens/growth/SkinRoot.h"

#include "engine/ui/Controls.h"
#include "engine/ui/Layout.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/growth/PASystem.h"
#include "game/growth/SkinItemModel.h"
#include "game/growth/SkinModel.h"
#include "game/screens/growth/BaseSkinItem.h"
#include "game/screens/growth/NewSkinPanel.h"
#include "game/screens/growth/SkinUpgradePanel.h"
#include "game/screens/weapons/WeaponPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/ShowPlayer.h"

COMPONENT_TYPE(SkinRoot)

using EngineExtension::ToNumString;

void SkinRoot::OnMade() {
    GetNode().Get("Upgrade").Need<Button>().onClick.Add(Bind<&SkinRoot::UpgradeBtnCB>(this));
    GetNode().Get("Equip").Need<Button>().onClick.Add(Bind<&SkinRoot::EquipBtnCB>(this));
    GetNode().Get("UnlockRoot/Unlock").Need<Button>().onClick.Add(Bind<&SkinRoot::UnlockBtnCB>(this));
}

void SkinRoot::Init() {
    showPlayer = WeaponPanel::ShowHero(GetNode().Get("Top/Player").Need<RawImage>());
    const SkinModel::Items& skins = DataContral::Skin().GetItems();
    const std::vector<Node*> cells = EngineExtension::CloneRows(GetNode().Get("SkinList/Viewport/Content/BaseSkinItem"), int(skins.size()));
    for (size_t i = 0; i < skins.size(); i++) {
        // Cells are appended and the list is never cleared, so Init is meant to run once; a second
        // run would enter them again.
        skinItems.emplace_back(cells[i]->Need<BaseSkinItem>());
        skinItems.back()->Init(*skins[i], Bind<&SkinRoot::SelectSkin>(this));
    }
    for (const Events evt : {Events::OnSkinItemChanged, Events::OnCurrentSkinChanged})
        EvtDispatcher::AddListener(evt, Bind<&SkinRoot::RefreshUI>(this));
}

void SkinRoot::Enter() {
    SelectSkin(DataContral::Skin().GetCurrentSkin());
    // The scroll position is a share of the content's size, so the layout is brought up to date
    // before it is set.
    Layout::RebuildNow(GetNode());
    GetNode().Get("SkinList").Need<Scroll>().SetNormalisedPosition({0, 1});
}

void SkinRoot::SelectSkin(SkinItemModel& skin) {
    selectedSkin = skin;
    if (showPlayer) showPlayer->SelectSkin(skin.ID());
    RefreshUI();
}

// Being static and fed by its arguments alone, this can serve another page too, provided that its
// top node has children with the same names.
void SkinRoot::ShowSkin(const Node& top, const SkinItemModel& skin) {
    const SkinItemData& data = skin.Data();
    const auto write = [&top](const char* label, const std::string& text) { top.Get(label).Need<Label>().SetText(text); };
    EngineExtension::ShowOnlyChild(top.Get("TypeColorList"), int(data.SkinGrade));
    // With Star at 2, children 0 and 1 light up and the others go dark. The list must hold at
    // least MaxStar children.
    for (int i = 0; i < SkinItemModel::MaxStar; i++) top.Get("StarShowList").Child(i).SetActive(i < skin.Star());
    write("Name", data.Name);
    write("LevelInfo/LevelValue", skin.IsUnlocked() ? fmt::format("{0} / {1}", skin.DisplayLevel(), skin.CurrentMaxLevel()) : "未解锁");
    write("AttackInfo/AttackValue", ToNumString(skin.CurrentValueData().DPSValue, 2));
    write("HPInfo/HPValue", ToNumString(skin.CurrentValueData().HPValue, 2));
    write("SpecialInfo/SpecialValue", fmt::format("装备{0}在主手时\n{1}<color=#36ba49>+{2}</color>", EnumName(BaseWeaponName(skin.WeaponName())),
        PASystem::GetAttributeName(data.AttributeID, false, true), PASystem::GetAttributeValueStr(data.AttributeID, data.AttributeValue)));
}

void SkinRoot::RefreshUI() {
    for (const Ref<BaseSkinItem>& cell : skinItems) {
        cell->RefreshUI();
        // This compares the model objects themselves, not their IDs. Before anything is selected
        // the right side is null.
        cell->SetSelected(cell->ItemModel() == selectedSkin.Get());
    }
    // A skin event may arrive before Enter has chosen anything. The cells are up to date by then,
    // but there is no character to describe.
    if (!selectedSkin) return;
    const Node& node = GetNode();
    const SkinItemModel& skin = *selectedSkin;
    ShowSkin(node.Get("Top"), skin);
    // Three cases follow: a locked skin shows the unlock part alone, an unlocked one shows Upgrade
    // with Equip, and the worn one shows Upgrade with the Equiped mark.
    node.Get("UnlockRoot").SetActive(!skin.IsUnlocked());
    node.Get("Upgrade").SetActive(skin.IsUnlocked());
    node.Get("Equip").SetActive(skin.IsUnlocked() && !skin.IsEquipped());
    node.Get("Equiped").SetActive(skin.IsUnlocked() && skin.IsEquipped());
    // What follows fills the unlock part, which has just been switched off for an unlocked skin.
    if (skin.IsUnlocked()) return;
    // With 7 cards of 10 the text reads 7/10 in red and the button is dead; from 10 on it is white
    // and the button works.
    const bool isEnough = skin.CardCount() >= skin.NextStarCards();
    node.Get("UnlockRoot/Consume/CardIcon").Need<Image>().SetPicture(skin.Icon());
    Label& cards = node.Get("UnlockRoot/Consume/CardValue").Need<Label>();
    cards.SetText(fmt::format("{0}/{1}", skin.CardCount(), skin.NextStarCards()));
    cards.colour = isEnough ? Colour{1, 1, 1, 1} : Colour{1, 0, 0, 1};
    node.Get("UnlockRoot/Unlock").Need<Button>().SetInteractable(isEnough);
}

void SkinRoot::UpgradeBtnCB() { if (selectedSkin) UIRoot::Add<SkinUpgradePanel>().Show(*selectedSkin); }
void SkinRoot::EquipBtnCB() { if (selectedSkin) DataContral::Skin().TryEquip(selectedSkin->ID()); }

void SkinRoot::UnlockBtnCB() {
    // TryUnlock has the last word, whatever the button showed: if it refuses, no panel opens.
    if (selectedSkin && DataContral::Skin().TryUnlock(selectedSkin->ID())) UIRoot::Add<NewSkinPanel>().Show(*selectedSkin);
}
