// The shop: free diamonds, the offers of the day, and the boxes to draw from.
#pragma once

#include "game/core/GameTypes.h"
#include "game/ui/BasePanel.h"

class Button;

class ShopPanel : public BasePanel {
    COMPONENT(ShopPanel, BasePanel)
public:
    Button* GetBoxBuyButton(ShopBoxType boxType, int boxId) const;           // for a single draw; none when there is no such box
    Ref<Button> ExitBtn;

    void Init() override;
    void CloseBtnCB() override;
};
