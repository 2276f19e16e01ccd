// The tasks of the HUD, and the buttons that open its screens.
#include "engine/object/Template.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Layout.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/models/GameModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/GameInfo.h"
#include "game/core/tables/WorldRows.h"
#include "game/goals/BaseTask.h"
#include "game/goals/DayTaskModel.h"
#include "game/goals/TaskModel.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/NoticePanel.h"
#include "game/screens/goals/SignPanel.h"
#include "game/screens/hud/ForgeBlock.h"
#include "game/screens/hud/MainPanel.h"
#include "game/screens/hud/MainTaskTip.h"
#include "game/ui/CurrencyFlyEffect.h"
#include "game/ui/FeatureEntry.h"
#include "game/ui/TipPanel.h"
#include "game/ui/UIRoot.h"

using EngineExtension::SetActiveBetter;

// ---- tasks. Below the list: the template, the entries, and the button that folds them.

void MainPanel::InitTask() {
    TaskList = GetNode().Get("Root/Top/TaskList");
    TaskList->Child(0).SetActive(false);
    At<Button>("Root/Top/TaskList/TaskChange").onClick.Add(Bind<&MainPanel::TaskChangeBtnCB>(this));
    TaskModel& model = DataContral::Task();
    if (!model.IsTaskAllFinish()) for (const auto& task : model.Tasks()) CreatTaskItem(task);
    for (const auto& [group, task] : model.GroupTasks()) if (task) CreatTaskItem(task);
    RefreshTaskNum();
    EvtDispatcher::AddListener(Events::OnTaskCreat, Bind<&MainPanel::OnTaskCreat>(this));
    model.RewardPaid.Add(Bind<&MainPanel::OnTaskRewardPaid>(this));
}

void MainPanel::CreatTaskItem(const std::shared_ptr<BaseTask>& task) {
    Node& entry = Instantiate(TaskList->Child(0), TaskList.Get());
    entry.name = fmt::format("Task {0}", task->ID());
    entry.SetActive(true);
    entry.SetSiblingIndex(task->GroupID() == 1 ? 1 : TaskList->ChildCount() - 2);            // the main line never folds away
    entry.Need<MainTaskTip>().Init(task);
    RefreshTaskNum();
}

void MainPanel::OnTaskCreat(const EvtArgs& args) {
    const int group = args.Get<int>(0);
    const TaskModel& model = DataContral::Task();
    CreatTaskItem(group == 1 ? model.Tasks().back() : model.GroupTasks().at(group));
}

// The model has paid: what is left is to show it.
void MainPanel::OnTaskRewardPaid(const TaskData& task, Vec3 startUIPos) {
    ShowCurrency(task.RewardType, startUIPos);
    if (task.EXPReward <= 0) return;
    ShowExp();
    PlayExp(startUIPos);
}

void MainPanel::RefreshTaskNum() {
    const bool canFold = TaskList->ChildCount() > 4;
    TaskList->Get("TaskChange").SetActive(canFold);
    if (!canFold) IsTaskUp = true;
    RefreshTaskItemState();
}

void MainPanel::RefreshTaskItemState() {
    for (int i = 1; i < TaskList->ChildCount() - 1; i++) EngineExtension::SetScaleY(TaskList->Child(i), i > 2 && IsTaskUp ? 0 : 1);
    Node& change = TaskList->Get("TaskChange");
    change.Child(0).SetActive(!IsTaskUp);
    change.Child(1).SetActive(IsTaskUp);
    Layout::RebuildNow(*TaskList);
}

void MainPanel::TaskChangeBtnCB() {
    IsTaskUp = !IsTaskUp;
    RefreshTaskItemState();
}

Button* MainPanel::GetMainTaskRewardButton(int taskId) const {
    for (int i = 1; i < TaskList->ChildCount() - 1; i++) {
        const MainTaskTip* const entry = TaskList->Child(i).Get<MainTaskTip>();
        if (entry && entry->Task() && entry->Task()->GroupID() == 1 && entry->Task()->ID() == taskId) return &entry->TaskFinishBtn();
    }
    return nullptr;
}

// ---- buttons

namespace {
struct Entrance { const char* button; FeatureId feature; const char* panel; };
constexpr Entrance Entrances[]{
    {"Root/Middle/BottomBtns/Shop", FeatureId::Shop, "ShopPanel"},
    {"Root/Middle/BottomBtns/Challenge", FeatureId::Challenge, "DungeonPanel"},
    {"Root/Middle/BottomBtns/Player", FeatureId::Upgrade, "UpGradePanel"},
    {"Root/Middle/BottomBtns/Equip", FeatureId::Equipment, "WeaponPanel"},
    {"Root/Middle/OtherBtns/Buff", FeatureId::Blessing, "BuffPanel"},
    {"Root/Middle/OtherBtns/Collection", FeatureId::Collection, "EnemyCollectionPanel"},
    {"Root/Middle/OtherBtns/BattlePass", FeatureId::BattlePass, "BattlePassPanel"},
    {"Root/Middle/OtherBtns/BackHome", FeatureId::BackHome, "BackHomePanel"},
    {"Root/Middle/OtherBtns/AutoAttack", FeatureId::AutoAttack, "AutoAttackPanel"},
    {"Root/Middle/BottomBtns/Forge/ForgeFull", FeatureId::Forge, "ForgeUpgradePanel"},
};
}

void MainPanel::InitButtons() {
    ShopBtn = At<Button>("Root/Middle/BottomBtns/Shop");
    PlayerBtn = At<Button>("Root/Middle/BottomBtns/Player");
    EquipBtn = At<Button>("Root/Middle/BottomBtns/Equip");
    ForgeBuyBtn = At<Button>("Root/Middle/BottomBtns/Forge/ForgeBuy");
    ForgeFullBtn = At<Button>("Root/Middle/BottomBtns/Forge/ForgeFull");
    for (const Entrance& each : Entrances) {
        At<Button>(each.button).onClick.Add({this, [this, &each] {
            if (!FeatureEntry::TryEnter(GetNode(), each.feature)) return;
            UIRoot::Add(each.panel);
            if (each.feature == FeatureId::Equipment) {
                DataContral::Weapon().AcknowledgeNewWeaponSlotTip();
                RefreshNewWeaponSlotTip();
            }
        }});
    }
    At<Button>("Root/Middle/OtherBtns/DayTask").onClick.Add(Bind<&MainPanel::OpenDayTaskPanel>(this));
    RefreshDayTaskEntry();
    EvtDispatcher::AddListener(Events::OnRefreshDayTaskUI, Bind<&MainPanel::RefreshDayTaskEntry>(this));
    At<Button>("Root/Top/Setting").onClick.Add({this, [] { UIRoot::Add("SettingPanel"); }});
    At<Button>("Root/Top/Notice").onClick.Add(Bind<&MainPanel::NoticeBtnCB>(this));
    RefreshNotice();
    RefreshNewWeaponSlotTip();
    EvtDispatcher::AddListener(Events::OnWeaponUnlockChange, Bind<&MainPanel::RefreshNewWeaponSlotTip>(this));
}

// Nobody is told about it before it is there.
void MainPanel::RefreshDayTaskEntry() {
    const bool isOpen = DataContral::CurrentWorld().DayTask->IsUnlocked();
    SetActiveBetter(GetNode().Find("Root/Middle/OtherBtns/DayTask"), isOpen);
}

void MainPanel::OpenDayTaskPanel() {
    if (DataContral::CurrentWorld().DayTask->IsUnlocked()) UIRoot::Add("DayTaskPanel");
    else UIRoot::Add<TipPanel>().ShowNormalTip("击败白骨妖并完成镜头演出后开放");
}

void MainPanel::RefreshSign() {
    GameModel& game = *DataContral::Game;
    int& day = game.Info().SignDay;
    if (day > 0 && (!game.IsNewDay() || game.HasSign || day > 2)) return;
    game.HasSign = true;
    day = std::max(day, 0) + 1;
    UIRoot::Add<SignPanel>().Init(day);
}

void MainPanel::RefreshForge() { At<ForgeBlock>("Root/Middle/BottomBtns/Forge").Refresh(); }

bool MainPanel::IsForgeAnimationPlaying() const { return At<ForgeBlock>("Root/Middle/BottomBtns/Forge").IsForgeAnimationPlaying(); }

void MainPanel::NoticeBtnCB() {
    UIRoot::Add<NoticePanel>();
    RefreshNotice();
}

void MainPanel::RefreshNotice() {
    GetNode().Get("Root/Top/Notice").SetActive(DataContral::Config().HasNotice());
    GetNode().Get("Root/Top/Notice/RedPoint").SetActive(DataContral::Game->HasUnreadNotice());
}

void MainPanel::RefreshNewWeaponSlotTip() {
    SetActiveBetter(GetNode().Find("Root/Middle/BottomBtns/Equip/NewWeaponSlot"), DataContral::Weapon().HasNewWeaponSlotTip());
}
