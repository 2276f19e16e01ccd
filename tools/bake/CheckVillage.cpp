// What the hero finds at home and at the gates keeps its promises: grounds that he can buy, who asks for help, corners with treasure.
#include "engine/object/Template.h"
#include "engine/object/TextTree.h"
#include "engine/resources/Files.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/TaskKinds.h"
#include "game/world/pickups/SceneBoxRefreshPoint.h"
#include "game/world/pickups/TutorialWeaponObject.h"
#include "game/world/scenery/MapTargetMarker.h"
#include "game/world/village/TaskNPC.h"
#include "game/world/village/Unlock.h"
#include "tools/bake/Checks.h"
#include "tools/bake/tables/TableFaults.h"

namespace {
// Holds scenes/Play.tree in two forms: as a loaded scene, whose components are checked, and as
// text, which gives a fault its line. Both are read while the object is made, so no check runs if
// either fails.
class Check {
public:
    Check(const GameConfigurations& tables, Faults& faults) : tables(tables), faults(faults) {}

    // CheckTasks has to come after the first two: it relies on the buildings and groups that they
    // collect, and would raise nearly every task if those sets were still empty.
    void Run() {
        CheckBuildings();
        CheckVillagers();
        CheckTasks();
        CheckCorners();
        CheckHouses();
    }

private:
    // The pointers lead into the prototype of `scene`, which this object holds on to.
    template <class T> std::vector<T*> All() const { return scene->Prototype().GetAllInChildren<T>(); }
    void Expect(bool isSound, const Component& of, const std::string& rule) {
        faults.Expect(isSound, LineOf(of.GetNode(), lines).where, rule);
    }

    void CheckBuildings() {
        for (const Unlock* ground : All<Unlock>()) {
            // Compares the exact type, so classes that derive from Unlock are left out.
            if (&ground->Type() != &Unlock::StaticType()) continue;          // teleports are open from the start
            // insert tells whether the value is new, so the first ground passes and each later one
            // with the same BuildType is raised.
            const bool isNew = buildings.insert(ground->BuildType).second;
            Expect(isNew, *ground, "another ground has its BuildType: who pays for one would have both");
            Expect(ground->ConsumeNum > 0, *ground, "ConsumeNum, its price, is above 0");
        }
    }

    void CheckVillagers() {
        for (const TaskNPC* villager : All<TaskNPC>()) {
            const int group = villager->TaskGroupID;
            const bool hasTasks = FindRow(tables.m_TaskData, &TaskData::TaskGroup, group);
            Expect(hasTasks, *villager, fmt::format("tables/TaskData.tsv has no tasks of group {0}", group));
            // Group 1 is in the set from the start, so a villager who has it is raised even if no
            // other does.
            Expect(groups.insert(group).second, *villager, fmt::format("somebody else has the tasks of group {0}", group));
        }
    }

    void CheckTasks() {
        const TableFaults tasks(faults, "TaskData", tables.m_TaskData);
        // CustomValue is read as a building only for tasks of the kind Build; all others pass at
        // once.
        tasks.Each("nobody can fulfil it: scenes/Play.tree sells no ground for this building", [&](const TaskData& task) {
            return task.TaskType != TaskKind::Build || buildings.contains(UnlockBuildType(task.CustomValue));
        });
        tasks.Each("nobody in scenes/Play.tree has the tasks of its group", [&](const TaskData& task) {
            return groups.contains(task.TaskGroup);
        });
    }

    // Areas count from 1: with 5 rows in the table, 1 to 5 pass, while 0 and 6 are raised.
    void CheckCorners() {
        std::set<int> known;
        for (const SceneBoxRefreshPoint* corner : All<SceneBoxRefreshPoint>()) {
            const int id = corner->RefreshDataID, lands = int(tables.m_AreaData.size());
            const bool hasRow = FindRow(tables.m_SceneBoxRefreshData, &SceneBoxRefreshData::ID, id);
            Expect(hasRow, *corner, fmt::format("tables/SceneBoxRefreshData.tsv has no row {0}", id));
            Expect(known.insert(id).second, *corner, "another corner has its RefreshDataID: who empties one would empty both");
            Expect(corner->AreaID >= 1 && corner->AreaID <= lands, *corner, fmt::format("AreaID is 1 to {0}", lands));
        }
        for (const TutorialWeaponObject* weapon : All<TutorialWeaponObject>()) {
            const bool hasRow = FindRow(tables.m_WeaponItemData, &WeaponItemData::ID, weapon->WeaponConfigID);
            Expect(hasRow, *weapon, fmt::format("tables/WeaponItemData.tsv has no weapon {0}", weapon->WeaponConfigID));
        }
    }

    // The game wouldn't know which of them to fade.
    void CheckHouses() {
        // Lives across all files, so the same house in two map pieces is noticed. Type and Key
        // count together: two types may share a Key.
        std::set<std::pair<MapTargetType, std::string>> known;
        for (const std::string& file : Files::List("templates/maps", ".tree")) {
            // Keeps the template in hand while its markers are looked at.
            const TemplateRef piece = Template::Load("maps/" + std::filesystem::path(file).stem().string());
            for (const MapTargetMarker* each : piece->Prototype().GetAllInChildren<MapTargetMarker>())
                faults.Expect(known.insert({each->type, each->Key}).second, faults.Place(file, each->Key), "another house is called so");
        }
    }

    const GameConfigurations& tables;
    Faults& faults;
    // Template names start from the templates folder, hence the step up to reach a scene.
    const TemplateRef scene = Template::Load("../scenes/Play");
    const TextLine lines = ReadTextTree(*Files::Read("scenes/Play.tree"), "scenes/Play.tree");
    std::set<UnlockBuildType> buildings;
    std::set<int> groups{1};                             // of tasks that somebody hands out; the main line comes by itself
};
}

void CheckVillage(const GameConfigurations& tables, Faults& faults) { Check(tables, faults).Run(); }
