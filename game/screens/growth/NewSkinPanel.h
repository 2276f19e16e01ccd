// A new character has joined.
#pragma once

#include "game/ui/BasePanel.h"

class SkinItemModel;

class NewSkinPanel : public PopUpPanel {
    COMPONENT(NewSkinPanel, PopUpPanel)
public:
    using PopUpPanel::Show;
    // Without the using line above, this overload would hide the Show inherited from PopUpPanel.
    void Show(const SkinItemModel& item);
    void Init() override;
};
