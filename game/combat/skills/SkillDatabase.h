// What skills there are. How one works is a SkillDefinition; what a weapon or foe has is a version of it: a row of SkillData with
// its own cooldown, strength and looks. "Config/Skill/SkillDatabase" holds the definitions.
//
//     const SkillData* row = nullptr;
//     if (SkillDatabase::TryGetData(weapon.SkillId(), row)) definition = SkillDatabase::Get().GetSkill(row->SkillConfigID);
#pragma once

#include "engine/animation/Animation.h"
#include "engine/time/Ease.h"
#include "game/combat/AttackRangeUtility.h"
#include "game/combat/ProjectileSet.h"

struct AIData;
struct SkillData;
class WeaponItemModel;

enum class SkillExecutionType : int { DirectHit = 0, ProjectileLogic = 2, AreaDuration = 3, MoveCaster = 4, DropLogic = 5 };
DESCRIBE_ENUM(SkillExecutionType, DirectHit, ProjectileLogic, AreaDuration, MoveCaster, DropLogic)
enum class SkillReleasePositionType : int { CasterPosition, TargetPosition };
DESCRIBE_ENUM(SkillReleasePositionType, CasterPosition, TargetPosition)
enum class SkillReleaseDirectionType : int { None, CasterForward, CasterToTargetDirection };
DESCRIBE_ENUM(SkillReleaseDirectionType, None, CasterForward, CasterToTargetDirection)
enum class SkillProjectileFireMode : int { Single, Parallel, Burst, Spread };
DESCRIBE_ENUM(SkillProjectileFireMode, Single, Parallel, Burst, Spread)
enum class DropPointLockTiming : int { CastStart, Release };
DESCRIBE_ENUM(DropPointLockTiming, CastStart, Release)
enum class DropPointMode : int { RandomInZone, FixedOffsets };
DESCRIBE_ENUM(DropPointMode, RandomInZone, FixedOffsets)
enum class DropActorSpawnOrigin : int { AboveImpact, CasterAbove };
DESCRIBE_ENUM(DropActorSpawnOrigin, AboveImpact, CasterAbove)
enum class DropActorSpawnTiming : int { CastStart, Release };
DESCRIBE_ENUM(DropActorSpawnTiming, CastStart, Release)
enum class DropSpawnSchedule : int { AllAtOnce, Interval };
DESCRIBE_ENUM(DropSpawnSchedule, AllAtOnce, Interval)
enum class DropReleaseTiming : int { OnSpawn, OnSkillReleaseAll };
DESCRIBE_ENUM(DropReleaseTiming, OnSpawn, OnSkillReleaseAll)
enum class SkillAreaAnchorMode : int { LockedPosition, FollowCaster };
DESCRIBE_ENUM(SkillAreaAnchorMode, LockedPosition, FollowCaster)
enum class SkillEntranceStartPoint : int { CasterPosition, ShootPoint, EffectOrigin };
DESCRIBE_ENUM(SkillEntranceStartPoint, CasterPosition, ShootPoint, EffectOrigin)
enum class SkillEntranceMoveMode : int { FixedSpeed, FixedDuration };
DESCRIBE_ENUM(SkillEntranceMoveMode, FixedSpeed, FixedDuration)
enum class SkillEntranceArriveAction : int { Destroy, ReuseAsAreaLoop, ReplaceWithAreaLoop };
DESCRIBE_ENUM(SkillEntranceArriveAction, Destroy, ReuseAsAreaLoop, ReplaceWithAreaLoop)
enum class SkillDamageBaseMode : int { ExternalValue, CasterAttack, WeaponConfig, SkinConfig, EnemyConfig };
DESCRIBE_ENUM(SkillDamageBaseMode, ExternalValue, CasterAttack, WeaponConfig, SkinConfig, EnemyConfig)

struct SkillAnimationConfig { ClipRef SkillAnimation; };                     // none: the skill takes no time
DESCRIBE(SkillAnimationConfig, (), (SkillAnimation))

struct SkillChargeConfig {                               // the part of the cast in which the ground warns, 0 to 1
    bool Enabled = false, ShowSkillWarning = true;
    float StartNormalized = 0, EndNormalized = 1;
};
DESCRIBE(SkillChargeConfig, (), (Enabled, ShowSkillWarning, StartNormalized, EndNormalized))

struct SkillReleaseConfig {
    float ReleaseTriggerNormalized = 1;                  // when in the cast it takes effect, 0 to 1
    float HitDelaySeconds = 0;                           // from there to a direct hit
};
DESCRIBE(SkillReleaseConfig, (), (ReleaseTriggerNormalized, HitDelaySeconds))

struct SkillRangeConfig {                                // metres and degrees
    AttackRangeShapeType ShapeType = AttackRangeShapeType::Circle;
    float Radius = 1, SectorRadius = 2, SectorAngle = 90, Width = 1, Length = 2, LineLength = 3, LineWidth = 0.5f;
    bool HitOnce = false;                                // over all ticks of an area

    AttackRangeQuery CreateRangeQuery(Vec3 origin, Vec3 forward, bool includeTargetRadius) const;
};
DESCRIBE(SkillRangeConfig, (), (ShapeType, Radius, SectorRadius, SectorAngle, Width, Length, LineLength, LineWidth, HitOnce))

struct SkillProjectileConfig {
    ProjectileSetRef ProjectileSet;
    TemplateRef ProjectileTemplate;
    SkillProjectileFireMode FireMode = SkillProjectileFireMode::Single;
    int Count = 1;
    float Interval = 0, AngleSpread = 0;
    std::vector<Vec3> SpawnOffsets;
    float DamageScalePerProjectile = 1;
    int GetEffectiveCount() const { return FireMode == SkillProjectileFireMode::Single ? 1 : std::max(Count, 1); }
};
DESCRIBE(SkillProjectileConfig, (), (ProjectileSet, ProjectileTemplate, FireMode, Count, Interval, AngleSpread, SpawnOffsets,
    DamageScalePerProjectile))

struct SkillDropConfig {
    int Count = 1;
    bool ImpactWarningEnabled = true;
    float ImpactRadius = 1;
    TemplateRef ImpactVfx;
    DropPointLockTiming PointLockTiming = DropPointLockTiming::CastStart;
    DropPointMode PointMode = DropPointMode::RandomInZone;
    std::vector<Vec2> FixedOffsets;
    TemplateRef ActorTemplate;                           // what falls
    DropActorSpawnOrigin SpawnOrigin = DropActorSpawnOrigin::AboveImpact;
    float SpawnHeight = 6, SpawnForwardOffset = 0;
    DropActorSpawnTiming ActorSpawnTiming = DropActorSpawnTiming::Release;
    DropSpawnSchedule SpawnSchedule = DropSpawnSchedule::AllAtOnce;
    float SpawnInterval = 0.1f;
    DropReleaseTiming ReleaseTiming = DropReleaseTiming::OnSpawn;
    DropSpawnSchedule ReleaseSchedule = DropSpawnSchedule::AllAtOnce;
    float ReleaseInterval = 0.1f, FallDuration = 0.8f;
};
DESCRIBE(SkillDropConfig, (), (Count, ImpactWarningEnabled, ImpactRadius, ImpactVfx, PointLockTiming, PointMode, FixedOffsets,
    ActorTemplate, SpawnOrigin, SpawnHeight, SpawnForwardOffset, ActorSpawnTiming, SpawnSchedule, SpawnInterval, ReleaseTiming,
    ReleaseSchedule, ReleaseInterval, FallDuration))

struct SkillAreaDurationConfig {
    float Duration = 3;
    int TickCount = 0;                                   // they share one hit's damage
    bool TickOnStart = true;
    SkillAreaAnchorMode AnchorMode = SkillAreaAnchorMode::LockedPosition;
    bool LogTicks = false;
};
DESCRIBE(SkillAreaDurationConfig, (), (Duration, TickCount, TickOnStart, AnchorMode, LogTicks))

struct SkillEntranceVisualConfig {                       // an effect that flies from the caster to the place
    bool Enabled = false;
    TemplateRef VfxTemplate;
    SkillEntranceStartPoint StartPoint = SkillEntranceStartPoint::ShootPoint;
    Vec3 StartOffset;
    SkillEntranceMoveMode MoveMode = SkillEntranceMoveMode::FixedSpeed;
    float TravelSpeed = 12, TravelDuration = 0.3f, ArcHeight = 0;
    Curve MoveCurve{{{0, 0, 1, 1}, {1, 1, 1, 1}}};
    bool FaceMoveDirection = true;
    SkillEntranceArriveAction ArriveAction = SkillEntranceArriveAction::Destroy;
};
DESCRIBE(SkillEntranceVisualConfig, (), (Enabled, VfxTemplate, StartPoint, StartOffset, MoveMode, TravelSpeed, TravelDuration, ArcHeight,
    MoveCurve, FaceMoveDirection, ArriveAction))

struct SkillVisualConfig {
    TemplateRef CastVfx;
    SkillEntranceVisualConfig Entrance;
    TemplateRef AreaLoopVfx, HitVfx;                     // the loop is removed with its area, the others remove themselves
    std::string SoundKey;
};
DESCRIBE(SkillVisualConfig, (), (CastVfx, Entrance, AreaLoopVfx, HitVfx, SoundKey))

struct SkillDefinition {
    int SkillId = 1001;
    std::string SkillName = "新技能", Description;
    SkillExecutionType ExecutionType = SkillExecutionType::DirectHit;
    SkillReleasePositionType ReleasePosition = SkillReleasePositionType::CasterPosition;
    SkillReleaseDirectionType ReleaseDirection = SkillReleaseDirectionType::CasterForward;
    Vec2 ReleasePositionOffset;                          // on the ground, turned with the direction
    bool LockReleaseParametersOnCastStart = true;
    float DamagePercent = 1;                             // only checked: what it deals stands in SkillData
    SkillAnimationConfig Animation;
    SkillChargeConfig Charge;
    SkillReleaseConfig Release;
    SkillRangeConfig SkillRange;
    SkillProjectileConfig Projectile;
    SkillDropConfig Drop;
    SkillAreaDurationConfig AreaDuration;
    SkillVisualConfig Visual;

    std::string GetDisplayName() const;                  // "1001 - 燎原"
    bool UsesProjectile() const { return ExecutionType == SkillExecutionType::ProjectileLogic; }
    bool UsesDrop() const { return ExecutionType == SkillExecutionType::DropLogic; }
    bool UsesAreaDuration() const { return ExecutionType == SkillExecutionType::AreaDuration; }
    bool RequiresReleaseDirection() const;
};
DESCRIBE(SkillDefinition, (), (SkillId, SkillName, Description, ExecutionType, ReleasePosition, ReleaseDirection, ReleasePositionOffset,
    LockReleaseParametersOnCastStart, DamagePercent, Animation, Charge, Release, SkillRange, Projectile, Drop, AreaDuration, Visual))

// Looks that a version may take instead of its definition's, by name.
struct SkillResourceCatalog {
    struct Entry {
        std::string Name;
        TemplateRef Template;
    };
    std::vector<Entry> entries;
    bool TryGetTemplate(std::string_view name, TemplateRef& found) const;    // the last one of that name
};
DESCRIBE(SkillResourceCatalog::Entry, (), (Name, Template))
DESCRIBE(SkillResourceCatalog, (), (entries))

struct SkillDatabase {
    SkillResourceCatalog ResourceCatalog;
    std::vector<SkillDefinition> Skills;

    static const SkillDatabase& Get();
    static bool TryGetData(const std::string& skillId, const SkillData*& data);          // false for a bad or doubled id, with a log line
    const SkillDefinition* GetSkill(int skillId) const;
    // Every fault in a line of its own, or "技能池校验通过。" `versions`: the rows of SkillData.
    std::string ValidateDatabase(const std::vector<SkillData>* versions) const;
};
DESCRIBE(SkillDatabase, (), (ResourceCatalog, Skills))

// One skill that somebody has.
struct SkillSourceEntry {
    std::string SkillId;                                 // of SkillData
    SkillDamageBaseMode DamageBaseMode = SkillDamageBaseMode::ExternalValue;
    float ExternalDamageBase = 1;
};

namespace SkillSourceEntryFactory {                      // none for somebody without a skill
std::optional<SkillSourceEntry> FromWeapon(const WeaponItemModel* weapon);
std::optional<SkillSourceEntry> FromAIData(const AIData* data);
}
