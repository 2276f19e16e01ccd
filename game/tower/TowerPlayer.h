// The hero in the tower. He carries nothing, learns nothing and doesn't get up again; the battle decides what follows.
#pragma once

#include "game/actors/BasePlayer.h"

class TowerPlayer : public BasePlayer {
    COMPONENT(TowerPlayer, BasePlayer)
public:
    Listeners<float, float> HealthChanged{"TowerPlayer.HealthChanged"};      // now, and when he is well
    Listeners<> Died{"TowerPlayer.Died"};

    void Init() override;
    float FullHP() const override { return fullHP; }
    void RefreshHP() override;
    void OnDeath() override;
    void RefreshSpeed() override;
    void RefreshMaxHealth() override;
    void RefreshAttackSpeed() override;
    float AttackSpeed(AttributeQueryContext hand) const override;            // slower than usual too, unlike on the map
    bool PreserveStartedSkills() const override { return true; }
    Routine PlayFinalDeathAnimation();                   // ends with it

private:
    float fullHP = 0;
};
