// What one step costs, in one or several currencies. Types are CurrencyTypes, each with the amount at the same place in Nums.
#pragma once

#include "game/core/GameTypes.h"

#include <vector>

struct CurrencyCost {
    std::vector<int> Types;
    std::vector<float> Nums;

    void Add(int type, float num) {
        if (!(num > 0)) return;
        Types.push_back(type);
        Nums.push_back(num);
    }
    void Add(CurrencyType type, float num) { Add(int(type), num); }
    bool CanPay() const;                                 // also when it is free
    void Pay() const;                                    // unchecked: ask CanPay first
    void Refund() const;
};
