// Auto-attack: once for free, then for an advert.
#pragma once

#include "engine/object/Callback.h"

class ADButton;
struct OtherInfo;

class OtherModel : public Object {
public:
    void Init(OtherInfo& info) { this->info = &info; }

    bool IsAutoAttackActive() const;
    bool CanClaimFreeAutoAttack() const;
    bool CanClaimAutoAttackAD() const;
    bool ClaimFreeAutoAttack();
    // `completed` hears whether it began, and nothing when there is no advert to be had.
    void RequestAutoAttackAD(ADButton& button, Callback<bool> completed);

private:
    bool AddAbility();                                   // false when it runs already
    OtherInfo* info = nullptr;
    bool autoAttackADPending = false;
};
