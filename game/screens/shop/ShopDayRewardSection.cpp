/*
 * Fills the daily shop with one cell for each offer of its model and keeps the advert button and
 * the countdown up to date. Init must run before the rest, as it sets the model and makes the
 * cells. StateChanged brings the state of the advert, while the countdown has no event and is
 * written again by OnFrame every 60 real seconds.
 */
#include "game/screens/shop/ShopDayRewardSection.h"

#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "game/core/EngineExtension.h"
#include "game/screens/shop/ShopItem.h"
#include "game/shop/ShopDayRewardModel.h"
#include "game/ui/ADButton.h"

COMPONENT_TYPE(ShopDayRewardSection)

void ShopDayRewardSection::Init(ShopDayRewardModel& dayRewardModel) {
    model = dayRewardModel;
    model->StateChanged.Add(Bind<&ShopDayRewardSection::RefreshState>(this));
    GetNode().Get("Refresh/ADButton").Need<Button>().onClick.Add(Bind<&ShopDayRewardSection::ADButtonBtnCB>(this));
    const std::vector<Node*> cells = EngineExtension::CloneRows(GetNode().Get("RewardList/ShopItem"), int(model->Items().size()));
    for (size_t i = 0; i < cells.size(); i++) cells[i]->Need<ShopItem>().Init(*model->Items()[i]);
    RefreshState();
    RefreshCountdown();
}

void ShopDayRewardSection::RefreshState() {
    // One answer switches everything: either the advert button and its count are visible, or
    // Completed is.
    const bool canRefresh = model->CanRefreshAfterAdvertisement();
    GetNode().Get("Refresh/ADButton").SetActive(canRefresh);
    GetNode().Get("Refresh/ADButton").Need<ADButton>().SetBusinessInteractable(canRefresh);
    Label& scale = GetNode().Get("Refresh/ADScale").Need<Label>();
    scale.SetText(fmt::format("刷新 {0}/{1}", model->RefreshADRemainingCount(), ShopDayRewardModel::DailyRefreshLimit));
    scale.GetNode().SetActive(canRefresh);
    GetNode().Get("Refresh/Completed").SetActive(!canRefresh);
}

void ShopDayRewardSection::RefreshCountdown() {
    const int hours = model->GetRemainingRefreshHours();
    // With no hours left the offers don't change under the player; the text asks for a restart
    // instead.
    GetNode().Get("RefreshTime").Need<Label>().SetText(hours > 0 ? fmt::format("{0}小时后刷新", hours) : "重启游戏后刷新");
    nextCountdownRefreshTime = Time::RealNow() + 60;
}

void ShopDayRewardSection::OnFrame() { if (model && Time::RealNow() >= nextCountdownRefreshTime) RefreshCountdown(); }

void ShopDayRewardSection::ADButtonBtnCB() {
    GetNode().Get("Refresh/ADButton").Need<ADButton>().ShowRewardAD("ShopDayRefresh", {this, [this](bool hasWatched) {
        // Only the model is told; what it changes comes back through StateChanged.
        if (hasWatched) model->TryRefreshAfterAdvertisement();
    }});
}
