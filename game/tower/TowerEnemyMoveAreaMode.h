// The whole stage of the tower. Who has nobody to chase stays where he rose.
#pragma once

#include "game/enemies/EnemyMoveAreaMode.h"

class TowerEnemyMoveAreaMode : public EnemyMoveAreaMode {
    COMPONENT(TowerEnemyMoveAreaMode, EnemyMoveAreaMode)
public:
    void Init(AI& enemy) override;
    Vec3 GetRandomPos() override;
    bool IsInRange(Vec3 pos) override;
    bool IsTower() const override { return true; }
};
