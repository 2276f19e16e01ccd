// A sign at the edge of the screen that points to something in the world beyond it, and is gone while that is in sight.
#pragma once

#include "engine/ui/Graphics.h"

class UIArrow : public Component {
    COMPONENT(UIArrow, Component, Target)
public:
    Ref<Node> Target;                                    // none: nothing shows
    void SetTarget(Node* target) { Target = target; }
    void SetTarget(Node* target, SpriteRef icon);

    void OnFrameEnd() override;
};
