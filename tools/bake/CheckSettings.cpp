/*
 * Loads the data assets below config and holds them against each other, the clips and the tables.
 * One Check object lives for one Run, which goes from looks and services to shows, enemies,
 * weapons and skills. Most steps are wrapped in Faults::Try, so that a file that can't be read
 * becomes a fault and the next one still gets its turn. The steps share the set of event names
 * that somebody listens to: shows add to it on the way, and the events of all clips are held
 * against it at the end.
 */
#include "engine/net/WebAddress.h"
#include "engine/resources/DataAsset.h"
#include "engine/resources/Files.h"
#include "engine/ui/Graphics.h"
#include "game/actors/PlayerWeaponAnimSet.h"
#include "game/actors/SubWeaponConfig.h"
#include "game/actors/WeaponShowSet.h"
#include "game/combat/skills/SkillDatabase.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/EnemyAnimSet.h"
#include "game/online/ServiceSettings.h"
#include "tools/bake/Checks.h"
#include "tools/bake/tables/TableFaults.h"

namespace {
// Keeps references to the tables and the faults, so both must outlive it.
class Check {
public:
    Check(const GameConfigurations& tables, Faults& faults) : tables(tables), faults(faults) {}

    // The order matters in one respect: whatever calls CheckShows has to run before
    // CheckClipEvents, or custom events that a show waits for would be raised as unheard.
    void Run() {
        faults.Try([&] { CheckLooks(*LoadDataAsset<ResourcesConfig>("Config/ResourcesConfig")); });
        faults.Try([&] { CheckServices(*LoadDataAsset<ServiceSettings>("Config/Services")); });
        // Nothing is compared here: that the file loads is the whole check.
        ReadAll<ProjectileSet>("Projectile", [](auto&, auto&) {});
        ReadAll<WeaponShowSet>("WeaponShow", [&](const std::string& file, const WeaponShowSet& set) { CheckShows(file, set.Actions); });
        ReadAll<EnemyAnimSet>("Enemy", [&](const std::string& file, const EnemyAnimSet& set) {
            CheckShows(file, set.ActionShows);
            // An enemy's shows lie in its own set, so the search goes there; for the hero's
            // weapons, they come from a WeaponShowSet.
            CheckBlows(file, set, [&](CombatActionKey key) { return set.FindAction(key, CombatActionEventType::Hit, ""); });
            Expect(set.Idle && set.Idle->isLoop && set.Move && set.Move->isLoop, file, "Idle and Move are clips that loop");
            Expect(set.Death && set.HitReaction && !set.NormalAttacks.empty(), file, "Death, HitReaction or NormalAttacks are missing");
            // Looks at all shows of the set, whatever their event. A set without shows passes.
            Expect(std::ranges::none_of(set.ActionShows, &std::string::empty, &CombatActionShow::SfxName), file,
                "a blow is silent: it needs a SfxName");
        });
        faults.Try([&] { CheckWeapons(); });
        faults.Try([&] { CheckFloatingWeapons(); });
        ReadAll<SkillDatabase>("Skill", [&](const std::string& file, const SkillDatabase& skills) { CheckSkills(file, skills); });
        CheckClipEvents();
    }

private:
    void Expect(bool isSound, const std::string& file, const std::string& rule) { faults.Expect(isSound, file, rule); }

    // Calls `visit` with the path, under which faults are raised, and the loaded asset. The two
    // spellings differ: for a file x in Enemy, faults name config/Enemy/x.txt, while the loader is
    // asked for Config/Enemy/x. Each file has its own Try, so one that throws doesn't keep the
    // others from being read.
    template <class T, class Visit> void ReadAll(const std::string& folder, Visit&& visit) {
        for (const std::string& file : Files::List("config/" + folder, ".txt")) {
            const std::string name = std::filesystem::path(file).stem().string(), path = "config/" + folder + "/" + name + ".txt";
            faults.Try([&] { visit(path, *LoadDataAsset<T>("Config/" + folder + "/" + name)); });
        }
    }

    void CheckLooks(const ResourcesConfig& config) {
        const std::string file = "config/ResourcesConfig.txt";
        const auto expect = [&](bool isSound, const std::string& words, const std::string& rule) {
            Expect(isSound, faults.Place(file, words), rule);
        };
        // An empty name passes, so ManyIcon and FlyIcon may be left out. That Icon is filled in is
        // asked for separately, below.
        const auto expectPicture = [&](const std::string& name) { expect(name.empty() || Sprite::Find(name), name, "no picture " + name); };
        // Goes by the enum rather than by the lines, as only so a currency with no line at all is
        // noticed. Both 0 and 2 lines are raised.
        for (const auto& [name, type] : EnumWords<CurrencyType>()) {
            const auto count = std::ranges::count(config.CurrencyConfigs, type, &CurrencyConfig::Type);
            expect(count == 1, "Type=" + name, fmt::format("{0} has {1} lines in CurrencyConfigs, in place of one", name, count));
        }
        for (const CurrencyConfig& each : config.CurrencyConfigs) {
            const bool isWhole = !each.Name.empty() && !each.Icon.empty();
            expect(isWhole, fmt::format("Type={0}", EnumName(each.Type)), "a currency has a Name and an Icon");
            for (const std::string& picture : {each.Icon, each.ManyIcon, each.FlyIcon}) expectPicture(picture);
        }
        // These two must be there; further entries are allowed, and their pictures are checked as
        // well.
        for (const int gains : {1, 2}) expect(config.StudyIcon.contains(gains), "StudyIcon", fmt::format("{0} has no picture", gains));
        for (const auto& [gains, picture] : config.StudyIcon) expectPicture(picture);
        // Compares only the numbers: with 5 areas, there have to be 5 lines.
        const bool hasLands = config.MainSceneAreaAtmosphereColors.size() == tables.m_AreaData.size();
        expect(hasLands, "MainSceneAreaAtmosphereColors", "each area of tables/AreaData.tsv has a line");
        // The answer is dropped. The call is made for what it may throw when it reads the setting.
        faults.Try([&] { config.HasNotice(); }, faults.Place(file, "NoticeEnabled"));
    }

    void CheckServices(const ServiceSettings& services) {
        const std::string file = "config/Services.txt";
        // Goes by the ending of a field's name, so a new address is checked without a change here,
        // as long as it is a std::string whose name ends in Endpoint or Page. One that is left
        // empty passes.
        ForEachField(services, [&]<class T>(std::string_view name, const T& value) {
            if constexpr (std::is_same_v<T, std::string>) {
                if (value.empty() || !(name.ends_with("Endpoint") || name.ends_with("Page"))) return;
                const auto address = WebAddress::Parse(value);
                Expect(address && address->scheme == "https", faults.Place(file, name), value + " is no https address");
            }
        });
    }

    void CheckClipEvents() {
        for (const std::string& file : Files::List("clips", ".clip"))
            for (const ClipRef& clip : Clip::AllOf(std::filesystem::path(file).stem().string()))
                for (const ClipEvent& event : clip->events)
                    Expect(heard.contains(event.name), faults.Place(file, event.name), "nobody listens to " + event.name);
    }

    void CheckShows(const std::string& file, const std::vector<CombatActionShow>& shows) {
        // Done before the list is judged, so that a faulty list doesn't also have its events
        // raised as unheard.
        for (const CombatActionShow& show : shows) heard.insert(show.CustomEventName);
        Expect(CombatActionShowUtility::IsValidConfiguration(shows), file,
               "a shot without its Projectile or ProjectileTemplate, a custom event without a name, or two shows for one event");
    }

    // `findShow`: what an attack shows when it strikes.
    template <class FindShow> void CheckBlows(const std::string& file, CommonAnimSet set, FindShow&& findShow) {
        // The set was taken by value, so this works on a copy and not on the caller's asset. It
        // has to come before the Events are read below.
        set.TakeClipEvents();
        Expect(CommonAnimSet::HasUniqueNormalAttackKeys(set.NormalAttacks), file, "two attacks have the same ActionKey");
        for (const CommonAnimActionData& attack : set.NormalAttacks) {
            const std::string name(EnumName(attack.ActionKey));
            Expect(bool(attack.Clip), file, name + " has no clip");
            // Both ends are left out: a Hit at 0.5 counts, one at exactly 0 or 1 doesn't.
            const auto isBlow = [](const CommonAnimActionEvent& event) {
                return event.Type == CommonAnimActionEventType::Hit && event.NormalizedTime > 0 && event.NormalizedTime < 1;
            };
            Expect(std::ranges::any_of(attack.Events, isBlow), file, name + " never strikes: its clip has no event Hit, or only at an end");
            const CombatActionShow* const show = findShow(attack.ActionKey);
            // Exactly one of the two must hold. Area without a projectile passes, and so does
            // another mode with one; both together or neither are raised. No show counts as no
            // projectile.
            Expect((attack.DamageMode == CommonActionDamageMode::Area) != (show && show->Shot.HasProjectile), file,
                name + " hurts either by itself or by what it throws");
        }
    }

    void CheckWeapons() {
        for (const std::string& file : Files::List("config/WeaponConfig", ".txt"))
            Expect(EnumFromName<BaseWeaponType>(std::filesystem::path(file).stem().string()).has_value(), file,
                   "not named after a type of weapon");
        // Shows depend on the grade as well as the type, so each set is checked once for every
        // grade in the table.
        for (const auto& [type, set] : PlayerWeaponAnimSet::All())
            for (const WeaponGradeData& grade : tables.m_WeaponGradeData)
                CheckBlows(fmt::format("config/WeaponConfig/{0}.txt", EnumName(type)), set, [&, type = type](CombatActionKey key) {
                    // A grade without shows isn't a fault by itself: its attacks then count as
                    // throwing nothing, and must hurt by Area.
                    const WeaponShowSet* const shows = WeaponShowSet::Find(type, grade.WeaponGrade);
                    return shows ? shows->FindAction(key, CombatActionEventType::Hit, "") : nullptr;
                });
        const TableFaults weapons(faults, "WeaponItemData", tables.m_WeaponItemData);
        // The function returns true for a good row. With 3 attacks, a MaxComboNum of 3 passes and
        // 4 is raised; a type without a set is raised, too.
        weapons.Each("its combo has more blows than config/WeaponConfig has attacks for its type", [](auto& weapon) {
            const PlayerWeaponAnimSet* const set = PlayerWeaponAnimSet::Find(weapon.WeaponType);
            return set && weapon.MaxComboNum <= int(set->NormalAttacks.size());
        });
    }

    void CheckFloatingWeapons() {
        const std::string file = "config/SubWeapon/SubWeaponConfig.txt";
        const SubWeaponConfig& config = SubWeaponConfig::LoadDefault();
        Expect(bool(config.SubWeaponTemplate), file, "no SubWeaponTemplate");
        // Goes by the items and not by the types, since the show depends on the grade of the item.
        for (const WeaponItemData& weapon : tables.m_WeaponItemData) {
            const std::string name(EnumName(weapon.WeaponType));
            const SubWeaponAnimSet* const set = config.GetAnimSet(weapon.WeaponType);
            Expect(set && set->IdleClip && set->AttackClip, file, name + " lacks a clip");
            // Only a missing set ends the checks of this weapon; with a clip missing, the rest can
            // still be read.
            if (!set) continue;
            // Here the moment of the Hit doesn't matter, unlike in CheckBlows.
            Expect(std::ranges::count(set->Events, CommonAnimActionEventType::Hit, &CommonAnimActionEvent::Type) > 0, file,
                name + " never strikes: its clip has no event Hit");
            const WeaponShowSet* const shows = WeaponShowSet::Find(weapon.WeaponType, weapon.WeaponGrade);
            const CombatActionShow* const show = shows ? shows->FindAction(set->ActionKey, CombatActionEventType::Hit, "") : nullptr;
            // A melee weapon needs no show; any other needs one for its Hit, with a projectile.
            const bool hurts = set->IsMelee || (show && show->Shot.HasProjectile);
            Expect(hurts, file, fmt::format("{0} neither strikes nor shoots as {1}", name, weapon.ID));
        }
    }

    void CheckSkills(const std::string& file, const SkillDatabase& skills) {
        // Success is told by comparing the report with this sentence, character by character. If
        // ValidateDatabase words it differently, each skill file is raised as faulty.
        const std::string sound = "技能池校验通过。";
        const auto reportOf = [&](const std::vector<SkillData>& versions) { return skills.ValidateDatabase(&versions); };
        // First without any rows, so that faults of the database itself are told apart from those
        // of the table.
        const std::string report = reportOf({});
        Expect(report == sound, file, report);
        const TableFaults versions(faults, "SkillData", tables.m_SkillData);
        // With a faulty database, each row would repeat the same report. Rows are tried one at a
        // time, so that a fault lands on the row that causes it.
        if (report == sound)
            for (const SkillData& row : tables.m_SkillData) versions.Expect(row, reportOf({row}) == sound, reportOf({row}));
        // A foe whose SkillId has no row, or whose row leads to no skill in this file, is passed
        // over. For a foe with ID 7, the skill has to play enemy_7/Skill.
        for (const AIData& foe : tables.m_AIData) {
            const SkillData* const row = FindRow(tables.m_SkillData, &SkillData::SkillID, foe.SkillId);
            const SkillDefinition* const skill = row ? skills.GetSkill(row->SkillConfigID) : nullptr;
            if (!skill) continue;
            const bool isOwn = skill->Animation.SkillAnimation == Clip::Find(fmt::format("enemy_{0}/Skill", foe.ID));
            Expect(isOwn, file, fmt::format("{0} moves another body than that of {1}, who casts it", skill->GetDisplayName(), foe.ID));
        }
    }

    const GameConfigurations& tables;
    Faults& faults;
    // Events of clips: what OnClipEvent waits for, the moments of an attack, and those that a show names.
    std::set<std::string> heard{"Start", "Hit", "End", "Finish", "Footstep", "Sound", "CustomAnimationEvent"};
};
}

void CheckSettings(const GameConfigurations& tables, Faults& faults) { Check(tables, faults).Run(); }
