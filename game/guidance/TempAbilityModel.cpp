/*
 * Holds the caller's records by reference, so they must outlive it, and picks the function that
 * saves them.
 */
#include "game/guidance/TempAbilityModel.h"

#include "game/core/DataContral.h"

TempAbilityModel::TempAbilityModel(Records& records, std::function<void()> save)
    : records(records), save(save ? std::move(save) : DataContral::SaveData) {}

void TempAbilityModel::Update(float) {}
void TempAbilityModel::PrepareForSave() {}
bool TempAbilityModel::HasAbility(const std::string&) const { return false; }
