/*
 * Finds skills by id, turns their settings into range queries, and checks the whole set for
 * designers' mistakes. A weapon or foe yields a source entry with a version id; that id leads to a
 * row of SkillData, and the row's SkillConfigID to the definition. Lookups hand out pointers into
 * the tables and the definition list, so those must stay in place while the pointers are in use.
 * Validation goes its own way: it collects faults in one shared list and goes on after each, so
 * that one run reports them together.
 */
#include "game/combat/skills/SkillDatabase.h"

#include "engine/resources/DataAsset.h"
#include "game/combat/ProjectileObj.h"
#include "game/combat/skills/DropActor.h"
#include "game/core/DataContral.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/WeaponItemModel.h"

#include <fmt/ranges.h>

// Loaded by the first call and held until the program ends; later calls get the same database.
const SkillDatabase& SkillDatabase::Get() {
    static const auto database = LoadDataAsset<SkillDatabase>("Config/Skill/SkillDatabase");
    return *database;
}

// ---- looking things up

static bool IsLegalId(const std::string& id) {
    // The cast to unsigned char matters: isalnum is undefined for negative values, which the bytes
    // of Chinese text may be. "fire_01" passes, "fire-01" and an empty id don't.
    return !id.empty() && std::ranges::all_of(id, [](unsigned char c) { return c < 128 && (std::isalnum(c) || c == '_'); });
}

// Reads on after a match, because a second row with the same id makes both unusable. A bad or
// doubled id is logged; missing tables and an unknown id return false silently.
bool SkillDatabase::TryGetData(const std::string& skillId, const SkillData*& data) {
    data = nullptr;
    if (!IsLegalId(skillId)) {
        Log::Error(fmt::format("[SkillDatabase] 技能版本 ID '{0}' 为空或包含非法字符。", skillId));
        return false;
    }
    if (!DataContral::HasTables()) return false;
    for (const SkillData& row : DataContral::ExcleData().m_SkillData) {
        if (row.SkillID != skillId) continue;
        // exchange stores this row and returns what was there before: null at the first match, the
        // earlier row at the second, which is how a duplicate shows.
        if (std::exchange(data, &row)) {
            data = nullptr;
            Log::Error(fmt::format("[SkillDatabase] 技能版本 ID '{0}' 重复，已阻止构建该技能。", skillId));
            return false;
        }
    }
    return data;
}

// With a doubled id the first definition wins; ValidateDatabase relies on that to report the id
// once.
const SkillDefinition* SkillDatabase::GetSkill(int skillId) const {
    const auto found = std::ranges::find(Skills, skillId, &SkillDefinition::SkillId);
    return found == Skills.end() ? nullptr : &*found;
}

bool SkillResourceCatalog::TryGetTemplate(std::string_view name, TemplateRef& found) const {
    found = nullptr;
    // There is no early exit, so later entries override earlier ones. An entry without a template
    // is passed over and can't hide an earlier one that has it.
    for (const Entry& entry : entries) if (!name.empty() && entry.Name == name && entry.Template) found = entry.Template;
    return bool(found);
}

AttackRangeQuery SkillRangeConfig::CreateRangeQuery(Vec3 origin, Vec3 forward, bool includeTargetRadius) const {
    switch (ShapeType) {
    case AttackRangeShapeType::Circle: return AttackRangeUtility::Circle(origin, Radius, includeTargetRadius);
    case AttackRangeShapeType::Sector: return AttackRangeUtility::Sector(origin, forward, SectorRadius, SectorAngle, includeTargetRadius);
    case AttackRangeShapeType::Rectangle: return AttackRangeUtility::Rectangle(origin, forward, Length, Width, includeTargetRadius);
    case AttackRangeShapeType::Line: return AttackRangeUtility::Line(origin, forward, LineLength, LineWidth, includeTargetRadius);
    case AttackRangeShapeType::Point: break;
    }
    // A point has no size to pass on, so only the place, direction and radius flag are filled in.
    AttackRangeQuery point;
    point.Origin = origin;
    point.Forward = forward;
    point.IncludeTargetRadius = includeTargetRadius;
    return point;
}

std::string SkillDefinition::GetDisplayName() const { return fmt::format("{0} - {1}", SkillId, SkillName); }

// The order of the tests counts. Fixed drop offsets need a direction whatever the range's shape
// is, and for projectiles the release position alone decides. The rest, random drops included, go
// by shape: a point or circle is the same from every side.
bool SkillDefinition::RequiresReleaseDirection() const {
    if (UsesDrop() && Drop.PointMode == DropPointMode::FixedOffsets) return true;
    if (UsesProjectile()) return ReleasePosition != SkillReleasePositionType::TargetPosition;
    return SkillRange.ShapeType != AttackRangeShapeType::Point && SkillRange.ShapeType != AttackRangeShapeType::Circle;
}

// ---- who has which

static std::optional<SkillSourceEntry> EntryOf(const std::string& skillId, SkillDamageBaseMode mode) {
    // Stops an empty id here, as TryGetData would log it as an error although having no skill is
    // normal.
    if (skillId.empty()) return std::nullopt;
    return SkillSourceEntry{skillId, mode};
}

std::optional<SkillSourceEntry> SkillSourceEntryFactory::FromWeapon(const WeaponItemModel* weapon) {
    return weapon ? EntryOf(weapon->SkillId(), SkillDamageBaseMode::CasterAttack) : std::nullopt;
}

std::optional<SkillSourceEntry> SkillSourceEntryFactory::FromAIData(const AIData* data) {
    return data ? EntryOf(data->SkillId, SkillDamageBaseMode::EnemyConfig) : std::nullopt;
}

// ---- what a designer may have got wrong

namespace {
class SkillCheck {
public:
    SkillCheck(const SkillDefinition& skill, std::vector<std::string>& faults) : skill(skill), faults(faults) {}

    void Run() {
        CheckCommon();
        // A skill that moves its caster is held only to the common rules; its range and release
        // settings aren't looked at.
        if (skill.ExecutionType == SkillExecutionType::MoveCaster) return;
        CheckRange();
        if (skill.UsesProjectile()) CheckProjectile();
        else if (skill.UsesDrop()) CheckDrop();
        else CheckStandard();
    }

private:
    void Expect(bool isSound, std::string_view fault) {
        // The fault texts begin with the bracket that closes the one opened here, so they make
        // sense only through this function.
        if (!isSound) faults.push_back(fmt::format("技能【{0}{1}", skill.GetDisplayName(), fault));
    }

    void CheckCommon() {
        // This fault and the next name the skill by its other half, since the display name would
        // contain the very part that is wrong.
        if (skill.SkillId <= 0) faults.push_back(fmt::format("技能【{0}】的技能ID必须大于0。", skill.SkillName));
        if (skill.SkillName.find_first_not_of(" \t\r\n") == std::string::npos)
            faults.push_back(fmt::format("技能ID【{0}】的技能名称不能为空。", skill.SkillId));
        Expect(skill.DamagePercent >= 0, "】的伤害倍率不能小于0。");
        Expect(!skill.Charge.Enabled || skill.Charge.StartNormalized <= skill.Charge.EndNormalized, "】的蓄力结束进度不能小于开始进度。");
        Expect(!skill.RequiresReleaseDirection() || skill.ReleaseDirection != SkillReleaseDirectionType::None,
            "】的范围或执行方式需要释放方向，不能配置为“无”。");
    }

    void CheckRange() {
        // Each line passes when another shape is chosen, so leftover sizes of unused shapes raise
        // no fault.
        const SkillRangeConfig& range = skill.SkillRange;
        using enum AttackRangeShapeType;
        Expect(range.ShapeType != Circle || range.Radius > 0, "】的技能主范围圆形半径必须大于 0。");
        Expect(range.ShapeType != Sector || (range.SectorRadius > 0 && range.SectorAngle > 0), "】的技能主范围扇形半径和角度必须大于 0。");
        Expect(range.ShapeType != Rectangle || (range.Length > 0 && range.Width > 0), "】的技能主范围矩形长宽必须大于 0。");
        Expect(range.ShapeType != Line || (range.LineLength > 0 && range.LineWidth > 0), "】的技能主范围直线长宽必须大于 0。");
    }

    void CheckStandard() {
        if (skill.UsesAreaDuration()) {
            const SkillAreaDurationConfig& area = skill.AreaDuration;
            Expect(area.TickCount > 0, "】是持续区域，伤害段数 TickCount 必须大于 0。");
            Expect(area.Duration >= 0, "】的持续时间不能小于 0。");
            const bool isAtCaster = skill.ReleasePosition == SkillReleasePositionType::CasterPosition;
            Expect(area.AnchorMode != SkillAreaAnchorMode::FollowCaster || isAtCaster,
                "】的持续区域使用“跟随释放者”，释放位置必须为“释放者位置”。");
        }
        Expect(skill.Release.HitDelaySeconds >= 0, "】的伤害延迟不能小于 0。");
    }

    void CheckDrop() {
        const SkillDropConfig& drop = skill.Drop;
        Expect(drop.Count > 0, "】的落物数量必须大于 0。");
        Expect(drop.ImpactRadius > 0, "】的单个落点伤害半径必须大于 0。");
        Expect(bool(drop.ActorTemplate), "】使用落物逻辑，需要配置落物预制体。");
        // Passes without a template, which the line above has already reported and which couldn't
        // be opened here.
        Expect(!drop.ActorTemplate || drop.ActorTemplate->Prototype().Get<DropActor>(),
            "】的落物预制体建议挂载 DropActor 组件。运行时会自动补组件，但表现逻辑应放在该组件或其子类中。");
        Expect(drop.PointMode != DropPointMode::FixedOffsets || !drop.FixedOffsets.empty(), "】使用固定落点偏移，但没有配置任何偏移点。");
        Expect(drop.SpawnInterval >= 0, "】的出生间隔不能小于 0。");
        Expect(drop.FallDuration >= 0, "】的下落到命中时间不能小于 0。");
    }

    void CheckProjectile() {
        const SkillProjectileConfig& shot = skill.Projectile;
        Expect(bool(shot.ProjectileSet), "】使用发射物逻辑，需要配置 ProjectileSet。");
        Expect(bool(shot.ProjectileTemplate), "】使用发射物逻辑，需要配置发射物预制体。");
        // Single ignores Count, as GetEffectiveCount then gives 1 anyway.
        Expect(shot.FireMode == SkillProjectileFireMode::Single || shot.Count > 0, "】的发射物数量必须大于 0。");
        Expect(shot.Interval >= 0, "】的发射间隔不能小于 0。");
        Expect(shot.AngleSpread >= 0, "】的散射角度不能小于 0。");
        Expect(shot.DamageScalePerProjectile >= 0, "】的每发伤害倍率不能小于 0。");
    }

    const SkillDefinition& skill;
    std::vector<std::string>& faults;
};

void CheckVersions(const SkillDatabase& database, const std::vector<SkillData>& rows, std::vector<std::string>& faults) {
    for (const SkillData& row : rows) {
        // Compares addresses to see whether this is the first row with its id. For ids A, B, A
        // only the first A reports the duplicate, so it gets one line instead of two.
        const bool isFirst = &*std::ranges::find(rows, row.SkillID, &SkillData::SkillID) == &row;
        if (isFirst && !row.SkillID.empty() && std::ranges::count(rows, row.SkillID, &SkillData::SkillID) > 1)
            faults.push_back(fmt::format("SkillData 的 SkillID【{0}】重复。", row.SkillID));
    }

    for (size_t i = 0; i < rows.size(); i++) {
        const SkillData& row = rows[i];
        // Such a row is named by its position, counted from 1, and skips the other checks, whose
        // messages name it by id.
        if (!IsLegalId(row.SkillID)) {
            faults.push_back(fmt::format("SkillData 第 {0} 条的 SkillID 为空或包含非法字符。", i + 1));
            continue;
        }
        if (!database.GetSkill(row.SkillConfigID))
            faults.push_back(fmt::format("技能版本【{0}】引用的 SkillConfigID【{1}】不存在。", row.SkillID, row.SkillConfigID));
        // The pairs hold references to the row's own strings. The address comparison below depends
        // on it: it picks out the ProjectileName column even when another column has the same
        // text. Copies would make it fail for each of them.
        const std::pair<const char*, const std::string&> looks[]{
            {"CastVfxName", row.CastVfxName}, {"AreaLoopVfxName", row.AreaLoopVfxName}, {"ProjectileName", row.ProjectileName}};
        for (const auto& [column, name] : looks) {
            // An empty column is no fault: the version then keeps the definition's look.
            if (name.empty()) continue;
            const std::string head = fmt::format("技能版本【{0}】的 {1}【{2}】", row.SkillID, column, name);
            TemplateRef found;
            if (!database.ResourceCatalog.TryGetTemplate(name, found)) faults.push_back(head + "不在技能资源目录中。");
            else if (&name == &row.ProjectileName && !found->Prototype().Get<ProjectileObj>())
                faults.push_back(head + "缺少 ProjectileObj 组件。");
        }
    }
}
}

std::string SkillDatabase::ValidateDatabase(const std::vector<SkillData>* versions) const {
    std::vector<std::string> faults;
    if (Skills.empty()) faults.push_back("技能池为空。");
    for (const SkillDefinition& skill : Skills) SkillCheck(skill, faults).Run();
    for (const SkillDefinition& skill : Skills) {
        // GetSkill returns a pointer into Skills, so only the first definition with an id equals
        // its own lookup. Ids of 0 or less are left out, having been reported by CheckCommon.
        const bool isFirst = GetSkill(skill.SkillId) == &skill;
        if (isFirst && skill.SkillId > 0 && std::ranges::count(Skills, skill.SkillId, &SkillDefinition::SkillId) > 1)
            faults.push_back(fmt::format("技能ID【{0}】重复，请保持技能ID唯一。", skill.SkillId));
    }
    // Null means the rows aren't loaded, which counts as a fault: the text for success needs both
    // definitions and versions to have been checked.
    if (versions) CheckVersions(*this, *versions, faults);
    else faults.push_back("SkillData 尚未加载。");
    return faults.empty() ? "技能池校验通过。" : fmt::format("{0}", fmt::join(faults, "\n"));
}
