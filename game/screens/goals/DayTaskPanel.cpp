/*
 * Shows the points of the day, the tasks that pay them and the chests they open. Init makes one
 * chest for each reward row and then calls RefreshUI, which also runs on every OnRefreshDayTaskUI
 * event. Tasks are sorted and written anew each time, while a chest is touched when its state
 * changes. The model decides what may be claimed.
 */
#include "game/screens/goals/DayTaskPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/DayTaskModel.h"
#include "game/screens/RewardPanel.h"
#include "game/screens/goals/DayTaskItem.h"
#include "game/ui/BaseItemUI.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(DayTaskPanel)

static DayTaskModel& Model() { return *DataContral::CurrentWorld().DayTask; }

void DayTaskPanel::Init() {
    PopUpPanel::Init();
    At<Button>("BackGround").onClick.Add(Bind<&DayTaskPanel::CloseBtnCB>(this));
    const auto& rewards = Model().Rewards();
    Node& first = GetNode().Get("Root/Top/ProgressBG/RewardList/RewardBoxItem");
    const std::vector<Node*> buttons = EngineExtension::CloneRows(first, int(rewards.size()));
    for (size_t i = 0; i < buttons.size(); i++) {
        chests.push_back({rewards[i], buttons[i]->Need<Button>()});
        // The id is copied into the handler, because the vector of chests is still growing here
        // and a reference into it could go stale.
        chests[i].button->onClick.Add({this, [id = rewards[i]->Id] {         // one that is still locked shows what it holds instead
            ItemDisplayInfo reward;
            if (Model().TryClaimReward(id, reward)) UIRoot::Add<RewardPanel>().ShowReward(reward);
        }});
    }
    EvtDispatcher::AddListener(Events::OnRefreshDayTaskUI, Bind<&DayTaskPanel::RefreshUI>(this));
    RefreshUI();
}

void DayTaskPanel::RefreshUI() {
    At<Label>("Root/Top/Num").SetText(std::to_string(Model().Points()));
    // With 30 of 100 points the bar is filled to 0.3.
    At<Image>("Root/Top/ProgressBG/ProgressValue").SetFillAmount(float(Model().Points()) / float(Model().MaxPoints()));
    RefreshTasks();
    for (Chest& chest : chests) RefreshChest(chest);
}

// First what can be claimed, then what is still to do, at last what was claimed.
void DayTaskPanel::RefreshTasks() {
    std::vector<const DayTaskData*> tasks;
    for (const DayTaskData& task : Model().Items()) tasks.push_back(&task);
    std::ranges::stable_sort(tasks, {}, [](const DayTaskData* task) {
        // Smaller keys come first, and the stable sort keeps the table's order among equals. A
        // claimed, an open and a finished task get 2, 1 and 0, so they end up in reverse.
        return Model().IsTaskClaimed(task->Id) ? 2 : Model().IsFinish(*task) ? 0 : 1;
    });
    Node& first = GetNode().Get("Root/Scroll View/Viewport/Content/DayTaskItem");
    const std::vector<Node*> rows = EngineExtension::CloneRows(first, int(tasks.size()));
    for (size_t i = 0; i < rows.size(); i++) rows[i]->Need<DayTaskItem>().Init(Model(), *tasks[i], GetNode().Get("Root/Top/Num"));
}

// ---- chests

void DayTaskPanel::RefreshChest(Chest& chest) {
    const bool isClaimed = Model().IsRewardClaimed(chest.data->Id), canClaim = Model().CanClaimReward(chest.data->Id);
    const ChestState now = isClaimed ? ChestState::Claimed : canClaim ? ChestState::Claimable : ChestState::Locked;
    // Nothing is rewritten while the state stays the same. Chests start as Unknown, which is never
    // worked out here, so the first call always goes through.
    if (std::exchange(chest.state, now) == now) return;
    Node& node = chest.button->GetNode();
    node.Get("Num").Need<Label>().SetText(std::to_string(chest.data->RequiredPoints));
    node.Get("Hide").SetActive(now == ChestState::Locked);
    node.Get("Reward").SetActive(now == ChestState::Claimable);
    node.Get("Finish").SetActive(now == ChestState::Claimed);
    chest.button->SetInteractable(!isClaimed);

    Rect& place = *node.GetRect();
    const float along = Clamp01(float(chest.data->RequiredPoints) / float(Model().MaxPoints()));
    // Both anchors get the same x, so the chest sits at its share of the bar: 40 of 100 points
    // puts it at 0.4. The offset of 0 below keeps it right on that spot.
    place.SetAnchors({along, place.AnchorMin().y}, {along, place.AnchorMax().y});
    place.SetAnchoredPosition({0, place.AnchoredPosition().y});

    // Taken off first in every case, so a chest that has just been unlocked no longer opens the
    // preview.
    UIRoot::Inst()->UnregisterPopupToggle(chest.button.Get());
    if (now != ChestState::Locked) return;
    // Holds a reference into the vector of chests. That works because Init fills the vector
    // completely before the first refresh, so it must not grow afterwards.
    const auto preview = [this, &chest](bool isShown) { if (isShown) ShowPreview(chest); };
    UIRoot::Inst()->RegisterPopupToggle(chest.button.Get(), &At<Image>("Root/Top/BoxRewardList"), {this, preview});
}

void DayTaskPanel::ShowPreview(const Chest& chest) {
    Node& preview = GetNode().Get("Root/Top/BoxRewardList");
    preview.Get("BaseItemUI").Need<BaseItemUI>().Init(Model().GetRewardDisplay(chest.data->Id), true);
    // All locked chests share one preview box, so it is moved under the chest that was tapped.
    EngineExtension::SetX(preview, chest.button->GetNode().Position().x);
}
