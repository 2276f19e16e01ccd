// The hero fell: ten seconds to get him up on the spot with an advert, or he goes back to the shrine.
#pragma once

#include "engine/object/Callback.h"
#include "game/ui/BasePanel.h"

class ADButton;
class AnimHelper;
class Button;
class Label;

class DeathPanel : public BasePanel {
    COMPONENT(DeathPanel, BasePanel)
public:
    void Init() override;
    void Init(Callback<bool> finished);                  // told once: true when he gets up where he fell
    void CloseBtnCB() override;
    void OnCreate() override;

private:
    void Arm();                                          // the buttons answer from now on
    Routine CountDown();
    void ADButtonBtnCB();
    void OnAdvert(bool hasWatched);

    Ref<Button> CloseBtn;
    Ref<Label> TimeText;
    Ref<ADButton> ReviveADButton;
    Ref<AnimHelper> Entrance;
    Callback<bool> FinishCB;
    bool Result = false, IsClosing = false;
    RoutineHandle countdown;
};
