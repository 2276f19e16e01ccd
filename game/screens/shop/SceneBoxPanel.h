// Inside the treasure house: six shelves on which boxes cool down until they can be opened.
#pragma once

#include "game/ui/BasePanel.h"

class ADButton;

class SceneBoxPanel : public BasePanel {
    COMPONENT(SceneBoxPanel, BasePanel)
public:
    void Init() override;
    void Init(Callback<> onClose) { this->onClose = std::move(onClose); }
    void Close() override;

private:
    void RefreshSlots();
    Callback<> onClose;
};

// One shelf.
class SceneBoxItem : public Component {
    COMPONENT(SceneBoxItem, Component)
public:
    void Init(int index);
    void Refresh();

private:
    void ADButtonBtnCB();
    void FastOpenBtnCB();
    void OpenBtnCB();
    bool IsNextToUnlock() const;

    int slotIndex = -1;
    Ref<ADButton> unlockAdButton, quickOpenAdButton;
};
