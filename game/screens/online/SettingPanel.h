// Sound, habits, gift codes and the copy of the save in the cloud.
#pragma once

#include "game/ui/BasePanel.h"

class Button;
class Input;
struct CloudSaveResult;
struct CloudSaveStatus;
enum class CloudSaveResultCode : int;

class SettingPanel : public PopUpPanel {
    COMPONENT(SettingPanel, PopUpPanel)
public:
    void Init() override;
    void Close() override;
    static std::string GetCloudResultMessage(CloudSaveResultCode code);

private:
    static void Tell(const std::string& text);
    void InitSound();
    void InitHabits();
    void SetMusic(float value);
    void SetSFX(float value);
    void Privacy();
    void Debug1();
    void BeginAnew();
    void Debug2();
    void GetReward();
    void OnRedeemConfig(const std::string& typed, bool isLoaded);
    void Redeem(const std::string& typed);

    // ---- the copy of the save: SettingPanelCloud.cpp
    enum class CloudStep { Upload, Overwrite, Restore };
    void InitCloud();
    void ShowCloudStatus(const CloudSaveStatus& status);
    void IDCopy();
    void SaveYunData();
    void LoadYunData();
    void Ask(const std::string& question, CloudStep step);
    void Run(CloudStep step);
    void ShowCloudResult(const CloudSaveResult& result, CloudStep step);
    // Static, with the panel held by reference, so that the answer can be handled after the
    // settings have closed. `wait` is the number that ShowWaiting returned.
    static void OnCloudResult(const Ref<SettingPanel>& panel, int wait, const CloudSaveResult& result, CloudStep step);

    Ref<Input> code;
    Ref<Button> getReward;
    int time1 = 0, time2 = 0;                            // taps on the hidden places
    // The answers that come late (status, timeout, result) look at isOpen before they touch the
    // controls or tell the player anything.
    bool isOpen = false, _redeemPending = false;
};
