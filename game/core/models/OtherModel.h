// Auto-attack: once for free, then for an advert.
#pragma once

#include "engine/object/Callback.h"

struct OtherInfo;

class OtherModel : public Object {
public:
    void Init(OtherInfo& info) { this->info = &info; }

    bool IsAutoAttackActive() const;
    bool CanClaimFreeAutoAttack() const;
    bool CanClaimAutoAttackAD() const;
    bool ClaimFreeAutoAttack();
    // `completed` hears whether it began, and nothing when there is no advert to be had.
    // `show` shows an advert for the named place: that of the screen's button.
    using ShowAdvert = std::function<void(const std::string& place, Callback<bool> answer)>;
    void RequestAutoAttackAD(const ShowAdvert& show, Callback<bool> completed);

private:
    bool AddAbility();                                   // false when it runs already
    OtherInfo* info = nullptr;
    bool autoAttackADPending = false;
};
