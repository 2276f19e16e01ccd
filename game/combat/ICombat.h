// Who takes part in fights.
#pragma once

#include "engine/object/Ref.h"

struct DamageResult;

class ICombat {
public:
    virtual ~ICombat() = default;
    virtual float GetAttribute(int typeID) const = 0;
    virtual bool IsCombatDead() const = 0;
    // When this returns its hit points are lower, and it is dead at 0.
    virtual void ReceiveDamage(const DamageResult& result) = 0;
    virtual void OnDamageDealt(const DamageResult& result) = 0;              // what its own hit did
};

// Reads as none once the unit is gone: for those who keep it beyond a call.
class CombatRef {
public:
    CombatRef() = default;
    CombatRef(ICombat* unit) : unit(unit), object(dynamic_cast<Object*>(unit)) {}
    ICombat* Get() const { return object ? unit : nullptr; }
    explicit operator bool() const { return Get(); }

private:
    ICombat* unit = nullptr;
    Ref<Object> object;
};
