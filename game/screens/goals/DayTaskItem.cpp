/*
 * Fills one row of the task list and claims its points on a tap. DayTaskPanel calls Init again at
 * each refresh, perhaps with another task, so the button is bound in OnMade, where repeated calls
 * can't add a second handler.
 */
#include "game/screens/goals/DayTaskItem.h"

#include "engine/ui/Controls.h"
#include "game/core/AudioControl.h"
#include "game/core/tables/WorldRows.h"
#include "game/goals/DayTaskModel.h"
#include "game/ui/CurrencyFlyEffect.h"

COMPONENT_TYPE(DayTaskItem)

void DayTaskItem::OnMade() { GetNode().Get("Get").Need<Button>().onClick.Add(Bind<&DayTaskItem::GetBtnCB>(this)); }

void DayTaskItem::Init(DayTaskModel& tasks, const DayTaskData& data, Node& target) {
    model = tasks;
    task = &data;
    pointsTarget = target;
    const Node& row = GetNode();
    const bool isFinished = model->IsFinish(data), isClaimed = model->IsTaskClaimed(data.Id);
    row.Get("Info").Need<Label>().SetText(DayTaskModel::GetInfoTxt(data));
    row.Get("RewardNum").Need<Label>().SetText(std::to_string(data.RewardPoints));
    row.Get("Progress/ProgressValue").Need<Image>().SetFillAmount(model->GetProgress(data));
    row.Get("Progress/ProgressScale").Need<Label>().SetText(model->GetPercentage(data));
    // Claimed comes before finished: a finished task offers its button until it is claimed, and
    // then shows the finish mark alone.
    row.Get("Get").SetActive(isFinished && !isClaimed);
    row.Get("Hide").SetActive(!isFinished && !isClaimed);
    row.Get("Finish").SetActive(isClaimed);
}

// The list is written anew as soon as the points are there, so where they come from is looked up before.
void DayTaskItem::GetBtnCB() {
    const Node& icon = GetNode().Get("Icon");
    const Vec3 start = icon.Position();
    // A refused claim ends here, with no sound and no flying points.
    if (!model->TryClaimTaskPoints(task->Id)) return;
    AudioControl::ShowSFX("回城换钱时");
    CurrencyFlyEffect::Play(icon.Need<Image>().picture, start, pointsTarget.Get(), {}, 15);
}
