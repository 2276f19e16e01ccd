// How a unit moves with what it holds: its clips and the combo of its normal attacks. Text assets under content/config.
#pragma once

#include "game/combat/CombatAction.h"

enum class CommonActionDamageMode : int { None, Area };                      // None: what it shoots does the damage
DESCRIBE_ENUM(CommonActionDamageMode, None, Area)

using CommonAnimActionEventType = CombatActionEventType;

struct CommonAnimActionEvent {
    float NormalizedTime = 0;
    CommonAnimActionEventType Type = CommonAnimActionEventType::Start;
    std::string CustomEventName;
};
DESCRIBE(CommonAnimActionEvent, (), (NormalizedTime, Type, CustomEventName))

std::vector<CommonAnimActionEvent> GetClipEvents(const Clip& clip);

struct CommonAnimActionData {
    CombatActionKey ActionKey = CombatActionKey::NormalAttack1;
    ClipRef Clip;
    float FadeDuration = 0.08f;
    std::vector<CommonAnimActionEvent> Events;           // none written: those of the clip
    CommonActionDamageMode DamageMode = CommonActionDamageMode::Area;
    float DamageScale = 1;
    float AreaAngle = 120;                               // degrees, half to either side
};
DESCRIBE(CommonAnimActionData, (), (ActionKey, Clip, FadeDuration, Events, DamageMode, DamageScale, AreaAngle))

using BodyMaskRef = std::shared_ptr<const BodyMask>;
void ReadValue(const struct Value& value, BodyMaskRef& out, struct TemplateScope& scope);    // a list of node names

struct CommonAnimSet {
    ClipRef Idle, Move;
    float LocomotionFadeDuration = 0.1f;
    ClipRef WeaponHold;
    BodyMaskRef WeaponHoldMask;
    float WeaponHoldFadeDuration = 0.1f, WeaponHoldFadeOutDuration = 0.1f;
    BodyMaskRef UpperBodyMask;
    float UpperBodyFadeOutDuration = 0.1f;
    std::vector<CommonAnimActionData> NormalAttacks;     // in the order of the combo, each with a key of its own
    float AttackTime = 1;                                // how long one attack is played
    float AttackInterval = 0.5f;
    float ComboResetTime = 3;                            // after a longer pause the combo starts anew
    ClipRef HitReaction;
    BodyMaskRef HitReactionMask;
    float HitReactionFadeDuration = 0.05f;
    ClipRef Death;

    static bool HasUniqueNormalAttackKeys(const std::vector<CommonAnimActionData>& list);
    // Attacks without events of their own get those of their clips, so that a blow lands where the animator put it.
    void TakeClipEvents();
};
DESCRIBE(CommonAnimSet, (), (Idle, Move, LocomotionFadeDuration, WeaponHold, WeaponHoldMask, WeaponHoldFadeDuration,
    WeaponHoldFadeOutDuration, UpperBodyMask, UpperBodyFadeOutDuration, NormalAttacks, AttackTime, AttackInterval, ComboResetTime,
    HitReaction, HitReactionMask, HitReactionFadeDuration, Death))

namespace CombatActionDataFactory {
// `entry` is kept as the action's source: it must live as long as the action.
std::shared_ptr<const CombatActionData> FromCommonAction(const CommonAnimActionData& entry, float duration, float fadeOutDuration);
std::vector<CombatActionEvent> ConvertCommonEvents(const std::vector<CommonAnimActionEvent>& list);
CombatActionEventType ConvertCommonEventType(CommonAnimActionEventType type);
}
