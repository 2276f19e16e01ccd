/*
 * Drives the bar in two ways: OnFrame follows the package loading until the timed Show takes over
 * with a tween. ShowFailure puts a text in the bar's place, and ResetData brings the bar back and
 * calls what was handed over.
 */
#include "game/screens/LoadPanel.h"

#include "engine/ui/Controls.h"
#include "engine/ui/Graphics.h"
#include "game/core/ToolManager.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(LoadPanel)

void LoadPanel::OnCreate() {
    ProgressImg = At<Image>("Root/ProgressBG/Image");
    ProgressImg->SetFillAmount(0);
    At<Button>("Root/ResetBtn").onClick.Add(Bind<&LoadPanel::ResetData>(this));
}

void LoadPanel::Init() {
    BasePanel::Init();
    SetCurrentSortLayer(1000);
}

void LoadPanel::OnFrame() {
    if (tracksResourceProgress && AssetPackageManager::Inst) SetProgress(AssetPackageManager::Inst->LoadingProgress());
}

void LoadPanel::SetProgress(float progress) {
    // A late 0.4 after 0.6 leaves the bar at 0.6.
    if (tracksResourceProgress) ProgressImg->SetFillAmount(std::max(ProgressImg->FillAmount(), progress));
}

void LoadPanel::Show(float time, Callback<> closed) {
    // Switched off first, so that OnFrame and SetProgress no longer write the fill that the tween
    // moves.
    tracksResourceProgress = false;
    progressTween.Stop();
    // Full slightly before the panel closes: a time of 1 fills in 0.95 seconds, and one below 0.05
    // gives 0 instead of a negative length.
    progressTween = Tweens::Fill(ProgressImg->GetNode(), 1, std::max(time - 0.05f, 0.f)).SetEase(Ease::Linear);
    // Bound to UIRoot and not to this panel, which is closed before the callback runs; the
    // callback is captured by value for that reason.
    ToolManager::DoAction(time, {UIRoot::Inst(), [closed] {
        UIRoot::Close<LoadPanel>();
        closed();
    }});
}

void LoadPanel::ShowBar(bool isShown) {
    for (const char* part : {"Root/ProgressBG", "Root/Line"}) GetNode().Get(part).SetActive(isShown);
    GetNode().Get("Root/Failure").SetActive(!isShown);
}

void LoadPanel::ShowFailure(const std::string& text, Callback<> begin) {
    ShowBar(false);
    At<Label>("Root/Failure").SetText(text);
    beginAnew = std::move(begin);
    GetNode().Get("Root/ResetBtn").SetActive(bool(beginAnew));
}

void LoadPanel::ResetData() {
    ShowBar(true);
    GetNode().Get("Root/ResetBtn").SetActive(false);
    // The member is emptied before the call, so the callback may fail again and set a new one
    // through ShowFailure.
    std::exchange(beginAnew, {})();
}
