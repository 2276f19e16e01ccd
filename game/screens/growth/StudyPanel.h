// The house of burnt scrolls: they are read one by one, from below upwards.
#pragma once

#include "game/ui/BasePanel.h"

class StudyPanel : public BasePanel {
    COMPONENT(StudyPanel, BasePanel)
public:
    void Init() override;
    void Close() override;

private:
    void InitUI();
};
