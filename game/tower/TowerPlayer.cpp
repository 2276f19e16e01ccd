/*
 * Gives the hero his health and speeds from PASystem and reports health changes and death to
 * listeners.
 */
#include "game/tower/TowerPlayer.h"

#include "game/core/NumberTexts.h"
#include "game/growth/PASystem.h"

COMPONENT_TYPE(TowerPlayer)

static float FullHealth() { return float(EngineExtension::NumRound(PASystem::Inst().GetAttribute(AttributeId::Health))); }

void TowerPlayer::Init() {
    fullHP = FullHealth();
    RefreshSpeed();
    IsPause = false;
    BasePlayer::Init();
}

void TowerPlayer::RefreshHP() { HealthChanged(HP, FullHP()); }

void TowerPlayer::RefreshMaxHealth() {
    const float full = FullHealth();
    // IsHpFull must be asked before fullHP changes. A full hero at 100 rises to 120 with the
    // maximum; a hurt one at 60 stays there, or drops to 50 if that is the new maximum.
    HP = IsHpFull() ? full : std::min(HP, full);
    fullHP = full;
    RefreshHP();
}

void TowerPlayer::RefreshSpeed() { Speed = std::max(0.f, PASystem::Inst().GetAttribute(AttributeId::Speed)); }

float TowerPlayer::AttackSpeed(AttributeQueryContext hand) const {
    return std::max(0.1f, 1 + PASystem::Inst().GetAttribute(AttributeId::AttackSpeed, hand));
}

void TowerPlayer::RefreshAttackSpeed() {
    if (AnimAttackController()) AnimAttackController()->UpdateTowerAttackSpeed(AttackSpeed(AttributeQueryContext::MainHand));
}

void TowerPlayer::OnDeath() {
    BasePlayer::OnDeath();
    EndAttack();
    Died();
}

Routine TowerPlayer::PlayFinalDeathAnimation() {
    // Shared, so the callback can still write the flag if this routine is gone by then.
    const auto isOver = std::make_shared<bool>(false);
    PlayDeathAnimation({this, [isOver] { *isOver = true; }});
    co_await Until([&isOver] { return *isOver; });
}
