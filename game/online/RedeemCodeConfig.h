// Redeem codes and what they pay.
#pragma once

#include "game/core/ItemRewardInfo.h"

#include <string>
#include <vector>

struct RedeemCodeData {
    std::string code;                                    // upper case
    std::vector<ItemRewardInfo> Rewards;                 // each thing once, as they are shown

    static std::string Normalised(const std::string& typed);                 // without blanks around it, in capital letters
};

struct RedeemCodeConfig {
    std::vector<RedeemCodeData> codes;

    // From the publisher's JSON. One broken rule refuses all of it: raises InvalidOperation with the rule.
    static RedeemCodeConfig Read(const std::string& json);
};
