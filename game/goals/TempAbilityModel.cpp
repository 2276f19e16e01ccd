/*
 * Keeps timed abilities in two maps: the one handed in, and `session` for those that are
 * SessionOnly. AddAbility picks the map by policy, Update and OnOfflineBack both take time off
 * through PassTime, and what runs out leaves through RemoveAbility. A beginning and an end are
 * both announced before they are saved.
 */
#include "game/goals/TempAbilityModel.h"

#include "engine/base/Errors.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"

using Policy = TempAbilityOfflinePolicy;

TempAbilityRecord TempAbility::AutoAttack() {
    return {AutoAttackKey, "auto-attack", Const::AutoAttackDuration, Policy::CountOffline, false, {}};
}

TempAbilityRecord TempAbility::BackHome(Vec3 at) {
    return {BackHomeKey, "back-home-portal", Const::BackHomeDuration, Policy::SessionOnly, false,
        {{"arrivalX", at.x}, {"arrivalY", at.y}, {"arrivalZ", at.z}}};
}

// Reads back what BackHome stored; a record without these three floats raises from at() or
// std::get.
Vec3 TempAbility::ArrivalPosition(const TempAbilityRecord& backHome) {
    const auto read = [&](const char* name) { return std::get<float>(backHome.CustomState.at(name)); };
    return {read("arrivalX"), read("arrivalY"), read("arrivalZ")};
}

TempAbilityModel::TempAbilityModel(Records& saved) : saved(saved) {
    EvtDispatcher::AddListener(Events::OnOfflineBack, Bind<&TempAbilityModel::OnOfflineBack>(this));
}

// The pointer leads into the map, so it must not be kept beyond the ability's removal.
const TempAbilityRecord* TempAbilityModel::GetAbility(const std::string& key) const {
    for (const Records& records : {std::cref(saved), std::cref(session)})
        if (const auto found = records.find(key); found != records.end()) return &found->second;
    return nullptr;
}

bool TempAbilityModel::AddAbility(TempAbilityRecord ability) {
    if (ability.Key.empty()) throw ArgumentError("临时能力 Key 不能为空。", "key");
    if (!std::isfinite(ability.RemainingTime) || (ability.RemainingTime <= 0 && !ability.IsUnlimited()))
        throw ArgumentOutOfRange("duration", "临时能力时长必须大于 0 或为 -1。");
    // Copied because the record is moved into the map, while its key is still needed for the
    // listeners.
    const std::string key = ability.Key;
    const bool isNew = !HasAbility(key);
    (ability.OfflinePolicy == Policy::SessionOnly ? session : saved)[key] = std::move(ability);
    StateChanged(key);
    DataContral::SaveData();
    return isNew;
}

bool TempAbilityModel::RemoveAbility(const std::string& key) {
    if (saved.erase(key) + session.erase(key) == 0) return false;
    StateChanged(key);
    DataContral::SaveData();
    return true;
}

template <class Counts>
void TempAbilityModel::PassTime(float seconds, Counts&& counts) {
    // Written this way round, it turns away NaN as well as zero and negative times.
    if (!(seconds > 0)) return;
    // Collected first, because RemoveAbility erases from the maps being walked. The subtraction
    // stands last in the condition, so paused, unlimited and uncounted abilities keep their time.
    // With 5 seconds left, 8 passing gives -3 and ends it.
    std::vector<std::string> ended;
    for (Records* records : {&saved, &session})
        for (auto& [key, ability] : *records)
            if (!ability.IsPaused && !ability.IsUnlimited() && counts(ability) && (ability.RemainingTime -= seconds) <= 0)
                ended.push_back(key);
    for (const std::string& key : ended) RemoveAbility(key);
}

void TempAbilityModel::Update(float seconds) { PassTime(seconds, [](const TempAbilityRecord&) { return true; }); }

void TempAbilityModel::OnOfflineBack(const EvtArgs& args) {
    PassTime(args.Get<float>(0), [](const TempAbilityRecord& ability) { return ability.OfflinePolicy == Policy::CountOffline; });
}
