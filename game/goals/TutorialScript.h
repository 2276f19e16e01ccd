// What the tutorials teach, step by step. Each call makes new steps: they serve only once.
#pragma once

#include "game/goals/BaseTutorial.h"

std::vector<TutorialGroup> CreateMainlineGroups();
std::vector<TutorialGroup> CreateMergeGroups();
std::vector<TutorialGroup> CreateAdvancedGroups();
