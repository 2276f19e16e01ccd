/*
 * Builds draft skill definitions and turns them into catalogue text that names just what differs
 * from a fresh definition. The builders that add a skill hand it to Add, which gives it the next
 * id and appends it, while the rebuild replaces the whole list with two samples. Run picks a
 * builder or a catalogue-wide command by its word, works on its own copy of the catalogue and
 * returns text. That text comes from comparing each field, as written, with the same field of a
 * default-constructed record.
 */
#include "tools/gallery/SkillDrafts.h"

// ---- the commands

int SkillDrafts::GetNextSkillId(const SkillDatabase& database) {
    // Gaps are never filled: a catalogue with 1001 and 2001 gives 2002. An empty one gives 1001,
    // since the iterator is then the end and must not be read.
    const auto last = std::ranges::max_element(database.Skills, {}, &SkillDefinition::SkillId);
    return last == database.Skills.end() ? 1001 : last->SkillId + 1;
}

// Whatever id the definition came with is overwritten here. The reference points into the vector,
// so it holds only until the list next grows or is replaced.
static SkillDefinition& Add(SkillDatabase& database, SkillDefinition skill) {
    skill.SkillId = SkillDrafts::GetNextSkillId(database);
    return database.Skills.emplace_back(std::move(skill));
}

// What the samples have in common: a second half that hurts, announced in the first.
static SkillDefinition Sample(int id, const char* name, const char* description, SkillExecutionType type) {
    SkillDefinition skill;
    skill.SkillId = id, skill.SkillName = name, skill.Description = description, skill.ExecutionType = type;
    // The charge ends at 0.5, just where the release is triggered below; move one without the
    // other and the announcement no longer meets the hit.
    skill.Charge.Enabled = true, skill.Charge.EndNormalized = 0.5f;
    skill.Release.ReleaseTriggerNormalized = 0.5f;
    return skill;
}

static SkillDefinition AreaSample() {
    SkillDefinition skill = Sample(1001, "标准持续范围测试", "默认测试技能：蓄力后生成持续范围并按段造成伤害。", SkillExecutionType::AreaDuration);
    skill.ReleasePosition = SkillReleasePositionType::TargetPosition, skill.ReleaseDirection = SkillReleaseDirectionType::None;
    skill.SkillRange.Radius = 2;
    skill.AreaDuration.Duration = 2, skill.AreaDuration.TickCount = 5;
    return skill;
}

static SkillDefinition DropSample() {
    SkillDefinition skill = Sample(2001, "落物测试技能", "默认测试技能：蓄力显示落物生成范围，释放后生成多个落物并按单点半径造成伤害。", SkillExecutionType::DropLogic);
    skill.ReleasePosition = SkillReleasePositionType::TargetPosition, skill.ReleaseDirection = SkillReleaseDirectionType::None;
    skill.SkillRange.Radius = 2;
    skill.Drop.Count = 3;
    return skill;
}

SkillDefinition& SkillDrafts::AddSkill(SkillDatabase& database) {
    // The id has to be given first, because the name is made from it: in an empty catalogue the
    // skill is called 新技能1001.
    SkillDefinition& skill = Add(database, {});
    skill.SkillName = fmt::format("新技能{0}", skill.SkillId);
    return skill;
}

SkillDefinition& SkillDrafts::AddStandardRangeDirectSkill(SkillDatabase& database) {
    // This one starts from a bare definition and not from Sample, so no charge is switched on here
    // and the release triggers at 0.
    SkillDefinition skill;
    skill.SkillName = "标准范围-瞬发测试", skill.Description = "释放时立即结算的标准范围技能。";
    skill.LockReleaseParametersOnCastStart = false;
    skill.Release.ReleaseTriggerNormalized = 0;
    skill.SkillRange.ShapeType = AttackRangeShapeType::Sector, skill.SkillRange.SectorRadius = 2.5f;
    return Add(database, skill);
}

SkillDefinition& SkillDrafts::AddStandardRangeAreaDurationSkill(SkillDatabase& database) { return Add(database, AreaSample()); }
SkillDefinition& SkillDrafts::AddDropTestSkill(SkillDatabase& database) { return Add(database, DropSample()); }

SkillDefinition& SkillDrafts::AddProjectileTestSkill(SkillDatabase& database) {
    // The 3001 doesn't last, as Add puts the next free id in its place.
    SkillDefinition skill = Sample(3001, "发射物测试技能", "默认测试技能：从挂点发射飞弹，飞弹飞行和命中由 ProjectileSet 控制。", SkillExecutionType::ProjectileLogic);
    skill.LockReleaseParametersOnCastStart = false;
    skill.SkillRange.ShapeType = AttackRangeShapeType::Line, skill.SkillRange.LineLength = 6, skill.SkillRange.LineWidth = 1.5f;
    return Add(database, skill);
}

// The samples bypass Add and so keep their own ids, 1001 and 2001. References into the former list
// are dead afterwards.
void SkillDrafts::RebuildDefaultSkills(SkillDatabase& database) { database.Skills = {AreaSample(), DropSample()}; }

void SkillDrafts::NormalizeForFireMode(SkillDatabase& database) {
    for (SkillDefinition& skill : database.Skills)
        if (skill.Projectile.FireMode == SkillProjectileFireMode::Single) skill.Projectile.Count = 1;
}

// ---- their text

template <class T> static std::string Written(const T& value);

// What a draft never sets, as templates and clips, counts as unchanged.
template <Described T, class Visitor>
static void ForEachChange(const T& record, Visitor&& visit) {
    // The defaults are kept as text, so two fields count as equal when they are written alike.
    // This and Written call each other, one level deeper for each described record within a
    // record.
    std::vector<std::string> usual;
    const T fresh;
    ForEachField(fresh, [&](std::string_view, const auto& field) { usual.push_back(Written(field)); });
    size_t next = 0;
    ForEachField(record, [&](std::string_view name, const auto& field) {
        // The index moves on for each field, changed or not, since it stands in the condition
        // itself. Both passes must walk the fields in the same order, or a value would be compared
        // with the default of another field.
        if (const std::string written = Written(field); written != usual[next++]) visit(name, written);
    });
}

// Goes by the type at compile time. A type that no branch knows gives empty text, for the record
// and for the default alike, which is why ForEachChange never reports it.
template <class T> static std::string Written(const T& value) {
    if constexpr (std::is_same_v<T, bool>) return value ? "true" : "false";
    else if constexpr (DescribedEnum<T>) return std::string(EnumName(value));
    else if constexpr (std::is_arithmetic_v<T>) return fmt::format("{0}", value);
    else if constexpr (std::is_same_v<T, std::string>) return '"' + value + '"';
    else if constexpr (Described<T>) {
        // A nested record becomes its own changes on one line, parted by spaces; one that equals
        // its default becomes empty text.
        std::string text;
        ForEachChange(value, [&](std::string_view name, const std::string& written) {
            text += fmt::format("{0}{1}={2}", text.empty() ? "" : " ", name, written);
        });
        return text;
    } else return {};
}

std::string SkillDrafts::Text(const SkillDefinition& skill) {
    // These three are written even when they equal the defaults, and are therefore left out of the
    // loop below. If Count is all that differs in Drop, its line reads Drop Count=3.
    constexpr const char* head = "  SkillId={0} SkillName=\"{1}\" Description=\"{2}\"\n";
    std::string text = fmt::format(head, skill.SkillId, skill.SkillName, skill.Description);
    ForEachChange(skill, [&](std::string_view name, const std::string& written) {
        if (name != "SkillId" && name != "SkillName" && name != "Description") text += fmt::format("    {0} {1}\n", name, written);
    });
    return text;
}

// The catalogue is taken by value, so the commands change a copy and the caller's stays as it was.
// The builders' references point into that copy, and Text reads them before it goes.
std::string SkillDrafts::Run(const std::string& command, SkillDatabase database) {
    static const std::map<std::string, SkillDefinition& (*)(SkillDatabase&)> builders{
        {"new", AddSkill}, {"direct", AddStandardRangeDirectSkill}, {"area", AddStandardRangeAreaDurationSkill},
        {"drop", AddDropTestSkill}, {"projectile", AddProjectileTestSkill}};
    if (const auto builder = builders.find(command); builder != builders.end()) return Text(builder->second(database));
    const std::vector<SkillDefinition> before = database.Skills;
    if (command == "defaults") RebuildDefaultSkills(database);
    else if (command == "counts") NormalizeForFireMode(database);
    else throw ArgumentError("There is no draft of a skill \"" + command + "\"");
    std::string text = command == "defaults" ? "Skills\n" : "";
    // For "defaults" the left side is already true, so the former list, which may be shorter,
    // isn't indexed. For "counts" the positions match, because that command neither adds nor
    // removes a skill.
    for (size_t i = 0; i < database.Skills.size(); i++)
        if (command == "defaults" || Text(database.Skills[i]) != Text(before[i])) text += Text(database.Skills[i]);
    return text;
}
