// The player's attributes.
#pragma once

#include "engine/object/Ref.h"

class PASystem : public Object {
public:
    static PASystem& Inst();
    void Init();                                         // once all models of a load are there

    // No news of the combat power while the main scene loads.
    void SuspendCombatPowerTips();
    void ResetCombatPowerTipBaseline();
};
