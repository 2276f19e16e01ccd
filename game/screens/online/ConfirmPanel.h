// A question with a yes and a no.
//
//     UIRoot::Add<ConfirmPanel>().ShowConfirmation("是否上传当前进度到云端？", Bind<&SettingPanel::Upload>(this));
#pragma once

#include "game/ui/BasePanel.h"

class Button;

class ConfirmPanel : public PopUpPanel {
    COMPONENT(ConfirmPanel, PopUpPanel)
public:
    void ShowConfirmation(const std::string& message, Callback<> onConfirm); // only a yes is told, once, when it has closed

    void Init() override;
    void Close() override;
    void OKBtnCB();

private:
    Ref<Button> OKBtn;
    Callback<> _onConfirm;
};
