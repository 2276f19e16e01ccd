/*
 * Draws the equip page and turns its taps into calls on the weapon model. Events from the model
 * mark the page through hasChanged, and OnFrameEnd then runs one Refresh for all of them, while a
 * new sort order or the page of materials is drawn at once. CurrentSelectItemModel holds the
 * weapon that looks for a seat, from ShowSelect until HideSelect; the seats, the overlay and
 * OnWeaponsChange follow it. OnMade has to find the nodes before Init adds the listeners and draws
 * for the first time.
 */
#include "game/screens/weapons/EquipRoot.h"

#include "engine/base/Log.h"
#include "engine/ui/Controls.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/models/WorldModel.h"
#include "game/growth/CombatPowerCalculator.h"
#include "game/growth/PASystem.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponMergeResult.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/weapons/BaseWeaponItem.h"
#include "game/screens/weapons/ShowWeaponItem.h"
#include "game/screens/weapons/WeaponMergePanel.h"
#include "game/ui/BaseItemUI.h"
#include "game/ui/FeatureEntry.h"
#include "game/ui/UIRoot.h"

#include <climits>

COMPONENT_TYPE(EquipRoot)

void EquipRoot::OnMade() {
    const Node& node = GetNode();
    SelectShow = node.Get("SelectShow");
    SelectWeaponItem = node.Get("SelectShow/SelectWeaponItem").Need<BaseWeaponItem>();
    EquipBastBtn = node.Get("WeaponRoot/EquipBast").Need<Button>();
    FastMergeBtn = node.Get("WeaponRoot/FastMerge").Need<Button>();
    PowerValue = node.Get("Top/PowerInfo/PowerValue").Need<Label>();
    SortType = node.Get("WeaponRoot/Sort/SortType").Need<Label>();
    const Node& seats = node.Get("Top/ShowList");
    // The place in this vector is the seat's number. ShowWeaponItem takes its own number from the
    // order of the same siblings, so Select and GetSeatButton mean the same seat by the same
    // index.
    for (int i = 0; i < Const::AllWeaponNum; i++) ShowWeaponItems.emplace_back(seats.Child(i).Need<ShowWeaponItem>());
    WeaponItems.SetFirst(node.Get("WeaponRoot/WeaponList/Viewport/WeaponContent/BaseWeaponItem"));
    node.Get("ItemRoot/ItemList/Viewport/ItemContent/BaseItemUI").SetActive(false);

    node.Get("WeaponRoot/Sort").Need<Button>().onClick.Add(Bind<&EquipRoot::SortBtnCB>(this));
    EquipBastBtn->onClick.Add(Bind<&EquipRoot::EquipBastBtnCB>(this));
    FastMergeBtn->onClick.Add(Bind<&EquipRoot::FastMergeBtnCB>(this));
    pages.Add(node.Get("RootToggleList/Weapon").Need<Toggle>(), node.Get("WeaponRoot"));
    pages.Add(node.Get("RootToggleList/Item").Need<Toggle>(), node.Get("ItemRoot"));
    // Pages count from 0 in the order they were added, so page 1 is ItemRoot. Its materials are
    // read when it is shown and not in Refresh.
    pages.onShown.Add({this, [this](int page) { if (page == 1) RefreshItems(); }});
}

void EquipRoot::Init() {
    // These two can end the search for a seat, so they have a handler of their own; the three
    // below need no more than a new drawing.
    for (const Events evt : {Events::OnCurrentWeaponChange, Events::OnWeaponItemListChange})
        EvtDispatcher::AddListener(evt, Bind<&EquipRoot::OnWeaponsChange>(this));
    for (const Events evt : {Events::OnWeaponValueChange, Events::OnWeaponUnlockChange, Events::OnCurrencyChange})
        EvtDispatcher::AddListener(evt, Bind<&EquipRoot::MarkChanged>(this));
    EvtDispatcher::AddListener(Events::OnAttributeRefresh, Bind<&EquipRoot::OnAttributeRefresh>(this));
    pages.Show(0);
    // Drawn directly, since hasChanged starts as false and OnFrameEnd would draw nothing until the
    // first event.
    Refresh();
}

// A weapon that is looking for a seat may have been merged away, or got one by another button.
void EquipRoot::OnWeaponsChange() {
    hasChanged = true;
    const auto& all = DataContral::Weapon().ItemList();
    // Compares addresses with the weapons in the list, so one that was merged away matches
    // nothing. One that now sits in seat 2 is in the list but fails the test for a negative seat,
    // and the search ends as well.
    const auto isThere = [&](const auto& weapon) { return CurrentSelectItemModel == weapon.get() && weapon->SeatIndex() < 0; };
    if (CurrentSelectItemModel && std::ranges::none_of(all, isThere)) HideSelect();
}

void EquipRoot::OnAttributeRefresh(const EvtArgs& args) {
    // Other attributes leave the page unmarked, which spares a full drawing when the shown combat
    // power can't have moved.
    if (CombatPowerCalculator::IsPowerAttribute(args.Get<int>(0, 0))) hasChanged = true;
}

void EquipRoot::Refresh() {
    // Cleared before the drawing, not after it: a change that is reported meanwhile sets it again
    // and is drawn at the end of the next frame.
    hasChanged = false;
    for (const Ref<ShowWeaponItem>& seat : ShowWeaponItems) seat->Refresh();
    RefreshWeapons();
    // The copy of the chosen weapon in the overlay is not among WeaponItems, so RefreshWeapons
    // doesn't reach it.
    if (CurrentSelectItemModel) SelectWeaponItem->Refresh();
    EquipBastBtn->SetInteractable(DataContral::Weapon().HasBetterWeaponLoadout());
    FastMergeBtn->SetInteractable(DataContral::Weapon().HasQuickMergeWeapons());
    PowerValue->SetText(EngineExtension::ToNumString(PASystem::Inst().GetMainlineCombatPower()));
}

// ---- the weapons: first those in use, in the order of their seats

void EquipRoot::RefreshWeapons() {
    // Sorts a copy of the pointers; the model's own list keeps its order.
    WeaponCells::Weapons weapons;
    for (const auto& weapon : DataContral::Weapon().ItemList()) weapons.push_back(weapon.get());
    const bool isByType = CurrentSortType == WeaponSortType::WeaponType;
    // The tuple is compared from left to right. Seats 0 and 3 come first, and weapons without a
    // seat get INT_MAX and follow. Among these, by grade, a weapon of grade 3 has -3 and stands
    // before one of grade 2 with -2, whatever their types. By type the two middle keys change
    // places. The ID settles what is still equal, so that the order doesn't jump between drawings.
    std::ranges::sort(weapons, {}, [isByType](const WeaponItemModel* weapon) {
        const int seat = weapon->SeatIndex() < 0 ? INT_MAX : weapon->SeatIndex();
        const int type = int(weapon->WeaponType()), grade = -int(weapon->GradeType());
        return std::tuple(seat, isByType ? type : grade, isByType ? grade : type, weapon->ID());
    });
    WeaponItems.Arrange(weapons);
    // Arrange has put the cells in the order of weapons, so index i belongs to both. Kept cells
    // are filled again too, as their weapon may have changed.
    for (size_t i = 0; i < weapons.size(); i++) WeaponItems.Shown()[i]->Need<BaseWeaponItem>().Init(*weapons[i]);
    EngineExtension::SetActiveBetter(GetNode().Find("WeaponRoot/Empty"), weapons.empty());
    SortType->SetText(isByType ? "类型排序" : "品质排序");
}

void EquipRoot::SortBtnCB() {
    CurrentSortType = CurrentSortType == WeaponSortType::Grade ? WeaponSortType::WeaponType : WeaponSortType::Grade;
    // The seats don't depend on the sort order, so the list alone is drawn again.
    RefreshWeapons();
}

void EquipRoot::EquipBastBtnCB() { DataContral::Weapon().TryEquipBestWeapons(); }

void EquipRoot::FastMergeBtnCB() {
    // Asked before anything is merged: while the feature can't be entered, the tap must not use up
    // weapons.
    if (!FeatureEntry::TryEnter(GetNode(), FeatureId::Merge)) return;
    std::vector<WeaponMergeResult> results;
    if (DataContral::Weapon().TryQuickMergeWeapons(results)) UIRoot::Add<WeaponMergePanel>().ShowResults(std::move(results));
}

Button* EquipRoot::GetWeaponButton(int weaponID) const {
    // The cells are those of the last RefreshWeapons. A weapon gained in this frame has none until
    // the page is drawn at the end of it.
    Node* const cell = WeaponItems.Find(weaponID);
    return cell ? &cell->Need<BaseWeaponItem>().Btn() : nullptr;
}

// ---- the materials

void EquipRoot::RefreshItems() {
    std::vector<ItemDisplayInfo> held;
    for (const CurrencyType type : Const::EquipMaterialCurrencyTypes) {
        const CurrencyConfig* const config = DataContral::Config().GetCurrencyConfig(type);
        // One bad entry empties the whole page: what was collected so far is dropped and the loop
        // ends, so the player sees the Empty node and not a part of his materials.
        if (!config || config->Icon.empty() || EnumName(config->Grade).empty()) {
            Log::Error("装备材料页配置异常：货币 " + std::string(EnumName(type)) + " 缺少图标或品级无效。");
            held.clear();
            break;
        }
        const float amount = DataContral::CurrentWorld().GetCurrency(type);
        // A material of which the player has none gets no cell.
        if (amount > 0) held.push_back({BaseItemType::Currency, int(type), EngineExtension::ToNumString(amount)});
    }
    Node& first = GetNode().Get("ItemRoot/ItemList/Viewport/ItemContent/BaseItemUI");
    const std::vector<Node*> cells = EngineExtension::CloneRows(first, int(held.size()));
    for (size_t i = 0; i < held.size(); i++) cells[i]->Need<BaseItemUI>().Init(held[i], true);
    EngineExtension::SetActiveBetter(GetNode().Find("ItemRoot/Empty"), held.empty());
}

// ---- a weapon looks for its seat

void EquipRoot::ShowSelect(WeaponItemModel& weapon) {
    CurrentSelectItemModel = weapon;
    SelectShow->SetActive(true);
    SelectWeaponItem->Init(weapon);
    // Locked seats neither shake nor take a tap, so Select isn't reached with one of them from
    // here.
    for (const Ref<ShowWeaponItem>& seat : ShowWeaponItems) if (seat->IsUnlcok()) seat->ShowSelect();
}

void EquipRoot::HideSelect() {
    CurrentSelectItemModel = nullptr;
    SelectShow->SetActive(false);
    // Locked seats are told as well; for them it changes nothing that shows.
    for (const Ref<ShowWeaponItem>& seat : ShowWeaponItems) seat->HideSelect();
}

void EquipRoot::Select(int seatIndex) {
    // Kept here because HideSelect clears the field. The search ends before Equip, so a change
    // that Equip reports finds no weapon still looking for a seat. Without a chosen weapon the tap
    // does no more than hide the overlay.
    const Ref<WeaponItemModel> weapon = CurrentSelectItemModel;
    HideSelect();
    if (weapon) DataContral::Weapon().Equip(seatIndex, weapon->ID());
}

Button* EquipRoot::GetSeatButton(int seatIndex) const {
    // The range is tested first, and the && below then keeps an index such as -1 from reaching the
    // vector.
    const bool isSeat = seatIndex >= 0 && seatIndex < int(ShowWeaponItems.size());
    return isSeat && ShowWeaponItems[size_t(seatIndex)]->IsUnlcok() ? &ShowWeaponItems[size_t(seatIndex)]->SelectBtn() : nullptr;
}
