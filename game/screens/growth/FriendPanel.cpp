/*
 * Lists the companions under their beds and runs the choice of a bed when none is free. ShowSelect
 * remembers the companion and makes the open beds tappable; the tapped ShowFightItem calls Select
 * with its seat, which ends the choice and passes both to the model's Replace. Init shows the
 * currency and hides the rest of the main panel, and Close undoes both and clears the stage.
 */
#include "game/screens/growth/FriendPanel.h"

#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/growth/FriendItemModel.h"
#include "game/growth/FriendModel.h"
#include "game/screens/growth/BaseFriendItem.h"
#include "game/screens/growth/ShowFightItem.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/ADButton.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(FriendPanel)

void FriendPanel::Init() {
    BasePanel::Init();
    if (UIRoot::MainPanel) {
        UIRoot::MainPanel->ShowCurrency();
        UIRoot::MainPanel->HideOther();
    }
    // The scene goes up before the beds are initialised, because each bed looks it up to place its
    // companion there and skips that step when it finds none.
    ShowCompanions(true);
    const auto& companions = DataContral::Friend().ItemList();
    Node& first = GetNode().Get("Root/Scroll View/Viewport/Content/BaseFriendItem");
    const std::vector<Node*> entries = EngineExtension::CloneRows(first, int(companions.size()));
    for (size_t i = 0; i < entries.size(); i++) entries[i]->Need<BaseFriendItem>().Init(*companions[i]);
    for (ShowFightItem* bed : GetNode().Get("Root/Top/ShowList").GetAllInChildren<ShowFightItem>()) bed->Init();
}

void FriendPanel::ShowCompanions(bool isShown) {
    GetNode().Get("RawImage").SetActive(isShown);
    if (isShown) FreeControl::ShowScene({"Show_FriendList"});
}

// ---- choosing a bed

void FriendPanel::SetSelecting(bool isSelecting) {
    GetNode().Get("Root/SelectShow").SetActive(isSelecting);
    for (ShowFightItem* bed : GetNode().Get("Root/Top/ShowList").GetAllInChildren<ShowFightItem>())
        bed->SetSelectable(isSelecting && bed->IsOpen());
}

void FriendPanel::ShowSelect(FriendItemModel& model) {
    CurrentSelectItemModel = model;
    At<BaseFriendItem>("Root/SelectShow/ShowFriendItem").Init(model);
    SetSelecting(true);
}

// Who has found a bed meanwhile keeps that one.
void FriendPanel::Select(int seatIndex) {
    SetSelecting(false);
    // The exchange empties the reference while reading it, so a second tap on a bed finds no
    // candidate and replaces nobody.
    if (const FriendItemModel* const candidate = std::exchange(CurrentSelectItemModel, nullptr).Get())
        DataContral::Friend().Replace(seatIndex, candidate->ID());
}

// Closing waits while an advert's answer is due, as that answer may be bound to one of the beds on
// this panel.
void FriendPanel::CloseBtnCB() { if (!ADButton::IsAnswerDue()) BasePanel::CloseBtnCB(); }

void FriendPanel::Close() {
    BasePanel::Close();
    if (UIRoot::MainPanel) {
        UIRoot::MainPanel->HideCurrency();
        UIRoot::MainPanel->ShowOther();
    }
    FreeControl::HideScene();
}
