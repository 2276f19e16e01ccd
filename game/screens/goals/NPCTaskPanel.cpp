/*
 * Shows a single task with its text and rewards, and starts that task's group when the button is
 * pressed. Init() hooks up the button. Init(data) fills in the panel and keeps the group number,
 * which GetBtnCB later hands to the task model before it closes the panel.
 */
#include "game/screens/goals/NPCTaskPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/tables/WorldRows.h"
#include "game/goals/BaseTask.h"
#include "game/goals/TaskModel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(NPCTaskPanel)

void NPCTaskPanel::Init() {
    BasePanel::Init();
    At<Button>("Root/Get").onClick.Add(Bind<&NPCTaskPanel::GetBtnCB>(this));
}

void NPCTaskPanel::Init(const TaskData& data) {
    taskGroup = data.TaskGroup;
    At<Label>("Root/TaskInfo").SetText(DataContral::Task().CreateNewTaskById(data.Id)->GetInfoTxt());
    const Node& reward = GetNode().Get("Root/Reward");
    // An amount of 0 hides the item, which is how RewardItem2 is kept off the panel.
    const auto show = [&](const char* item, int64_t amount) {
        reward.Get(item).SetActive(amount != 0);
        reward.Get(item).Child(3).Need<Label>().SetText(EngineExtension::ToNumString(amount));
    };
    show("RewardItem1", data.RewardNum);
    show("RewardItem2", 0);
    show("RewardItem3", data.EXPReward);
    reward.Get("RewardItem1").Child(1).Need<Image>().SetPicture(DataContral::Config().GetCurrencyIcon(data.RewardType));
}

void NPCTaskPanel::GetBtnCB() {
    DataContral::Task().CreatGroupTask(taskGroup);
    CloseBtnCB();
}

