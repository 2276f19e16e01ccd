// One character grows: levels for elixir, stars for his cards. SkinModel pays and raises.
#pragma once

#include "game/ui/BasePanel.h"
#include "game/ui/Pages.h"

class SkinItemModel;

class SkinUpgradePanel : public PopUpPanel {
    COMPONENT(SkinUpgradePanel, PopUpPanel)
public:
    using PopUpPanel::Show;
    void Show(SkinItemModel& skin);                      // closes again for a locked one
    void Init() override;

private:
    void CreateRows();
    void RefreshUI();
    void RefreshLevelUp();
    void RefreshStarUp();
    void LevelUpBtnCB();
    void StarUpBtnCB();

    Ref<SkinItemModel> model;
    std::vector<Node*> levelEffectItems, starEffectItems;
    Pages pages;
};
