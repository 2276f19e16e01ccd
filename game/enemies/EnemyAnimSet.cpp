/*
 * Hands out one shared, prepared set per asset name: the first read loads and prepares it, later
 * reads get the same one.
 */
#include "game/enemies/EnemyAnimSet.h"

#include "engine/resources/DataAsset.h"

void ReadValue(const Value& value, EnemyAnimSetRef& out, TemplateScope&) {
    static std::map<std::string, EnemyAnimSetRef> loaded;
    EnemyAnimSetRef& set = loaded[value.Text()];
    if (!set) {
        // A copy, since the next two steps alter it.
        auto fresh = std::make_shared<EnemyAnimSet>(*LoadDataAsset<EnemyAnimSet>(value.Text()));
        fresh->TakeClipEvents();
        CombatActionShowUtility::NormalizeShots(fresh->ActionShows);
        set = std::move(fresh);
    }
    out = set;
}
