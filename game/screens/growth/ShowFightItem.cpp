/*
 * Shows one bed as locked, empty or taken, and lets adverts open the next locked one. A bed's
 * place among its siblings is its seat number, used alike for the seat list, the advert counts and
 * the models on the stage, so the order in the scene matters. UnlockFightIndex is the border: beds
 * below it are open, the one exactly at it can be earned, and later ones wait. RefreshState works
 * all this out anew from the models.
 */
#include "game/screens/growth/ShowFightItem.h"

#include "engine/ui/Controls.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/models/PlayerModel.h"
#include "game/growth/FriendItemModel.h"
#include "game/growth/FriendModel.h"
#include "game/screens/growth/BaseFriendItem.h"
#include "game/screens/growth/FriendPanel.h"
#include "game/ui/ADButton.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(ShowFightItem)

using EngineExtension::SetActiveBetter;

static std::string Counter(int seat) { return Const::Friend_Unlock + std::to_string(seat); }

void ShowFightItem::Init() {
    GetNode().Get("Lock/ADButton").Need<Button>().onClick.Add(Bind<&ShowFightItem::ADButtonBtnCB>(this));
    GetNode().Get("Select").Need<Button>().onClick.Add(Bind<&ShowFightItem::SelectBtnCB>(this));
    EvtDispatcher::AddListener(Events::OnCurrentFriendChange, Bind<&ShowFightItem::RefreshState>(this));
    RefreshState();
}

bool ShowFightItem::IsOpen() const { return Index() < DataContral::Friend().UnlockFightIndex(); }

void ShowFightItem::RefreshState() {
    FriendModel& model = DataContral::Friend();
    // Here -1 means nobody, for a locked bed as well as for an open one that is free. The list is
    // read only when the bed is open.
    const int id = IsOpen() ? model.CurrentFriendList()[size_t(Index())] : -1;
    SetActiveBetter(GetNode().Find("Lock"), !IsOpen());
    SetActiveBetter(GetNode().Find("Empty"), IsOpen() && id == -1);
    SetActiveBetter(GetNode().Find("CurrentFriendItem"), id != -1);
    if (id != -1) GetNode().Get("CurrentFriendItem").Need<BaseFriendItem>().Init(model.GetItem(id));
    RefreshStage(id == -1 ? "" : model.GetItem(id).ModelName());
    RefreshAdvert();
}

// The companion itself stands on the stage behind the picture.
void ShowFightItem::RefreshStage(const std::string& modelName) const {
    // Another scene may hold the stage when a refresh comes in; without the list's scene the model
    // is simply not placed.
    if (const Node* const stage = FreeControl::GetScene("Show_FriendList"))
        EngineExtension::SetAllChildActiveState(stage->Get("ModelList").Child(Index()), false, std::vector{modelName});
}

void ShowFightItem::SetSelectable(bool isSelectable) { SetActiveBetter(GetNode().Find("Select"), isSelectable); }
void ShowFightItem::SelectBtnCB() { if (FriendPanel* const panel = UIRoot::Get<FriendPanel>()) panel->Select(Index()); }

// ---- a bed for adverts, one after the other. Nobody pays for one before there is somebody to sleep in it.

void ShowFightItem::RefreshAdvert() {
    const FriendModel& model = DataContral::Friend();
    const bool hasCompanion = std::ranges::any_of(model.ItemList(), [](const auto& item) { return item->LV() > 0; });
    // Adverts are counted for each seat in the player's event numbers. Where 3 are needed and 1
    // has been watched, the button reads 2/3.
    const int needed = Const::FriendADNum[size_t(Index())], left = needed - DataContral::Player->GetEventNum(Counter(Index()), 0);
    Node& button = GetNode().Get("Lock/ADButton");
    button.SetActive(hasCompanion && Index() == model.UnlockFightIndex());
    button.Get("Text").Need<Label>().SetText(fmt::format("{0}/{1}", left, needed));
}

void ShowFightItem::ADButtonBtnCB() {
    GetNode().Get("Lock/ADButton").Need<ADButton>().ShowRewardAD("UnlockFriend", Bind<&ShowFightItem::OnAdvert>(this));
}

void ShowFightItem::OnAdvert(bool hasWatched) {
    if (!hasWatched) return;
    // The result of AddEventNum is compared with the number needed, so the advert that completes
    // the count also opens the bed.
    if (DataContral::Player->AddEventNum(Counter(Index()), 1) >= Const::FriendADNum[size_t(Index())])
        DataContral::Friend().AddUnlockFightIndex();
    // Once a bed opens, the one after it becomes the bed on offer, so the siblings have to be
    // redrawn too.
    for (ShowFightItem* each : GetNode().Parent()->GetAllInChildren<ShowFightItem>()) each->RefreshState();
}
