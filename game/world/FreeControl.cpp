/*
 * Brings up the main scene and ties its parts together. OnCreate readies the map and gathers what
 * the scene holds; OnStart then starts areas, actors, checks and tutorials in a fixed order and
 * finally reports the scene as loaded. If the map isn't ready, both the search and the start are
 * left out. The remaining methods hand calls on to the portal home and to the preview stages, and
 * without stages they return null or do nothing.
 */
#include "game/world/FreeControl.h"

#include "engine/object/Scene.h"
#include "engine/physics/Physics.h"
#include "engine/ui/Controls.h"
#include "game/actors/FollowerSeats.h"
#include "game/actors/MainPlayer.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/GameSupport.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/loading/SceneControl.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/EnemyVisibilityManager.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TaskModel.h"
#include "game/goals/TutorialManager.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/FeatureEntry.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeCameraControl.h"
#include "game/world/PreviewStages.h"
#include "game/world/pickups/SceneBoxRefreshPoint.h"
#include "game/world/pickups/TutorialWeaponObject.h"
#include "game/world/scenery/BaseHouse.h"
#include "game/world/village/ADBoxVisits.h"
#include "game/world/village/BackHomePortal.h"
#include "game/world/village/BaseMachine.h"
#include "game/world/village/HomeArea.h"
#include "game/world/village/SuppressAltar.h"
#include "game/world/village/TaskNPC.h"
#include "game/world/village/Unlock.h"

COMPONENT_TYPE(FreeControl)

template <class T>
static std::vector<Ref<T>> RefsTo(const std::vector<T*>& found) { return {found.begin(), found.end()}; }

// ---- what the scene holds

void FreeControl::OnCreate() {
    inst = this;
    isMainMapReady = InitializeMainMap();
    if (isMainMapReady) FindSceneObjects();
}

std::vector<AIMap*> FreeControl::ActiveAIMaps() const {
    std::vector<AIMap*> maps = GetNode().GetAllInChildren<AIMap>();
    // Dropping a map moves those behind it up: with the second of three switched off, the third
    // gets index 1 and, in OnStart, the area model at 1.
    std::erase_if(maps, [](const AIMap* map) { return !map->GetNode().IsActiveSelf(); });
    return maps;
}

void FreeControl::FindSceneObjects() {
    Node& node = GetNode();
    // Houses are gathered from all roots of the scene, not just from below this node.
    for (const auto& root : Scenes::Current().roots)
        for (BaseHouse* house : root->GetAllInChildren<BaseHouse>()) houses.emplace_back(house);
    AIMaps = RefsTo(ActiveAIMaps());
    // Needed before the next line, which hands the player to the portal.
    Player = node.Get("MainPlayer").Get<MainPlayer>();
    node.Get("BackHome").Need<BackHomePortal>().Init(*Player);
    Joystick = Scenes::Find<::Joystick>();
    UnlockList = RefsTo(node.Get("List").GetAllInChildren<Unlock>());
    // The path has to match the names in the scene letter for letter, odd spelling included.
    Home = node.Get("List/Unlcok_HomeArea/Unlock/HomeArea").Get<HomeArea>();
    const Node* const altar = node.Find("Build_SuppressAltar");
    suppressAltar = altar ? altar->Get<SuppressAltar>() : nullptr;
    // OnStart uses the altar without a test, so a scene that lacks it is stopped here.
    if (!suppressAltar) throw InvalidOperation("FreeControl 下的 Build_SuppressAltar 未配置 SuppressAltar 组件。");
}

// ---- the start, in this order: each step may rely on those before it

void FreeControl::OnStart() {
    if (!isMainMapReady) return;
    WorldModel& world = DataContral::CurrentWorld();
    PlayerModel& player = *DataContral::Player;

    if (UIRoot::Inst()) RegisterShowOutlineViews(*UIRoot::Inst()->Root());   // of panels that are open already
    FeatureEntry::InitializeIn(GetNode());
    ChackPlayerPos();
    // The pads come before InitializeTowerRuins, which looks for the tower's pad among them.
    for (const Ref<Unlock>& pad : UnlockList) pad->Init();
    InitializeTowerRuins();
    if (UIRoot::Inst()) UIRoot::Add<MainPanel>();
    Player->Init();
    Player->Back();
    AudioControl::ShowMusic("BGM");

    // A map finds its model by its place in the list, so both must be in the same order; at()
    // throws when there are more maps than models.
    for (size_t i = 0; i < AIMaps.size(); i++) AIMaps[i]->Init(*world.AreaModels.at(i));
    InitializePendingEnemies();
    BuildEnemyDictionary();
    player.Task->RefreshEnemyArrowState();
    for (TaskNPC* each : GetNode().GetAllInChildren<TaskNPC>()) each->Init();
    for (BaseMachine* each : GetNode().GetAllInChildren<BaseMachine>()) each->Init();
    for (SceneBoxRefreshPoint* each : GetNode().GetAllInChildren<SceneBoxRefreshPoint>()) each->Init();

    EvtDispatcher::AddListener(Events::OnAreaBossFirstDefeated, Bind<&FreeControl::OnAreaBossFirstDefeated>(this));
    EvtDispatcher::AddListener(Events::OnNewAreaUnlock, Bind<&FreeControl::OnNewAreaUnlock>(this));
    // Nothing is prepared from here while the player is still in the first area, index 0.
    if (world.CurrentAreaIndex() > 0) AssetPackageManager::Inst->BeginPrepareAllEnemies();
    // Seats that already sit on the node are used again, so there is one set of them.
    GetNode().GetOrAdd<FollowerSeats>().Init(*Player);
    ADBoxVisits::Inst()->Begin();

    BuildBossList();
    suppressAltar->RefreshState(world.DefeatedAreaBossIndices());
    // Both checks run on the shared update until OnDestroy removes them with the same bindings.
    GameSupport::AddListener_FreeUpdate(Bind<&FreeControl::CheckPendingEnemies>(this));
    GameSupport::AddListener_FreeUpdate(Bind<&FreeControl::CheckBossFirstEncounter>(this));
    EnemyVisibilityManager::RefreshAllNow();
    StartRoutine(TrackPlayerArea());
    // Must precede the mainline tutorial, which aims at this weapon; without exactly one in the
    // scene the start ends here with an exception.
    InitializeTutorialWeapon();
    if (UIRoot::Inst()) TutorialManager::InitializeAndStartMainline();
    player.Features->RefreshConditions();
    StartRoutine(PresentTowerBuilding());
    StartOpeningPresentation();
    QueueUnrewardedLevels();
    OnPlayerExpUP();                                     // what he had learnt before the game was closed

    // Taken out before it is called, so that it runs for one start only, and may itself leave a
    // callback for the next.
    if (const auto started = std::exchange(SceneControl::SceneStartCB, {})) started();
    // Comes last, so that the load counts as complete only when every step above has gone through.
    SceneControl::CompleteMainSceneLoad();
}

void FreeControl::ChackPlayerPos() {
    PlayerPosType& place = DataContral::CurrentWorld().TempPlayerInfo.PlayerPos;
    // Reading the place also resets it, so a start at the bank or the boss holds once; the next
    // one is at the birth point unless a place is set again.
    switch (std::exchange(place, PlayerPosType::InitPos)) {
    case PlayerPosType::BankPos: return Player->TeleportTo(GetNode().Get("Points/BankPos").Position());
    case PlayerPosType::BossPos: return Player->TeleportTo(GetNode().Get("Points/BossPos").Position());
    case PlayerPosType::InitPos: return Player->TeleportTo(Player->BirthPoint());
    }
}

void FreeControl::InitializeTowerRuins() const {
    // Called only for its check: it throws when no pad builds the tower.
    TowerPad();
    // The ruin belongs to the main map, which is why this can't run before InitializeMainMap has
    // set the root.
    if (!mainMapRoot->Find("Zone_01_Prop/Build_Tower_0")) throw InvalidOperation("主地图缺少封魔塔占位废墟 Zone_01_Prop/Build_Tower_0。");
}

Unlock& FreeControl::TowerPad() const {
    // The first pad of this type wins; a second one would never be returned.
    for (const Ref<Unlock>& pad : UnlockList) if (pad->BuildType == UnlockBuildType::Tower) return *pad;
    throw InvalidOperation("封魔塔建筑缺失。");
}

void FreeControl::InitializeTutorialWeapon() {
    std::vector<TutorialWeaponObject*> found;
    for (const auto& root : Scenes::Current().roots)
        for (auto* each : root->GetAllInChildren<TutorialWeaponObject>()) found.push_back(each);
    // None and several are both errors, since the tutorial needs one definite aim.
    if (found.size() > 1) throw InvalidOperation("主场景存在多把教程武器，无法确定101目标。");
    if (found.empty()) throw InvalidOperation("主场景缺少 TutorialWeaponObject，无法启动101引导。");
    tutorialWeapon = found.front();
    const auto& lessons = DataContral::PlayerData().CompletedTutorialGroups;
    // Either sign is enough: a weapon owned, or lesson "1:1" completed. So the weapon doesn't lie
    // there again once the lesson is done, even if the list is empty.
    const bool wasTaken = !DataContral::Weapon().ItemList().empty() || std::ranges::find(lessons, "1:1") != lessons.end();
    tutorialWeapon->GetNode().SetActive(!wasTaken);
}

// ---- the end. Routines give back by themselves what they had changed.

void FreeControl::OnDestroy() {
    // Without this the update would go on calling an object that is gone. OnStart may have
    // returned before adding the checks, so nothing here relies on their being there.
    GameSupport::RemoveListener_FreeUpdate(Bind<&FreeControl::CheckPendingEnemies>(this));
    GameSupport::RemoveListener_FreeUpdate(Bind<&FreeControl::CheckBossFirstEncounter>(this));
    // A newer FreeControl may have put itself here already, and its entry must stay.
    if (inst == this) inst = nullptr;
}

// ---- the portal home

bool FreeControl::IsTooCloseToBackHome() const { return BackHomePortal::Inst()->IsTooCloseToBackHome(); }
bool FreeControl::IsBackHomeADPending() const { return BackHomePortal::Inst()->IsBackHomeADPending(); }

bool FreeControl::TryUseBackHome(bool useAD, Callback<bool> completed) {
    // The callback is moved on, so answering it is up to the portal alone.
    return BackHomePortal::Inst()->TryUseBackHome(useAD, std::move(completed));
}

// ---- the stages of the screens

static PreviewStages* Stages() { return PreviewStages::Inst(); }

Node* FreeControl::ShowScene(const std::vector<std::string>& keys) { return Stages() ? Stages()->ShowScene(keys) : nullptr; }
Node* FreeControl::ShowScene(std::initializer_list<int> indices) { return Stages() ? Stages()->ShowScene(indices) : nullptr; }
// Only looks the stage up; ShowScene is the one that asks for it to be shown.
Node* FreeControl::GetScene(std::string_view key) { return Stages() ? Stages()->GetNode().Find(key) : nullptr; }

Node* FreeControl::GetScene(int index) {
    // Outside the children the answer is null: with 4 stages, both -1 and 4 give it.
    const bool isThere = Stages() && index >= 0 && index < Stages()->GetNode().ChildCount();
    return isThere ? &Stages()->GetNode().Child(index) : nullptr;
}

void FreeControl::HideScene() { if (Stages()) Stages()->HideScene(); }
// OnStart calls this once for the whole interface, to reach panels opened before the scene was
// ready.
void FreeControl::RegisterShowOutlineViews(Node& uiRoot) { if (Stages()) Stages()->RegisterShowOutlineViews(uiRoot); }
void FreeControl::RequestShowOutlineRefresh() { if (Stages()) Stages()->RequestShowOutlineRefresh(); }
