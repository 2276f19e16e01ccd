// Every foe of the table can be met: it loads, moves, and its blows land.
#include "engine/navigation/Navigation.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "engine/resources/DataAsset.h"
#include "engine/resources/Files.h"
#include "game/core/Const.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AI.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/EnemyAnimController.h"
#include "game/enemies/EnemySpawnArea.h"
#include "game/enemies/EnemyTemplateCatalog.h"
#include "game/enemies/EnemyVisibilityManager.h"
#include "game/ui/world/EnemyTip.h"
#include "tests/core/CoreTest.h"

namespace {
constexpr float HeroRadius = 0.4f, LongestHeroReach = 8;

class FoeContent : public CoreTest {
protected:
    FoeContent() { DataContral::LoadData(); }
    static const std::vector<AIData>& Rows() { return DataContral::ExcleData().m_AIData; }
    static Node& Make(const AIData& row) {
        const auto source = Template::Load("enemy/" + std::to_string(row.ID));
        if (!source) throw MissingReference("no template for " + std::to_string(row.ID));
        return Instantiate(*source);
    }
};

bool HasHit(const CommonAnimActionData& attack) {
    return std::any_of(attack.Events.begin(), attack.Events.end(), [](const CommonAnimActionEvent& each) {
        return each.Type == CommonAnimActionEventType::Hit && each.NormalizedTime > 0 && each.NormalizedTime < 1;
    });
}
}

TEST_F(FoeContent, EachHasOneTemplateWithEverythingThatCodeLooksFor) {
    const auto catalog = LoadDataAsset<EnemyTemplateCatalog>(EnemyTemplateCatalog::ResourcePath);
    EXPECT_EQ(catalog->Entries().size(), Rows().size());
    for (const AIData& row : Rows()) {
        SCOPED_TRACE(row.ID);
        std::string address;
        EXPECT_TRUE(catalog->TryGetUniqueAddress(row.ID, address));
        EXPECT_EQ(address, "enemy/" + std::to_string(row.ID));

        Node& node = Make(row);
        const AI& foe = node.Need<AI>();
        EXPECT_EQ(foe.ID, row.ID);
        EXPECT_EQ(node.Layer(), Const::AILayerIndex);
        EXPECT_TRUE(node.Get<NavAgent>() || foe.IsFixedPosition());
        EXPECT_TRUE(foe.Model && foe.Tip && node.Find("EnemyArrow"));
        bool isSolid = false;                            // for the hero, who walks through all but kings
        for (const Collider* each : node.GetAllInChildren<Collider>()) {
            if (&each->GetNode() == &node) continue;
            EXPECT_NE(each->GetNode().Layer(), Const::AILayerIndex) << "a blow would find it twice";
            isSolid |= !each->IsTrigger();
        }
        EXPECT_EQ(isSolid, row.EnemyType == BaseEnemyType::Boss);

        // Shots fly a metre above the ground.
        const auto& body = node.Need<CapsuleCollider>();
        EXPECT_LE(body.Centre().y - body.Height() / 2, 0.05f);
        EXPECT_GE(body.Centre().y + body.Height() / 2, 1.1f);
        EXPECT_GE(body.Height(), 2 * body.Radius() - 0.01f);
    }
    EXPECT_EQ(log.find("[Error]"), std::string::npos) << log;
}

TEST_F(FoeContent, EachMovesAndEveryBlowLands) {
    for (const AIData& row : Rows()) {
        SCOPED_TRACE(row.ID);
        Node& node = Make(row);
        const auto* controller = node.GetInChildren<EnemyAnimController>();
        ASSERT_TRUE(controller && controller->AnimSet);
        const EnemyAnimSet& set = *controller->AnimSet;
        EXPECT_TRUE(set.Idle && set.Idle->isLoop && set.Move && set.Move->isLoop && set.Death && set.HitReaction);
        EXPECT_FALSE(set.NormalAttacks.empty());
        EXPECT_TRUE(CommonAnimSet::HasUniqueNormalAttackKeys(set.NormalAttacks));
        EXPECT_TRUE(CombatActionShowUtility::IsValidConfiguration(set.ActionShows));
        for (const CommonAnimActionData& attack : set.NormalAttacks) {
            ASSERT_TRUE(attack.Clip);
            EXPECT_TRUE(HasHit(attack)) << attack.Clip->name;
            const CombatActionShow* show = set.FindAction(attack.ActionKey, CombatActionEventType::Hit, "");
            EXPECT_NE(attack.DamageMode == CommonActionDamageMode::Area, show && show->Shot.HasProjectile) << "hurts either by itself or by what it throws";
        }

        auto& player = controller->GetNode().Need<AnimationPlayer>();
        for (const auto& clip : Clip::AllOf("enemy_" + std::to_string(row.ID))) {
            ASSERT_TRUE(player.Play(0, clip)) << clip->name;
            player.Evaluate(clip->length / 2);
        }
        DestroyNow(node);
    }
}

// What the behaviours need of the table; broken, a foe stands and does nothing, and no error tells.
TEST_F(FoeContent, ReachAndLeashLetEachFight) {
    for (const AIData& row : Rows()) {
        SCOPED_TRACE(row.ID);
        const float bodies = Make(row).Need<AI>().BodyRadius() + HeroRadius;
        const float chaseEnds = Const::AttRangeScale * (bodies + row.AttackRange);
        EXPECT_GT(chaseEnds, bodies) << "it would push against the hero and never strike";
        EXPECT_GT(row.AttFollowRange, LongestHeroReach) << "it would be shot without an answer";
        EXPECT_GT(row.HP, 0);
        EXPECT_GT(row.SleepTime, 0);
        EXPECT_GT(row.AttackTime + row.AttackInterval, 0);
        EXPECT_TRUE(row.Knockback_K >= 0 && row.Knockback_K <= 1);
        EXPECT_TRUE(row.BehaviorTemplate >= 0 && row.BehaviorTemplate <= 3);
        EXPECT_TRUE(!row.UnlockNextLevel || row.EnemyType == BaseEnemyType::Boss);
        struct Reward { int type, amount, pieces; };
        for (const Reward& reward : {Reward{0, row.CoinNum, row.CoinOBJNum}, Reward{row.RewardType1, row.RewardNum1, row.RewardOBJNum1},
                                     Reward{row.RewardType2, row.RewardNum2, row.RewardOBJNum2}})
            EXPECT_TRUE(reward.amount <= 0 || (reward.pieces >= 1 && reward.pieces <= reward.amount));
    }
}

TEST_F(FoeContent, EachCircleOfTheMapSuitsItsFoe) {
    const auto scene = Template::Parse(*Files::Read("scenes/Play.tree"), "Play");
    const auto catalog = LoadDataAsset<EnemyTemplateCatalog>(EnemyTemplateCatalog::ResourcePath);
    std::vector<int> early;
    catalog->GetProgressEnemyIDs(0, early);
    std::set<int> met;
    const std::vector<AIMap*> areas = scene->Prototype().GetAllInChildren<AIMap>();
    EXPECT_EQ(areas.size(), DataContral::ExcleData().m_AreaData.size());
    for (size_t area = 0; area < areas.size(); area++) {
        std::set<int> spawnIds;
        for (const EnemySpawnArea* circle : areas[area]->GetNode().GetAllInChildren<EnemySpawnArea>()) {
            SCOPED_TRACE(circle->GetNode().name + " in area " + std::to_string(area));
            EXPECT_GT(circle->SpawnID(), 0);
            EXPECT_TRUE(spawnIds.insert(circle->SpawnID()).second);
            const AIData* row = FindRow(Rows(), &AIData::ID, circle->ConfiguredEnemyID());
            ASSERT_TRUE(row);
            met.insert(row->ID);
            EXPECT_TRUE(circle->IsOnlyOne() || !(row->SleepOffline || row->EnemyType == BaseEnemyType::Boss));
            // Else the hero could stand in the circle and yet out of reach, and the king would dither between fighting and going home.
            const bool isLeashed = row->BehaviorTemplate == int(EnemyBehaviorTemplate::BossAggressiveChase);
            EXPECT_TRUE(!isLeashed || row->AttFollowRange >= 2 * circle->Radius());
            EXPECT_TRUE(area >= 2 || std::ranges::count(early, row->ID)) << "the gate would open on an empty land";
        }
    }
    EXPECT_EQ(met.size(), Rows().size()) << "each foe lives somewhere";
}
