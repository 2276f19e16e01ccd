#include "game/screens/StartPanels.h"

#include "game/screens/LoadPanel.h"
#include "game/screens/PrivacyPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(StartPanels)

void StartPanels::OpenLoadPanel() { UIRoot::Add<LoadPanel>(); }
bool StartPanels::IsLoadPanelOpen() const { return UIRoot::Get<LoadPanel>(); }
void StartPanels::FinishLoadPanel(float seconds, Callback<> closed) { UIRoot::Add<LoadPanel>().Show(seconds, std::move(closed)); }
void StartPanels::OpenPrivacyPanel(Callback<bool> closed) { UIRoot::Add<PrivacyPanel>().SetCB(std::move(closed)); }
