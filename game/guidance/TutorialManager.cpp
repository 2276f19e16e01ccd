#include "game/guidance/TutorialManager.h"

bool TutorialManager::IsMainlineCompleted() { return false; }
