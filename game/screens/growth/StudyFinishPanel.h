// A scroll read to its end: it lies open and shows what it left behind.
#pragma once

#include "game/ui/BasePanel.h"

class StudyItemModel;

class StudyFinishPanel : public PopUpPanel {
    COMPONENT(StudyFinishPanel, PopUpPanel)
public:
    void Init() override;
    void Init(const StudyItemModel& model);              // the current one: this is what completes it
};
