// What elites and kings cast: the red ground shows exactly whom it will hit.
#include "engine/base/Random.h"
#include "engine/object/Scene.h"
#include "game/combat/skills/DropActor.h"
#include "game/combat/skills/SkillExecutor.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/EnemySpawnArea.h"
#include "tests/enemies/FoeTest.h"

namespace {
struct RedGround { std::vector<Vec2> corners; };         // triangles in the world

// Distance on the ground from a point to a triangle, 0 inside it. left counts the sides that have
// the point on their left, so 3 or 0 means inside for either winding. With corners (0,0), (4,0),
// (0,4) the point (1,1) gives left 3 and so 0, while (5,0) gives left 1 and a nearest distance of
// 1.
float DistanceToTriangle(Vec2 point, const Vec2* corners) {
    const auto cross = [](Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; };
    float nearest = 1e9f;
    int left = 0;
    for (int i = 0; i < 3; i++) {
        const Vec2 from = corners[i], side = corners[(i + 1) % 3] - from, to = point - from;
        left += cross(side, to) > 0;
        // Clamping keeps the foot of the perpendicular on the side, and the floor of 1e-6 keeps a
        // side without length from dividing by zero.
        nearest = std::min(nearest, (to - side * Clamp01(Dot(to, side) / std::max(Dot(side, side), 1e-6f))).Length());
    }
    return left == 0 || left == 3 ? 0 : nearest;
}

class FoeSkillTest : public FoeTest {
protected:
    FoeSkillTest() {
        AssetPackageManager::Inst->BeginPrepareAllEnemies();
        EXPECT_TRUE(PlayUntil([] { return AssetPackageManager::Inst->IsEnemyReady(6108); }, 20));
    }
    // Full by the next frame, or nearly.
    static RedGround FullWarnings() {
        RedGround red;
        for (const RangeWarning* warning : Scenes::FindAll<RangeWarning>(false)) {
            if (warning->Progress() < 0.97f) continue;
            const MeshData& mesh = *warning->GetNode().Need<MeshRenderer>().Mesh();
            // Flattens the indexed mesh to three corners per triangle, which is the stride
            // DistanceTo relies on.
            for (const uint32_t corner : mesh.triangles) red.corners.push_back(warning->GetNode().World().Point(mesh.points[corner]).XZ());
        }
        return red;
    }
    static float DistanceTo(const RedGround& red, Vec3 point) {
        // Without any full red this stays at 1e9, so a hit that no warning announced fails the
        // test.
        float nearest = 1e9f;
        for (size_t i = 0; i < red.corners.size(); i += 3) nearest = std::min(nearest, DistanceToTriangle(point.XZ(), &red.corners[i]));
        return nearest;
    }
    static Vec3 Somewhere(float far) { return Quat::AboutAxis(Vec3::Up(), Random().Float(0, 360)) * Vec3{0, 0, far}; }
    static int Left() { return int(Scenes::FindAll<RangeWarning>(false).size() + Scenes::FindAll<DropActor>(false).size()); }
    static SkillRuntimeEntry& SkillOf(AI& foe) { return *foe.GetNode().Need<SkillCaster>().RuntimeSkills().at(0); }
    // Makes a circle with one foe of this row and leaves the healed hero at half its attack range,
    // having struck it once. Each call points map at a new area, so the caller destroys the old
    // one first.
    AI& Meet(const AIData& row) {
        MoveHero({50, 0, 0});
        const char* const kind = row.EnemyType == BaseEnemyType::Boss ? "areaType=OnlyOne" : "normalSpawnCount=1";
        AI& foe = Foe(MakeCircle(row.ID, 7, fmt::format("spawnId={0} {1}", row.ID, kind)));
        hero->RecoveryAll();
        MoveHero(foe.Pos() + Vec3{foe.AttackRange() * 0.5f, 0, 0});
        Strike(foe, 1);
        return foe;
    }
};
}

TEST_F(FoeSkillTest, WhoStandsInTheRedIsHitAndNobodyElse) {
    int hits = 0, misses = 0;
    for (const AIData& row : DataContral::ExcleData().m_AIData) {
        if (row.SkillId.empty()) continue;
        SCOPED_TRACE(row.ID);
        AI& foe = Meet(row);
        RedGround red;
        bool isFirst = true;                             // later blows of a pool are seen as the pool itself
        // The handler runs inside Fight and holds references to locals of this round, so the foe
        // has to be destroyed before the round ends.
        foe.GetNode().Need<SkillExecutor>().SkillHit.Add([&](const SkillHitResult& hit) {
            const float distance = DistanceTo(red, hero->Pos());
            const bool isHit = !hit.Targets.empty();
            // Stores false only for skills with a lasting area: these are judged on their first
            // blow until a new cast sets isFirst again, the others on every blow.
            if (!std::exchange(isFirst, !hit.Definition->UsesAreaDuration())) return;
            if (hit.Definition->UsesDrop() && !isHit && distance > 0) return;                // another one's red
            (isHit ? hits : misses)++;
            // The hero counts with his body, not as a point: with a radius of 0.3 a hit up to 0.32
            // from the red is fine. In that rim a miss is accepted too.
            EXPECT_FALSE(isHit && distance > hero->Radius + 0.02f) << "hit " << distance << " m away from the red";
            // Several things may fall at once: one of them hits him.
            EXPECT_FALSE(!isHit && distance == 0 && !hit.Definition->UsesDrop()) << "he stood in the red";
        });
        for (int cast = 0; cast < 4; cast++) {
            SkillOf(foe).CooldownRemaining = 0;
            const Vec3 home = (foe.InitPos - foe.Pos()).Flat();
            // Puts him on the side towards the foe's home, so that following him doesn't lead it
            // away over the casts. Within 1 of home that direction means little, and a random one
            // is used.
            MoveHero(foe.Pos() + (home.Length() > 1 ? home.Normalised() : Somewhere(1)) * (foe.AttackRange() * 0.8f));
            ASSERT_TRUE(PlayUntil([&] { return foe.IsCastingSkill(); }, 8));
            isFirst = true;
            // Chosen once per cast and near the foe's home, so that some spots lie in the red and
            // some outside.
            const Vec3 aside = foe.InitPos + Somewhere(Random().Float(0, 6));
            const float seconds = SkillOf(foe).Definition->UsesAreaDuration() ? 5.2f : 3.4f;
            for (float time = 0; time < seconds; time += 1 / 90.f) {
                if (time > 0.5f) MoveHero(aside);        // he steps somewhere else in time
                // Has to come before Fight: the blow falls during that frame and is compared with
                // the red as it stood just before.
                red = FullWarnings();
                Fight(1 / 90.f);
            }
        }
        Strike(foe, 1e9f);
        Fight(0.1f);
        // Dying in the middle of things must take warnings and falling objects along within 0.1
        // seconds.
        EXPECT_EQ(Left(), 0);
        DestroyNow(map->GetNode());
    }
    // Without these two the test would also pass if hardly anything was ever cast, or if every
    // cast ended the same way.
    EXPECT_GT(hits, 10);
    EXPECT_GT(misses, 10);
    EXPECT_FALSE(Logged("[Error]")) << log;
}

TEST_F(FoeSkillTest, NothingIsLeftOfACastWhoseCasterFallsOrIsHidden) {
    for (const int id : {1108, 2108, 3108}) {
        SCOPED_TRACE(id);
        AI& foe = Meet(*FindRow(DataContral::ExcleData().m_AIData, &AIData::ID, id));
        // Brings the foe to a cast and 0.4 seconds into it, where something must be on the ground;
        // otherwise the later checks for 0 would prove nothing.
        const auto cast = [&] {
            MoveHero(foe.Pos() + Vec3{foe.AttackRange() * 0.5f, 0, 0});
            Strike(foe, 1);
            SkillOf(foe).CooldownRemaining = 0;
            ASSERT_TRUE(PlayUntil([&] { return foe.IsCastingSkill(); }, 8));
            Fight(0.4f);
            EXPECT_GT(Left(), 0);
        };
        cast();
        foe.Hide();
        Fight(0.05f);
        EXPECT_EQ(Left(), 0);
        foe.Show();
        cast();
        Strike(foe, 1e9f);
        Fight(0.05f);
        EXPECT_EQ(Left(), 0);
        // Two more seconds without loss of health show that no late blow comes from a dead caster.
        const float before = hero->HP;
        Fight(2);
        EXPECT_EQ(hero->HP, before);
        // The same foe object is used again after this, so reviving must not replace it.
        foe.SpawnArea->ReviveSleepingEnemy();
        cast();                                          // in its next life it has its skill again
        Strike(foe, 1e9f);
        Fight(0.1f);
        DestroyNow(map->GetNode());
    }
}
