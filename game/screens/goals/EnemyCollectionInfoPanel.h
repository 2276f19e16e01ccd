// One page of the book of foes: the foe on his stage, what he is said to be, what he leaves behind, and the next gift for beating him.
#pragma once

#include "game/ui/BasePanel.h"

struct AIData;

class EnemyCollectionInfoPanel : public PopUpPanel {
    COMPONENT(EnemyCollectionInfoPanel, PopUpPanel)
public:
    void Init() override;
    void ShowEnemy(int id);
    void Close() override;

private:
    void ShowDrops();
    void RefreshProgress();
    Routine ShowOnStage();
    void ClearStage();
    void GetBtnCB();

    const AIData* foe = nullptr;                         // a row of the tables
    Ref<Node> figure;
};
