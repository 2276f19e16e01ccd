/*
 * Fills the currency bar and the list of basic upgrade items, and finds an item's pay button for
 * callers that need it.
 */
#include "game/screens/growth/BasicUpgradeRoot.h"

#include "game/growth/BaseItemModel.h"
#include "game/growth/EvolveModel.h"
#include "game/screens/growth/MainItemCom.h"
#include "game/ui/CurrencyList.h"

COMPONENT_TYPE(BasicUpgradeRoot)

void BasicUpgradeRoot::Init(EvolveModel& evolveModel) {
    GetNode().Get("CurrencyList").Need<CurrencyList>().Init({CurrencyType::Gold, CurrencyType::UpgradeTokenA, CurrencyType::UpgradeTokenB});
    MainItemCom::Fill(GetNode().Get("Scroll View/Viewport/Content/MainItemCom"), evolveModel.ItemModels());
}

Button* BasicUpgradeRoot::GetUpgradeButton(int itemId) const {
    // The rows are searched on each call, so nothing is cached. An item without a row gives null,
    // which callers must expect.
    for (const MainItemCom* row : GetNode().Get("Scroll View/Viewport/Content").GetAllInChildren<MainItemCom>())
        if (row->ItemId() == itemId) return &row->PayButton();
    return nullptr;
}
