// An advert that ends when the test says so.
#pragma once

#include "game/online/SDKManager.h"

// Keeps the callback of a reward advert until the test calls Answer, and counts as showing for as
// long as it holds one.
class SlowAdvert : public SDKManager {
    COMPONENT(SlowAdvert, SDKManager)
public:
    bool IsRewardADReady() const override { return true; }
    void ShowRewardAD(const std::string&, Callback<bool> completed) override { answer = std::move(completed); }
    bool IsRewardADShowing() const override { return bool(answer); }
    // The callback is taken out before it is called, so it finds no advert showing and may start
    // the next one without losing it.
    void Answer(bool hasWatched) { std::exchange(answer, {})(hasWatched); }
    Callback<bool> answer;
};
