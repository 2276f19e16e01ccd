// For testers: after some taps on its button it gives a present, a few times for each key. Only in debug mode.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Component.h"
#include "game/core/GameTypes.h"

class DebugBtn : public Component {
    COMPONENT(DebugBtn, Component, Key, GiftNum, ClickNum, IsReward, RewardType, RewardNum)
public:
    std::string Key;                                     // counts the presents
    int GiftNum = 1, ClickNum = 5;
    bool IsReward = false;
    CurrencyType RewardType{};
    int RewardNum = 0;
    Listeners<> DebugEvent{"DebugBtn"};                  // with each present

    void OnCreate() override;

private:
    void OnClick();
    int num = 0;                                         // taps so far
};
