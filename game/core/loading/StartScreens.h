// The few screens that the start and the change of scenes show. The panel root answers for them.
#pragma once

#include "engine/object/Callback.h"

#include <string>

class StartScreens {
public:
    virtual ~StartScreens() = default;
    static inline StartScreens* Inst = nullptr;          // none: the game runs without screens

    virtual void OpenLoadPanel() = 0;                    // or shows the one that is open; its bar follows LoadingProgress()
    virtual bool IsLoadPanelOpen() const = 0;
    virtual void FinishLoadPanel(float seconds, Callback<> closed) = 0;      // fills the bar, then closes
    // In place of the bar: what happened, and a button to begin a new game if there is something to call.
    virtual void ShowLoadFailure(const std::string& text, Callback<> beginAnew) = 0;
    // The game's own files are at fault: nobody is to watch a bar that stands still, or to give his save up for it.
    static void TellBrokenFiles() { if (Inst) Inst->ShowLoadFailure("游戏文件不完整，请重新安装。\n进度没有改动。", {}); }
    // Asks for consent. Agreeing is stored and saved by the panel, refusing quits the game.
    virtual void OpenPrivacyPanel(Callback<bool> closed) = 0;
};
