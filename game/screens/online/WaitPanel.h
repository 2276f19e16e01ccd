// Nothing can be pressed while something takes its time.
//
//     const int wait = UIRoot::Add<WaitPanel>().ShowWaiting("正在上传云存档，请稍候……", 60, onTimeout);
//     ...
//     WaitPanel::EndWaiting(wait);
#pragma once

#include "game/ui/BasePanel.h"

class Label;

class WaitPanel : public BasePanel {
    COMPONENT(WaitPanel, BasePanel)
public:
    // Closes by itself after so many real seconds, and then tells `onTimeout`. Returns the number of this wait.
    int ShowWaiting(const std::string& message, double timeoutSeconds, Callback<> onTimeout);
    static void EndWaiting(int wait);                    // closes the panel, unless somebody else waits by now
    // From now on it stays, whatever happens: the player has to start the game again.
    void ShowRestartRequired(const std::string& message);

    void Init() override;
    void CloseBtnCB() override;
    void Close() override;
    void OnFrame() override;

private:
    static inline int lastWait = 0;
    Ref<Label> _info;
    Callback<> _onTimeout;
    double _timeoutAt = 0;                               // real seconds since the start
    int wait = 0;
    bool _isWaiting = false, _restartRequired = false;
};
