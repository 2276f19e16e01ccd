// How a land shows what became of it: grey while it is closed, with its colours once its gate is open, and with what returns
// when its king has fallen.
#pragma once

#include "engine/object/Node.h"
#include "engine/time/Tween.h"

class EvtArgs;
class GroundPaint;

class LandLook : public Component {
    COMPONENT(LandLook, Component, AreaIndex, Freed)
public:
    int AreaIndex = 0;
    Ref<Node> Freed;                                     // flags, birds, flowers

    void OnStart() override;

private:
    void SetGrey(float grey);
    void OnNewAreaUnlock(const EvtArgs& args);
    void OnAreaBossFirstDefeated(const EvtArgs& args);
    std::vector<Ref<GroundPaint>> grounds;
    Tween blend;
};
