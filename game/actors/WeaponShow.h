// Shows what the hero's main weapon does: slashes, sounds, and what it shoots.
#pragma once

#include "game/actors/PlayerAnimAttackController.h"
#include "game/actors/WeaponShowSet.h"
#include "game/combat/CombatActionShowPlayback.h"

class BasePlayer;

class WeaponShow : public Component {
    COMPONENT(WeaponShow, Component, defaultTargetLayer)
public:
    static constexpr const char* ShowSetResourcesPath = "Config/WeaponShow";

    void Init(BasePlayer& player, Node* root);
    void SetWeapon(WeaponItemModel* weapon);
    // False when the weapon shows nothing at this moment.
    bool HandleEvent(const PlayerAnimActionEventContext& context, Attacked* target, const std::shared_ptr<LifeStealTipContext>& tip);
    Node* ResolveShootPoint();
    static float GetActionAnimationSpeed(const PlayerAnimActionContext& context);

private:
    Ref<BasePlayer> owner;
    Ref<Node> weaponRoot, currentWeaponTypeRoot, currentWeaponModel;
    uint32_t defaultTargetLayer = 0;
    const WeaponShowSet* currentSet = nullptr;
    CombatShootPointUtility::Cache shootPoint;
};
