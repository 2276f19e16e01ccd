/*
 * Builds a window of at most four storeys or boxes around the chosen one and slides the whole list
 * to bring it into view. InitializePreviewWindow must succeed first: it reads the nodes and makes
 * the slots. BeginPreviewWindow then starts a routine that loads the foes, fills the slots, moves
 * the list and, once there, makes the target the current node. A failure in the routine leaves the
 * current node as it was, and Finish tells the listeners in either case. ClearPreviewWindow stops
 * all this and puts the stage back.
 */
#include "game/screens/tower/TowerFloorPreview.h"

#include "engine/animation/Animation.h"
#include "engine/object/Template.h"
#include "engine/render/Renderer.h"
#include "engine/time/Time.h"
#include "engine/time/Tween.h"
#include "game/core/DataContral.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/EnemyAnimController.h"
#include "game/tower/TowerConfigValidator.h"
#include "game/tower/TowerModel.h"
#include "game/ui/TipPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"

#include <set>

COMPONENT_TYPE(TowerFloorPreview)

namespace {
constexpr float PreviewFloorSpacing = 1.8f;              // metres
constexpr double PreparationTimeout = 300;               // seconds
constexpr std::array PreviewEnemySeats{4, 1, 2, 3};      // who stands at the places "1" to "4"
const Curve Smooth{{{0, 0, 0, 0}, {1, 1, 0, 0}}};

bool PreviewError(const std::string& message) {
    Log::Error("封魔塔入口展示失败：" + message);
    return false;
}
}

// ---- the stage

bool TowerFloorPreview::InitializePreviewWindow() {
    if (!FreeControl::Inst()) return PreviewError("FreeControl不存在。");
    Node* const stage = FreeControl::ShowScene({"Show_Tower"});
    Node* const stack = stage ? stage->Find("List") : nullptr;
    Node* const piece = stack ? stack->Find("TowerItem") : nullptr;
    if (!piece) return PreviewError("Show_Tower缺少List/TowerItem。");
    previewListOrigin = stack->LocalPosition();
    previewFloorOrigin = piece->LocalPosition();
    // Set before the checks below, because MakeSlots hangs its copies under it and
    // ClearPreviewWindow needs it to undo a half-made stage.
    list = stack;
    if (ReadNodes() && MakeSlots(*piece)) return true;
    ClearPreviewWindow();
    return false;
}

bool TowerFloorPreview::ReadNodes() {
    std::set<int> floors;
    for (const TowerLayerData& row : DataContral::ExcleData().m_TowerLayerData)
        if (row.Layer <= 0 || !floors.insert(row.Layer).second) return PreviewError("楼层配置存在非正数或重复层号。");
    for (const int floor : floors) {
        nodes.push_back({floor, false});
        // A box follows its floor as a node of its own. With ten floors per box and floors from 1
        // without gaps, floor 10 has index 9, its box 10, and floor 11 has 11.
        if (floor % TowerModel::FloorsPerBox == 0) nodes.push_back({floor, true});
    }
    return !nodes.empty() || PreviewError("没有可展示的楼层配置。");
}

bool TowerFloorPreview::MakeSlots(Node& firstPiece) {
    for (size_t i = 0; i < slots.size(); i++) {
        // The first slot uses the scene's own piece and the others use copies of it, so
        // ClearPreviewWindow destroys only the copies.
        Node& piece = i == 0 ? firstPiece : Instantiate(firstPiece, list.Get());
        if (i > 0) piece.name = "TowerItem_Runtime_" + std::to_string(i);
        Slot& slot = slots[i];
        // Stored before the check, so that a faulty copy is still found and destroyed when this
        // returns false.
        slot.piece = piece, slot.enemies = piece.Find("EnemyList"), slot.box = piece.Find("Box");
        if (!slot.box || !slot.enemies || slot.enemies->ChildCount() != int(PreviewEnemySeats.size()))
            return PreviewError("TowerItem必须具有Box及包含1—4四个槽位的EnemyList。");
        slot.boxAnimator = slot.box->GetInChildren<ParameterAnimator>();
        if (!slot.boxAnimator) return PreviewError("TowerItem/Box缺少宝箱Animator或动画控制器。");
        piece.SetActive(false);
    }
    list->SetActive(false);
    return true;
}

void TowerFloorPreview::ClearPreviewWindow() {
    // The routine goes first: it would otherwise go on to use slots and nodes that are emptied
    // here.
    preparation.Stop();
    if (list) Tweens::StopAll(*list);
    for (size_t i = 0; i < slots.size(); i++) {
        ClearFloorSlot(slots[i]);
        if (i > 0 && slots[i].piece) Destroy(*slots[i].piece);
    }
    if (slots[0].piece) {
        slots[0].piece->SetLocalPosition(previewFloorOrigin);
        slots[0].piece->SetActive(true);
    }
    if (list) {
        list->SetLocalPosition(previewListOrigin);
        list->SetActive(true);
    }
    slots = {};
    nodes.clear();
    list = nullptr;
    isReady = isPreparing = hasFailed = false;
}

// ---- its nodes

int TowerFloorPreview::FindPreviewNode(int floor, bool isBox) const {
    const auto found = std::ranges::find(nodes, PreviewNode{floor, isBox});
    return found == nodes.end() ? -1 : int(found - nodes.begin());
}

bool TowerFloorPreview::CanBrowseNode(int node) const {
    const TowerModel& tower = DataContral::Tower();
    // A box that waits to be claimed blocks every node, its own included.
    if (!Contains(node) || !tower.IsOpen() || tower.UnclaimedTowerBoxFloor() > 0) return false;
    const auto [floor, isBox] = nodes[size_t(node)];
    return isBox ? tower.HighestClearedFloor() >= floor : tower.CanChallengeFloor(floor);
}

// With -1 this finds a free slot, since that is the node of an empty one.
TowerFloorPreview::Slot* TowerFloorPreview::SlotOf(int node) {
    const auto found = std::ranges::find(slots, node, &Slot::node);
    return found == slots.end() ? nullptr : &*found;
}

// The list sinks by as much as the node's piece stands above the first, so the chosen one ends up
// at the same height each time: node 3 is 5.4 up in a list that is 5.4 down.
Vec3 TowerFloorPreview::ListPosition(int node) const { return previewListOrigin - Vec3::Up() * (float(node) * PreviewFloorSpacing); }

// ---- from one node to the next

void TowerFloorPreview::BeginPreviewWindow(int targetNode, int direction, bool animate) {
    if (!IsInitialized() || isPreparing) return;
    if (!Contains(targetNode)) return void(PreviewError("当前选层在展示配置中不存在。"));
    std::vector<int> desired;
    // The window holds both ends of a move and the neighbour beyond each. From node 5 up to 6,
    // first is 4 and the window is 4 to 7; from 5 down to 4 it is 3 to 6. Nodes past either end of
    // the tower are left out.
    const int first = (animate ? currentNode : targetNode) - (direction > 0 ? 1 : 2);
    for (int node = first; node < first + PreviewWindowSize; node++) if (Contains(node)) desired.push_back(node);
    if (currentNode < 0) currentNode = targetNode;       // the first one: its screen can be written meanwhile
    retryNode = targetNode;
    retryDirection = direction;
    retryAnimate = animate;
    hasFailed = false;
    // Set before Changed, so that listeners see the work under way and a call from one of them
    // returns at once.
    isPreparing = true;
    Changed();
    preparation = StartRoutine(PreparePreviewWindow(targetNode, std::move(desired), animate));
}

// The nodes come by value because the routine outlives the call that made the list.
Routine TowerFloorPreview::PreparePreviewWindow(int targetNode, std::vector<int> desiredNodes, bool animate) {
    co_await NextFrame();
    Figures figures;
    std::string failure;
    constexpr const char* unprepared = "楼层展示准备失败，请再次点击挑战、领取或切层按钮重试";
    try {
        const std::vector<int> foes = FoesOf(desiredNodes);
        co_await LoadFoes(foes);
        figures = FindFigures(foes);
        // Loading may have taken long, so the move is checked again before anything on the stage
        // changes.
        if (animate && !CanBrowseNode(targetNode)) failure = unprepared;
    } catch (const std::exception& error) {
        PreviewError(error.what());
        failure = unprepared;
    }
    if (failure.empty()) {
        try {
            BindSlots(desiredNodes, figures);
        } catch (const std::exception& error) {
            PreviewError(error.what());
            // Half-filled slots are emptied; the node already on show keeps its slot, unless none
            // was ready yet.
            for (Slot& slot : slots) if (!isReady || slot.node != currentNode) ClearFloorSlot(slot);
            failure = "楼层模型创建失败，请再次点击挑战、领取或切层按钮重试";
        }
    }
    if (!failure.empty()) {
        hasFailed = true;
        co_return Finish(failure);
    }
    if (animate) {
        const Tween slide = Tweens::LocalMove(*list, ListPosition(targetNode), floorTransitionDuration).SetEase(Smooth).SetRealTime();
        co_await Until([&slide] { return !slide.IsActive(); });
    }
    const PreviewNode& target = nodes[size_t(targetNode)];
    // The state may have changed during the slide too. A floor must also be accepted by the model,
    // animated or not, while a box selects nothing there. On refusal the list jumps back to the
    // current node and hasFailed stays false.
    if ((animate && !CanBrowseNode(targetNode)) || (!target.isBox && !DataContral::Tower().TrySelectFloor(target.floor))) {
        list->SetLocalPosition(ListPosition(currentNode));
        co_return Finish("楼层状态已变化，本次切层未生效");
    }
    list->SetLocalPosition(ListPosition(targetNode));
    currentNode = targetNode;
    isReady = true;
    Finish("");
}

void TowerFloorPreview::Finish(const std::string& failure) {
    isPreparing = false;
    if (!failure.empty()) UIRoot::Add<TipPanel>().ShowNormalTip(failure);
    FreeControl::RequestShowOutlineRefresh();
    Changed();
}

// Collects each foe once over the whole window. It throws before the stage is touched, so a faulty
// neighbour also stops the move.
std::vector<int> TowerFloorPreview::FoesOf(const std::vector<int>& desiredNodes) const {
    std::set<int> foes;
    for (const int node : desiredNodes) {
        const auto [floor, isBox] = nodes[size_t(node)];
        if (isBox && TowerModel::GetTowerBoxRewards(floor).empty()) throw InvalidOperation(fmt::format("楼层{0}的宝箱没有奖励。", floor));
        if (isBox) continue;
        const TowerRuntimeFloorConfig config = TowerConfigValidator::Read(floor, DataContral::ExcleData());
        for (const auto& [seat, row] : config.EnemyBySeat) foes.insert(row->EnemyID);
    }
    return {foes.begin(), foes.end()};
}

Routine TowerFloorPreview::LoadFoes(std::vector<int> foes) {
    RoutineHandle loading = StartRoutine(AssetPackageManager::Inst->PrepareEnemies(foes));
    const double latest = Time::RealNow() + PreparationTimeout;
    // Ends when loading is over or the time is up; a load still running is stopped before the
    // throw, so it does not go on unwatched.
    co_await Until([&loading, latest] { return !loading.IsRunning() || Time::RealNow() > latest; });
    if (!loading.IsRunning()) co_return;
    loading.Stop();
    throw TimeoutError("爬塔四节点预览资源准备超时。");
}

TowerFloorPreview::Figures TowerFloorPreview::FindFigures(const std::vector<int>& foes) {
    Figures figures;
    for (const int foe : foes) {
        const auto found = AssetPackageManager::Inst->GetEnemyTemplate(foe)->Prototype().GetAllInChildren<EnemyAnimController>();
        if (found.size() != 1 || !found[0]->AnimSet || !found[0]->AnimSet->Idle)
            throw InvalidOperation(fmt::format("EnemyID {0}必须且仅有一个带有效待机动画的EnemyAnimController。", foe));
        figures[foe] = found[0];
    }
    return figures;
}

// ---- what stands there

// Who stays in the window keeps his slot: a move by one node makes at most one new storey.
void TowerFloorPreview::BindSlots(const std::vector<int>& desiredNodes, const Figures& figures) {
    // Slots no longer wanted are freed first. At most four nodes are wanted and there are four
    // slots, so SlotOf(-1) finds one for each missing node. When the window goes from 3 to 6 to 4
    // to 7, the slot of 3 is reused for 7.
    for (Slot& slot : slots) if (std::ranges::count(desiredNodes, slot.node) == 0) ClearFloorSlot(slot);
    list->SetActive(true);
    for (const int node : desiredNodes) if (!SlotOf(node)) BindFloorSlot(*SlotOf(-1), node, figures);
}

void TowerFloorPreview::BindFloorSlot(Slot& slot, int node, const Figures& figures) const {
    const auto [floor, isBox] = nodes[size_t(node)];
    slot.node = node;
    slot.piece->SetLocalPosition(previewFloorOrigin + Vec3::Up() * (float(node) * PreviewFloorSpacing));
    slot.piece->SetActive(true);
    slot.enemies->SetActive(!isBox);
    slot.box->SetActive(isBox);
    if (isBox) {
        // A trigger left over from OpenBox could otherwise open the next box shown in this slot.
        slot.boxAnimator->ResetTrigger("Open");
        slot.boxAnimator->Play(DataContral::Tower().HasReceivedBossReward(floor) ? "Open_Idle" : "Idle");
        return;
    }
    const TowerRuntimeFloorConfig config = TowerConfigValidator::Read(floor, DataContral::ExcleData());
    for (size_t i = 0; i < PreviewEnemySeats.size(); i++) {
        // Place "1" shows seat 4 and takes EnemySize[3]; place "2" shows seat 1 and takes
        // EnemySize[0].
        const int seat = PreviewEnemySeats[i];
        const EnemyAnimController& source = *figures.at(config.EnemyBySeat.at(seat)->EnemyID);
        Node& figure = Instantiate(source.GetNode(), &slot.enemies->Get(std::to_string(i + 1)));
        // Noted at once, so that the figure is destroyed with its slot if a later step throws.
        slot.figures.emplace_back(figure);
        figure.SetLocalPosition({});
        figure.SetLocalScale(source.GetNode().LocalScale() * config.LayerData->EnemySize[size_t(seat - 1)]);
        figure.SetLayer(slot.piece->Layer(), true);
        for (Renderer* each : figure.GetAllInChildren<Renderer>()) each->castsShadow = false;                // in stripes, over all storeys
        auto& controller = figure.Need<EnemyAnimController>();
        controller.SetVisibilityTier(EnemyVisibilityTier::Visible);
        controller.SetDeepSleep(false);
        controller.PlayIdle();
    }
}

void TowerFloorPreview::ClearFloorSlot(Slot& slot) {
    for (const Ref<Node>& figure : std::exchange(slot.figures, {})) if (figure) Destroy(*figure);
    slot.node = -1;
    if (slot.piece) slot.piece->SetActive(false);
}

void TowerFloorPreview::OpenBox() const {
    for (const Slot& slot : slots) if (slot.node == currentNode && slot.boxAnimator) slot.boxAnimator->SetTrigger("Open");
}
