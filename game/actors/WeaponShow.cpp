/*
 * Plays the effects and shots that belong to the hero's weapon when his attack animation reaches
 * an event. Init gives it the hero and the model root, then SetWeapon picks the show set and the
 * models for the weapon in hand. HandleEvent looks up the show for the action and passes it on
 * with the hero's damage, aim and shoot point.
 */
#include "game/actors/WeaponShow.h"

#include "game/actors/BasePlayer.h"
#include "game/core/Const.h"
#include "game/growth/WeaponItemModel.h"

COMPONENT_TYPE(WeaponShow)

void WeaponShow::Init(BasePlayer& player, Node* root) {
    owner = &player;
    weaponRoot = root;
    // A layer that is already set is kept.
    if (!defaultTargetLayer) defaultTargetLayer = Const::AILayer;
}

void WeaponShow::SetWeapon(WeaponItemModel* weapon) {
    // Everything of the former weapon goes first, so that an empty hand or a missing model leaves
    // nothing behind.
    shootPoint = {};
    currentSet = nullptr;
    currentWeaponTypeRoot = currentWeaponModel = nullptr;
    if (!weapon) return;
    const auto child = [](const Ref<Node>& parent, int index) {
        // Type and grade serve as child indices; one out of range, or a missing parent, gives null
        // and not a wrong model.
        return parent && index >= 0 && index < parent->ChildCount() ? &parent->Child(index) : nullptr;
    };
    currentWeaponTypeRoot = child(weaponRoot, int(weapon->WeaponType()));
    currentWeaponModel = child(currentWeaponTypeRoot, int(weapon->GradeType()));
    currentSet = WeaponShowSet::Find(weapon->WeaponType(), weapon->GradeType());
}

float WeaponShow::GetActionAnimationSpeed(const PlayerAnimActionContext& context) {
    // A clip of 1 s in an action of 0.5 s gives 2; without a clip or a duration the speed stays 1.
    return context.Action && context.Action->Clip && context.ActionDuration > 0 ? context.Action->Clip->length / context.ActionDuration : 1;
}

Node* WeaponShow::ResolveShootPoint() {
    // The grade's own point: the others of its type are hidden, but lie in the same tree.
    Node* const root = currentWeaponModel ? currentWeaponModel.Get() : currentWeaponTypeRoot.Get();
    return CombatShootPointUtility::ResolveCached(root, shootPoint, true);
}

bool WeaponShow::HandleEvent(
    const PlayerAnimActionEventContext& context, Attacked* target, const std::shared_ptr<LifeStealTipContext>& tip) {
    // False tells the caller that nothing was played for this event.
    if (!currentSet) return false;
    const PlayerAnimActionContext& action = context.ActionContext;
    const CombatActionKey key = action.Action ? action.Action->ActionKey : CombatActionKey::NormalAttack1;
    // The cast relies on both event enums using the same numbers.
    const CombatActionShow* const show = currentSet->FindAction(key, CombatActionEventType(context.EventType), context.Key);
    if (!show) return false;

    CombatActionShowContext played;
    played.RoutineHost = this;
    played.Owner = owner ? &owner->GetNode() : &GetNode();
    played.ActionAnchor = currentWeaponModel ? currentWeaponModel.Get() : &GetNode();
    if (show->Shot.HasProjectile) played.ProjectileAnchor = ResolveShootPoint();
    played.Target = target;
    // Who fell during the blow still lies where it was aimed.
    const Node* const aimedAt = action.Target.Get();
    played.HasTargetPosition = target || aimedAt;
    // A live target is aimed at its attack point, a mere node at 1 above its position.
    if (played.HasTargetPosition) played.TargetPosition = target ? target->AttackPoint() : aimedAt->Position() + Vec3::Up();
    played.AnimationSpeed = GetActionAnimationSpeed(action);
    played.AttributeContext = AttributeQueryContext::MainHand;
    played.DefaultTargetLayer = defaultTargetLayer;
    played.LifeStealTipContext = tip;
    // Without a hero the show still plays, but gets no attacker, damage or leave to fire from
    // here.
    if (owner) {
        played.Attacker = owner.Get();
        played.AdditionalProjectileCount = owner->AdditionalNormalProjectiles();
        played.DamageBase = owner->NormalAttackDamage(action);
        played.DamageFlags = WeaponHitFlags;
        played.CanFireProjectile = true;
        played.Knockback = owner->NormalAttackKnockback();
    }
    CombatActionShowPlayback::Play(show, played);
    return true;
}
