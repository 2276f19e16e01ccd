/*
 * Fills one row of a pass and lets the player claim its two gifts. Init binds the row to a track
 * and a level, and Refresh derives what is visible from the track's answers, so the row holds no
 * claim state of its own. The claim handlers don't redraw the row: that is left to whoever calls
 * Refresh.
 */
#include "game/screens/goals/PassRow.h"

#include "engine/ui/Controls.h"
#include "game/growth/RewardBundle.h"
#include "game/screens/RewardPanel.h"
#include "game/ui/ADButton.h"
#include "game/ui/BaseItemUI.h"
#include "game/ui/ImageNumList.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(PassRow)

void PassRow::OnMade() {
    GetNode().Get("NormalReward/NormalGet").Need<Button>().onClick.Add(Bind<&PassRow::NormalGetBtnCB>(this));
    GetNode().Get("ADReward/ADGet").Need<Button>().onClick.Add(Bind<&PassRow::ADGetBtnCB>(this));
}

void PassRow::Init(RewardTrack& rewards, const RewardTrack::Step& data, const char* place) {
    track = rewards;
    level = data.LV;
    advertPlace = place;
    // The level is written as text, as picture digits, or not at all, depending on which of these
    // nodes the row has.
    if (const Node* const text = GetNode().Find("TargetLV")) text->Need<Label>().SetText(std::to_string(level));
    if (const Node* const digits = GetNode().Find("Layer/LayerNum")) digits->Need<ImageNumList>().SetNumber(level);
    GetNode().Get("NormalReward/NormalItemUI").Need<BaseItemUI>().Init(RewardBundle::Display(data.Normal), true);
    GetNode().Get("ADReward/ADItemUI").Need<BaseItemUI>().Init(RewardBundle::Display(data.Advertisement), true);
    Refresh();
}

void PassRow::Refresh() {
    const bool isOpen = track->IsUnlocked(level), hasFree = track->IsNormalClaimed(level), hasAdvert = track->IsAdvertisementClaimed(level);
    const auto show = [this](std::initializer_list<const char*> parts, bool isShown) {
        for (const char* part : parts) GetNode().Get(part).SetActive(isShown);
    };
    // An open level with nothing claimed shows the free button alone. Once that gift is taken, its
    // Finish mark and the advert button appear, and after the advert gift the whole row counts as
    // finished.
    show({"NormalReward/NormalTip", "NormalReward/NormalGet"}, isOpen && !hasFree);
    show({"NormalReward/NormalFinish"}, hasFree);
    show({"ADReward/ADTip", "ADReward/ADGet"}, isOpen && hasFree && !hasAdvert);
    show({"ADReward/ADFinish"}, hasAdvert);
    show({"Lock"}, !isOpen);
    show({"Finish"}, isOpen && hasFree && hasAdvert);
}

void PassRow::NormalGetBtnCB() {
    ItemDisplayInfo reward;
    // TryClaimNormal decides whether the gift is due, so a second tap that it refuses opens no
    // reward panel.
    if (track->TryClaimNormal(level, reward)) UIRoot::Add<RewardPanel>().ShowReward(reward);
}

// The pass itself hears the answer: who has left the screen meanwhile gets his gift all the same.
void PassRow::ADGetBtnCB() {
    // The callback captures the track and a copy of the level, not this row, which may be gone
    // when the advert ends.
    RewardTrack& pass = *track;
    GetNode().Get("ADReward/ADGet").Need<ADButton>().ShowRewardAD(advertPlace, {&pass, [&pass, step = level](bool hasWatched) {
        ItemDisplayInfo reward;
        if (hasWatched && pass.TryClaimAdvertisement(step, reward)) UIRoot::Add<RewardPanel>().ShowReward(reward);
    }});
}
