// How one kind of foe moves, strikes, and what its blows show and throw. Text assets "Config/Enemy/<id>".
#pragma once

#include "game/combat/CombatActionShow.h"
#include "game/combat/CommonAnimSet.h"

struct EnemyAnimSet : CommonAnimSet {
    std::string EnemyKey;
    std::vector<CombatActionShow> ActionShows;

    const CombatActionShow* FindAction(CombatActionKey actionKey, CombatActionEventType eventType, std::string_view customEventName) const {
        return CombatActionShowUtility::Find(ActionShows, actionKey, eventType, customEventName);
    }
};
DESCRIBE(EnemyAnimSet, (CommonAnimSet), (EnemyKey, ActionShows))

using EnemyAnimSetRef = std::shared_ptr<const EnemyAnimSet>;
void ReadValue(const struct Value& value, EnemyAnimSetRef& out, struct TemplateScope& scope);        // "Config/Enemy/1001"
