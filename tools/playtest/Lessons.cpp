/*
 * Reads how far the tutorial has come, can mark its lessons as learnt, and works out what a
 * newcomer would do next. A wish is settled in order: a pointing hand first, then a screen to be
 * closed, then the first task, which leads to a foe, the shrine, a building pad or a weapon.
 * Nothing is pressed or moved here; the caller gets a point on the screen or a place in the world.
 */
#include "tools/playtest/Lessons.h"

#include "engine/ui/Screen.h"
#include "game/actors/MainPlayer.h"
#include "game/core/DataContral.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/BaseEnemy.h"
#include "game/goals/BaseTask.h"
#include "game/goals/EventPermeate.h"
#include "game/goals/TaskKinds.h"
#include "game/goals/TaskModel.h"
#include "game/goals/TutorialManager.h"
#include "game/goals/TutorialScript.h"
#include "game/screens/goals/TutorialPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"
#include "game/world/pickups/TutorialWeaponObject.h"
#include "game/world/village/Unlock.h"

size_t LessonsLearnt() { return DataContral::HasWorld() ? DataContral::PlayerData().CompletedTutorialGroups.size() : 0; }

size_t StepsLearnt() {
    const TutorialManager* const tutorial = TutorialManager::Instance();
    if (!tutorial) return 0;
    size_t count = 0;
    const auto add = [&](TutorialType type, const std::vector<TutorialGroup>& groups) {
        const BaseTutorial* const current = tutorial->GetCurrentStep(type);
        for (const TutorialGroup& group : groups) {
            // The groups are built anew for the count, so steps are matched by Id and not by
            // address.
            const auto at = std::ranges::find_if(group.Steps, [&](const auto& step) { return current && step->Id == current->Id; });
            // The current step itself doesn't count yet. With a saved group of four steps and the
            // third step of the next group current, the sum is 4 + 2 = 6. A group that holds the
            // current step counts this way even if it is saved.
            if (at != group.Steps.end()) count += size_t(at - group.Steps.begin());
            else if (tutorial->IsGroupSaved(type, group.Id)) count += group.Steps.size();
        }
    };
    add(TutorialType::Mainline, CreateMainlineGroups());
    add(TutorialType::Merge, CreateMergeGroups());
    return count;
}

bool LetsThrough(const Node& lid, const Node& control) {
    const EventPermeate* const filter = lid.Get<EventPermeate>();
    // Either may lie below the other: the target may be a part of the control, or the control a
    // part of the target.
    return filter && filter->Target() && (filter->Target()->IsBelow(control) || control.IsBelow(*filter->Target()));
}

void SkipLessons() {
    TutorialManager* const tutorial = TutorialManager::Instance();
    if (!tutorial) throw InvalidOperation("the main scene isn't there yet");
    const auto skip = [&](TutorialType type, const std::vector<TutorialGroup>& groups) {
        // The groups are saved before the tutorial is stopped and started again, since the start
        // at the end relies on finding them done.
        for (const TutorialGroup& group : groups) tutorial->SaveGroup(type, group.Id);
        tutorial->StopTutorial(type);
    };
    skip(TutorialType::Mainline, CreateMainlineGroups());
    skip(TutorialType::Merge, CreateMergeGroups());
    skip(TutorialType::Advanced, CreateAdvancedGroups());
    tutorial->StartTutorial(TutorialType::Mainline, CreateMainlineGroups());     // it finds nothing left to teach
}

// ---- what a newcomer wants

Vec2 MiddleOf(const Node& control) {
    // The node must have a rectangle. Its middle is in the node's own space, so it goes through
    // the world transform before it becomes a point on the screen.
    const Vec2 middle = control.GetRect()->Area().Middle();
    return Screen::FromWorld(control, control.World().Point({middle.x, middle.y, 0}));
}

static std::optional<Vec2> FindHand(TutorialPanel& lessons) {
    const EventPermeate& filter = *lessons.GetNode().GetInChildren<EventPermeate>();
    // An active filter has the last word: if it has no target the answer is none, even when a free
    // hand is showing.
    if (filter.IsActive()) return filter.Target() ? std::optional(MiddleOf(*filter.Target())) : std::nullopt;
    for (int i = lessons.GetNode().ChildCount(); i-- > 0;) {                 // the newest
        const Node& hand = lessons.GetNode().Child(i);
        if (hand.name == "非强制手指" && hand.IsActive()) return Screen::FromWorld(hand);
    }
    return {};
}

std::optional<Vec2> PointedAt() {
    TutorialPanel* const lessons = UIRoot::Get<TutorialPanel>();
    return lessons ? FindHand(*lessons) : std::nullopt;
}

std::optional<Vec2> FindWayOut() {
    for (const auto& panels = UIRoot::Inst()->Panels(); const Ref<BasePanel>& panel : panels) {
        // Only the last panel counts, and only while it is active; a way out of a panel beneath it
        // is no use.
        if (panel != panels.back() || !panel->GetNode().IsActive()) continue;
        for (const char* way : {"Root/Close", "Root/Exit", "Root/Bottom/Exit", "Root/Back", "BackGround"}) {
            const Node* const button = panel->GetNode().Find(way);
            // The ways are tried in the order listed and the first usable one wins. The background
            // is pressed at the fixed pixel (30, 30) and not at its middle.
            if (EventPermeate::CanInteract(button)) return way == std::string_view("BackGround") ? Vec2{30, 30} : MiddleOf(*button);
        }
    }
    return {};
}

static Wish Meet(const FreeControl& scene, int kind) {
    Wish wish;
    // Starts beyond any real distance, so the first fitting foe is taken. On a tie the earlier one
    // stays, and with no such foe the wish is empty.
    float nearest = 1e9f;
    for (const Ref<BaseEnemy>& foe : scene.AIMaps[0]->AIList) {
        if (!foe || foe->ID != kind || foe->IsDeath || foe->IsSleep) continue;
        const float distance = Distance(foe->GetNode().Position(), scene.Player->Pos());
        if (distance >= nearest) continue;
        nearest = distance;
        // He stops short of the foe by its size: a body radius of 0.5 gives 1.7 metres.
        wish = {{}, foe->GetNode().Position(), 1.2f + foe->BodyRadius()};
    }
    return wish;
}

static Wish Earn(const FreeControl& scene, int foe) {
    const int iron = scene.Player->TempResources()[size_t(CurrencyType::WeaponStone)];
    // He goes to the shrine once he carries more than half his capacity, or ten iron. With a
    // capacity of 100, a weight of 50 still lets him hunt and 51 sends him back.
    if (scene.Player->ResourcesWeight() * 2 > scene.Player->Capacity || iron >= 10) return {{}, Shrine};
    return Meet(scene, foe);
}

static Wish DoTask(const FreeControl& scene, const TaskData& task) {
    // An active tutorial weapon comes before any task.
    if (scene.TutorialWeapon() && scene.TutorialWeapon()->IsActive()) return {{}, scene.TutorialWeapon()->GetNode().Position()};
    if (task.TaskType == TaskKind::KillOne) return Meet(scene, task.CustomValue);
    if (task.TaskType == TaskKind::Forge || task.TaskType == TaskKind::ForgeRank) return Earn(scene, 1005);    // who carries iron
    if (task.TaskType != TaskKind::Build) return Earn(scene, 1001);
    // Other kinds of task have returned by now, so the target asked for here belongs to a Build
    // task and must have an Unlock.
    const Unlock& pad = *scene.GetTaskFocusTarget(task).Get<Unlock>();
    // The pad is worth the walk only when the gold covers all that remains: with 80 gold and 100
    // to pay he hunts on, with 100 he goes.
    if (DataContral::CurrentWorld().GetCurrency(CurrencyType::Gold) < float(pad.RemainingNum())) return Earn(scene, 1001);
    return {{}, pad.GetNode().Position()};
}

Wish NewcomersWish() {
    const FreeControl* const scene = FreeControl::Inst();
    TutorialPanel* const lessons = UIRoot::Get<TutorialPanel>();
    if (!scene || !lessons) return {};
    // The hand is asked before the pause and the open screens, because a lesson may point at
    // something while either is there.
    if (const auto hand = FindHand(*lessons)) return {hand};
    if (scene->Player->IsPausedBy(PlayerPauseSource::Presentation)) return {};
    // With no way out found, press stays empty but the wish still hesitates.
    if (!UIRoot::Inst()->ChackIsMainPanel()) return {.press = FindWayOut(), .hesitates = true};
    const TaskModel& tasks = DataContral::Task();
    // A finished task leaves nothing to wish for here, so the front task is read only when the
    // list has one and none is finished.
    return tasks.Tasks().empty() || tasks.HasTaskFinish() ? Wish{} : DoTask(*scene, tasks.Tasks().front()->Data());
}
