/*
 * Keeps a list of living enemies inside a trigger sphere as large as the weapon's range. Trigger
 * events add and remove single enemies, while a change of radius rebuilds the list with a physics
 * query. Enemies that die or are switched off inside the sphere are weeded out when someone asks
 * for targets. TargetsChanged tells listeners to look again.
 */
#include "game/actors/PlayerTargetSensor.h"

#include "engine/physics/Physics.h"
#include "game/combat/Attacked.h"
#include "game/core/Const.h"
#include "game/growth/WeaponItemModel.h"

COMPONENT_TYPE(PlayerTargetSensor)

void PlayerTargetSensor::OnCreate() {
    // A mask of 0 means it wasn't configured, and would match no layer.
    if (!enemyLayerMask) enemyLayerMask = Const::AILayer;
    // At least one entry, even if the configured size is 0 or negative.
    overlapBuffer.resize(size_t(std::max(1, overlapBufferSize)));
    sensorCollider = GetNode().Get<SphereCollider>();
    if (sensorCollider) sensorCollider->SetTrigger(true);
}

float PlayerTargetSensor::Radius() const { return sensorCollider ? sensorCollider->Radius() : 0; }

// Without a weapon the radius becomes 0, and the refresh that follows leaves the list empty.
void PlayerTargetSensor::SetWeapon(const WeaponItemModel* weapon) { SetRadius(weapon ? weapon->AttRange() : 0); }

void PlayerTargetSensor::SetRadius(float radius) {
    if (sensorCollider) sensorCollider->SetRadius(std::max(0.f, radius));
    RefreshTargets();
}

void PlayerTargetSensor::RefreshTargets() {
    targets.clear();
    if (sensorCollider && sensorCollider->IsActive() && Radius() > 0) {
        const Vec3 scale = GetNode().Scale();
        // The collider's radius is local, but the query wants world size, so the largest axis
        // counts: radius 2 with a scale of (1, 1.5, -2) gives 4. The absolute value covers
        // mirrored nodes.
        const float radius = Radius() * std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
        const int count = Physics::OverlapSphere(sensorCollider->WorldCentre(), radius, enemyLayerMask, true, overlapBuffer);
        for (int i = 0; i < count; i++) AddTarget(GetEnemy(*overlapBuffer[size_t(i)]));
    }
    // Announced after every refresh, even when the same enemies were found again.
    TargetsChanged();
}

Attacked* PlayerTargetSensor::GetEnemy(Collider& other) {
    if (other.GetNode().Layer() != Const::AILayerIndex) return nullptr;
    auto* const enemy = other.GetNode().GetInParents<Attacked>();
    return enemy && !enemy->IsDeath ? enemy : nullptr;
}

bool PlayerTargetSensor::AddTarget(Attacked* enemy) {
    // An enemy can have several colliders; the second one finds it listed and returns false, so no
    // change is announced.
    if (!enemy || std::find(targets.begin(), targets.end(), enemy) != targets.end()) return false;
    targets.push_back(enemy);
    return true;
}

bool PlayerTargetSensor::DropDead() {
    // Announces nothing itself; the result tells the caller whether anything was removed.
    return std::erase_if(targets, [](const Ref<Attacked>& enemy) { return !enemy || enemy->IsDeath || !enemy->IsActive(); }) > 0;
}

void PlayerTargetSensor::OnTriggerEnter(Collider& other) {
    if (AddTarget(GetEnemy(other))) TargetsChanged();
}

void PlayerTargetSensor::OnTriggerExit(Collider& other) {
    if (Attacked* const enemy = GetEnemy(other)) RemoveTarget(*enemy);
}

void PlayerTargetSensor::RemoveTarget(Attacked& enemy) {
    if (std::erase_if(targets, [&](const Ref<Attacked>& each) { return each == &enemy; }) > 0) TargetsChanged();
}

void PlayerTargetSensor::ClearTargets() {
    if (targets.empty()) return;
    targets.clear();
    TargetsChanged();
}

bool PlayerTargetSensor::HasValidTarget() {
    // A mere question can thus fire TargetsChanged. A listener that asks again finds the dead
    // already gone, so it doesn't go round in circles.
    if (DropDead()) TargetsChanged();
    return !targets.empty();
}

Attacked* PlayerTargetSensor::GetNearestTarget(Vec3 origin) {
    if (DropDead()) TargetsChanged();
    Attacked* nearest = nullptr;
    float best = 0;
    for (const Ref<Attacked>& each : targets) {
        Attacked* const enemy = each.Get();
        if (!enemy) continue;
        const float distance = (enemy->Pos() - origin).Flat().LengthSquared();
        // Squared distances are enough to compare. At equal distance the earlier arrival stays,
        // because only a smaller value replaces it.
        if (!nearest || distance < best) {
            nearest = enemy;
            best = distance;
        }
    }
    return nearest;
}

int PlayerTargetSensor::GetValidTargets(std::vector<Ref<Attacked>>& result) {
    DropDead();
    // Replaces what was in result, so a caller can reuse one vector.
    result = targets;
    return int(result.size());
}
