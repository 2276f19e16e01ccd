// Growing: the body for coins, the eight points for cinnabar. The hero stays in sight, and goes on, above the pages.
#pragma once

#include "game/ui/BasePanel.h"
#include "game/ui/Pages.h"

class UpGradePanel : public BasePanel {
    COMPONENT(UpGradePanel, BasePanel)
public:
    void Init() override;
    Button* GetUpgradeButton(int itemId) const;          // of the body; none when there is no such row
    void CloseBtnCB() override;
    void Close() override;

private:
    Pages pages;
};
