// Knows which living enemies are within reach of the hero's weapon.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Node.h"

class Attacked;
class SphereCollider;
class WeaponItemModel;

class PlayerTargetSensor : public Component {
    COMPONENT(PlayerTargetSensor, Component, enemyLayerMask, overlapBufferSize)
public:
    Listeners<> TargetsChanged{"TargetsChanged"};

    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    float Radius() const;
    int Count() const { return int(targets.size()); }
    void SetWeapon(const WeaponItemModel* weapon);
    void SetRadius(float radius);
    void RefreshTargets();                                                   // asks the physics anew
    bool HasValidTarget();
    Attacked* GetNearestTarget(Vec3 origin);                                 // on the ground plane; none when there is none
    int GetValidTargets(std::vector<Ref<Attacked>>& result);
    void RemoveTarget(Attacked& enemy);
    void ClearTargets();

private:
    static Attacked* GetEnemy(Collider& other);
    bool AddTarget(Attacked* enemy);
    bool DropDead();

    uint32_t enemyLayerMask = 0;
    int overlapBufferSize = 64;
    std::vector<Ref<Attacked>> targets;                  // in order of arrival
    std::vector<Collider*> overlapBuffer;
    Ref<SphereCollider> sensorCollider;
};
