// The main scene with the real map, as a player finds it, without screens around it.
#pragma once

#include "game/actors/MainPlayer.h"
#include "game/world/FreeControl.h"
#include "tests/core/CoreTest.h"

class WorldTest : public CoreTest {
protected:
    WorldTest();
    void Enter();                                        // the scene, on the save as it is
    void Go(Vec2 place, float seconds = 40);             // walks there, around what stands in the way
    void Wait(float seconds) { Play(seconds, 1 / 90.f); }

    FreeControl* scene = nullptr;
    MainPlayer* hero = nullptr;
};
