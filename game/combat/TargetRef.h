// A unit to aim at. Once it was brought back to life it is another one: who kept the old one reads none.
#pragma once

#include "game/combat/Attacked.h"

class TargetRef {
public:
    TargetRef() = default;
    TargetRef(Attacked* unit) : unit(unit), spawnVersion(unit ? unit->SpawnVersion : 0) {}
    Attacked* Get() const {
        Attacked* found = unit.Get();
        return found && found->SpawnVersion == spawnVersion ? found : nullptr;
    }
    explicit operator bool() const { return Get(); }
    int SpawnVersion() const { return spawnVersion; }

private:
    Ref<Attacked> unit;
    int spawnVersion = 0;
};
