// Every foe of the table can be met. Its rules are checked when the content is baked.
#include "engine/animation/Animation.h"
#include "engine/object/Template.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AI.h"
#include "tests/core/CoreTest.h"

class FoeContent : public CoreTest {};

TEST_F(FoeContent, EachComesToLifeAndPlaysItsClips) {
    DataContral::LoadData();
    for (const AIData& row : DataContral::ExcleData().m_AIData) {
        SCOPED_TRACE(row.ID);
        // The template name and the clip names are both built from the row's ID, so a new row
        // needs content under the same number.
        Node& node = Instantiate(*Template::Load("enemy/" + std::to_string(row.ID)));
        const AI& foe = node.Need<AI>();
        EXPECT_TRUE(foe.Model && foe.Tip);
        auto* const player = node.GetInChildren<AnimationPlayer>();
        ASSERT_TRUE(player);
        for (const ClipRef& clip : Clip::AllOf("enemy_" + std::to_string(row.ID))) {
            ASSERT_TRUE(player->Play(0, clip)) << clip->name;
            // Half the length lands inside the clip, where its curves have to be evaluated.
            player->Evaluate(clip->length / 2);
        }
        // Destroyed at once, so that no foe is left when the next one comes.
        DestroyNow(node);
    }
    EXPECT_FALSE(Logged("[Error]")) << log;
}
