/*
 * Shows a notice while the hero is in the trigger, and takes the fence away once PlayDisappear is
 * called. The notice grows and shrinks by tweens on one node, so each change stops the earlier
 * ones first. From the start of the disappearance the trigger is ignored, and at its end the
 * navigation obstacle and the colliders go off.
 */
#include "game/world/scenery/Obstacle.h"

#include "engine/navigation/Navigation.h"
#include "engine/physics/Physics.h"
#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "engine/ui/Graphics.h"
#include "game/core/EngineExtension.h"
#include "game/world/HeroBody.h"

COMPONENT_TYPE(Obstacle)

void Obstacle::OnCreate() {
    info = GetNode().Find("Info");
    areaFence = GetNode().Find("AreaFence");
    smoke = GetNode().Find("AreaFence_Smoke");
    navObstacle = GetNode().Get<NavObstacle>();
    if (info) {
        info->SetLocalScale(Vec3::One());
        if (Label* const label = info->GetInChildren<Label>()) label->SetText("请先打败妖王");
        info->SetActive(false);
    }
    if (smoke) for (ParticleSystem* each : smoke->GetAllInChildren<ParticleSystem>()) each->Stop(false, true);
}

void Obstacle::InitLevel(int lv) {
    // Replaces the text that OnCreate has set, so it has an effect only after OnCreate has found
    // the notice.
    if (Label* const label = info ? info->GetInChildren<Label>() : nullptr) label->SetText(fmt::format("等级{0}解锁", lv));
}

void Obstacle::OnTriggerEnter(Collider& other) {
    if (!info || !IsHero(other) || isDisappearing) return;
    // Starts from nothing only if it was hidden. If he comes back while it still shrinks, it grows
    // on from the size it has.
    if (!info->IsActiveSelf()) info->SetLocalScale({});
    info->SetActive(true);
    // This also drops a shrinking tween, whose end would hide the notice again.
    Tweens::StopAll(*info);
    Tweens::Scale(*info, 1, 0.5f).SetDelay(0.25f).SetEase(Ease::OutBack);
}

void Obstacle::OnTriggerExit(Collider& other) {
    if (!info || !IsHero(other) || isDisappearing) return;
    Tweens::StopAll(*info);
    Tweens::Scale(*info, 0.f, 0.5f).OnComplete({this, [this] { info->SetActive(false); }});
}

void Obstacle::PlayDisappear() {
    isDisappearing = true;
    if (info) {
        Tweens::StopAll(*info);
        info->SetActive(false);
    }
    if (smoke) for (ParticleSystem* each : smoke->GetAllInChildren<ParticleSystem>()) each->Play(false);
    // Without a fence nothing has to sink, and the way opens at once. Otherwise it stays blocked
    // until the sinking is over.
    if (!areaFence) return DisableObstacle();
    Tweens::StopAll(*areaFence);
    Tweens::ShakeRotation(*areaFence, DisappearDuration, {0, 0, 2}, 12, 45);
    // The fence sinks by the height of the navigation obstacle: with 3 it goes from y 0 to -3.
    const float depth = navObstacle ? navObstacle->size.y : 2;
    Tweens::LocalMoveAxis(*areaFence, 1, areaFence->LocalPosition().y - depth, DisappearDuration)
        .SetEase(Ease::InQuad).OnComplete(Bind<&Obstacle::DisableObstacle>(this));
}

void Obstacle::DisableObstacle() {
    if (navObstacle) navObstacle->SetEnabled(false);
    for (Collider* each : GetNode().GetAll<Collider>()) each->SetEnabled(false);
    EngineExtension::SetActiveBetter(areaFence, false);
}
