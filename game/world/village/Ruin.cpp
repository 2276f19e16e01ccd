/*
 * Hides its node once the matching building is built, either at the start or when the unlock event
 * names its type.
 */
#include "game/world/village/Ruin.h"

#include "engine/object/Node.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/models/PlayerModel.h"

COMPONENT_TYPE(Ruin)

void Ruin::OnStart() {
    // Returns before subscribing, since a ruin that is already hidden has nothing to wait for.
    if (DataContral::Player && DataContral::Player->IsBuilt(BuildType)) return GetNode().SetActive(false);
    EvtDispatcher::AddListener(Events::OnBuildUnlock, Bind<&Ruin::OnBuildUnlock>(this));
}

void Ruin::OnBuildUnlock(const EvtArgs& args) { if (args.Get<int>(0) == int(BuildType)) GetNode().SetActive(false); }
