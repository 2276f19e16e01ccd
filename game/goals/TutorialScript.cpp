/*
 * Builds the three lists of tutorial groups. A click step pairs a target, the node to point at or
 * null while there is none, with a condition that tells when the step is over. The small functions
 * at the top read both from the open screens and the game's models at the moment they are called,
 * so no step keeps a node of a screen that may close. Many conditions also accept that the goal is
 * already reached, which lets a player who is ahead run through the lesson. The Create functions
 * at the end string the steps together in teaching order.
 */
#include "game/goals/TutorialScript.h"

#include "engine/base/Log.h"
#include "engine/ui/Controls.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/TaskModel.h"
#include "game/growth/BaseItemModel.h"
#include "game/growth/EvolveModel.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/growth/UpGradePanel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/screens/shop/ShopExtractCardsPanel.h"
#include "game/screens/shop/ShopPanel.h"
#include "game/screens/weapons/EquipRoot.h"
#include "game/screens/weapons/ForgeUpgradePanel.h"
#include "game/screens/weapons/MergeRoot.h"
#include "game/screens/weapons/WeaponForgePanel.h"
#include "game/screens/weapons/WeaponInfoPanel.h"
#include "game/screens/weapons/WeaponPanel.h"
#include "game/shop/ShopBoxModel.h"
#include "game/shop/ShopModel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"
#include "game/world/pickups/TutorialWeaponObject.h"

namespace {
using Step = std::unique_ptr<BaseTutorial>;
constexpr bool Forced = true, Hint = false;
constexpr float FromBelow = 0, FromAbove = 180;          // where the hand comes from
constexpr int Attack = 1001, Health = 1002;              // upgrades

// The steps are unique_ptrs, which an initializer list could only copy, so the fold pushes them in
// one by one, in argument order.
template <class... Steps>
TutorialGroup Group(int id, Steps... steps) {
    TutorialGroup group{id, {}};
    (group.Steps.push_back(std::move(steps)), ...);
    return group;
}

// ---- what is on the screen. Of a closed screen there is nothing.

template <class Panel> bool IsOpen() { return UIRoot::Get<Panel>(); }

// The panel is looked up anew on each call, so null covers a closed panel and the result can serve
// as a target at once.
template <class Panel> Node* In(std::string_view path) {
    const Panel* const open = UIRoot::Get<Panel>();
    return open ? &open->GetNode().Get(path) : nullptr;
}

Node* NodeOf(const Selectable* control) { return control ? &control->GetNode() : nullptr; }
template <class Control> Node* NodeOf(const Ref<Control>& control) { return NodeOf(control.Get()); }

// Ways into screens. Nobody is sent to buy what he can't pay.
Node* HeroDoor() { return NodeOf(UIRoot::MainPanel->PlayerBtn); }
Node* WeaponDoor() { return NodeOf(UIRoot::MainPanel->EquipBtn); }

// Null both for an unknown item and for one that can't be raised now, so there is no target until
// CanUp holds.
Node* UpgradeDoor(int item) {
    const BaseItemModel* const upgrade = DataContral::EvolveSystem().GetItemModel(item);
    return upgrade && upgrade->CanUp() ? HeroDoor() : nullptr;
}

Node* UpgradeExit() { return In<UpGradePanel>("Root/Bottom/Exit"); }

Node* UpgradeButton(int item) {
    const UpGradePanel* const open = UIRoot::Get<UpGradePanel>();
    return open ? NodeOf(open->GetUpgradeButton(item)) : nullptr;
}

bool HasUpgrade(int item, int level) {
    const BaseItemModel* const upgrade = DataContral::EvolveSystem().GetItemModel(item);
    return upgrade && upgrade->LV() >= level;
}

bool IsFinished(int task) { return DataContral::Task().HasMainTaskFinished(task); }
BaseTutorial::Condition Finished(int task) { return [task] { return IsFinished(task); }; }

// ---- steps that come again and again

Step Click(int id, bool isForced, float handRotation, BaseTutorial::Target target, BaseTutorial::Condition condition) {
    return std::make_unique<ClickTutorial>(id, isForced, handRotation, std::move(target), std::move(condition));
}

Step Condition(int id, BaseTutorial::Condition condition) { return std::make_unique<TutorialCondition>(id, std::move(condition)); }
Step Opening(int id) { return std::make_unique<OpeningTutorial>(id); }

// Its condition is the same as that of Camera for the same task, so in group 2 the conditions of
// steps 103 and 104 turn true together.
Step Reward(int id, int task, bool isForced) {
    return Click(id, isForced, FromBelow, [task] { return NodeOf(UIRoot::MainPanel->GetMainTaskRewardButton(task)); },
        [task] { return DataContral::Task().HasMainTaskReward(task); });
}

// Where a task is done. Nobody is there yet: it waits, and says so once.
Step Camera(int id, int task) {
    const auto find = [id, task, isMissed = false]() mutable -> Node* {
        try {
            return &FreeControl::Inst()->GetTaskFocusTarget(*DataContral::Task().GetDataById(task));
        } catch (const InvalidOperation& reason) {
            // exchange hands back the old flag and sets it: false on the first failure, which
            // logs, true on the later ones, which return null silently.
            if (!std::exchange(isMissed, true)) Log::Warning("教程镜头等待目标：" + std::to_string(id) + "，" + reason.what());
            return nullptr;
        }
    };
    return std::make_unique<CamMoveTutorial>(id, find, [task] { return DataContral::Task().HasMainTaskReward(task); });
}

// Who has a blade needs no lesson about the first one.
Step TakeWeapon(int id) {
    // Ends as soon as the list holds a weapon, whichever way it came, and not when the pickup is
    // gone.
    return std::make_unique<ShowArrowTutorial>(id, []() -> Node* {
        TutorialWeaponObject* const weapon = FreeControl::Inst()->TutorialWeapon();
        return weapon ? &weapon->GetNode() : nullptr;
    }, [] { return !DataContral::Weapon().ItemList().empty(); });
}

// An upgrade that a task asks for. The way back is shown only where it is needed: closeID 0 leaves it out.
TutorialGroup UpgradeGroup(int id, int entryID, int upgradeID, int task, int closeID = 0) {
    // The task's row must exist. CustomValue is read as the item and TargetValue as the level, so
    // a change in the task table changes the lesson with it.
    const TaskData& row = *DataContral::Task().GetDataById(task);
    const int item = row.CustomValue;
    // Copies both numbers, so the conditions don't depend on the row later.
    const auto isDone = [item, level = row.TargetValue] { return HasUpgrade(item, level); };
    // When the level is already there, both targets are null and both conditions true, so the two
    // clicks have nothing left to ask for.
    TutorialGroup group = Group(id,
        Click(entryID, Hint, FromAbove, [isDone, item] { return isDone() ? nullptr : UpgradeDoor(item); },
            [isDone] { return isDone() || IsOpen<UpGradePanel>(); }),
        Click(upgradeID, Hint, FromBelow, [isDone, item] { return isDone() ? nullptr : UpgradeButton(item); }, isDone));
    if (closeID) group.Steps.push_back(Click(closeID, Hint, FromAbove, UpgradeExit, [] { return !IsOpen<UpGradePanel>(); }));
    return group;
}

// A weapon of one kind that is to come into one seat. When there is none left, merged away or sitting elsewhere, there is nothing to teach.
class Equipping {
public:
    Equipping(int seat, int weapon) : seat(seat), weapon(weapon) {}

    // The seat is asked before Choose, and the order matters: Choose passes over equipped weapons,
    // so it would drop the one just seated. Say 5 and 8 are free weapons of the kind: Choose picks
    // 5, and once 5 is in the seat the first half is true, Choose isn't run and chosen stays 5.
    // With 8 seated instead, 5 is still free, so the lesson goes on. Before a choice is made, a
    // seated weapon of the kind is enough.
    bool IsDone() {
        const WeaponItemModel* const seated = DataContral::Weapon().GetCurrentWeapon(seat);
        return (seated && seated->DataID() == weapon && (chosen < 0 || seated->ID() == chosen)) || !Choose();
    }
    // The same one as long as it is free.
    bool Choose() {
        // The earlier choice wins if it is still free, otherwise the first free weapon of the
        // kind. With 5 merged away and 8 free, chosen goes from 5 to 8; with nothing free it falls
        // back to -1 and IsDone ends the lesson.
        const WeaponModel& model = DataContral::Weapon();
        int first = -1;
        for (const auto& each : model.ItemList()) {
            if (each->DataID() != weapon || model.IsWeaponEquip(each->ID())) continue;
            if (each->ID() == chosen) return true;
            if (first < 0) first = each->ID();
        }
        chosen = first;
        return chosen >= 0;
    }
    // A seat that isn't open yet would lead him nowhere.
    Node* Door() const { return seat < DataContral::Weapon().UnlockFightIndex() ? WeaponDoor() : nullptr; }
    // Info about another weapon doesn't count, even one of the same kind: the ID has to match
    // chosen.
    bool IsInfoOpen() const {
        const WeaponInfoPanel* const info = UIRoot::Get<WeaponInfoPanel>();
        return info && info->Weapon() && info->Weapon()->ID() == chosen;
    }
    bool IsSelecting() const {
        const WeaponPanel* const open = UIRoot::Get<WeaponPanel>();
        return open && open->Equip->SelectedWeapon() && open->Equip->SelectedWeapon()->ID() == chosen;
    }
    // Reads chosen without renewing it; that happens in the conditions, through IsDone.
    Node* Cell() const {
        const WeaponPanel* const open = UIRoot::Get<WeaponPanel>();
        return open ? NodeOf(open->Equip->GetWeaponButton(chosen)) : nullptr;
    }
    Node* EquipButton() const { return IsInfoOpen() ? NodeOf(UIRoot::Get<WeaponInfoPanel>()->EquipBtn) : nullptr; }
    Node* Seat() const { return IsSelecting() ? NodeOf(UIRoot::Get<WeaponPanel>()->Equip->GetSeatButton(seat)) : nullptr; }

private:
    const int seat, weapon;
    int chosen = -1;
};

// The info panel goes first, then the weapon panel; as the step waits for both to close, the hand
// moves from one button to the other.
Node* WeaponExit() {
    if (const WeaponInfoPanel* const info = UIRoot::Get<WeaponInfoPanel>()) return NodeOf(info->CloseBtn);
    const WeaponPanel* const open = UIRoot::Get<WeaponPanel>();
    return open ? NodeOf(open->ExitBtn) : nullptr;
}

// Takes five ids in a row: firstID 121 uses 121 to 125, so those must be free. The clicks share
// one Equipping, so the weapon chosen in one step is the one that the next steps look for, and the
// shared_ptr keeps it alive for the lambdas after this function has returned. Where IsDone is
// combined with a look at the panels it stands first, because it renews chosen before they are
// compared with it.
TutorialGroup EquipmentGroup(int id, int firstID, int seat, int weapon) {
    const auto lesson = std::make_shared<Equipping>(seat, weapon);
    return Group(id,
        Click(firstID, Forced, FromAbove, [lesson] { return lesson->Door(); },
            [lesson] { return lesson->IsDone() || IsOpen<WeaponPanel>(); }),
        Click(firstID + 1, Forced, FromBelow, [lesson] { return lesson->Cell(); },
            [lesson] { return lesson->IsDone() || lesson->IsInfoOpen() || lesson->IsSelecting(); }),
        Click(firstID + 2, Forced, FromBelow, [lesson] { return lesson->EquipButton(); },
            [lesson] { return lesson->IsDone() || lesson->IsSelecting(); }),
        Click(firstID + 3, Forced, FromBelow, [lesson] { return lesson->Seat(); }, [lesson] { return lesson->IsDone(); }),
        Click(firstID + 4, Forced, FromAbove, WeaponExit, [] { return !IsOpen<WeaponPanel>() && !IsOpen<WeaponInfoPanel>(); }));
}

// ---- the forge

WeaponForgeModel& Forge() { return *DataContral::Weapon().Forge; }

bool IsForging() {
    const WeaponForgePanel* const open = UIRoot::Get<WeaponForgePanel>();
    return UIRoot::MainPanel->IsForgeAnimationPlaying() || (open && open->IsForgeAnimationPlaying());
}

Node* ForgeRankButton() {
    const ForgeUpgradePanel* const open = UIRoot::Get<ForgeUpgradePanel>();
    return open ? NodeOf(open->GetUpgradeButton()) : nullptr;
}

Node* ForgeRankExit() {
    const ForgeUpgradePanel* const open = UIRoot::Get<ForgeUpgradePanel>();
    return open ? NodeOf(open->ExitBtn) : nullptr;
}

// While the hammer falls there is something to look at, and nothing to press.
Node* ForgeButton() { return IsForging() ? nullptr : NodeOf(UIRoot::MainPanel->ForgeBuyBtn); }

// Forged until it is full, then raised.
Node* ForgeDoor() {
    // With 3 of 5 in the bar the hand goes to the forge button; at 5 of 5 it goes to the full
    // button, but only when the upgrade is possible and no animation runs.
    if (Forge().ForgeExp() < Forge().MaxForgeExp()) return ForgeButton();
    return Forge().CanUpgrade() && !IsForging() ? NodeOf(UIRoot::MainPanel->ForgeFullBtn) : nullptr;
}

// ---- the first draw

Node* ShopDoor() { return DataContral::Shop().WeaponBoxes().front()->CanDrawSingle() ? NodeOf(UIRoot::MainPanel->ShopBtn) : nullptr; }

// Points to one fixed box, whereas ShopDoor asks the first of the weapon boxes whether a single
// draw is possible; the two belong together.
Node* DrawButton() {
    const ShopPanel* const open = UIRoot::Get<ShopPanel>();
    return open ? NodeOf(open->GetBoxBuyButton(ShopBoxType::Weapon, Const::SilverWeaponBoxID)) : nullptr;
}

Node* Casket() {
    const ShopExtractCardsPanel* const drawn = UIRoot::Get<ShopExtractCardsPanel>();
    return drawn ? NodeOf(drawn->StartBtn) : nullptr;
}

// Also when the draw was seen before the game was closed.
bool IsCasketOpen() {
    const ShopExtractCardsPanel* const drawn = UIRoot::Get<ShopExtractCardsPanel>();
    return !drawn || drawn->HasStartedChestOpen();
}

Node* ShopExit() {
    if (const ShopExtractCardsPanel* const drawn = UIRoot::Get<ShopExtractCardsPanel>()) return NodeOf(drawn->BackBtn);
    const ShopPanel* const open = UIRoot::Get<ShopPanel>();
    return open ? NodeOf(open->ExitBtn) : nullptr;
}

// ---- merging

Node* MergeTab() {
    const WeaponPanel* const open = UIRoot::Get<WeaponPanel>();
    return open ? NodeOf(open->MergeTge) : nullptr;
}

// Null while the weapon panel is closed or its merge page inactive, so it serves as the test for
// an open page too.
MergeRoot* MergePage() {
    const WeaponPanel* const open = UIRoot::Get<WeaponPanel>();
    return open && open->MergeRootTra->IsActive() ? open->Merge.Get() : nullptr;
}

// Also when the weapons were merged in another way.
bool HasMerged() { return (MergePage() && MergePage()->LastMergeResult) || !DataContral::Weapon().HasQuickMergeWeapons(); }

// count is a total, not one more piece: the calls below wait for 1, 2 and 3 selected, so whoever
// picks two at once meets the first two conditions together.
Step ChooseMaterial(int id, int count) {
    return Click(id, Forced, FromBelow, [] { return MergePage() ? NodeOf(MergePage()->GetNextMaterialButton()) : nullptr; },
        [count] { return HasMerged() || (MergePage() && MergePage()->SelectedMaterialCount() >= count); });
}
}

std::vector<TutorialGroup> CreateMainlineGroups() {
    std::vector<TutorialGroup> groups;
    const auto add = [&](int id, auto... steps) { groups.push_back(Group(id, std::move(steps)...)); };

    // a blade, a fight, a home
    add(1, TakeWeapon(101), Condition(10101, [] { return !FreeControl::Inst()->IsPlayingWeaponGet(); }), Reward(102, 1, Forced));
    add(2, Camera(103, 2), Reward(104, 2, Forced));
    add(3, Camera(105, 3), Reward(106, 3, Hint));

    // coins make stronger
    add(4, Opening(10001),
        Click(107, Forced, FromAbove, [] { return UpgradeDoor(Attack); }, [] { return HasUpgrade(Attack, 1) || IsOpen<UpGradePanel>(); }),
        Click(108, Forced, FromBelow, [] { return UpgradeButton(Attack); }, [] { return HasUpgrade(Attack, 1); }),
        Click(109, Forced, FromAbove, UpgradeExit, [] { return !IsOpen<UpGradePanel>(); }));
    add(5, Reward(110, 4, Forced));
    add(6, Camera(111, 5), Reward(112, 5, Hint));
    add(7, Click(113, Hint, FromAbove, [] { return UpgradeDoor(Health); }, [] { return HasUpgrade(Health, 1) || IsOpen<UpGradePanel>(); }),
        Click(114, Hint, FromBelow, [] { return UpgradeButton(Health); }, [] { return HasUpgrade(Health, 1); }));
    add(8, Reward(115, 6, Hint));
    add(9, Camera(116, 7), Reward(117, 7, Forced));
    add(10, Camera(118, 8), Reward(119, 8, Hint));

    // the forge, and what comes out of it
    add(11, Opening(10002),
        Click(120, Forced, FromAbove, [] { return IsFinished(9) ? nullptr : ForgeButton(); },
            [] { return IsFinished(9) && !IsForging(); }));
    groups.push_back(EquipmentGroup(12, 121, 0, 301));
    // EquipmentGroup builds its clicks only, so the opening is put before them afterwards; this
    // has to happen while the group is still the last one.
    groups.back().Steps.insert(groups.back().Steps.begin(), Opening(10003));
    add(13, Reward(126, 9, Forced));
    // When task 10 is already finished, the conditions of 127 and 128 hold at once, and that of
    // 12801 holds as long as its panel is closed.
    add(14, Click(127, Forced, FromAbove, ForgeDoor, [] { return IsFinished(10) || IsOpen<ForgeUpgradePanel>(); }),
        Click(128, Forced, FromBelow, ForgeRankButton, Finished(10)),
        Click(12801, Forced, FromAbove, ForgeRankExit, [] { return !IsOpen<ForgeUpgradePanel>(); }));
    add(15, Reward(129, 10, Hint));

    // on his own, with a hand beside the next thing
    groups.push_back(UpgradeGroup(16, 130, 131, 11));
    add(17, Reward(132, 11, Hint));
    groups.push_back(UpgradeGroup(18, 133, 134, 12));
    add(19, Reward(135, 12, Hint));
    add(20, Camera(136, 13), Reward(137, 13, Hint));
    groups.push_back(UpgradeGroup(21, 138, 139, 14, 140));
    add(22, Reward(141, 14, Hint));

    // the first box
    add(23, Opening(10004), Click(142, Forced, FromAbove, ShopDoor, [] { return IsFinished(15) || IsOpen<ShopPanel>(); }),
        Click(143, Forced, FromBelow, DrawButton, Finished(15)),
        Click(14301, Forced, FromBelow, Casket, IsCasketOpen),
        Click(144, Forced, FromAbove, ShopExit, [] { return !IsOpen<ShopPanel>() && !IsOpen<ShopExtractCardsPanel>(); }));
    add(24, Reward(145, 15, Forced));
    groups.push_back(EquipmentGroup(25, 146, 0, 102));
    add(26, Reward(151, 16, Hint));

    // a second weapon beside him
    groups.push_back(UpgradeGroup(27, 152, 153, 17, 154));
    add(28, Reward(155, 17, Hint));
    // The reward has the id 164, since 157 to 163 are taken by the groups after it.
    add(29, Camera(156, 18), Reward(164, 18, Hint));
    // One step for the whole task: the target goes away while the animation runs and comes back
    // until task 19 is finished.
    add(30, Click(157, Hint, FromAbove, ForgeButton, Finished(19)));
    add(32, Reward(158, 19, Forced));
    // Seats count from 0, so this is the second one, and Door shows nothing until UnlockFightIndex
    // is at least 2.
    groups.push_back(EquipmentGroup(33, 159, 1, 302));
    return groups;
}

// Group ids start at 1 again, so they are unique only within one list. HasMerged is part of the
// end condition of all six steps, so once a merge is done or nothing is left to merge, the whole
// group can run through.
std::vector<TutorialGroup> CreateMergeGroups() {
    std::vector<TutorialGroup> groups;
    groups.push_back(Group(1,
        Click(201, Forced, FromAbove, WeaponDoor, [] { return HasMerged() || IsOpen<WeaponPanel>(); }),
        Click(202, Forced, FromAbove, MergeTab, [] { return HasMerged() || MergePage(); }),
        ChooseMaterial(203, 1), ChooseMaterial(204, 2), ChooseMaterial(205, 3),
        Click(206, Forced, FromBelow, [] { return MergePage() ? NodeOf(MergePage()->MergeNowBtn) : nullptr; }, HasMerged)));
    return groups;
}

// The second step is over when the page itself is active, not when the toggle is pressed; with the
// panel closed In gives null and the condition stays false.
std::vector<TutorialGroup> CreateAdvancedGroups() {
    std::vector<TutorialGroup> groups;
    groups.push_back(Group(1,
        Click(301, Forced, FromAbove, HeroDoor, [] { return IsOpen<UpGradePanel>(); }),
        Click(302, Forced, FromAbove, [] { return In<UpGradePanel>("Root/Bottom/RootToggleList/Advanced"); }, [] {
            const Node* const page = In<UpGradePanel>("Root/AdvancedUpgradeRoot");
            return page && page->IsActive();
        })));
    return groups;
}
