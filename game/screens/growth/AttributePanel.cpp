/*
 * Writes an attribute's name once when the row is created, and its value then and again whenever a
 * refresh event carries this row's attribute number.
 */
#include "game/screens/growth/AttributePanel.h"

#include "engine/ui/Controls.h"
#include "game/growth/PASystem.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(AttributePanel)
COMPONENT_TYPE(AttributeUI)

void AttributeUI::OnCreate() {
    GetNode().Need<Label>().SetText(PASystem::GetAttributeName(Attribute, false, true));
    RefreshValue();
    EvtDispatcher::AddListener(Events::OnAttributeRefresh, Bind<&AttributeUI::OnAttributeRefresh>(this));
}

void AttributeUI::RefreshValue() { GetNode().Get("Value").Need<Label>().SetText(PASystem::Inst().GetAttributeStr(Attribute)); }
