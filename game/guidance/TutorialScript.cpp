/*
 * Builds the mainline tutorial as groups of steps. Small factory functions make the steps, and
 * their targets and conditions are lambdas, so game state is read when a step asks and not when
 * the groups are built. CreateMainlineGroups strings them together: a weapon and the first reward,
 * then a camera move and a reward for tasks 2 and 3 each.
 */
#include "game/guidance/TutorialScript.h"

#include "engine/base/Log.h"
#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/guidance/TaskModel.h"
#include "game/progression/WeaponModel.h"
#include "game/screens/MainPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"
#include "game/world/TutorialWeaponObject.h"

namespace {
using Step = std::unique_ptr<BaseTutorial>;
constexpr bool Forced = true, Hint = false;

// Passes null through, so a missing button gives a missing target and not a null dereference.
Node* NodeOf(const Button* button) { return button ? &button->GetNode() : nullptr; }

template <class... Steps>
TutorialGroup Group(int id, Steps... steps) {
    // The steps are unique_ptrs, which cannot be moved out of an initializer list, so the fold
    // below pushes them one by one in argument order.
    TutorialGroup group{id, {}};
    (group.Steps.push_back(std::move(steps)), ...);
    return group;
}

// ---- kinds of steps that come again and again

Step Click(int id, bool isForced, float handRotation, BaseTutorial::Target target, BaseTutorial::Condition condition) {
    return std::make_unique<ClickTutorial>(id, isForced, handRotation, std::move(target), std::move(condition));
}

Step Reward(int id, int task, bool isForced) {
    return Click(id, isForced, 0, [task] { return NodeOf(UIRoot::MainPanel->GetMainTaskRewardButton(task)); },
                 [task] { return DataContral::Task().HasMainTaskReward(task); });
}

// Where a task is done. Nobody there yet: it waits, and says so once.
Step Camera(int id, int task) {
    // The flag lives in the lambda, which is why it is mutable: the first miss logs, later ones
    // just return null.
    const auto find = [id, task, isMissed = false]() mutable -> Node* {
        try {
            return &FreeControl::Inst()->GetTaskFocusTarget(*DataContral::Task().GetDataById(task));
        } catch (const InvalidOperation& reason) {
            if (!std::exchange(isMissed, true)) Log::Warning("教程镜头等待目标：" + std::to_string(id) + "，" + reason.what());
            return nullptr;
        }
    };
    // Carries the same condition as Reward: the reward of this task was claimed.
    return std::make_unique<CamMoveTutorial>(id, find, [task] { return DataContral::Task().HasMainTaskReward(task); });
}

// Who has a blade needs no lesson about the first one.
Step TakeWeapon(int id) {
    return std::make_unique<ShowArrowTutorial>(id, []() -> Node* {
        TutorialWeaponObject* const weapon = FreeControl::Inst()->TutorialWeapon();
        return weapon ? &weapon->GetNode() : nullptr;
    }, [] { return !DataContral::Weapon().ItemList().empty(); });
}

Step Condition(int id, BaseTutorial::Condition condition) { return std::make_unique<TutorialCondition>(id, std::move(condition)); }
}

std::vector<TutorialGroup> CreateMainlineGroups() {
    std::vector<TutorialGroup> groups;
    const auto add = [&](int id, auto... steps) { groups.push_back(Group(id, std::move(steps)...)); };
    // Step 10101 stands between weapon and reward so that the reward waits while FreeControl still
    // reports the weapon scene as playing.
    add(1, TakeWeapon(101), Condition(10101, [] { return !FreeControl::Inst()->IsPlayingWeaponGet(); }), Reward(102, 1, Forced));
    add(2, Camera(103, 2), Reward(104, 2, Forced));
    add(3, Camera(105, 3), Reward(106, 3, Hint));
    return groups;
}

std::vector<TutorialGroup> CreateMergeGroups() { return {}; }
std::vector<TutorialGroup> CreateAdvancedGroups() { return {}; }
