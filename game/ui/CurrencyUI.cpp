/*
 * Draws the icon and amount of one currency. OnStart begins to listen for changes and draws
 * whatever Currency holds by then, so a type given through Init earlier stays. Later events redraw
 * only the amount.
 */
#include "game/ui/CurrencyUI.h"

#include "engine/ui/Graphics.h"
#include "game/core/DataContral.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/models/WorldModel.h"

COMPONENT_TYPE(CurrencyUI)

void CurrencyUI::OnStart() {
    EvtDispatcher::AddListener(Events::OnCurrencyChange, Bind<&CurrencyUI::OnCurrencyChange>(this));
    Init(Currency);
}

void CurrencyUI::Init(CurrencyType type) {
    Currency = type;
    RefreshIcon();
    RefreshNum();
}

void CurrencyUI::RefreshNum() { GetNode().Get("Num").Need<Label>().SetText(DataContral::CurrentWorld().GetCurrencyStr(Currency)); }
void CurrencyUI::RefreshIcon() { GetNode().Get("Icon").Need<Image>().SetPicture(DataContral::Config().GetCurrencyIcon(Currency)); }
