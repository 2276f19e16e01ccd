// The paths of the red points, and when each may show.
#pragma once

class FeatureUnlockModel;

namespace RedPointNames {
void InitializeOpenConditions(const FeatureUnlockModel& features);
}
