// A building that answers when the hero walks into its range: a bubble opens over it and the ring on the ground turns green.
// templates/world/Place is its sign. Only the hero's body counts, not foes, followers or shots.
#pragma once

#include "engine/object/Node.h"

class Image;

enum class UI3DType : int { None, Tower };
DESCRIBE_ENUM(UI3DType, None, Tower)

class Base3DUI : public Component {
    COMPONENT(Base3DUI, Component, UIType)
public:
    UI3DType UIType = UI3DType::None;                    // Tower: a tap on the bubble opens the tower's entry screen

    Vec3 Pos() const { return GetNode().Position(); }
    void HideInteractionUI(bool immediately);
    static void SetPlayerBuildingState(Collider& other, bool isInBuilding);

    void OnMade() override;                              // so that it can be told things while it is switched off
    void OnEnable() override;
    void OnTriggerEnter(Collider& other) override;       // these two for colliders of the hero's body only: call the base first
    void OnTriggerExit(Collider& other) override;

protected:
    void ShowInteractionUI();
    void LightRange(bool isInside);
    Ref<Node> ShowTra, Model;
    Ref<class Button> ClickBtn;
    Ref<Image> RangeImg;
    Vec3 InitRootScale;

private:
    void ClickBtnCB();
    float RangImg_a = 1;
};
