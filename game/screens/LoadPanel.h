// The loading screen. Its bar follows the loading and never moves back.
#pragma once

#include "engine/object/Callback.h"
#include "engine/time/Tween.h"
#include "game/ui/BasePanel.h"

class Image;

class LoadPanel : public BasePanel {
    COMPONENT(LoadPanel, BasePanel)
public:
    void OnCreate() override;
    void Init() override;
    void OnFrame() override;
    void Show() override { BasePanel::Show(); }
    void Show(float time, Callback<> closed);            // fills the bar in so many seconds of game time, then closes
    void SetProgress(float progress);
    // What happened, in place of the bar. With something to call there is a button, which brings the bar back.
    void ShowFailure(const std::string& text, Callback<> beginAnew);

private:
    void ResetData();
    void ShowBar(bool isShown);
    Ref<Image> ProgressImg;
    bool tracksResourceProgress = true;
    Tween progressTween;
    Callback<> beginAnew;
};
