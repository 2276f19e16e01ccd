// What an attack looks and sounds like, and what it shoots, at each of its timed events.
#pragma once

#include "engine/base/Maths.h"
#include "game/combat/CombatAction.h"
#include "game/combat/DamageRequest.h"
#include "game/combat/ProjectileSet.h"
#include "game/combat/TargetRef.h"

#include <functional>

// What an effect's local position and angles are counted from. A missing action anchor gives way
// to the owner. TargetLocal starts at the recorded target position and faces from the owner to it;
// without that position the effect is skipped.
enum class CombatFxSpace : int { OwnerLocal, ActionAnchorLocal, TargetLocal };
DESCRIBE_ENUM(CombatFxSpace, OwnerLocal, ActionAnchorLocal, TargetLocal)

enum class CombatFxFollow : int { Follow = 1, SnapOnce = 2 };
DESCRIBE_ENUM(CombatFxFollow, Follow, SnapOnce)

struct CombatFx {
    TemplateRef EffectTemplate;
    bool FollowAnimationSpeed = false;                   // plays as fast as the attack
    CombatFxSpace Space = CombatFxSpace::ActionAnchorLocal;
    // Follow hangs the effect under its anchor or owner; SnapOnce places it there once.
    // TargetLocal effects don't follow, whatever is set here.
    CombatFxFollow Follow = CombatFxFollow::SnapOnce;
    Vec3 LocalPosition, LocalEulerAngles;
    float Scale = 1;
};
DESCRIBE(CombatFx, (), (EffectTemplate, FollowAnimationSpeed, Space, Follow, LocalPosition, LocalEulerAngles, Scale))

enum class ShotFireMode : int { Single, Parallel, Burst, Spread };
DESCRIBE_ENUM(ShotFireMode, Single, Parallel, Burst, Spread)

struct ShotPattern {
    bool HasProjectile = false;
    ProjectileSetRef Projectile;
    TemplateRef ProjectileTemplate;
    ShotFireMode FireMode = ShotFireMode::Single;
    int Count = 1;
    // At 0 or less, a Burst fires all its shots at once.
    float Interval = 0;                                  // seconds, of a Burst
    // The whole fan from first to last shot: 30 degrees and 3 shots give -15, 0 and 15.
    float AngleSpread = 0;                               // degrees, of a Spread
    // Counted in the space of the node it is fired from; a shot past the end of the list starts at
    // that node.
    std::vector<Vec3> SpawnOffsets;                      // one for each shot
    // Multiplies DamageBase without sharing it out: 40 at 0.5 makes 20 for each projectile.
    float DamageScalePerProjectile = 1;

    int GetEffectiveCount() const { return FireMode == ShotFireMode::Single ? 1 : std::max(1, Count); }
    void NormalizeForFireMode() { if (FireMode == ShotFireMode::Single) Count = 1; }
};
DESCRIBE(ShotPattern, (), (HasProjectile, Projectile, ProjectileTemplate, FireMode, Count, Interval, AngleSpread, SpawnOffsets,
    DamageScalePerProjectile))

struct CombatActionShow {
    CombatActionKey ActionKey = CombatActionKey::NormalAttack1;
    CombatActionEventType EventType = CombatActionEventType::Hit;
    std::string CustomEventName;
    std::vector<CombatFx> Effects;
    std::string SfxName;
    ShotPattern Shot;

    bool IsCustomEvent() const { return EventType == CombatActionEventType::Custom; }
    void NormalizeEventName() { if (!IsCustomEvent()) CustomEventName.clear(); }
};
DESCRIBE(CombatActionShow, (), (ActionKey, EventType, CustomEventName, Effects, SfxName, Shot))

namespace CombatActionShowUtility {
const CombatActionShow* Find(const std::vector<CombatActionShow>& list, CombatActionKey actionKey, CombatActionEventType eventType,
    std::string_view customEventName);
void NormalizeShots(std::vector<CombatActionShow>& list);
// False for a blank custom event name, a projectile without its set or template, or two entries
// that Find couldn't tell apart.
bool IsValidConfiguration(const std::vector<CombatActionShow>& list);
}

// Who attacks whom from where, while a show plays.
struct CombatActionShowContext {
    Ref<Component> RoutineHost;                          // volleys run on it
    CombatRef Attacker;
    TargetRef Target;
    // Shots start from ProjectileAnchor, else ActionAnchor, else Owner.
    Ref<Node> Owner, ActionAnchor, ProjectileAnchor;
    bool HasTargetPosition = false;
    // Read only if HasTargetPosition is set; it then comes before the live Target when aiming.
    Vec3 TargetPosition;                                 // where the target was
    float AnimationSpeed = 1;
    float DamageBase = 0;                                // of one projectile
    // Added in every fire mode: a Single shot with 2 more fires 3.
    int AdditionalProjectileCount = 0;
    CombatDamageFlags DamageFlags = CombatDamageFlags::None;
    AttributeQueryContext AttributeContext = AttributeQueryContext::OwnerPanel;
    uint32_t DefaultTargetLayer = 0;
    bool CanFireProjectile = false;
    // Left empty, it means yes.
    std::function<bool()> CanContinueProjectileBatch;    // asked before every shot
    KnockbackData Knockback;
    std::shared_ptr<::LifeStealTipContext> LifeStealTipContext;
};
