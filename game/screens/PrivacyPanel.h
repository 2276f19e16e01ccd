// Asks for consent before the first start: agree and go on, or leave.
#pragma once

#include "engine/object/Callback.h"
#include "game/ui/BasePanel.h"

class PrivacyPanel : public BasePanel {
    COMPONENT(PrivacyPanel, BasePanel)
public:
    void SetCB(Callback<bool> callback) { CloseCB = std::move(callback); }
    void Init() override;
    void PrivacyBtnCB();
    void YesBtnCB();
    void NoBtnCB();

private:
    Callback<bool> CloseCB;
};
