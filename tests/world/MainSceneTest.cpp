// The whole main scene with all that lives in it.
#include "engine/object/Scene.h"
#include "engine/resources/Files.h"
#include "game/actors/MainPlayer.h"
#include "game/combat/CombatDamageResolver.h"
#include "game/core/models/WorldModel.h"
#include "game/enemies/BaseEnemy.h"
#include "game/enemies/AIMap.h"
#include "game/world/FreeControl.h"
#include "tests/core/CoreTest.h"
#include "tools/playtest/Playtest.h"

class MainSceneTest : public CoreTest {
protected:
    MainSceneTest() {
        Files::SetRoot("build/content");                 // baked, as players have it
        WriteSave(R"({"GameInfo": {}, "PlayerInfo": {"IsAgreePrivacy": true, "HasCompletedOpening": true, "WorldInfos": [{"EncounteredBossIDs": [1108]}]}})");
        Scenes::Load("S0");
        player.Do("wait for MainPlayer");
        player.Pass(1);
    }
    MainPlayer& Hero() const { return *FreeControl::Inst()->Player; }
    static BaseEnemy& Foe(int id) {
        for (const Ref<BaseEnemy>& each : FreeControl::Inst()->AIMaps[0]->AIList) if (each->ID == id) return *each;
        throw InvalidOperation("no such foe");
    }
    static void Kill(Attacked& whom, Attacked& by) { CombatDamageResolver::ApplyDamage({&by, &whom, 1e9f, CombatDamageSourceType::NormalAttack, {}, {}, false}); }

    Playtest player{{.calendar = Noon, .rate = 30}};
};

TEST_F(MainSceneTest, WhoFallsTogetherWithAKingIsAskedAfterTheKingWasShown) {
    BaseEnemy& king = Foe(1108);
    Hero().TeleportTo(king.Pos() + Vec3{0, 0, -3});
    player.Pass(0.1);
    Kill(Hero(), king);
    Kill(king, Hero());
    ASSERT_TRUE(Hero().IsDeath && king.IsDeath);
    player.Do("wait until shown MainPanel/UI_BossFirstKill is yes");
    while (FreeControl::Inst()->IsSceneFocusRunning()) {
        player.Pass(0.1);
        ASSERT_TRUE(!FreeControl::Inst()->IsSceneFocusRunning() || player.Read({"shown", "DeathPanel"}) == "no");
    }
    player.Do("wait for DeathPanel up to 2");
    player.Pass(2);
    player.Do("tap DeathPanel/Root/Close");
    player.Pass(5);
    EXPECT_FALSE(Hero().IsDeath || Hero().IsPause);
}
