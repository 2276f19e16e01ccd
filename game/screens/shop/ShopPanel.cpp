/*
 * Builds the shop screen by handing each section and box card its model, then lays the content out
 * and sets the scroll position. GetBoxBuyButton later finds a card again through the model it was
 * given.
 */
#include "game/screens/shop/ShopPanel.h"

#include "engine/ui/Controls.h"
#include "engine/ui/Layout.h"
#include "game/core/DataContral.h"
#include "game/screens/shop/ShopDayRewardSection.h"
#include "game/screens/shop/ShopDiamondSection.h"
#include "game/screens/shop/UniversalBox.h"
#include "game/shop/ShopModel.h"
#include "game/ui/ADButton.h"
#include "game/ui/CurrencyList.h"

COMPONENT_TYPE(ShopPanel)

void ShopPanel::Init() {
    BasePanel::Init();
    ExitBtn = At<Button>("Root/Bottom/Exit");
    ShopModel& shop = DataContral::Shop();
    // The cards below are tied to fixed indices, two weapon boxes and one skin box, so any other
    // count throws before an index is used.
    if (shop.WeaponBoxes().size() != 2 || shop.SkinBoxes().size() != 1)
        throw InvalidOperation(fmt::format("商店界面固定需要两个武器箱和一个角色箱，当前武器箱:{0} 角色箱:{1}", shop.WeaponBoxes().size(), shop.SkinBoxes().size()));
    At<CurrencyList>("Root/CurrencyList_Main").Init({CurrencyType::Gold, CurrencyType::Diamond});
    Node& content = GetNode().Get("Root/Scroll View/Viewport/Content");
    content.Get("ShopDiamondSection").Need<ShopDiamondSection>().Init(shop);
    content.Get("ShopDayRewardSection").Need<ShopDayRewardSection>().Init(*shop.DayReward);
    content.Get("ShopWeaponSection/SilverBox").Need<UniversalBox>().Init(*shop.WeaponBoxes()[0]);
    content.Get("ShopWeaponSection/GoldBox").Need<UniversalBox>().Init(*shop.WeaponBoxes()[1]);
    content.Get("ShopSkinSection/SkinBox").Need<UniversalBox>().Init(*shop.SkinBoxes()[0]);
    // The layout comes first, so that the scroll position applies to content of its final size.
    Layout::RebuildNow(content);
    At<Scroll>("Root/Scroll View").SetNormalisedPosition({0, 1});
}

// Cards without a model are passed over, and null comes back when none matches.
Button* ShopPanel::GetBoxBuyButton(ShopBoxType boxType, int boxId) const {
    for (const UniversalBox* card : GetNode().GetAllInChildren<UniversalBox>())
        if (card->Model() && card->Model()->BoxType() == boxType && card->Model()->BoxId() == boxId) return card->OnceBtn.Get();
    return nullptr;
}

// Closing is refused while an advert still owes its answer.
void ShopPanel::CloseBtnCB() { if (!ADButton::IsAnswerDue()) BasePanel::CloseBtnCB(); }
