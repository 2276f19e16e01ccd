// Stands over an empty circle and counts down to its foe's return.
#pragma once

#include "engine/object/Component.h"

class AreaModel;
class Label;

class AICreatTimeTip : public Component {
    COMPONENT(AICreatTimeTip, Component)
public:
    void Init(AreaModel& model, int spawnId);
    void OnCreate() override;
    void OnDestroy() override;

private:
    void FreeUpdate();

    Ref<AreaModel> model;
    int spawnID = 0;
    int shownSeconds = -1;
    Ref<Label> timeValue;
    Ref<Node> rootTra;
};
