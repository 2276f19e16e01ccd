// Shows the screens of the start, loading and consent, and says when progress can't be saved.
#pragma once

#include "engine/object/Component.h"
#include "game/core/IEnumeratorItem.h"
#include "game/core/loading/StartScreens.h"

class StartPanels : public Component, public StartScreens {
    COMPONENT(StartPanels, Component)
public:
    void OpenLoadPanel() override;
    bool IsLoadPanelOpen() const override;
    void FinishLoadPanel(float seconds, Callback<> closed) override;
    void ShowLoadFailure(const std::string& text, Callback<> beginAnew) override;
    void OpenPrivacyPanel(Callback<bool> closed) override;

    void OnCreate() override;
    void OnDestroy() override { if (StartScreens::Inst == this) StartScreens::Inst = nullptr; }

private:
    void OnSaveFailed() { telling.Start(TellSaveFailed()); }
    Routine TellSaveFailed();

    IEnumeratorItem telling{this};
};
