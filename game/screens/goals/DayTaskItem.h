// One task of the day.
#pragma once

#include "engine/object/Component.h"

class DayTaskModel;
class Node;
struct DayTaskData;

class DayTaskItem : public Component {
    COMPONENT(DayTaskItem, Component)
public:
    void Init(DayTaskModel& tasks, const DayTaskData& data, Node& target);   // the points fly to `target`
    void OnMade() override;

private:
    void GetBtnCB();

    Ref<DayTaskModel> model;
    const DayTaskData* task = nullptr;                   // a row of the tables
    Ref<Node> pointsTarget;
};
