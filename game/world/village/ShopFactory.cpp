/*
 * A click on the stall opens the shop screen.
 */
#include "game/world/village/ShopFactory.h"

#include "game/screens/shop/ShopPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(ShopFactory)

void ShopFactory::ClickBtnCB() { UIRoot::Add<ShopPanel>(); }
