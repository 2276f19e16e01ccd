// The stages of the main scene on which screens show a hero, a foe or a tower. Each has a camera; the picture that one takes is
// shown by the panels' RawImages named Player, Icon, RawImage, BoxShow, EnemyShow, or Show below Root.
//
// Screens ask FreeControl: FreeControl::ShowScene({"Show_Player"}).
#pragma once

#include "engine/object/Node.h"

class Camera;
class RawImage;
class RenderTexture;

class PreviewStages : public Component {
    COMPONENT(PreviewStages, Component)
public:
    static PreviewStages* Inst() { return inst.Get(); }  // none outside the main scene

    // Exactly these are on; the first of them is returned, or none.
    Node* ShowScene(const std::vector<std::string>& keys);
    Node* ShowScene(std::initializer_list<int> indices); // by their place below this node
    void HideScene() { ShowScene(std::initializer_list<int>{}); }            // a stage that is off costs nothing

    void RegisterShowOutlineViews(Node& uiRoot);         // what a new panel shows
    static bool IsShowOutlineView(const Node& image);
    void RequestShowOutlineRefresh() { showOutlineDirty = true; }

    void OnCreate() override;

private:
    Node* Activate(const std::vector<Node*>& scenes);
    void DrawInto(std::shared_ptr<RenderTexture> picture);
    void RefreshShowOutlines();
    void SeeMore();
    RawImage* TopView();
    void ApplyShowOutlineScale(Vec2 scale);

    static inline Ref<PreviewStages> inst;
    struct Eye { Ref<Camera> camera; float fieldOfView; };                   // as its template says
    std::vector<Eye> showOutlineCameras;
    std::vector<Ref<RawImage>> showOutlineViews;
    std::shared_ptr<RenderTexture> texture;              // of all cameras: only one panel's stage is seen
    Vec2 showOutlineScale;
    float growth = 1;
    bool showOutlineDirty = true;
};
