// Sound, habits, gift codes and the copy of the save in the cloud.
#pragma once

#include "game/ui/BasePanel.h"

class Button;
class Input;

class SettingPanel : public PopUpPanel {
    COMPONENT(SettingPanel, PopUpPanel)
public:
    void Init() override;
    void Close() override;

private:
    void InitSound();
    void InitHabits();
    void SetMusic(float value);
    void SetSFX(float value);
    void Privacy();
    void Debug1();
    void Debug2();
    void GetReward();
    void OnRedeemConfig(const std::string& typed, bool isLoaded);
    void Redeem(const std::string& typed);

    Ref<Input> code;
    Ref<Button> getReward;
    int time1 = 0, time2 = 0;                            // taps on the hidden places
    bool isOpen = false, _redeemPending = false;
};
