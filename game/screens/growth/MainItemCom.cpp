/*
 * Draws one upgrade row and raises the upgrade, either for its price or for an advert. Fill makes
 * one row for each model, and Init binds a row after OnMade has found its two buttons. Both ways
 * of raising end in AddLV, which checks the locks again, pays if asked to and adds the level.
 * AddLV doesn't redraw by itself: the row listens to currency, upgrade and advert events, and
 * RefreshUI rebuilds it from the model.
 */
#include "game/screens/growth/MainItemCom.h"

#include "engine/animation/Animation.h"
#include "engine/ui/Controls.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/NumberTexts.h"
#include "game/core/models/WorldModel.h"
#include "game/goals/TutorialManager.h"
#include "game/growth/BaseItemModel.h"
#include "game/growth/EvolveModel.h"
#include "game/ui/ADButton.h"
#include "game/ui/BaseBuyButton.h"

COMPONENT_TYPE(MainItemCom)

using EngineExtension::SetActiveBetter;

void MainItemCom::Fill(Node& firstRow, const std::vector<std::unique_ptr<BaseItemModel>>& items) {
    const std::vector<Node*> rows = EngineExtension::CloneRows(firstRow, int(items.size()));
    for (size_t i = 0; i < rows.size(); i++) rows[i]->Need<MainItemCom>().Init(*items[i]);
}

void MainItemCom::OnMade() {
    Show = GetNode().Get("Show").Need<BaseBuyButton>();
    // The member ADButton hides the class of the same name in here, so the type needs the leading
    // colons.
    ADButton = GetNode().Get("ADButton").Need<::ADButton>();
}

// Handlers are added and never taken off here, so a row is to be bound to one model and kept with
// it.
void MainItemCom::Init(BaseItemModel& itemModel) {
    ItemModel = itemModel;
    GetNode().Get("Icon").Need<Image>().SetPicture(itemModel.Icon());
    GetNode().Need<Button>().onClick.Add(Bind<&MainItemCom::BtnCB>(this));
    Show->SetCB(Bind<&MainItemCom::BtnCB>(this));
    ADButton->GetNode().Need<Button>().onClick.Add(Bind<&MainItemCom::ADButtonBtnCB>(this));
    // Other upgrades matter too: they unlock this one, and spend what it needs.
    for (const Events evt : {Events::OnCurrencyChange, Events::OnMainItemUp, Events::OnMainItemAdvanced, Events::OnRewardADStateChange})
        EvtDispatcher::AddListener(evt, Bind<&MainItemCom::RefreshUI>(this));
    RefreshUI();
}

int MainItemCom::ItemId() const { return ItemModel ? ItemModel->ID() : 0; }
Button& MainItemCom::PayButton() const { return Show->GetNode().Need<Button>(); }

// ---- what it shows

void MainItemCom::RefreshUI() {
    const BaseItemModel& item = *ItemModel;
    const Node& node = GetNode();
    // An item that isn't unlocked never counts as rank-locked, so the two lock covers can't show
    // together. What remains for isOpen is an item without either lock and below its maximum.
    const bool isUnlocked = item.IsUnlocked(), isRankLocked = isUnlocked && item.IsRankLocked();
    const bool isOpen = isUnlocked && !isRankLocked && !item.IsMax();
    const auto write = [&node](const char* label, const std::string& text) { node.Get(label).Need<Label>().SetText(text); };
    write("Name", item.Name());
    write("Info", item.InfoText());
    write("Lv", fmt::format("等级{0} / {1}", item.LocalLV(), item.LocalMaxLV()));
    std::string now = item.CombinedValueText(), next = item.NextCombinedValueText();
    // The same base is added on both sides, so the difference between the two numbers is this
    // upgrade's own gain.
    EngineExtension::TellApart(now, item.Value() + item.PlayerLevelBaseValue(), next, item.NextValue() + item.PlayerLevelBaseValue());
    write("Value", item.IsMax() || isRankLocked ? item.CombinedValueText() : fmt::format("{0} <color=#516e26> >{1}", now, next));
    SetActiveBetter(node.Find("Lock"), !isUnlocked);
    SetActiveBetter(node.Find("RankLock"), isRankLocked);
    if (!isUnlocked) write("Lock/LockInfo", item.LockInfo());
    if (isRankLocked) {
        const std::string stage = EvolveModel::GetAdvancedStageName(item.UnlockRank());
        write("RankLock/RankLockInfo", fmt::format("打通<color=#506d24>{0}</color>穴脉解锁", stage));
    }
    SetActiveBetter(node.Find("Max"), !isRankLocked && item.IsMax());

    // The row can be tapped only while the price can be paid, whereas the price button stays in
    // view as long as the item is open.
    node.Need<Button>().SetInteractable(isOpen && item.CanUp());
    Show->SetConsume({item.ConsumeTypes(), item.ConsumeNums()});
    SetActiveBetter(&Show->GetNode(), isOpen);
    SetActiveBetter(&ADButton->GetNode(), ShowAD() && ADButton->IsReady());  // leaves the price in sight
    // The counter label is found by position, so it has to stay the fourth child of the advert
    // button.
    ADButton->GetNode().Child(3).Need<Label>().SetText(fmt::format("免费({0})", DataContral::CurrentWorld().ADNum()));
}

bool MainItemCom::ShowAD() const {
    const BaseItemModel& item = *ItemModel;
    if (!item.CanADUP() || !item.IsUnlocked() || item.IsRankLocked() || item.IsMax()) return false;
    // An advert helps a player who is short of one thing: the price must be of a single kind and
    // CanUp must say no. An item that costs two kinds gets no advert, however little is missing.
    const bool isShort = item.ConsumeTypes().size() == 1 && !item.CanUp();
    return isShort && DataContral::CurrentWorld().ADNum() >= 1 && TutorialManager::IsMainlineCompleted();
}

// ---- raising it

void MainItemCom::ADButtonBtnCB() {
    // ShowAD is asked again at the tap, since the model may have changed after the last redraw.
    if (ShowAD()) ADButton->ShowRewardAD(std::to_string(ItemId()), Bind<&MainItemCom::OnAdvert>(this));
}

void MainItemCom::OnAdvert(bool hasWatched) {
    if (!hasWatched) return;
    DataContral::CurrentWorld().UseAD();
    // False skips both the CanUp check and the payment, because the advert stands in for the
    // price. The locks and the maximum still count.
    AddLV(false);
}

void MainItemCom::AddLV(bool ifConsume) {
    if (!ItemModel->IsUnlocked() || ItemModel->IsRankLocked() || ItemModel->IsMax() || (ifConsume && !ItemModel->CanUp())) return;
    if (ifConsume) ItemModel->PayConsume();
    ItemModel->AddLV();
    AudioControl::ShowSFX("提升升级项升级");
    // The clip is set back to its start, so that quick taps each show the pop from the beginning.
    if (ClipState* const pop = GetNode().Need<AnimationPlayer>().Play("LevelUp")) pop->SetTime(0);
}
