// Where a foe may wander. Each has one; what its template brings along goes before what its behaviour would choose.
#pragma once

#include "engine/object/Component.h"

class AI;
class EnemyPatrolPath;

class EnemyMoveAreaMode : public Component {
    COMPONENT(EnemyMoveAreaMode, Component)
public:
    virtual void Init(AI& enemy);
    virtual Vec3 GetRandomPos() = 0;
    virtual bool IsInRange(Vec3 pos) = 0;
    virtual bool IsTower() const { return false; }

protected:
    Vec3 RandomPosAroundHome();                          // in the square around it; home itself when all tries fail
    Ref<AI> Enemy;
};

// Near home: along its circle's path, else in its circle, else around its place.
class LocalEnemyMoveAreaMode : public EnemyMoveAreaMode {
    COMPONENT(LocalEnemyMoveAreaMode, EnemyMoveAreaMode)
public:
    Vec3 GetRandomPos() override;
    bool IsInRange(Vec3 pos) override;

private:
    bool TryGetPatrolPoint(const EnemyPatrolPath& path, Vec3& point) const;
    uint32_t AreaMask() const;
};

// Every area that is open.
class WorldEnemyMoveAreaMode : public EnemyMoveAreaMode {
    COMPONENT(WorldEnemyMoveAreaMode, EnemyMoveAreaMode)
public:
    void Init(AI& enemy) override;
    Vec3 GetRandomPos() override;
    bool IsInRange(Vec3 pos) override;
    uint32_t AreaMask() const { return areaMask; }

private:
    void RefreshAreaMask();
    uint32_t areaMask = 0;
};
