/*
 * Passes a tap on its button to a panel found among its parents; without one, nothing happens.
 */
#include "game/ui/CloseButton.h"

#include "engine/ui/Controls.h"
#include "game/ui/BasePanel.h"

COMPONENT_TYPE(CloseButton)

void CloseButton::OnMade() { GetNode().Need<Button>().onClick.Add(Bind<&CloseButton::Click>(this)); }
void CloseButton::Click() { if (BasePanel* panel = GetNode().GetInParents<BasePanel>()) panel->CloseBtnCB(); }
