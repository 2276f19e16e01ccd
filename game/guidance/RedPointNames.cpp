#include "game/guidance/RedPointNames.h"

void RedPointNames::InitializeOpenConditions(const FeatureUnlockModel&) {}
