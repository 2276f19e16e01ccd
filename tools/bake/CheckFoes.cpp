// Each foe of the table can be met: it has all that code looks for, and lives somewhere.
#include "engine/navigation/Navigation.h"
#include "engine/object/Template.h"
#include "engine/object/TextTree.h"
#include "engine/physics/Physics.h"
#include "engine/resources/DataAsset.h"
#include "engine/resources/Files.h"
#include "game/core/Const.h"
#include "game/core/loading/EnemyTemplateCatalog.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AI.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/EnemyAnimController.h"
#include "game/enemies/EnemySpawnArea.h"
#include "game/ui/world/EnemyTip.h"
#include "tools/bake/Checks.h"

namespace {
// Added to a foe's own radius, it gives the distance between the two centres when the bodies
// touch.
constexpr float HeroRadius = 0.4f;

// One run over the tables, the foes' templates and the main scene. It gathers two lists on the
// way: early, filled from the catalog, and met, filled from the circles.
class Check {
public:
    Check(const GameConfigurations& tables, Faults& faults) : tables(tables), faults(faults) {}

    // The order matters: CheckCatalog fills early, which CheckCircles reads, and CheckCircles
    // fills met, which the last loop reads.
    void Run() {
        CheckCatalog();
        // A foe whose template can't be loaded is passed over here; CheckNames asks for enemy/ and
        // its ID and reports it.
        for (const AIData& row : tables.m_AIData)
            if (const TemplateRef made = Template::Load("enemy/" + std::to_string(row.ID))) CheckTemplate(row, made->Prototype());
        const TemplateRef scene = Template::Load("../scenes/Play");
        // The scene is read a second time as text, because faults have to name a line, and the
        // built nodes are matched with their lines through LineOf.
        const TextLine lines = ReadTextTree(*Files::Read("scenes/Play.tree"), "scenes/Play.tree");
        const std::vector<AIMap*> areas = scene->Prototype().GetAllInChildren<AIMap>();
        faults.Expect(areas.size() == tables.m_AreaData.size(), lines.where, "each area of tables/AreaData.tsv has an AIMap");
        // The place in this list serves as the number of the area, so the order of the AIMaps in
        // the scene counts.
        for (size_t area = 0; area < areas.size(); area++) CheckCircles(int(area), areas[area]->GetNode(), lines);
        for (const AIData& row : tables.m_AIData)
            faults.Expect(met.contains(row.ID), RowPlace(row), "it lives in no circle of scenes/Play.tree");
    }

private:
    // The row number comes from the address, so row must be a reference into m_AIData itself; a
    // copy would give a meaningless number.
    std::string RowPlace(const AIData& row) const { return faults.PlaceOfRow("AIData", size_t(&row - tables.m_AIData.data())); }

    void CheckCatalog() {
        const std::string file = "config/EnemyTemplateCatalog.txt";
        const auto catalog = LoadDataAsset<EnemyTemplateCatalog>(EnemyTemplateCatalog::ResourcePath);
        // The foes offered at progress 0, kept for the rule about the first two areas.
        catalog->GetProgressEnemyIDs(0, early);
        for (const AIData& row : tables.m_AIData) {
            const std::string id = std::to_string(row.ID), place = faults.Place(file, "EnemyID=" + id);
            std::string address;
            int lines = 0;
            catalog->TryGetUniqueAddress(row.ID, address, lines);
            faults.Expect(lines == 1, place, "foe " + id + (lines == 0 ? " has no line" : " has several lines"));
            // A foe without a line was reported just above, so its missing address is not reported
            // again.
            faults.Expect(lines == 0 || address == "enemy/" + id, place, "its Address is enemy/" + id);
        }
        // The other direction: a line of the catalog whose foe has left the table.
        for (const auto& entry : catalog->Entries()) {
            const std::string place = faults.Place(file, "EnemyID=" + std::to_string(entry.EnemyID));
            faults.Expect(FindRow(tables.m_AIData, &AIData::ID, entry.EnemyID), place, "tables/AIData.tsv has no such foe");
        }
    }

    // Looks at the prototype and makes no foe. The faults point to the line of the template that
    // holds the given word.
    void CheckTemplate(const AIData& row, Node& node) {
        const std::string file = "templates/enemy/" + std::to_string(row.ID) + ".tree";
        const auto expect = [&](bool isSound, const std::string& words, const std::string& rule) {
            faults.Expect(isSound, faults.Place(file, words), rule);
        };
        const AI* const foe = node.Get<AI>();
        const auto* const body = node.Get<CapsuleCollider>();
        const auto* const moves = node.GetInChildren<EnemyAnimController>();
        expect(foe && foe->ID == row.ID, "AI", "its AI has ID=" + std::to_string(row.ID));
        expect(body && node.Layer() == Const::AILayerIndex, "use", "it is a copy of enemy/Enemy, whose CapsuleCollider blows find");
        // The checks below read both, so without either they can't go on.
        if (!foe || !body) return;
        expect(node.Get<NavAgent>() || foe->IsFixedPosition(), "AI", "who has no NavAgent stands still: AI fixedPosition");
        expect(node.Find("Model") && node.Find("EnemyArrow") && node.GetInChildren<EnemyTip>() && moves && moves->AnimSet, "use",
               "it has a Model, an EnemyArrow, an EnemyTip and an EnemyAnimController with its AnimSet");
        bool isSolid = false;                            // for the hero, who walks through all but kings
        for (const Collider* each : node.GetAllInChildren<Collider>()) {
            // The body is the one collider that belongs on the foes' layer; the others are looked
            // at here.
            if (each == body) continue;
            expect(each->GetNode().Layer() != Const::AILayerIndex, each->GetNode().name, "on the layer Enemy a blow would find it twice");
            isSolid |= !each->IsTrigger();
        }
        // Compared both ways: a king without a solid part is a fault, and so is any other foe with
        // one.
        expect(isSolid == (row.EnemyType == BaseEnemyType::Boss), "use", "a king has a solid KingBody, and nobody else");
        // Half the height goes each way from the centre. Centre 0.6 and height 1.2 reach from 0 to
        // 1.2 and pass; centre 0.5 and height 1 end at 1.0, too low.
        expect(body->Centre().y - body->Height() / 2 <= 0.05f && body->Centre().y + body->Height() / 2 >= 1.1f, "CapsuleCollider",
               "it reaches from the ground to 1.1 m or higher: shots fly a metre above the ground");
        // A capsule's height includes its two round ends, so it can't be less than twice the
        // radius; 0.01 allows for rounding.
        expect(body->Height() >= 2 * body->Radius() - 0.01f, "CapsuleCollider", "its height is less than twice its radius");

        // The wider of the two level scales counts. Radius 0.5 at scale 2 is 1.0, and with the
        // hero's 0.4 the centres can't come nearer than 1.4.
        const float scale = std::max(node.Scale().x, node.Scale().z), bodies = body->Radius() * scale + HeroRadius;
        // The scaled reach must exceed that distance. If AttRangeScale were 0.8, bodies of 1.4
        // would need 0.8 * (1.4 + range) > 1.4, a range above 0.35.
        faults.Expect(Const::AttRangeScale * (bodies + row.AttackRange) > bodies, RowPlace(row),
            "AttackRange is too short for its body: it would push against the hero and never strike");
    }

    void CheckCircles(int area, Node& node, const TextLine& lines) {
        // Made anew for each area, so two areas may use the same number.
        std::set<int> spawnIds;
        for (const EnemySpawnArea* circle : node.GetAllInChildren<EnemySpawnArea>()) {
            const auto expect = [&](bool isSound, const std::string& rule) {
                faults.Expect(isSound, LineOf(circle->GetNode(), lines).where, rule);
            };
            // insert tells by its second value whether the number was new; a number of 0 or less
            // is refused before it gets in.
            expect(circle->SpawnID() > 0 && spawnIds.insert(circle->SpawnID()).second,
                "each circle of an area has a spawnId above 0 of its own; saves know them");
            const AIData* const row = FindRow(tables.m_AIData, &AIData::ID, circle->ConfiguredEnemyID());
            expect(row, "tables/AIData.tsv has no foe " + std::to_string(circle->ConfiguredEnemyID()));
            // The missing foe has been reported, and the rules below need its row.
            if (!row) continue;
            met.insert(row->ID);
            expect(circle->IsOnlyOne() || !(row->SleepOffline || row->EnemyType == BaseEnemyType::Boss),
                "kings and who sleeps offline need areaType=OnlyOne");
            // Else the hero could stand in the circle and yet out of reach, and the king would dither between fighting and going home.
            const bool isLeashed = row->BehaviorTemplate == int(EnemyBehaviorTemplate::BossAggressiveChase);
            // Twice the radius is the longest way between two points of the circle: a radius of 6
            // needs a range of at least 12.
            expect(!isLeashed || row->AttFollowRange >= 2 * circle->Radius(), "a king's AttFollowRange reaches across his circle");
            expect(area >= 2 || std::ranges::count(early, row->ID) > 0,
                "foes of the first two areas are Enemy_Initial in config/EnemyTemplateCatalog.txt, or a gate would open on an empty land");
        }
    }

    const GameConfigurations& tables;
    Faults& faults;
    std::vector<int> early;
    std::set<int> met;
};
}

void CheckFoes(const GameConfigurations& tables, Faults& faults) { Check(tables, faults).Run(); }
