/*
 * Shows the day's steps of free diamonds and lets the player claim the current one, directly or
 * after an advert. The amounts are written once in Init, while RefreshState reads the index and
 * the claim rights from the model whenever it reports a change. Both buttons only ask the model,
 * and the reward panel opens just when the claim has succeeded.
 */
#include "game/screens/shop/ShopDiamondSection.h"

#include "engine/ui/Controls.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/NumberTexts.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/models/GameModel.h"
#include "game/screens/RewardPanel.h"
#include "game/shop/ShopModel.h"
#include "game/ui/ADButton.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(ShopDiamondSection)

static constexpr auto& Steps = Const::ShopDiamondRewardAmounts;

// The nodes count from 1 and the steps from 0: step 0 is List/Reward1.
static std::string PathOf(int step) { return fmt::format("List/Reward{0}", step + 1); }

void ShopDiamondSection::Init(ShopModel& shopModel) {
    model = shopModel;
    model->StateChanged.Add(Bind<&ShopDiamondSection::RefreshState>(this));
    GetNode().Get("Get/Free").Need<Button>().onClick.Add(Bind<&ShopDiamondSection::FreeBtnCB>(this));
    GetNode().Get("Get/ADButton").Need<Button>().onClick.Add(Bind<&ShopDiamondSection::ADButtonBtnCB>(this));
    for (int i = 0; i < int(Steps.size()); i++) {
        const Node& reward = GetNode().Get(PathOf(i));
        reward.Get("Icon").Need<Image>().SetPicture(DataContral::Config().GetCurrencyIcon(CurrencyType::Diamond));
        reward.Get("Num").Need<Label>().SetText("x" + EngineExtension::ToNumString(Steps[size_t(i)]));
    }
    RefreshState();
}

void ShopDiamondSection::RefreshState() {
    // The steps before the index are claimed and those after it are still to come. With index 2,
    // steps 0 and 1 show Claimed, 2 shows Current and the rest UnClaimed; an index past the last
    // step shows all as claimed.
    const int current = model->FreeDiamondRewardIndex();
    for (int i = 0; i < int(Steps.size()); i++) {
        const Node& reward = GetNode().Get(PathOf(i));
        reward.Get("Claimed").SetActive(i < current);
        reward.Get("Current").SetActive(i == current);
        reward.Get("UnClaimed").SetActive(i > current);
    }
    GetNode().Get("Get/Free").SetActive(model->CanClaimFreeDiamond());
    GetNode().Get("Get/ADButton").SetActive(model->CanClaimFreeDiamondAfterAdvertisement());
    GetNode().Get("Get/ADButton").Need<ADButton>().SetBusinessInteractable(model->CanClaimFreeDiamondAfterAdvertisement());
    Node& completed = GetNode().Get("Get/Completed");
    completed.SetActive(!model->HasFreeDiamondReward());
    // When the day has ended during this run, waiting for tomorrow isn't enough: the text asks for
    // a restart.
    completed.Need<Label>().SetText(DataContral::Game->HasDayEnded() ? "重启游戏后领取" : "明天再来");
}

void ShopDiamondSection::FreeBtnCB() {
    ItemDisplayInfo reward;
    if (model->TryClaimFreeDiamond(reward)) UIRoot::Add<RewardPanel>().ShowReward(reward);
}

void ShopDiamondSection::ADButtonBtnCB() {
    GetNode().Get("Get/ADButton").Need<ADButton>().ShowRewardAD("ShopDiamond", {this, [this](bool hasWatched) {
        ItemDisplayInfo reward;
        // An advert that was broken off claims nothing; the model is asked only after a full one.
        if (hasWatched && model->TryClaimFreeDiamondAfterAdvertisement(reward)) UIRoot::Add<RewardPanel>().ShowReward(reward);
    }});
}
