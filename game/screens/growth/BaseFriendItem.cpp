/*
 * Draws one companion's cell from its model and opens the info panel on a tap. OnMade subscribes
 * once, and Init may then swap the model as often as needed without adding listeners. Both Init
 * and the two friend events end in RefreshUI, which reads everything anew.
 */
#include "game/screens/growth/BaseFriendItem.h"

#include "engine/ui/Controls.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/growth/FriendItemModel.h"
#include "game/screens/growth/FriendInfoPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(BaseFriendItem)

using EngineExtension::SetActiveBetter;

void BaseFriendItem::OnMade() {
    GetNode().Need<Button>().onClick.Add(Bind<&BaseFriendItem::BtnCB>(this));
    for (const Events evt : {Events::OnCurrentFriendChange, Events::OnFriendValueChange})
        EvtDispatcher::AddListener(evt, Bind<&BaseFriendItem::RefreshUI>(this));
}

void BaseFriendItem::Init(FriendItemModel& model) {
    Model = model;
    RefreshUI();
}

void BaseFriendItem::RefreshUI() {
    // An event can arrive before Init has given the cell a model.
    if (!Model) return;
    const Node& node = GetNode();
    const bool isOwned = Model->LV() > 0;
    EngineExtension::ShowOnlyChild(node.Get("TypeColorList"), int(Model->GradeType()));
    node.Get("ItemIcon").Need<Image>().SetPicture(Model->Icon());
    SetActiveBetter(node.Find("Equip"), Model->SeatIndex() >= 0);
    SetActiveBetter(node.Find("Lock"), !isOwned);
    SetActiveBetter(node.Find("Show"), isOwned);
    // A companion at level 0 isn't owned: it keeps its icon, grade and lock, and the rest sits
    // under the hidden Show node.
    if (!isOwned) return;
    // Ranks count from 0, so rank 0 reads LV.1.
    node.Get("Show/Lv").Need<Label>().SetText(fmt::format("LV.{0}", Model->Rank() + 1));
    node.Get("Show/Progress").Need<Slider>().SetValue(Model->Progress());
    node.Get("Show/Progress/Scale").Need<Label>().SetText(fmt::format("{0} / {1}", Model->LocalLV(), Model->LocalMaxLV()));
    SetActiveBetter(node.Find("Show/Icon_Up"), Model->CanAdvanced());
}

void BaseFriendItem::BtnCB() { if (Model) UIRoot::Add<FriendInfoPanel>().Init(*Model); }
