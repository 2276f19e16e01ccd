// Foes and the real hero, unarmed, on a wide field with the game's tables and clock.
#pragma once

#include "engine/object/Template.h"
#include "game/actors/MainPlayer.h"
#include "game/enemies/AI.h"
#include "tests/core/CoreTest.h"

class AIMap;
class EnemySpawnArea;

class FoeTest : public CoreTest {
protected:
    FoeTest();

    // The first area with one circle in it; its foes are there when this returns.
    EnemySpawnArea& MakeCircle(int enemyID, float radius, const std::string& settings = "");
    AI& Foe(const EnemySpawnArea& circle, int index = 0) const;
    void MoveHero(Vec3 to) const { hero->GetNode().SetPosition(to); }
    void Fight(float seconds) const { Play(seconds, 1 / 90.f); }
    void Strike(AI& foe, float damage) const;            // with the hero's hand
    bool IsHeroHurt() const { return !hero->IsHpFull(); }

    MainPlayer* hero = nullptr;
    AIMap* map = nullptr;
};
