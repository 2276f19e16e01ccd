// How simple the world's picture has to be for the game to stay fluent. When most frames of two seconds were slow it gets simpler.
// Whether there is room again can't be seen, since displays hold frames back, so it is tried after a while, and where that failed,
// not again for long.
#pragma once

class Pace {
public:
    static constexpr int Simplest = 3;
    explicit Pace(float fewestFrames) : longestFrame(1 / fewestFrames) {}    // that are fluent, in a second
    int Simpler() const { return simpler; }              // 0: everything is drawn
    void Count(float seconds);                           // what a frame took
    void Restart() { frames = slow = 0, passed = 0; }    // those before tell nothing

private:
    float longestFrame;
    int simpler = 0, frames = 0, slow = 0;
    float passed = 0, calm = 0, patience = 10;           // seconds
    bool isTrying = false;
};
