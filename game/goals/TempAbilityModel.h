// What the player can do for a while: the auto-attack, the portal home.
//
//     abilities.AddAbility(TempAbility::AutoAttack());
//     abilities.StateChanged.Add(Bind<&BackHomePortal::OnAbilityChanged>(this));     // told the key: then ask GetAbility
// Time runs with the game's. An ability that is gone has no record.
#pragma once

#include "engine/base/Maths.h"
#include "game/core/EvtDispatcher.h"
#include "game/goals/TempAbilityRecord.h"

namespace TempAbility {
inline constexpr const char* AutoAttackKey = "AutoAttack";
inline constexpr const char* BackHomeKey = "BackHomePortal";

TempAbilityRecord AutoAttack();
TempAbilityRecord BackHome(Vec3 arrivalPosition);        // where its other end stands
Vec3 ArrivalPosition(const TempAbilityRecord& backHome);
}

class TempAbilityModel : public Object {
public:
    using Records = std::map<std::string, TempAbilityRecord>;
    explicit TempAbilityModel(Records& saved);           // works on these very records

    // It began, was begun anew, or ended.
    Listeners<const std::string&> StateChanged{"TempAbility.StateChanged"};

    bool HasAbility(const std::string& key) const { return GetAbility(key); }
    const TempAbilityRecord* GetAbility(const std::string& key) const;       // or none
    bool AddAbility(TempAbilityRecord ability);          // saves. False: it ran already, and begins anew
    bool RemoveAbility(const std::string& key);          // saves. False: there was none
    void Update(float seconds);                          // saves when one ends

private:
    void OnOfflineBack(const EvtArgs& args);
    template <class Counts> void PassTime(float seconds, Counts&& counts);

    Records& saved;
    Records session;                                     // those that end with the game
};
