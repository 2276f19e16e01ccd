// The tower behind its entry screen, on the stage Show_Tower. Its storeys stand one above the other with the foes who wait there,
// and over every tenth lies a box. Only the chosen one and its neighbours are there at a time; they are prepared over some frames.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Node.h"

#include <array>
#include <map>

class EnemyAnimController;
class ParameterAnimator;

class TowerFloorPreview : public Component {
    COMPONENT(TowerFloorPreview, Component, floorTransitionDuration)
public:
    struct PreviewNode {
        int floor = 0;
        bool isBox = false;
        bool operator==(const PreviewNode&) const = default;
    };

    // False, with a log line, when there is nothing to show.
    bool InitializePreviewWindow();
    // Shows a node and its neighbours; animated, the tower moves there. Nothing while another one is still on its way.
    void BeginPreviewWindow(int targetNode, int direction, bool animate);
    void RetryPreviewWindow() { BeginPreviewWindow(retryNode, retryDirection, retryAnimate); }
    void ClearPreviewWindow();                           // the stage as it was

    int FindPreviewNode(int floor, bool isBox) const;    // -1 when there is none
    bool CanBrowseNode(int node) const;
    int CurrentNode() const { return currentNode; }
    const PreviewNode* Current() const { return Contains(currentNode) ? &nodes[size_t(currentNode)] : nullptr; }

    bool IsInitialized() const { return bool(list); }
    bool IsPreparing() const { return isPreparing; }
    bool IsReady() const { return isReady; }             // the stage shows the current node
    bool HasFailed() const { return hasFailed; }         // the last one could not be shown: try it again
    void OpenBox() const;                                // of the current node
    Listeners<> Changed{"TowerFloorPreview"};            // any of these

private:
    static constexpr int PreviewWindowSize = 4;
    using Figures = std::map<int, const EnemyAnimController*>;               // by foe, in its template
    struct Slot {
        Ref<Node> piece, enemies, box;
        Ref<ParameterAnimator> boxAnimator;
        int node = -1;                                   // -1: free
        std::vector<Ref<Node>> figures;
    };

    bool Contains(int node) const { return node >= 0 && node < int(nodes.size()); }
    bool ReadNodes();
    bool MakeSlots(Node& firstPiece);
    Slot* SlotOf(int node);
    Vec3 ListPosition(int node) const;

    Routine PreparePreviewWindow(int targetNode, std::vector<int> desiredNodes, bool animate);
    std::vector<int> FoesOf(const std::vector<int>& desiredNodes) const;     // raises when a node can't be shown
    Routine LoadFoes(std::vector<int> foes);
    static Figures FindFigures(const std::vector<int>& foes);
    void BindSlots(const std::vector<int>& desiredNodes, const Figures& figures);
    void BindFloorSlot(Slot& slot, int node, const Figures& figures) const;
    static void ClearFloorSlot(Slot& slot);
    void Finish(const std::string& failure);

    float floorTransitionDuration = 0.35f;               // seconds
    std::vector<PreviewNode> nodes;                      // from the ground up
    std::array<Slot, PreviewWindowSize> slots;
    Ref<Node> list;                                      // moves up and down
    Vec3 previewListOrigin, previewFloorOrigin;
    int currentNode = -1;
    bool isReady = false, isPreparing = false, hasFailed = false;
    int retryNode = 0, retryDirection = 1;
    bool retryAnimate = false;
    RoutineHandle preparation;
};
