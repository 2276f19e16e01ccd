/*
 * Fills the card of one shop offer from its model and turns a tap into a purchase, a free claim or
 * a claim after an advert. Init binds the buttons and the model's StateChanged, and RefreshState
 * then redraws the whole card each time that signal comes.
 */
#include "game/screens/shop/ShopItem.h"

#include "engine/ui/Controls.h"
#include "game/screens/RewardPanel.h"
#include "game/shop/ShopItemModel.h"
#include "game/ui/ADButton.h"
#include "game/ui/BaseBuyButton.h"
#include "game/ui/BaseItemUI.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(ShopItem)

void ShopItem::Init(ShopItemModel& shopItemModel) {
    model = shopItemModel;
    model->StateChanged.Add(Bind<&ShopItem::RefreshState>(this));
    BaseBuyButton& buy = GetNode().Get("Buy").Need<BaseBuyButton>();
    buy.SetCB(Bind<&ShopItem::BuyBtnCB>(this));
    // The lambda keeps its own reference to the offer, and an empty one counts as not buyable.
    buy.SetCustomState([offer = model] { return offer && offer->CanBuy(); });
    GetNode().Get("Free").Need<Button>().onClick.Add(Bind<&ShopItem::FreeBtnCB>(this));
    GetNode().Get("AD").Need<Button>().onClick.Add(Bind<&ShopItem::ADBtnCB>(this));
    RefreshState();
}

void ShopItem::RefreshState() {
    GetNode().Get("BaseItemUI").Need<BaseItemUI>().Init({model->RewardType(), model->RewardID(), model->AmountText()}, true);
    GetNode().Get("Name").Need<Label>().SetText(model->Name());
    GetNode().Get("Finish").SetActive(model->IsSold());
    // A button shows only while the offer is unsold and its BuyType matches, so a sold card has
    // none of the three.
    const auto show = [&](const char* button, ShopBuyType type) {
        GetNode().Get(button).SetActive(!model->IsSold() && model->BuyType() == type);
    };
    show("Buy", ShopBuyType::Diamond);
    show("AD", ShopBuyType::Advertisement);
    show("Free", ShopBuyType::Free);
    GetNode().Get("Buy").Need<BaseBuyButton>().SetConsume(CurrencyType::Diamond, model->BuyConsume());       // another offer may have come
    GetNode().Get("AD").Need<ADButton>().SetBusinessInteractable(model->CanClaimAfterAdvertisement());
}

// The reward is taken by reference because callers fill it while working out isBought; a copy
// might be made before it is filled.
static void ShowIf(bool isBought, const ItemDisplayInfo& reward) { if (isBought) UIRoot::Add<RewardPanel>().ShowReward(reward); }

void ShopItem::BuyBtnCB() {
    ItemDisplayInfo reward;
    ShowIf(model->TryBuy(reward), reward);
}

void ShopItem::FreeBtnCB() {
    ItemDisplayInfo reward;
    ShowIf(model->TryClaimFree(reward), reward);
}

void ShopItem::ADBtnCB() {
    GetNode().Get("AD").Need<ADButton>().ShowRewardAD("ShopDayItem", {this, [this](bool hasWatched) {
        ItemDisplayInfo reward;
        ShowIf(hasWatched && model->TryClaimAfterAdvertisement(reward), reward);
    }});
}
