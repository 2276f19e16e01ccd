/*
 * Receives the hero at his base: entering the trigger heals him, turns what he carries into
 * currency, announces the return and opens the base model. Leaving it only closes the model again.
 * Both ways go through ShowOpen, which swaps the two range nodes and plays a start clip followed
 * by its idle clip.
 */
#include "game/world/HomeArea.h"

#include "engine/base/Log.h"
#include "engine/physics/Physics.h"
#include "game/actors/MainPlayer.h"
#include "game/core/AudioControl.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/models/WorldModel.h"
#include "game/screens/MainPanel.h"
#include "game/ui/AnimHelper.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(HomeArea)

void HomeArea::OnCreate() {
    hideRange = GetNode().Find("HideRange");
    showRange = GetNode().Find("ShowRange");
    animationHelper = GetNode().GetInChildren<AnimHelper>();
    EngineExtension::SetActiveBetter(showRange, false);
    if (animationHelper) animationHelper->Play("Close_Idle");
    else Log::Error("HomeArea 未找到 AnimHelper，基地模型动画无法播放。");
}

void HomeArea::OnTriggerEnter(Collider& other) {
    if (other.GetNode().Layer() != Const::PlayerLayerIndex || !FreeControl::Inst()) return;
    MainPlayer& player = *FreeControl::Inst()->Player;
    player.RecoveryAll();
    // The returned amount is gold alone, so other resources are handed in without this sound.
    if (GetAllResources(player) > 0) AudioControl::ShowSFX("回城换钱时");
    // Triggered after the hand-in, so listeners find the carried resources already cleared.
    EvtDispatcher::Trigger(Events::OnBackHome);
    ShowOpen(true);
}

void HomeArea::OnTriggerExit(Collider& other) { if (other.GetNode().Layer() == Const::PlayerLayerIndex) ShowOpen(false); }

void HomeArea::ShowOpen(bool isOpen) {
    EngineExtension::SetActiveBetter(hideRange, !isOpen);
    EngineExtension::SetActiveBetter(showRange, isOpen);
    if (isOpen) PlayAnimation("Open_Start", "Open_Idle");
    else PlayAnimation("Close_Start", "Close_Idle");
}

// The idle clip is played from the callback given along with the start clip. It checks the helper
// again, which may be gone by then.
void HomeArea::PlayAnimation(const char* start, const char* idle) {
    if (animationHelper) animationHelper->Play(start, {this, [this, idle] { if (animationHelper) animationHelper->Play(idle); }});
}

int HomeArea::GetAllResources(MainPlayer& player) {
    constexpr int coinsToSee = 15;
    WorldModel& world = DataContral::CurrentWorld();
    MainPanel* const hud = UIRoot::MainPanel.Get();
    const Vec3 from = hud ? UIRoot::Inst()->GetUIPos(player.Pos()) : Vec3{};
    // Kept as a local copy, so the gold can still be returned after CleanAllResources.
    const MainPlayer::Resources carried = player.TempResources();
    // Starts at 1 because index 0 is gold, which is handled below.
    for (size_t type = 1; type < carried.size(); type++) {
        if (carried[type] <= 0) continue;
        world.SetCurrency(CurrencyType(type), float(carried[type]));
        if (hud) hud->ShowOneCurrency(from, CurrencyType(type));
    }
    if (const int gold = carried[0]; gold > 0) {         // the last: it saves, and that is to hold all of it
        if (hud) hud->ShowCurrency(CurrencyType::Gold, from, gold, coinsToSee);
        else world.SetCurrency(CurrencyType::Gold, float(gold));
    }
    player.CleanAllResources();
    return carried[0];
}
