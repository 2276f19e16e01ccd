// Auto-attack: once for free, then for an advert.
#pragma once

#include "engine/object/Ref.h"


struct OtherInfo;

class OtherModel : public Object {
public:
    void Init(OtherInfo& info) { this->info = &info; }

    bool IsAutoAttackActive() const;
    bool CanClaimFreeAutoAttack() const;
    bool CanClaimAutoAttackAD() const;
    bool ClaimFreeAutoAttack();

private:
    bool AddAbility();                                   // false when it runs already
    OtherInfo* info = nullptr;
    bool autoAttackADPending = false;
};
