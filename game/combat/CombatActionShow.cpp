/*
 * Finds, tidies and checks the entries of a show list. An entry is known by its action and event
 * type, and for custom events also by its name.
 */
#include "game/combat/CombatActionShow.h"

#include <set>
#include <tuple>

const CombatActionShow* CombatActionShowUtility::Find(const std::vector<CombatActionShow>& list, CombatActionKey actionKey,
    CombatActionEventType eventType, std::string_view customEventName) {
    for (const CombatActionShow& show : list) {
        // Names count for custom events only; of several matches the first in the list wins.
        const bool isNamedSo = !show.IsCustomEvent() || show.CustomEventName == customEventName;
        if (show.ActionKey == actionKey && show.EventType == eventType && isNamedSo) return &show;
    }
    return nullptr;
}

void CombatActionShowUtility::NormalizeShots(std::vector<CombatActionShow>& list) {
    for (CombatActionShow& show : list) {
        show.NormalizeEventName();
        show.Shot.NormalizeForFireMode();
    }
}

bool CombatActionShowUtility::IsValidConfiguration(const std::vector<CombatActionShow>& list) {
    std::set<std::tuple<CombatActionKey, CombatActionEventType, std::string>> seen;
    for (const CombatActionShow& show : list) {
        if (show.IsCustomEvent() && show.CustomEventName.find_first_not_of(" \t\n") == std::string::npos) return false;
        if (show.Shot.HasProjectile && (!show.Shot.Projectile || !show.Shot.ProjectileTemplate)) return false;
        // Other events enter with an empty name, because Find ignores theirs: of two Hit entries
        // for one action, the second could never be found.
        if (!seen.emplace(show.ActionKey, show.EventType, show.IsCustomEvent() ? show.CustomEventName : "").second) return false;
    }
    return true;
}
