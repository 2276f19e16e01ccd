// Saved: an ability that lasts for a while.
#pragma once

#include "engine/base/Describe.h"

#include <map>
#include <string>
#include <variant>

enum class TempAbilityOfflinePolicy : int { CountOffline, PauseOffline, SessionOnly };
DESCRIBE_ENUM(TempAbilityOfflinePolicy, CountOffline, PauseOffline, SessionOnly)

using TempAbilityState = std::map<std::string, std::variant<bool, int, float, std::string>>; // comes back as the same type

struct TempAbilityRecord {
    std::string Key, TypeId;
    float RemainingTime = 0;                             // seconds; -1 = without end
    TempAbilityOfflinePolicy OfflinePolicy = TempAbilityOfflinePolicy::CountOffline;
    bool IsPaused = false;
    TempAbilityState CustomState;

    bool IsUnlimited() const { return RemainingTime == -1; }
};
DESCRIBE(TempAbilityRecord, (), (Key, TypeId, RemainingTime, OfflinePolicy, IsPaused, CustomState))
