#include "game/screens/online/ConfirmPanel.h"

#include "engine/ui/Controls.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(ConfirmPanel)

void ConfirmPanel::Init() {
    PopUpPanel::Init();
    OKBtn = At<Button>("Root/OK");
    OKBtn->onClick.Add(Bind<&ConfirmPanel::OKBtnCB>(this));
    for (const char* no : {"BackGround", "Root/Close"}) At<Button>(no).onClick.Add(Bind<&ConfirmPanel::CloseBtnCB>(this));
}

void ConfirmPanel::ShowConfirmation(const std::string& message, Callback<> onConfirm) {
    At<Label>("Root/Info").SetText(message);
    _onConfirm = std::move(onConfirm);
    OKBtn->SetInteractable(bool(_onConfirm));
}

void ConfirmPanel::OKBtnCB() {
    if (!_onConfirm) return;
    const Callback<> onConfirm = std::exchange(_onConfirm, {});
    CloseBtnCB();
    onConfirm();
}

void ConfirmPanel::Close() {
    _onConfirm = {};
    PopUpPanel::Close();
}
