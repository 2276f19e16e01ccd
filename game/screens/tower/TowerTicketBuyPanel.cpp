/*
 * Offers a ticket for watching an advert and shows how many are left. Init wires the buttons and
 * draws once; later, Refresh runs when the tower's own currency changes, while OnFrame keeps the
 * time to the next refresh current. The advert's answer goes to the tower model and does not
 * itself redraw anything here.
 */
#include "game/screens/tower/TowerTicketBuyPanel.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/tower/TowerModel.h"
#include "game/ui/ADButton.h"

COMPONENT_TYPE(TowerTicketBuyPanel)

void TowerTicketBuyPanel::Init() {
    PopUpPanel::Init();
    At<Button>("BackGround").onClick.Add(Bind<&TowerTicketBuyPanel::CloseBtnCB>(this));
    At<Button>("Root/AD/ADBuy").onClick.Add(Bind<&TowerTicketBuyPanel::ADBuyBtnCB>(this));
    At<Label>("Root/AD/ADInfo").SetText("爬塔券×1");
    EvtDispatcher::AddListener(Events::OnCurrencyChange, Bind<&TowerTicketBuyPanel::OnCurrencyChange>(this));
    Refresh();
}

void TowerTicketBuyPanel::OnCurrencyChange(const EvtArgs& args) {
    if (args.Get<CurrencyType>(0) == DataContral::Tower().Currency()) Refresh();
}

void TowerTicketBuyPanel::Refresh() {
    const int remaining = DataContral::Tower().TicketADRemainingCount();
    At<Label>("Root/AD/ADRemainingNum").SetText(fmt::format("剩余次数：{0}", remaining));
    GetNode().Get("Root/AD/ADBuy").SetActive(remaining > 0);
    GetNode().Get("Root/AD/ADRefreshBG").SetActive(remaining == 0);
    At<ADButton>("Root/AD/ADBuy").SetBusinessInteractable(remaining > 0);
}

void TowerTicketBuyPanel::OnFrame() {
    const int seconds = DataContral::Tower().TicketPurchaseRefreshRemainingSeconds();
    // The text is written only when the second changes; the start value -1 makes the first frame
    // write it for 0 as well.
    if (std::exchange(displayedRefreshSeconds, seconds) == seconds) return;
    // The day's adverts are there after a start of the game.
    At<Label>("Root/AD/ADRefreshBG/ADRefreshTime").SetText(seconds > 0 ? EngineExtension::ToTimeStr(seconds) + "后刷新" : "重启游戏后刷新");
}

// The ticket is given even if the player has closed this meanwhile.
void TowerTicketBuyPanel::ADBuyBtnCB() {
    // The callback is tied to the tower model and uses nothing of this panel.
    At<ADButton>("Root/AD/ADBuy").ShowRewardAD("TowerTicketBuy", {&DataContral::Tower(), [](bool hasWatched) {
        if (hasWatched) DataContral::Tower().TryClaimTicketAfterAd();
    }});
}
