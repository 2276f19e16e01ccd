// How the floating weapons move: their places at the hero's shoulder, and one attack for each type. "Config/SubWeapon/SubWeaponConfig".
#pragma once

#include "engine/object/Template.h"
#include "game/combat/CommonAnimSet.h"
#include "game/core/GameTypes.h"

struct SubWeaponAnimSet {
    BaseWeaponType WeaponType = BaseWeaponType::Empty;
    ClipRef IdleClip, AttackClip;
    bool IsMelee = false;                                // flies to its target; else it shoots from its place
    float MeleeFrontOffset = 0.75f, MeleeHeightOffset = 1;                   // where it stops: before the target, above the ground
    float MeleeFlyDurationRatio = 0.25f, MeleeReturnDurationRatio = 0.25f;   // shares of the attack
    float MeleeAreaAngle = 120;                          // degrees, half to either side
    CombatActionKey ActionKey = CombatActionKey::NormalAttack1;              // of what its type's WeaponShow has for it
    std::vector<CommonAnimActionEvent> Events;           // none written: those of the clip
};
DESCRIBE(SubWeaponAnimSet, (), (WeaponType, IdleClip, AttackClip, IsMelee, MeleeFrontOffset, MeleeHeightOffset, MeleeFlyDurationRatio,
    MeleeReturnDurationRatio, MeleeAreaAngle, ActionKey, Events))

struct SubWeaponConfig {
    static constexpr const char* ResourcesPath = "Config/SubWeapon/SubWeaponConfig";

    TemplateRef SubWeaponTemplate;
    std::vector<SubWeaponAnimSet> AnimSets;
    Vec3 BaseSlotOffset{0, 2.4f, -1.35f};                // of the first, seen from the hero
    float SlotSpacing = 0.65f, ForwardArcRadius = 2.5f;
    float FollowLerp = 12, RotationLerp = 14;            // shares a second
    float TargetSearchRadius = 8;                        // around the hero

    static const SubWeaponConfig& LoadDefault();
    const SubWeaponAnimSet* GetAnimSet(BaseWeaponType type) const;
};
DESCRIBE(SubWeaponConfig, (), (SubWeaponTemplate, AnimSets, BaseSlotOffset, SlotSpacing, ForwardArcRadius, FollowLerp, RotationLerp,
    TargetSearchRadius))
