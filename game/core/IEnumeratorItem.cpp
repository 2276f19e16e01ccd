/*
 * Empties the slot first, then starts the next routine on the host or, without one, on the game
 * clock.
 */
#include "game/core/IEnumeratorItem.h"

#include "game/core/GameSupport.h"

void IEnumeratorItem::Start(Routine routine) {
    item.Stop();
    Component& runner = host.Id() ? *host : *GameSupport::Inst;
    item = runner.StartRoutine(std::move(routine));
}
