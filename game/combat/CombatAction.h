// What travels between combos, the animation and what an attack shows.
#pragma once

#include "engine/animation/Animation.h"
#include "engine/base/Describe.h"

#include <memory>
#include <string>
#include <vector>

struct CommonAnimActionData;

enum class CombatActionKey : int { NormalAttack1, NormalAttack2, NormalAttack3, NormalAttack4, NormalAttack5, SubWeaponAttack };
DESCRIBE_ENUM(CombatActionKey, NormalAttack1, NormalAttack2, NormalAttack3, NormalAttack4, NormalAttack5, SubWeaponAttack)

enum class CombatActionType : int { NormalAttack, Skill, HitReaction, Custom };
DESCRIBE_ENUM(CombatActionType, NormalAttack, Skill, HitReaction, Custom)

enum class CombatActionEventType : int { Start, Hit, End, Custom };
DESCRIBE_ENUM(CombatActionEventType, Start, Hit, End, Custom)

struct CombatActionEvent {
    float NormalizedTime = 0;
    CombatActionEventType Type = CombatActionEventType::Start;
    std::string Key;                                     // name of a custom event
};

// One action as it is played.
struct CombatActionData {
    CombatActionKey ActionKey = CombatActionKey::NormalAttack1;
    CombatActionType Type = CombatActionType::NormalAttack;
    ClipRef Clip;
    float FadeDuration = 0.08f, FadeOutDuration = 0.08f;
    float Duration = 1;                                  // the clip is stretched to it
    std::vector<CombatActionEvent> Events;
    const CommonAnimActionData* Source = nullptr;        // the entry of the animation set that it was made from
};

struct CombatActionContext {
    CombatActionType ActionType = CombatActionType::NormalAttack;
    std::shared_ptr<const CombatActionData> Action;      // none: no action
    Ref<Node> Target;
    int ComboIndex = 0;
    const CommonAnimActionData* Source = nullptr;
};

struct CommonAnimActionEventContext {
    CombatActionEventType EventType = CombatActionEventType::Start;
    std::string Key;
    CombatActionContext ActionContext;
};
