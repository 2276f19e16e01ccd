// Redeem codes and what they pay.
#pragma once

#include "game/core/ItemRewardInfo.h"

#include <string>
#include <vector>

struct RedeemCodeData {
    std::string code;                                    // upper case
    std::vector<ItemRewardInfo> Rewards;                 // each thing once, as they are shown
};

struct RedeemCodeConfig {
    std::vector<RedeemCodeData> codes;
};
