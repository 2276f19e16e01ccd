/*
 * Heals the hero when he enters, credits what he carries to the current world and empties his
 * load, then announces his return. The same trigger switches between two range displays and plays
 * the matching opening or closing animation.
 */
#include "game/world/village/HomeArea.h"

#include "engine/base/Log.h"
#include "engine/physics/Physics.h"
#include "game/actors/MainPlayer.h"
#include "game/core/AudioControl.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/models/WorldModel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/AnimHelper.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"
#include "game/world/HeroBody.h"

COMPONENT_TYPE(HomeArea)

void HomeArea::OnCreate() {
    hideRange = GetNode().Find("HideRange");
    showRange = GetNode().Find("ShowRange");
    animationHelper = GetNode().GetInChildren<AnimHelper>();
    // Begins in the closed state, to match the closed idle animation below.
    EngineExtension::SetActiveBetter(showRange, false);
    if (animationHelper) animationHelper->Play("Close_Idle");
    else Log::Error("HomeArea 未找到 AnimHelper，基地模型动画无法播放。");
}

void HomeArea::OnTriggerEnter(Collider& other) {
    if (!IsHero(other) || !FreeControl::Inst()) return;
    MainPlayer& player = *FreeControl::Inst()->Player;
    player.RecoveryAll();
    // The sound depends on the returned amount alone; other currencies are credited without it.
    if (GetAllResources(player) > 0) AudioControl::ShowSFX("回城换钱时");
    EvtDispatcher::Trigger(Events::OnBackHome);
    ShowOpen(true);
}

void HomeArea::OnTriggerExit(Collider& other) { if (IsHero(other)) ShowOpen(false); }

void HomeArea::ShowOpen(bool isOpen) {
    EngineExtension::SetActiveBetter(hideRange, !isOpen);
    EngineExtension::SetActiveBetter(showRange, isOpen);
    if (isOpen) PlayAnimation("Open_Start", "Open_Idle");
    else PlayAnimation("Close_Start", "Close_Idle");
}

void HomeArea::PlayAnimation(const char* start, const char* idle) {
    // The idle clip follows when the start clip is done. The helper is checked again then, because
    // it may have gone in the meantime.
    if (animationHelper) animationHelper->Play(start, {this, [this, idle] { if (animationHelper) animationHelper->Play(idle); }});
}

int HomeArea::GetAllResources(MainPlayer& player) {
    // A copy, so the amounts are still there for the return value after CleanAllResources has
    // emptied the hero.
    const MainPlayer::Resources carried = player.TempResources();
    std::vector<std::pair<CurrencyType, float>> earned;
    // The index doubles as the currency type, and empty entries are left out: amounts of 5, 0 and
    // 2 give two entries, for types 0 and 2.
    for (size_t type = 0; type < carried.size(); type++) if (carried[type] > 0) earned.emplace_back(CurrencyType(type), carried[type]);
    if (!earned.empty()) DataContral::CurrentWorld().Earn(earned);
    player.CleanAllResources();
    // Only the display depends on the HUD; by now the amounts are credited either way.
    if (MainPanel* const hud = UIRoot::MainPanel.Get())
        for (const auto& [type, amount] : earned) {
            const Vec3 from = UIRoot::Inst()->GetUIPos(player.Pos());
            if (type == CurrencyType::Gold) hud->ShowCurrency(type, from);
            else hud->ShowOneCurrency(from, type);
        }
    return carried[0];
}
