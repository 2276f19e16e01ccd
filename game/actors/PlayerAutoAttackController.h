// While its ability runs, the hero hunts by himself once the player has let go of him: he walks to the nearest foe of the land that he
// is in. Striking whoever comes within reach is his habit anyway. Kings are left to the player.
#pragma once

#include "engine/navigation/Navigation.h"

class BaseEnemy;
class Collider;
class MainPlayer;

class PlayerAutoAttackController : public Component {
    COMPONENT(PlayerAutoAttackController, Component, autoStartDelay, searchRange, scanInterval)
public:
    float autoStartDelay = 3;                            // seconds of game time since the player last steered
    float searchRange = 10;
    float scanInterval = 0.25f;                          // seconds between two looks around while he walks

    bool IsAutoAttacking() const { return isAutoAttacking; }
    void StopAutoAttack();

    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    bool IsAllowed() const;
    void SetAutoAttacking(bool value);
    void Walk(float seconds);
    void FindNearestEnemyInSearchRange();
    bool IsTargetValid() const;
    bool IsAt(Vec3 corner) const;
    bool FindWay(Vec3 to);                               // to the next corner; false when nothing leads there

    Ref<MainPlayer> player;
    Ref<NavAgent> agent;
    NavPath navPath;
    Ref<BaseEnemy> moveTarget;
    std::optional<Vec3> moveCorner;
    float idleTime = 0, scanTimer = 0;
    bool isAutoAttacking = false, hasWarnedAgentUnavailable = false;
    std::vector<Collider*> found;
    std::vector<BaseEnemy*> foes;
};
