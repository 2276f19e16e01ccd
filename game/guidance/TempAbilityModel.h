// Abilities that last for a while.
#pragma once

#include "engine/object/Ref.h"
#include "game/guidance/TempAbilityRecord.h"

#include <functional>

class TempAbilityModel : public Object {
public:
    using Records = std::map<std::string, TempAbilityRecord>;

    // Works on these very records. Without `save` it saves the game.
    explicit TempAbilityModel(Records& records, std::function<void()> save = {});

    void Update(float seconds);
    void PrepareForSave();                               // writes the running abilities into the records
    bool HasAbility(const std::string& key) const;

private:
    Records& records;
    std::function<void()> save;
};
