/*
 * Stands behind the StartScreens interface, so that the loading code can open screens without
 * knowing their classes. It registers itself as the instance when created, and it also listens for
 * failed saves to warn the player.
 */
#include "game/screens/StartPanels.h"

#include "game/core/DataContral.h"
#include "game/screens/LoadPanel.h"
#include "game/screens/PrivacyPanel.h"
#include "game/ui/TipPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(StartPanels)

void StartPanels::OnCreate() {
    StartScreens::Inst = this;
    DataContral::SaveFailed().Add(Bind<&StartPanels::OnSaveFailed>(this));
}

Routine StartPanels::TellSaveFailed() {
    // A save can fail while the game is still loading, so the tip waits until the main panel
    // exists and the load panel is gone.
    co_await Until([] { return UIRoot::MainPanel && !UIRoot::Get<LoadPanel>(); });           // where it can be seen
    UIRoot::Add<TipPanel>().ShowNormalTip("进度无法保存，请检查磁盘空间");
}

void StartPanels::OpenLoadPanel() { UIRoot::Add<LoadPanel>(); }
bool StartPanels::IsLoadPanelOpen() const { return UIRoot::Get<LoadPanel>(); }
void StartPanels::FinishLoadPanel(float seconds, Callback<> closed) { UIRoot::Add<LoadPanel>().Show(seconds, std::move(closed)); }
void StartPanels::OpenPrivacyPanel(Callback<bool> closed) { UIRoot::Add<PrivacyPanel>().SetCB(std::move(closed)); }

void StartPanels::ShowLoadFailure(const std::string& text, Callback<> beginAnew) {
    UIRoot::Add<LoadPanel>().ShowFailure(text, std::move(beginAnew));
}
