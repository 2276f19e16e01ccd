/*
 * Queues a hidden cell for each reward and lets a routine uncover them one by one. ShowRewards
 * fills the queue and RevealRewards empties it, so the list may come after the panel has opened.
 */
#include "game/screens/RewardPanel.h"

#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/time/Tween.h"
#include "engine/ui/Controls.h"
#include "game/core/AudioControl.h"
#include "game/ui/BaseItemUI.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(RewardPanel)

void RewardPanel::Init() {
    PopUpPanel::Init();
    AudioControl::ShowSFX("获得弹窗");
    At<Button>("Root/Close").onClick.Add(Bind<&RewardPanel::CloseBtnCB>(this));
    GetNode().Get("Root/RewardList/BaseItemUI").SetActive(false);
    StartRoutine(RevealRewards());
}

void RewardPanel::ShowRewards(const std::vector<ItemDisplayInfo>& rewards) {
    // An empty list is logged and leaves the cells of an earlier call as they are.
    if (rewards.empty()) return Log::Error("奖励展示失败：奖励列表为空。");
    RewardItems.clear();
    for (const Ref<Node>& old : std::exchange(CreatedItems, {})) if (old) ::Destroy(*old);
    Node& source = GetNode().Get("Root/RewardList/BaseItemUI");
    for (const ItemDisplayInfo& reward : rewards) {
        Node& cell = Instantiate(source, source.Parent());
        cell.Need<BaseItemUI>().Init(reward, true);
        CreatedItems.emplace_back(cell);
        RewardItems.emplace_back(cell);
    }
}

Routine RewardPanel::RevealRewards() {
    for (;;) {
        // An empty queue doesn't end the routine, it looks again on the next frame.
        co_await NextFrame();
        if (RewardItems.empty()) continue;
        const Ref<Node> cell = RewardItems.front();
        RewardItems.pop_front();
        if (!cell) continue;
        cell->SetActive(true);
        cell->SetLocalScale({0.01f, 0.01f, 0.01f});
        Tweens::Scale(*cell, 1, 0.3f).SetEase(Ease::OutBack).SetRealTime();
        // Shorter than the growth of 0.3 s, so the next cell starts while this one is still
        // settling.
        co_await RealSeconds(0.25f);
    }
}

