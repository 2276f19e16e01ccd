// The root of all panels. It outlives every scene.
#pragma once

#include "engine/object/Node.h"

class UIRoot : public Component {
    COMPONENT(UIRoot, Component)
public:
    static UIRoot* Inst() { return inst.Get(); }         // none while there are no screens

    Node* Root() const { return root.Get(); }            // what panels and numbers lie under
    Vec3 GetUIPos(Vec3 worldPos) const;                  // where a place of the world is seen, for a node under Root()
    static void RefreshPlayerPauseState();               // an open panel holds the player

    void OnCreate() override;

private:
    static inline Ref<UIRoot> inst;
    Ref<Node> root;
};
