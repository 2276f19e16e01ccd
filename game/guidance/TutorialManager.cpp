/*
 * Registers the tutorial component and supplies its one static answer.
 */
#include "game/guidance/TutorialManager.h"

COMPONENT_TYPE(TutorialManager)

bool TutorialManager::IsMainlineCompleted() { return false; }
