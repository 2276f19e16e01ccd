/*
 * Takes a dropped piece of currency from its first bounce to its return to the pool. Take enters a
 * pooled piece in the shared list, ConfigureDrop gives it its kind and amount, and PutOut starts
 * it as Bouncing. OnFrame then drives the current stage until Land makes it Resting, the only
 * stage in which a touch can collect it. A successful touch starts the flight, and DestroySelf
 * strikes the piece from the list and gives it back.
 */
#include "game/world/pickups/CurrencyObj.h"

#include "engine/base/Random.h"
#include "engine/render/Renderer.h"
#include "engine/time/Ease.h"
#include "engine/time/Time.h"
#include "game/actors/MainPlayer.h"
#include "game/core/AudioControl.h"
#include "game/core/Const.h"
#include "game/core/EngineExtension.h"
#include "game/core/effects/Pool_OBJ.h"

COMPONENT_TYPE(CurrencyObj)

namespace {
constexpr float DropGravity = 9.81f, BounceDamping = 0.28f, SlideDamping = 0.7f, StopVerticalSpeed = 1.25f;
constexpr float PickupDuration = 0.5f;
constexpr int PickupSounds = 8, PickupSoundConcurrency = 4;

// Lying on the broad side that is nearer to the ground; thin things are thin along their forward.
Quat Flat(Quat rotation) {
    // The sign of the forward's height picks the nearer side: a face.y of -0.3 turns the piece
    // face down. The horizontal part of its up keeps the heading; when that is almost zero it
    // gives no direction, and the world's forward stands in.
    const Vec3 face = rotation * Vec3::Forward(), top = (rotation * Vec3::Up()).Flat();
    return Quat::Look({0, face.y < 0 ? -1.f : 1.f, 0}, top.LengthSquared() > 0.0001f ? top : Vec3::Forward());
}

Quat AnyRotation() { return Quat::FromDegrees({Random().Float(0, 360), Random().Float(0, 360), Random().Float(0, 360)}); }
}

CurrencyObj* CurrencyObj::Take() {
    Node* node = Pool_OBJ::GetResources("CurrencyObj", 1);
    if (!node) return nullptr;
    CurrencyObj& piece = node->Need<CurrencyObj>();
    all.emplace_back(piece);
    return &piece;
}

void CurrencyObj::RecycleSceneCurrency() {
    // Walks a copy, because DestroySelf erases from all and would upset a loop over the list
    // itself.
    const std::vector<Ref<CurrencyObj>> left = all;
    for (const Ref<CurrencyObj>& piece : left) if (piece) piece->DestroySelf();
    all.clear();
}

float CurrencyObj::GetDropGroundY(Vec3 initPos) {
    constexpr float High = 10000;
    RayHit hit;
    const uint32_t ground = Layers::Bit(Layers::Find("Plane"));
    // Starts far above the place so that ground higher than the place is found too: for a y of 5
    // the ray runs from 10005 down to -9995.
    return Physics::Raycast(initPos + Vec3{0, High, 0}, {0, -1, 0}, 2 * High, ground, false, hit) ? hit.point.y : initPos.y;
}

void CurrencyObj::OnCreate() {
    PlayerInteractionOBJ::OnCreate();
    // The renderers are gathered once here, so that PutOut can give them a new phase without a
    // search at each drop.
    const auto flows = [phase = Property("_FlowPhase")](const auto& material) { return material && material->HasProperty(phase); };
    for (Renderer* each : GetNode().GetAllInChildren<Renderer>())
        if (std::ranges::any_of(each->Materials(), flows)) flowRenderers.emplace_back(each);
}

void CurrencyObj::ConfigureDrop(CurrencyType type, int amount) {
    // The number of the currency type is the index of the child that shows, so the order of the
    // children has to match the enum.
    for (int i = 0; i < GetNode().ChildCount(); i++) EngineExtension::SetActiveBetter(&GetNode().Child(i), i == int(type));
    currencyType = type;
    num = amount;
}

void CurrencyObj::PutOut(Vec3 initPos, float ground) {
    stage = Stage::Bouncing;
    hasTouchedGround = false;
    lifetime = 0;
    flyTarget = nullptr;
    groundY = ground;
    GetNode().SetLocalScale(Vec3::One());
    GetNode().SetPose(initPos, AnyRotation());
    // Scale and rotation are set before this, because GetDropRestY reads the world pose. A piece
    // put out at ground level is lifted until its lowest corner is no longer below the ground.
    GetNode().SetPosition({initPos.x, std::max(initPos.y, GetDropRestY()), initPos.z});
    InteractionCollider->SetEnabled(true);
    const float phase = Random().Unit();                 // so that a heap of them doesn't shine in step
    for (const Ref<Renderer>& each : flowRenderers) if (each) each->SetOverride(Property("_FlowPhase"), phase);
    velocity = {Random().Float(-1.5f, 1.5f), Random().Float(-5, 6), Random().Float(-1.5f, 1.5f)};
}

void CurrencyObj::OnFrame() {
    const float seconds = Time::Delta();
    if (stage == Stage::Gone) return;
    if (stage == Stage::Flying) return FlyOn(seconds);
    // Bouncing and resting share this lifetime. A flying piece has already left above, so age
    // can't take it away halfway to the hero.
    if ((lifetime += seconds) >= Const::CurrencyDestroyTime) return DestroySelf();
    if (stage == Stage::Bouncing) Bounce(seconds);
}

float CurrencyObj::GetDropRestY() const {
    const auto& box = static_cast<const BoxCollider&>(*InteractionCollider);
    const Affine& pose = GetNode().World();
    const Vec3 half = box.Size() * 0.5f;
    // Half the height of the turned box: each half side counts by how far its axis points up or
    // down. With unscaled halves of 0.5, 0.1 and 0.3 an upright box gives 0.1, and one tipped 90
    // degrees about z gives 0.5. The centre's offset comes off because the node's origin needn't
    // be the middle of the box.
    const float low = half.x * std::abs(pose.x.y) + half.y * std::abs(pose.y.y) + half.z * std::abs(pose.z.y);
    return groundY + low - pose.Direction(box.Centre()).y;
}

void CurrencyObj::Bounce(float seconds) {
    Node& node = GetNode();
    velocity.y -= DropGravity * seconds;
    const Vec3 place = node.Position() + velocity * seconds;
    const Quat rolled = Quat::FromDegrees({velocity.z * seconds * 45, 0, -velocity.x * seconds * 45}) * node.Rotation();
    // It tumbles freely until the first contact and is then drawn towards lying flat. The
    // exponential keeps that pull independent of the frame rate: 0.1 s makes up about 63 percent,
    // in one step or in ten.
    node.SetPose(place, hasTouchedGround ? Slerp(rolled, Flat(rolled), 1 - std::exp(-10 * seconds)) : rolled);
    // Asked after the new rotation is set, since turning moves the lowest corner.
    const float rest = GetDropRestY();
    if (place.y > rest) return;
    node.SetPosition({place.x, rest, place.z});
    hasTouchedGround = true;
    // A turning corner can reach the ground while the piece still rises; it is lifted then, but
    // neither bounces nor lands.
    if (velocity.y >= 0) return;
    // A fall at speed 4 rebounds at 1.12 and keeps 70 percent of its sideways speed; a fall at 1.2
    // is below the limit and lands.
    if (-velocity.y > StopVerticalSpeed) velocity = velocity * Vec3{SlideDamping, -BounceDamping, SlideDamping};
    else Land();
}

void CurrencyObj::Land() {
    // Has to be set before Offer, which turns away a piece that isn't resting, as OnTouched does.
    stage = Stage::Resting;
    GetNode().SetLayer(Const::ItemLayerIndex);
    Offer();
}

void CurrencyObj::Offer() {
    if (stage != Stage::Resting) return;
    auto* player = dynamic_cast<MainPlayer*>(BasePlayer::Inst());
    const Collider* sensor = player ? player->InteractionSensorCollider() : nullptr;
    if (!sensor || !sensor->IsActive() || sensor->GetNode().Layer() != Const::PlayerTriggerLayerIndex) return;
    if (Physics::Overlap(*sensor, *InteractionCollider)) player->TryHandlePlayerInteraction(this);
}

bool CurrencyObj::OnTouched(MainPlayer& player) {
    // The stage is checked first, so the amount is offered only while the piece lies there. If the
    // player can't take it, it stays Resting for a later touch.
    if (stage != Stage::Resting || !player.TryCollectCurrency(currencyType, num)) return false;
    Fly(&player.GetNode());
    return true;
}

void CurrencyObj::Fly(Node* target) {
    if (stage == Stage::Flying || stage == Stage::Gone) return;
    InteractionCollider->SetEnabled(false);
    if (!target) return DestroySelf();
    stage = Stage::Flying;
    flyTarget = target;
    flyElapsed = 0;
    flyStart = GetNode().Position();
    flyStartScale = GetNode().LocalScale();
    flyStartRotation = GetNode().Rotation();
    flyEndRotation = AnyRotation();
    // The height is fixed when the flight starts, while x and z follow the target as it moves.
    flyEndY = target->Position().y + 1;
    AudioControl::ShowRandomSFX("金币拾取", PickupSounds, PickupSoundConcurrency);
}

void CurrencyObj::FlyOn(float seconds) {
    if (!flyTarget) return DestroySelf();
    flyElapsed = std::min(flyElapsed + seconds, PickupDuration);
    const float t = flyElapsed / PickupDuration;
    Vec3 place = Lerp(flyStart, flyTarget->Position(), t);
    // OutBack overshoots, so the piece rises past its end height and then sinks back to it.
    place.y = Lerp(flyStart.y, flyEndY, Eased(Ease::OutBack, t));
    GetNode().SetPose(place, Slerp(flyStartRotation, flyEndRotation, Eased(DefaultEase, t)));
    // The cube holds the shrinking back: halfway a piece of scale 1 is still at about 0.88.
    GetNode().SetLocalScale(Lerp(flyStartScale, Vec3::One() * 0.01f, t * t * t));
    if (flyElapsed >= PickupDuration) DestroySelf();
}

void CurrencyObj::DestroySelf() {
    if (stage == Stage::Gone) return;
    // Set before the piece goes back, so a second call does nothing and the pool gets it once.
    stage = Stage::Gone;
    std::erase_if(all, [this](const Ref<CurrencyObj>& each) { return !each || each == this; });
    Pool_OBJ::RemoveResources(&GetNode());
}

void CurrencyObj::OnDisable() {
    stage = Stage::Gone;
    GetNode().SetLayer(Const::IgnoreRaycastLayerIndex);  // until it lies on the ground again
    // Fly switched it off; the next drop from the pool needs it again.
    if (InteractionCollider) InteractionCollider->SetEnabled(true);
}
