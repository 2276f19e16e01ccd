/*
 * Leads the tutorials from step to step. StartTutorial checks the groups and hands over to
 * Continue, which passes over what is saved or done and stops at the next open step. From then on
 * OnFrame calls Show, which draws the hints and, once the step is finished, moves on through
 * EndStep and Continue. The tutorials share the panel and `exclusive`, the one step that holds the
 * screen and has to let go before another takes it. Initialize begins the main line, OnFrame the
 * two lessons beside it.
 */
#include "game/goals/TutorialManager.h"

#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/EventPermeate.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TutorialScript.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/goals/TutorialPanel.h"
#include "game/screens/goals/UnlockNewPanel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"

#include <set>

COMPONENT_TYPE(TutorialManager)

struct TutorialManager::RunningTutorial {
    TutorialType Type;
    std::vector<TutorialGroup> Groups;
    // Both point at an existing step while the tutorial rests between two calls. After the last
    // group GroupIndex is past the end, and Group() and Step() must not be called; Continue then
    // removes the run.
    size_t GroupIndex = 0, StepIndex = 0;
    const TutorialGroup& Group() const { return Groups[GroupIndex]; }
    BaseTutorial& Step() const { return *Group().Steps[StepIndex]; }
};

TutorialManager::TutorialManager() = default;
TutorialManager::~TutorialManager() = default;

void TutorialManager::InitializeAndStartMainline() {
    if (Instance()) throw InvalidOperation("教程重复初始化。");
    FreeControl::Inst()->GetNode().Add<TutorialManager>().Initialize();
}

void TutorialManager::Initialize() {
    instance = this;
    panel = UIRoot::Add<TutorialPanel>();
    EvtDispatcher::AddListener(Events::OnWeaponItemListChange, Bind<&TutorialManager::RefreshMergeAvailability>(this));
    // The event tells only of later changes, so the weapons already there are looked at once.
    RefreshMergeAvailability();
    for (const FeatureId feature : {FeatureId::BackHome, FeatureId::AutoAttack, FeatureId::Challenge})
        StartRoutine(PresentTaskEntryOpening(feature));
    // All groups are handed over, and Continue skips the saved ones. When every group is saved,
    // the main line completes within this call.
    StartTutorial(TutorialType::Mainline, CreateMainlineGroups());
    UIRoot::MainPanel->RefreshInfoTip();
}

void TutorialManager::OnDestroy() {
    instance = nullptr;                                  // what is cut short now will be shown again
    while (!running.empty()) StopTutorial(running.begin()->first);
    UIRoot::Close<UnlockNewPanel>();
    UIRoot::Close<TutorialPanel>();
}

// ---- what others ask

bool TutorialManager::IsMainlineCompleted() { return Instance() && Instance()->isMainlineCompleted; }
bool TutorialManager::IsInteractionBlockedByTutorial() { return Instance() && Instance()->HasBlockingTutorial(); }

bool TutorialManager::IsWeaponBoxKeyPurchaseBlocked(int boxId) {
    constexpr int firstDraw = 23;
    // Without a manager, or for another box, nothing is blocked; otherwise only while the main
    // line stands at that very group.
    if (boxId != Const::SilverWeaponBoxID || !Instance()) return false;
    const auto run = Instance()->running.find(TutorialType::Mainline);
    return run != Instance()->running.end() && run->second->Group().Id == firstDraw;
}

const BaseTutorial* TutorialManager::GetCurrentStep(TutorialType type) const {
    const auto run = running.find(type);
    return run == running.end() ? nullptr : &run->second->Step();
}

bool TutorialManager::HasBlockingTutorial() const {
    return exclusive || std::ranges::any_of(running, [](const auto& run) { return run.second->Step().IsBlocking(); });
}

// ---- groups are saved as "1:23": tutorial and group

static std::string KeyOf(TutorialType type, int group) { return std::to_string(int(type)) + ":" + std::to_string(group); }

bool TutorialManager::IsGroupSaved(TutorialType type, int group) const {
    return std::ranges::count(DataContral::PlayerData().CompletedTutorialGroups, KeyOf(type, group)) > 0;
}

void TutorialManager::SaveGroup(TutorialType type, int group) {
    // Keeps each key in the list once and spares a save when the group is there already, as after
    // a step with IsSave.
    if (IsGroupSaved(type, group)) return;
    DataContral::PlayerData().CompletedTutorialGroups.push_back(KeyOf(type, group));
    DataContral::SaveData();
}

// ---- from step to step

// A lesson that can't run is found when it begins, before anything of it shows.
static void Check(const std::vector<TutorialGroup>& groups) {
    // Both sets span all groups of the tutorial: a step ID used in group 1 can't come again in
    // group 2, since the panel tells hints apart by it.
    std::set<int> groupIDs, stepIDs;
    for (const TutorialGroup& group : groups) {
        if (group.Id < 1 || group.Steps.empty() || !groupIDs.insert(group.Id).second) throw InvalidOperation("教程组无效或重复。");
        for (const auto& step : group.Steps) {
            if (!step || !stepIDs.insert(step->Id).second) throw InvalidOperation("教程步骤无效、重复或被复用。");
            const TutorialData* const row = FindRow(DataContral::ExcleData().m_TutorialData, &TutorialData::id, step->Id);
            if (!row) throw InvalidOperation("教程步骤缺少补充配置：" + std::to_string(step->Id));
            // EndStep relies on this value, so the check has to come before the first step runs.
            step->IsSave = row->is_save;
        }
    }
}

void TutorialManager::StartTutorial(TutorialType type, std::vector<TutorialGroup> groups) {
    if (running.contains(type)) return;
    Check(groups);
    // Shared, so that the run outlives its entry: Complete may erase it from `running` while
    // Continue still works on it.
    const auto run = std::make_shared<RunningTutorial>(RunningTutorial{type, std::move(groups)});
    running[type] = run;
    Continue(*run);
}

// To the next step that isn't done yet.
void TutorialManager::Continue(RunningTutorial& run) {
    while (run.GroupIndex < run.Groups.size()) {
        // Asked only at the first step. If the first of three steps has IsSave, the group is saved
        // early, yet the other two still play now; at the next start the whole group is skipped.
        if (run.StepIndex == 0 && IsGroupSaved(run.Type, run.Group().Id)) {
            run.GroupIndex++;
            continue;
        }
        BaseTutorial& step = run.Step();
        if (!step.IsFinish()) {
            if (!dynamic_cast<CamMoveTutorial*>(&step)) step.Start();        // a flight waits for its turn
            return;
        }
        // A step that is already done is closed without ever being started, and the loop looks at
        // the one after it.
        EndStep(run);
    }
    Complete(run.Type);
}

void TutorialManager::EndStep(RunningTutorial& run) {
    // Worked out before the index moves: with three steps, index 2 is the last, as 2 + 1 == 3. The
    // releases below also need the old indices.
    const bool isLast = run.StepIndex + 1 == run.Group().Steps.size();
    ReleaseStep(run);
    if (run.Step().IsSave || isLast) SaveGroup(run.Type, run.Group().Id);
    run.StepIndex++;
    if (!isLast) return;
    ReleaseHints(run);
    run.GroupIndex++;
    run.StepIndex = 0;
}

void TutorialManager::ReleaseStep(RunningTutorial& run) {
    BaseTutorial& step = run.Step();
    if (exclusive == &step) {
        exclusive = nullptr;
        panel->HideForced();
    }
    panel->HideWorld(step.Id);
    step.End();
    // FinishOpening empties openingStep, so a presentation that ended by itself stops here. The
    // rest is for a step that is let go while its feature is still being presented.
    if (!openingStep || &*openingStep != &step) return;
    FinishOpening(openingStep->Feature);
    UIRoot::Close<UnlockNewPanel>();
}

void TutorialManager::ReleaseHints(const RunningTutorial& run) { for (const auto& step : run.Group().Steps) panel->HideHint(step->Id); }

void TutorialManager::Complete(TutorialType type) {
    running.erase(type);
    if (type != TutorialType::Mainline) return;
    // Set before the two calls below, so that whoever asks IsMainlineCompleted during them is told
    // yes.
    isMainlineCompleted = true;
    UIRoot::MainPanel->RefreshInfoTip();
    EvtDispatcher::Trigger(Events::OnTutorialFinish, int(type));
}

void TutorialManager::StopTutorial(TutorialType type) {
    const auto found = running.find(type);
    if (found == running.end()) return;
    // Keeps the run alive past the erase. It leaves the map before its release, so nothing called
    // from there finds it running.
    const std::shared_ptr<RunningTutorial> run = found->second;
    running.erase(found);
    ReleaseStep(*run);
    ReleaseHints(*run);
}

// ---- every frame

void TutorialManager::OnFrame() {
    // While one of these two is presented, all tutorials stand still and no new one begins.
    if (openingFeature == FeatureId::BackHome || openingFeature == FeatureId::AutoAttack) return;
    for (const TutorialType type : {TutorialType::Mainline, TutorialType::Merge, TutorialType::Advanced}) {
        // The main line rests while the merge lesson runs and goes on at the same step afterwards.
        if (type == TutorialType::Mainline && running.contains(TutorialType::Merge)) continue;
        if (const auto found = running.find(type); found != running.end()) {
            const std::shared_ptr<RunningTutorial> run = found->second;      // it may end now
            Show(*run);
        }
    }
    // Advanced is asked first; Merge follows in the same frame only if the screen is still free
    // then.
    TryStartAdvancedTutorial();
    TryStartMergeTutorial();
}

void TutorialManager::Show(RunningTutorial& run) {
    // At index 2 the hints of steps 0, 1 and 2 are set anew each frame, with the targets they have
    // now.
    for (size_t i = 0; i <= run.StepIndex; i++) {        // hints stay until the end of their group
        const auto* const hint = dynamic_cast<const ClickTutorial*>(run.Group().Steps[i].get());
        if (hint && !hint->IsForced) panel->SetHint(hint->Id, hint->GetTarget(), hint->HandRotation);
    }
    BaseTutorial& step = run.Step();
    if (step.IsFinish()) {
        EndStep(run);
        Continue(run);
    } else if (auto* const flight = dynamic_cast<CamMoveTutorial*>(&step)) {
        // Tried again each frame until the screen is free and the flight really starts;
        // ReleaseStep gives the screen back.
        if (!flight->IsReady() && !exclusive && flight->TryStart()) exclusive = flight;
    } else if (const auto* const click = dynamic_cast<const ClickTutorial*>(&step); click && click->IsForced) ShowForced(run, *click);
    else if (dynamic_cast<const ShowArrowTutorial*>(&step)) panel->ShowWorld(step.Id, step.GetTarget());
}

// Behind its lock a button only tells what is missing.
static bool IsLocked(const Node& control) {
    const Node* const lock = control.Find("Lock");
    return lock && lock->IsActive();
}

void TutorialManager::ShowForced(const RunningTutorial& run, const ClickTutorial& step) {
    Node* const target = step.GetTarget();
    // BringToFinger stands last, so the panel is asked only for a control that exists, can be
    // pressed and isn't locked.
    const bool canBeDone = target && EventPermeate::CanInteract(target) && !IsLocked(*target) && panel->BringToFinger(*target);
    if (canBeDone && (!exclusive || exclusive == &step)) {
        exclusive = step;
        panel->ShowForced(*target, step.HandRotation);
    } else if (exclusive == &step) {
        // The control can't be pressed any more, so the screen is let go until it can.
        exclusive = nullptr;
        panel->HideForced();
    }
    // Whoever closed the screen that it is on finds a hand at the way back.
    const ClickTutorial* back = nullptr;
    // Goes back to the nearest earlier click whose target exists: from index 3 it tries 2, 1, 0.
    // `i` is already lowered inside the body, and the loop does nothing while the step has its own
    // target.
    for (size_t i = run.StepIndex; i-- > 0 && !target && !back;) {
        const auto* const earlier = dynamic_cast<const ClickTutorial*>(run.Group().Steps[i].get());
        if (earlier && earlier->GetTarget()) back = earlier;
    }
    panel->SetHint(step.Id, back ? back->GetTarget() : nullptr, back ? back->HandRotation : 0);
}

// ---- the lessons beside the main line begin when there is something to teach

bool TutorialManager::IsScreenFree() const {
    return !openingFeature && !IsScreenBusy() && !HasBlockingTutorial() && UIRoot::Inst()->ChackIsMainPanel();
}

// Kept as a flag so that the check in every frame needn't go through the weapons.
void TutorialManager::RefreshMergeAvailability() { isMergeAvailable = DataContral::Weapon().HasQuickMergeWeapons(); }

void TutorialManager::TryStartAdvancedTutorial() {
    // Group 1 stands for the whole lesson: once it is saved, the lesson doesn't start again.
    if (running.contains(TutorialType::Advanced) || IsGroupSaved(TutorialType::Advanced, 1)) return;
    if (DataContral::Player->Features->IsOpen(FeatureId::AdvancedUpgrade) && IsScreenFree())
        StartTutorial(TutorialType::Advanced, CreateAdvancedGroups());
}

void TutorialManager::TryStartMergeTutorial() {
    if (!isMergeAvailable || running.contains(TutorialType::Merge) || IsGroupSaved(TutorialType::Merge, 1)) return;
    if (DataContral::Player->Features->IsOpen(FeatureId::Merge) && IsScreenFree()) StartTutorial(TutorialType::Merge, CreateMergeGroups());
}
