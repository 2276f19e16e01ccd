/*
 * Checks, takes and gives back a price held as two parallel lists, currency types and amounts. An
 * empty price can be paid and changes nothing.
 */
#include "game/growth/CurrencyCost.h"

#include "game/core/DataContral.h"
#include "game/core/models/WorldModel.h"

bool CurrencyCost::CanPay() const {
    const WorldModel& world = DataContral::CurrentWorld();
    for (size_t i = 0; i < Types.size(); i++) if (!world.IsCurrencyEnough(CurrencyType(Types[i]), Nums[i])) return false;
    return true;
}

// Doesn't test the stock itself, so CanPay comes first.
void CurrencyCost::Pay() const {
    for (size_t i = 0; i < Types.size(); i++) DataContral::CurrentWorld().SetCurrency(CurrencyType(Types[i]), -Nums[i]);
}

void CurrencyCost::Refund() const {
    for (size_t i = 0; i < Types.size(); i++) DataContral::CurrentWorld().SetCurrency(CurrencyType(Types[i]), Nums[i]);
}
