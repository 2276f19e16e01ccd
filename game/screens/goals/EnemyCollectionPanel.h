// The book of foes, land by land, and all the diamonds that wait in it.
#pragma once

#include "game/ui/BasePanel.h"

class EnemyCollectionPanel : public PopUpPanel {
    COMPONENT(EnemyCollectionPanel, PopUpPanel)
public:
    void Init() override;

private:
    void BuildCollectionList();
    void OnCollectionChanged();
    void RefreshReward();
    void GetBtnCB();
};
