/*
 * Sets the grey of the ground paint below its node, and whether Freed is shown, from the state of
 * the world on start. Afterwards it follows two events that carry an area index and ignores those
 * of other areas. A land that was open already is coloured at once, one that opens now blends.
 */
#include "game/world/scenery/LandLook.h"

#include "engine/render/GroundPaint.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/models/WorldModel.h"

COMPONENT_TYPE(LandLook)

void LandLook::OnStart() {
    for (GroundPaint* each : GetNode().GetAllInChildren<GroundPaint>()) grounds.emplace_back(each);
    const WorldModel& world = DataContral::CurrentWorld();
    // Areas up to the current one are open: with the current index 2, area 2 gets 0 and area 3
    // gets 1.
    SetGrey(world.CurrentAreaIndex() >= AreaIndex ? 0 : 1);
    EngineExtension::SetActiveBetter(Freed, std::ranges::count(world.DefeatedAreaBossIndices(), AreaIndex) > 0);
    EvtDispatcher::AddListener(Events::OnNewAreaUnlock, Bind<&LandLook::OnNewAreaUnlock>(this));
    EvtDispatcher::AddListener(Events::OnAreaBossFirstDefeated, Bind<&LandLook::OnAreaBossFirstDefeated>(this));
}

void LandLook::SetGrey(float grey) { for (const Ref<GroundPaint>& each : grounds) if (each) each->grey = grey; }

// Slow enough to be seen when the camera has come to the gate.
void LandLook::OnNewAreaUnlock(const EvtArgs& args) {
    if (args.Get<int>(0) != AreaIndex) return;
    // Grey for 3 more seconds, then down to 0 within 8, in real time, so slowed game time doesn't
    // stretch it.
    blend = Tweens::Value(1, 0, 8, [this](float grey) { SetGrey(grey); }, this).SetDelay(3).SetRealTime();
}

void LandLook::OnAreaBossFirstDefeated(const EvtArgs& args) {
    if (args.Get<int>(0) == AreaIndex) EngineExtension::SetActiveBetter(Freed, true);
}
