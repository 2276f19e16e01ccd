// The forge in the village, seen from its anvil: one page to forge, one to raise its rank.
#pragma once

#include "game/ui/BasePanel.h"
#include "game/ui/Pages.h"

class Button;
class ForgeRoot;

class WeaponForgePanel : public BasePanel {
    COMPONENT(WeaponForgePanel, BasePanel)
public:
    Callback<> onClose;                                  // once, when it is gone

    void Init() override;
    void ShowForgeRoot() { pages.Show(0); }
    void ShowUpgradeRoot() { pages.Show(1); }
    bool IsForgeAnimationPlaying() const;
    void Close() override;
    Ref<Button> ExitBtn;

private:
    Ref<::ForgeRoot> ForgeRoot;
    Pages pages;
};
