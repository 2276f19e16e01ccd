// Somebody asks for help: the first task of his chain, and what he gives for it.
#pragma once

#include "game/ui/BasePanel.h"

struct TaskData;

class NPCTaskPanel : public BasePanel {
    COMPONENT(NPCTaskPanel, BasePanel)
public:
    void Init() override;
    void Init(const TaskData& data);

private:
    void GetBtnCB();
    int taskGroup = 0;
};
