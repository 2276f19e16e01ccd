// A ring of light on the ground: somebody will rise here.
#pragma once

#include "engine/object/Component.h"

class LineRenderer;

class TowerSpawnWarningVisual : public Component {
    COMPONENT(TowerSpawnWarningVisual, Component)
public:
    void Configure(float radius);
    void SetProgress(float progress);                    // 0 to 1: it pulses four times

private:
    Ref<LineRenderer> line;
};
