/*
 * Shows the shelves with their boxes and passes taps and watched adverts on to the shared
 * SceneBoxModel. The panel gives each shelf its index and refreshes them all when the model
 * reports a change. A shelf keeps no state of a box: it reads the slot anew each time, and after a
 * claim or an unlock it relies on SlotsChanged to be drawn again.
 */
#include "game/screens/shop/SceneBoxPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/tables/WorldRows.h"
#include "game/screens/RewardPanel.h"
#include "game/shop/SceneBoxModel.h"
#include "game/ui/ADButton.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(SceneBoxPanel)
COMPONENT_TYPE(SceneBoxItem)

using EngineExtension::SetActiveBetter;

void SceneBoxPanel::Init() {
    BasePanel::Init();
    const std::vector<SceneBoxItem*> shelves = EngineExtension::GetListFormChild<SceneBoxItem>(GetNode().Get("Root/List"));
    // The layout has to bring exactly as many shelves as the model has slots; this is checked
    // before the first of them gets its index.
    if (int(shelves.size()) != SceneBoxModel::SlotCount)
        throw InvalidOperation(fmt::format("鉴宝阁必须有 {0} 个栏位，当前数量：{1}", SceneBoxModel::SlotCount, shelves.size()));
    for (int i = 0; i < SceneBoxModel::SlotCount; i++) shelves[size_t(i)]->Init(i);
    DataContral::SceneBox().SlotsChanged.Add(Bind<&SceneBoxPanel::RefreshSlots>(this));
}

void SceneBoxPanel::RefreshSlots() { for (SceneBoxItem* shelf : GetNode().GetAllInChildren<SceneBoxItem>()) shelf->Refresh(); }

void SceneBoxPanel::Close() {
    // Taken out first, so that it can run only once, and called last, when the panel has already
    // been closed.
    const Callback<> closed = std::exchange(onClose, {});
    DataContral::SceneBox().SlotsChanged.Remove(Bind<&SceneBoxPanel::RefreshSlots>(this));
    BasePanel::Close();
    closed();
}

// ---------------------------------------------------------------------------------------------------- a shelf

void SceneBoxItem::Init(int index) {
    slotIndex = index;
    const Node& node = GetNode();
    unlockAdButton = node.Get("ADButton").Get<ADButton>();
    quickOpenAdButton = node.Get("Show/FastOpen").Get<ADButton>();
    // Get may find nothing where Need would insist, so both are checked here once; Refresh and the
    // button callbacks use them without asking.
    if (!unlockAdButton || !quickOpenAdButton) throw MissingReference(fmt::format("SceneBoxItem 的广告按钮必须挂载 ADButton，槽位：{0}", index));
    node.Get("ADButton").Need<Button>().onClick.Add(Bind<&SceneBoxItem::ADButtonBtnCB>(this));
    node.Get("Show/FastOpen").Need<Button>().onClick.Add(Bind<&SceneBoxItem::FastOpenBtnCB>(this));
    node.Get("Show/Open").Need<Button>().onClick.Add(Bind<&SceneBoxItem::OpenBtnCB>(this));
    Refresh();
}

// Slots open in order, so the count is also the index of the next one: with 2 unlocked, 0 and 1
// are open and only shelf 2 answers true.
bool SceneBoxItem::IsNextToUnlock() const { return slotIndex == DataContral::SceneBox().UnlockedSlotCount(); }

void SceneBoxItem::Refresh() {
    const SceneBoxModel& boxes = DataContral::SceneBox();
    const SceneBoxSlotState state = boxes.GetSlotState(slotIndex);
    const bool isCooling = state == SceneBoxSlotState::Cooling, isReady = state == SceneBoxSlotState::Ready;
    const bool isNext = state == SceneBoxSlotState::Locked && IsNextToUnlock();
    const Node& node = GetNode();
    SetActiveBetter(node.Find("Lock"), state == SceneBoxSlotState::Locked);
    SetActiveBetter(node.Find("ADButton"), isNext);
    SetActiveBetter(node.Find("Show"), isCooling || isReady);
    // Only the next locked shelf offers its advert; those after it show the lock alone.
    unlockAdButton->SetBusinessInteractable(isNext);
    quickOpenAdButton->SetBusinessInteractable(isCooling);
    // Any other state has no box to draw, and the item below is used without a null check.
    if (!isCooling && !isReady) return;
    const std::shared_ptr<SceneBoxItemModel> box = boxes.GetSlotItem(slotIndex);
    node.Get("Show/Icon").Need<Image>().SetPicture(Sprite::Find(box->Data().Image));
    SetActiveBetter(node.Find("Show/FastOpen"), isCooling);
    SetActiveBetter(node.Find("Show/OpenTime"), isCooling);
    SetActiveBetter(node.Find("Show/Open"), isReady);
    // The remaining time is written only here, so it moves on as often as SlotsChanged calls
    // Refresh.
    node.Get("Show/OpenTime").Need<Label>().SetText(EngineExtension::ToTimeStr(box->RemainingSeconds()));
}

void SceneBoxItem::ADButtonBtnCB() {
    if (!IsNextToUnlock()) return;
    // Captures nothing of the shelf: a watched advert still unlocks a slot if the panel has been
    // closed meanwhile, and the model picks which one.
    unlockAdButton->ShowRewardAD("SceneBoxSlotUnlock", [](bool hasWatched) {
        if (hasWatched) DataContral::SceneBox().TryUnlockNextSlot();
    });
}

static void ShowOpened(const SceneBoxModel::Displays& rewards) { UIRoot::Add<RewardPanel>().ShowRewards(rewards); }

void SceneBoxItem::FastOpenBtnCB() {
    if (DataContral::SceneBox().GetSlotState(slotIndex) != SceneBoxSlotState::Cooling) return;
    // The index goes along as a copy instead of `this`, so the claim doesn't need the shelf any
    // more. The model decides again whether the slot can be claimed, as the box may have changed
    // during the advert.
    quickOpenAdButton->ShowRewardAD("SceneBoxQuickOpen", [slot = slotIndex](bool hasWatched) {
        SceneBoxModel::Displays rewards;
        if (hasWatched && DataContral::SceneBox().TryQuickClaimSlot(slot, rewards)) ShowOpened(rewards);
    });
}

void SceneBoxItem::OpenBtnCB() {
    SceneBoxModel::Displays rewards;
    // No state is asked here: the model refuses a slot that can't be claimed, and then nothing is
    // shown.
    if (DataContral::SceneBox().TryClaimSlot(slotIndex, rewards)) ShowOpened(rewards);
}
