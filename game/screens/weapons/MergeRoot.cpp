/*
 * Lets the player fill three slots with weapons of one group, previews the result and has
 * WeaponModel merge them. What is chosen lives in selectedSlotItems: Choose and ResetMergeState
 * change it, and Refresh draws list, slots and button from it. The questions below, from Base to
 * IsWanted, read the slots and the counts in groups, which are as fresh as the last RefreshList.
 * Init only listens; ResetMergeState has to be called before the page shows anything.
 */
#include "game/screens/weapons/MergeRoot.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponMergeResult.h"
#include "game/screens/weapons/BaseMergeItem.h"
#include "game/screens/weapons/WeaponMergePanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(MergeRoot)

using EngineExtension::SetActiveBetter;

void MergeRoot::OnMade() {
    const Node& node = GetNode();
    targetItem = node.Get("Top/Target/TargetMergeItem").Need<BaseMergeItem>();
    // The nodes are numbered from 1, so slot 0 is BaseItem1.
    for (size_t i = 0; i < showItems.size(); i++)
        showItems[i] = node.Get("Top/BaseList/BaseItem" + std::to_string(i + 1)).Need<BaseMergeItem>();
    listItems.SetFirst(node.Get("WeaponList/Viewport/Content/BaseMergeItem"));
    MergeNowBtn = node.Get("Top/MergeNow").Need<Button>();
    MergeNowBtn->onClick.Add(Bind<&MergeRoot::MergeNowBtnCB>(this));
}

void MergeRoot::Init() { EvtDispatcher::AddListener(Events::OnWeaponItemListChange, Bind<&MergeRoot::OnWeaponItemListChange>(this)); }

void MergeRoot::OnWeaponItemListChange() {
    if (IsActive()) ResetMergeState();                   // otherwise the screen does, when it shows this page
}

void MergeRoot::ResetMergeState() {
    // All slots are emptied, because a chosen weapon may no longer be in the list after it has
    // changed.
    selectedSlotItems = {};
    Refresh();
}

// ---- who goes with whom

int MergeRoot::SelectedMaterialCount() const {
    return int(std::ranges::count_if(selectedSlotItems, [](const auto& weapon) { return bool(weapon); }));
}

const WeaponItemModel* MergeRoot::Base() const {
    // Slots can have gaps. If the weapon in slot 0 is put back, the one in slot 1 becomes the
    // base; both are of one group, so what fits stays the same.
    for (const Ref<WeaponItemModel>& weapon : selectedSlotItems) if (weapon) return weapon.Get();
    return nullptr;
}

bool MergeRoot::IsSelected(const WeaponItemModel& weapon) const {
    return std::count(selectedSlotItems.begin(), selectedSlotItems.end(), &weapon) > 0;
}

bool MergeRoot::IsLocked(const WeaponItemModel& weapon) const {
    // With empty slots only CanMerge decides; from the first choice on, the group of the base
    // counts too.
    return !WeaponModel::CanMerge(&weapon) || (Base() && !WeaponModel::IsSameMergeGroup(Base(), &weapon));
}

bool MergeRoot::IsCanFormMergeGroup(const WeaponItemModel& weapon) const {
    const auto group = groups.find({weapon.WeaponType(), weapon.GradeType()});
    // The count is of the player's whole list, chosen ones included. Two of a type and grade give
    // 2 >= 3, so no merge can come of them. find, unlike [], adds no empty entry.
    return group != groups.end() && group->second >= int(selectedSlotItems.size()) && WeaponModel::CanMerge(&weapon);
}

bool MergeRoot::IsWanted(const WeaponItemModel& weapon) const {
    const bool hasRoom = SelectedMaterialCount() < int(selectedSlotItems.size());
    return hasRoom && !IsSelected(weapon) && !IsLocked(weapon) && IsCanFormMergeGroup(weapon);
}

Button* MergeRoot::GetNextMaterialButton() const {
    // Goes through the cells as they are shown, so the button is the uppermost one that helps.
    for (const Ref<Node>& cell : listItems.Shown()) {
        const BaseMergeItem& item = cell->Need<BaseMergeItem>();
        if (item.Model() && IsWanted(*item.Model())) return &item.Btn();
    }
    return nullptr;
}

// ---- what shows

void MergeRoot::Refresh() {
    RefreshList();
    RefreshSlots();
    MergeNowBtn->SetInteractable(SelectedMaterialCount() == int(selectedSlotItems.size()));
}

void MergeRoot::RefreshList() {
    WeaponCells::Weapons weapons;
    // Counted afresh before the sort, whose key asks IsCanFormMergeGroup and would otherwise go by
    // old numbers.
    groups.clear();
    for (const auto& weapon : DataContral::Weapon().ItemList()) {
        weapons.push_back(weapon.get());
        groups[{weapon->WeaponType(), weapon->GradeType()}]++;
    }
    std::ranges::sort(weapons, {}, [this](const WeaponItemModel* weapon) {
        const bool fits = Base() ? WeaponModel::IsSameMergeGroup(Base(), weapon) : IsCanFormMergeGroup(*weapon);
        // false sorts before true, so !fits puts the fitting weapons in front. Within each part a
        // higher grade comes first through its negative number, then type and ID decide.
        return std::tuple(!fits, -int(weapon->GradeType()), weapon->WeaponType(), weapon->ID());
    });
    listItems.Arrange(weapons);
    for (size_t i = 0; i < weapons.size(); i++) {
        BaseMergeItem& cell = listItems.Shown()[i]->Need<BaseMergeItem>();
        cell.Init(*weapons[i], Bind<&MergeRoot::Choose>(this));
        cell.SetState(IsSelected(*weapons[i]), IsLocked(*weapons[i]), IsWanted(*weapons[i]));
    }
}

void MergeRoot::RefreshSlots() {
    int level = 0;
    for (size_t i = 0; i < showItems.size(); i++) {
        WeaponItemModel* const weapon = selectedSlotItems[i].Get();
        SetActiveBetter(&showItems[i]->GetNode(), weapon);
        if (!weapon) continue;
        showItems[i]->Init(*weapon, Bind<&MergeRoot::Choose>(this));
        // The preview takes the highest level among the chosen: 3, 7 and 5 give 7.
        level = std::max(level, weapon->LV());
    }
    // The base alone decides what comes next, so the preview shows from the first chosen weapon
    // on, if there is a next grade for it.
    const WeaponItemData* const next = WeaponModel::GetNextMergeData(Base());
    target = next ? WeaponItemModel::Preview(*next, level) : nullptr;
    SetActiveBetter(&targetItem->GetNode(), bool(target));
    if (target) targetItem->Init(*target);
}

// ---- what the player does

void MergeRoot::Choose(BaseMergeItem& cell) {
    WeaponItemModel& weapon = *cell.Model();
    const bool isSelected = IsSelected(weapon);
    // A chosen weapon can be put back in any case; the lock stops new ones only.
    if (!isSelected && IsLocked(weapon)) return;
    const Ref<WeaponItemModel> chosen = weapon, none;
    // One search serves both ways: a chosen weapon finds its own slot, a new one the first empty
    // slot. With the middle slot free, the next choice goes there.
    const auto slot = std::ranges::find(selectedSlotItems, isSelected ? chosen : none);
    if (slot == selectedSlotItems.end()) return;         // all three are there
    // Asked before the slot changes, to tell below whether the first weapon came or the last one
    // went.
    const bool hadBase = Base();
    *slot = isSelected ? none : chosen;
    Refresh();
    // Others lie in front now.
    if (hadBase != bool(Base())) GetNode().Get("WeaponList").Need<Scroll>().SetNormalisedPosition({0, 1});
}

void MergeRoot::MergeNowBtnCB() {
    WeaponModel::Items materials;
    // Takes the pointers from the player's list, so a weapon no longer in it is missing and the
    // size test below stops the merge.
    for (const auto& weapon : DataContral::Weapon().ItemList()) if (IsSelected(*weapon)) materials.push_back(weapon);
    auto result = std::make_shared<WeaponMergeResult>();
    if (materials.size() != selectedSlotItems.size()) return;
    if (!DataContral::Weapon().TryMergeWeapons(materials, *result)) return Refresh();
    LastMergeResult = result;
    UIRoot::Add<WeaponMergePanel>().ShowResults({*result});
}
