/*
 * Turns an item's type and ID into a picture and a grade, and fills a cell with them. Init goes
 * through TryResolveDisplay, which looks in a different table or model for each item type, and
 * stores the result only on success. ShowRays and the tap handler then work from that stored
 * state, so Init has to come before them.
 */
#include "game/ui/BaseItemUI.h"

#include "engine/base/Log.h"
#include "engine/time/Tween.h"
#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/SkinItemModel.h"
#include "game/growth/SkinModel.h"
#include "game/screens/ItemInfoPanel.h"
#include "game/screens/weapons/WeaponInfoDisplayPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(BaseItemUI)

void BaseItemUI::OnMade() {
    const Node& node = GetNode();
    Btn = node.Need<Button>();
    TypeColorList = node.Get("TypeColorList");
    ItemIcon = node.Get("ItemIcon").Need<Image>();
    Num = node.Get("Num").Need<Label>();
    Btn->onClick.Add(Bind<&BaseItemUI::BtnCB>(this));
}

bool BaseItemUI::TryResolveDisplay(const ItemDisplayInfo& info, SpriteRef& icon, WeaponGradeType& grade) {
    // Both results are reset first, so a failure before the lookup leaves no icon and the Common
    // grade. A known item whose icon can't be found also counts as a failure.
    icon = nullptr;
    grade = WeaponGradeType::Common;
    switch (info.ItemType) {
    case BaseItemType::Weapon: {
        if (!DataContral::HasTables() || !AssetPackageManager::Inst) return false;
        const WeaponItemData* const row = FindRow(DataContral::ExcleData().m_WeaponItemData, &WeaponItemData::ID, info.ItemID);
        if (!row) return false;
        icon = AssetPackageManager::Inst->GetIcon("Weapon", row->Image);
        grade = row->WeaponGrade;
        return bool(icon);
    }
    case BaseItemType::SkinShard: {
        const SkinItemModel* const skin = DataContral::HasWorld() ? DataContral::Skin().GetItem(info.ItemID) : nullptr;
        if (!skin) return false;
        icon = Sprite::Find(skin->Icon());
        grade = skin->Data().SkinGrade;
        return bool(icon);
    }
    case BaseItemType::Currency: {
        const CurrencyConfig* const currency = DataContral::Config().GetCurrencyConfig(CurrencyType(info.ItemID));
        // A grade without an enum name is refused here, because Init uses the grade's number to
        // pick the child frame to show.
        if (!currency || EnumName(currency->Grade).empty()) return false;
        icon = Sprite::Find(currency->Icon);
        grade = currency->Grade;
        return bool(icon);
    }
    }
    return false;
}

bool BaseItemUI::Init(const ItemDisplayInfo& info, bool detailEnabled) {
    // Cleared before the lookup, so that a reused cell that fails can't open the details of its
    // former item, nor count as rare in ShowRays.
    displayInfo = {};
    enableDetail = false;
    grade = WeaponGradeType::Common;
    SpriteRef icon;
    WeaponGradeType found;
    if (!TryResolveDisplay(info, icon, found)) {
        Log::Error(fmt::format("BaseItemUI 初始化失败：无法解析物品，类型:{0} ID:{1}。", EnumName(info.ItemType), info.ItemID));
        return false;
    }
    displayInfo = info;
    enableDetail = detailEnabled;
    grade = found;
    // The grade's number is the index of its frame, so the children of TypeColorList must stand in
    // the order of the enum.
    EngineExtension::ShowOnlyChild(*TypeColorList, int(grade));
    ItemIcon->SetPicture(icon);
    Num->SetText(info.AmountText);
    return true;
}

bool BaseItemUI::ShowRays() {
    constexpr float round = 9;                           // seconds
    const bool isRare = grade >= WeaponGradeType::Rare;
    Node* const rays = GetNode().Find("Rays");           // only small cells have them
    // The answer depends on the grade alone: a cell without rays still reports a rare item.
    if (!rays) return isRare;
    rays->SetActive(isRare);
    for (Image* const light : rays->GetAllInChildren<Image>()) light->colour = DataContral::Config().GetGradeColor(grade);
    // Started only once, since a second call would add another turn to the same node. One round in
    // nine seconds is 40 degrees a second; linear easing keeps the loop even, and real time keeps
    // it turning while the game is paused.
    if (!Tweens::IsTweening(*rays)) Tweens::Rotate(*rays, {0, 0, -360}, round).SetEase(Ease::Linear).SetLoops(-1).SetRealTime();
    return isRare;
}

void BaseItemUI::ShowList(Node& firstCell, const std::vector<ItemDisplayInfo>& items, bool detailEnabled) {
    const std::vector<Node*> cells = EngineExtension::CloneRows(firstCell, int(items.size()));
    // Cells and items share the index, as CloneRows is asked for exactly as many cells as there
    // are items.
    for (size_t i = 0; i < items.size(); i++) cells[i]->Need<BaseItemUI>().Init(items[i], detailEnabled);
}

void BaseItemUI::BtnCB() {
    if (!enableDetail) return;
    // The weapon panel looks everything up by ID, while the other one gets the whole info, its
    // amount included.
    if (displayInfo.ItemType == BaseItemType::Weapon) UIRoot::Add<WeaponInfoDisplayPanel>().Init(displayInfo.ItemID);
    else UIRoot::Add<ItemInfoPanel>().Init(displayInfo);
}
