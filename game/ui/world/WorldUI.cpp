/*
 * Sets its node's scale and position by evolution rank, on enabling and on each evolution while
 * active. One that happens while it is inactive is caught up by OnEnable.
 */
#include "game/ui/world/WorldUI.h"

#include "engine/object/Node.h"
#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/growth/EvolveModel.h"

COMPONENT_TYPE(WorldUI)

void WorldUI::OnCreate() { EvtDispatcher::AddListener(Events::OnPlayerEvolution, Bind<&WorldUI::OnPlayerEvolution>(this)); }

void WorldUI::OnPlayerEvolution() { if (IsActive()) AdiustUI(); }

void WorldUI::AdiustUI() {
    if (ScaleList.empty()) return;
    // With 3 scales, rank 5 takes index 2. The index is bounded by ScaleList alone, so PosList
    // needs as many entries when IsChangePos is set, or at() throws.
    const size_t rank = std::min(size_t(DataContral::EvolveSystem().Rank()), ScaleList.size() - 1);
    if (IsChangeScale) GetNode().SetLocalScale(Vec3::One() * ScaleList[rank]);
    if (IsChangePos) GetNode().SetLocalPosition(PosList.at(rank));
}
