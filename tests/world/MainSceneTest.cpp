// The whole main scene with all that lives in it.
#include "engine/Frame.h"
#include "engine/device/Device.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Files.h"
#include "game/actors/BaseFriend.h"
#include "game/actors/FollowerSeats.h"
#include "game/actors/MainPlayer.h"
#include "game/actors/PlayerAutoAttackController.h"
#include "game/combat/CombatDamageResolver.h"
#include "game/core/DataContral.h"
#include "game/core/models/OtherModel.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/BaseEnemy.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/growth/FriendItemModel.h"
#include "game/growth/FriendModel.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/world/FreeCameraControl.h"
#include "game/world/FreeControl.h"
#include "game/world/scenery/BaseHouse.h"
#include "tests/core/CoreTest.h"
#include "tools/playtest/Playtest.h"

// Gives each test the loaded scene S0, with the hero in it and one second gone by, from a save in
// which the opening is done. The helpers look for foes in the first map only.
class MainSceneTest : public CoreTest {
protected:
    MainSceneTest() {
        Files::SetRoot("build/content");                 // baked, as players have it
        WriteSave(R"({"GameInfo": {}, "PlayerInfo": {"IsAgreePrivacy": true, "HasCompletedOpening": true,
                                                     "WorldInfos": [{"EncounteredBossIDs": [1108]}]}})");
        Scenes::Load("S0");
        player.Do("wait for MainPlayer");
        player.Pass(1);
    }
    MainPlayer& Hero() const { return *FreeControl::Inst()->Player; }
    // Takes the first foe with this ID in the list. An ID that isn't there throws, which ends the
    // test at once instead of handing on a null.
    static BaseEnemy& Foe(int id) {
        for (const Ref<BaseEnemy>& each : FreeControl::Inst()->AIMaps[0]->AIList) if (each->ID == id) return *each;
        throw InvalidOperation("no such foe");
    }
    // On the side of the middle of its land: many live at the edge.
    void PutHeroNear(const BaseEnemy& foe, float metres) const {
        Vec3 place = foe.Pos() + (foe.m_Map->CenterPos() - foe.Pos()).Flat().Normalised() * metres;
        // Takes a walkable spot within 2 metres of the wanted one, so the real distance to the foe
        // can differ somewhat from metres. ASSERT needs a function without a result, and when it
        // fails it leaves only this helper, not the test that called it.
        ASSERT_TRUE(Navigation::Sample(place, 2, Areas::All, place));
        Hero().TeleportTo(place);
    }
    // The blow goes through the resolver like one from a fight, so that whatever hangs on a death
    // follows from it. The sheer size of the damage is meant to make one blow enough.
    static void Kill(Attacked& whom, Attacked& by) {
        CombatDamageResolver::ApplyDamage({&by, &whom, 1e9f, CombatDamageSourceType::NormalAttack, {}, {}, false});
    }
    static void Arm() { DataContral::Weapon().Equip(0, AddWeapon(101)->ID()); }
    // Hiding comes first because it takes in the whole map, this foe too; the other way round
    // nobody would be left.
    static void LeaveOnly(BaseEnemy& foe) {
        FreeControl::Inst()->AIMaps[0]->HideAI();
        foe.Show();
    }

    // Built before the constructor's body runs, which already needs it to wait for the hero.
    Playtest player{{.calendar = Noon, .rate = 30}};
};

TEST_F(MainSceneTest, WhoFallsTogetherWithAKingIsAskedAfterTheKingWasShown) {
    BaseEnemy& king = Foe(1108);
    PutHeroNear(king, 3);
    player.Pass(0.1);
    // No time passes between the two blows, so both are down before another frame has run.
    Kill(Hero(), king);
    Kill(king, Hero());
    ASSERT_TRUE(Hero().IsDeath && king.IsDeath);
    player.Do("wait until shown MainPanel/UI_BossFirstKill is yes");
    while (FreeControl::Inst()->IsSceneFocusRunning()) {
        player.Pass(0.1);
        // The flight may end during the tenth of a second just passed, and from then on the panel
        // may show. So the flight is asked about again before the panel is.
        ASSERT_TRUE(!FreeControl::Inst()->IsSceneFocusRunning() || player.Read({"shown", "DeathPanel"}) == "no");
    }
    const auto answer = [&](const char* button) {
        player.Do("wait for DeathPanel up to 2");
        player.Pass(2);
        player.Do(fmt::format("tap DeathPanel/Root/{0}", button));
    };
    const auto getsUp = [&] {
        player.Pass(5);
        return !Hero().IsDeath && !Hero().IsPause;
    };
    answer("Close");
    EXPECT_TRUE(getsUp());
    Kill(Hero(), Foe(1001));                             // he is asked each time
    answer("ADButton");
    // This button leads through another screen, which is closed only after its Done has come up.
    player.Do("wait until shown House/Done is yes");
    player.Do("tap House/Close");
    EXPECT_TRUE(getsUp());
    Kill(Hero(), Foe(1001));                             // but not right after he got up on the spot
    EXPECT_TRUE(getsUp());
    // Getting up unasked doesn't put off the next question: after this fall the panel has to come
    // again, or the wait in answer fails.
    Kill(Hero(), Foe(1001));
    answer("Close");
}

TEST_F(MainSceneTest, HousesOpenAroundWhoWalksInAndFadeBeforeWhoStandsBehindThem) {
    // The parts are looked up under the parent of the BaseHouse node, and the places below are
    // offsets from that parent too.
    const Node& house = *Scenes::Find<BaseHouse>()->GetNode().Parent();
    // A part that is switched off counts as 0, so one number tells the three cases apart: 0 is
    // hidden, 0.3 faded and 1 whole.
    const auto seen = [&](const char* part) {
        const auto& drawn = house.Get(part).Need<MeshRenderer>();
        return drawn.IsEnabled() ? drawn.PropertyValue(Property("_BuildingFade"), 0, {1}).x : 0;
    };
    // The offset is added along the axes of the world, without regard to any turn of the house.
    // The second after the walk leaves time for the fade to finish.
    const auto standAt = [&](Vec3 place) {
        player.Do(fmt::format("walk to ({0}, {1}) within 0.4", house.Position().x + place.x, house.Position().z + place.z));
        player.Pass(1);
    };
    const auto seesOutside = [] {
        return (FreeCameraControl::Inst()->CurrentCamera()->layers & Layers::Bit(Layers::Find("Outside"))) != 0;
    };
    player.Do("skip lessons");
    // The second round begins with walking out of the room, which shows that the shell and the
    // outside come back and that the house opens again afterwards.
    for (int visit = 0; visit < 2; visit++) {
        standAt({0, 0, -3.4f});
        EXPECT_EQ(seen("Shell"), 1);
        EXPECT_TRUE(seesOutside());
        standAt({0, 0, -0.6f});
        EXPECT_EQ(seen("Shell"), 0);
        EXPECT_EQ(seen("Room"), 1);
        EXPECT_FALSE(seesOutside());
    }
    // Behind the house the shell only fades, and the camera goes on drawing the outside, unlike in
    // the room.
    standAt({0, 0, 3});
    EXPECT_NEAR(seen("Shell"), 0.3f, 0.01f);
    EXPECT_TRUE(seesOutside());
}

TEST_F(MainSceneTest, AFlightThatEndsBehindAnOpenScreenBringsNoPartOfTheHudBack) {
    player.Do("skip lessons");
    FreeControl& scene = *FreeControl::Inst();
    ASSERT_TRUE(scene.TryStartSceneFocus(&Foe(1001).GetNode(), MainPanelHideType::BossEncounter, 0.5f));
    player.Pass(0.5);
    // Begun while the flight to the foe may still be under way, so two holds on the HUD overlap:
    // the flight's and this one on Middle.
    scene.BeginPlayerFocus(FreeCameraType::ForgeFocus, MainPanelHideType::Middle, 0.5f);
    // Top coming back tells that the flight has let go. Middle must stay away, as it is still held
    // by the focus that began later, until EndPlayerFocus.
    player.Do("wait until shown MainPanel/Root/Top is yes up to 5");
    player.Do("expect shown MainPanel/Root/Middle is no");
    scene.EndPlayerFocus(0.5f);
    player.Do("expect shown MainPanel/Root/Middle is yes");
}

TEST_F(MainSceneTest, WhoHasFallenEntersNoTower) {
    player.Do("skip lessons");
    // Unlocked first, so that a closed feature can't be the reason why he is kept out.
    DataContral::Player->Features->Unlock(FeatureId::Challenge);
    Kill(Hero(), Foe(1001));
    player.Do("open TowerEnterPanel");
    player.Pass(1);
    ASSERT_TRUE(Hero().IsDeath);
    player.Do("tap TowerEnterPanel/Root/EnemyLayer/BtnList/Enter");
    player.Pass(0.5);
    // The panel still being open is taken as the sign that the tap was turned down.
    player.Do("expect shown TowerEnterPanel is yes");
}

TEST_F(MainSceneTest, HeHuntsByHimselfUntilThePlayerSteers) {
    const auto& hunt = Hero().GetNode().Need<PlayerAutoAttackController>();
    const auto fallen = [] {
        return std::ranges::count_if(FreeControl::Inst()->AIMaps[0]->AIList, [](const Ref<BaseEnemy>& foe) { return foe->IsDeath; });
    };
    Arm();
    player.Do("skip lessons");
    PutHeroNear(Foe(1001), 7);
    player.Pass(4);
    EXPECT_FALSE(hunt.IsAutoAttacking());                // he hasn't learnt that yet
    ASSERT_TRUE(DataContral::CurrentWorld().Other->ClaimFreeAutoAttack());
    // The wait counts from the claim, although he has stood idle for 4 seconds before it: after
    // 2.8 seconds he still rests, after 3.2 he hunts.
    player.Pass(2.8);
    EXPECT_FALSE(hunt.IsAutoAttacking());
    player.Pass(0.4);
    EXPECT_TRUE(hunt.IsAutoAttacking() && (Hero().IsMoveing || Hero().IsAttacking));
    player.Do("wait until shown MainPanel/Root/Middle/AutoAttackShow is yes up to 1");
    // Gives him up to a minute, but stops at the first foe that falls.
    for (int i = 0; i < 60 && !fallen(); i++) player.Pass(1);
    EXPECT_GT(fallen(), 0);

    Device::SetKey(Key::S, true);
    // The key has to be down while frames run, or nobody would notice it. At 30 frames a second
    // this is about three of them.
    player.Pass(0.1);
    Device::SetKey(Key::S, false);
    // Steering starts the wait anew: 2.5 seconds after the key is let go he stands still, after
    // 3.5 he hunts again.
    player.Pass(2.5);
    EXPECT_FALSE(hunt.IsAutoAttacking() || Hero().IsMoveing);
    player.Pass(1);
    EXPECT_TRUE(hunt.IsAutoAttacking());

    BaseEnemy& king = Foe(1108);                         // a matter for the player
    PutHeroNear(king, 9);
    // With the others hidden, a step he takes can only be meant for the king.
    LeaveOnly(king);
    player.Pass(1);
    EXPECT_FALSE(Hero().IsMoveing);
}

// A step leads past the corner, or ends a hair before it.
TEST_F(MainSceneTest, WhoHuntsByHimselfStopsAtNoCorner) {
    Arm();
    player.Do("skip lessons");
    ASSERT_TRUE(DataContral::CurrentWorld().Other->ClaimFreeAutoAttack());
    BaseEnemy& foe = Foe(1001);
    LeaveOnly(foe);
    Node& wall = Node::Create("Wall");
    // Put halfway between the two, the block bars the straight line and forces a path with
    // corners.
    wall.Add<NavObstacle>().size = {2, 2, 1};
    const auto away = [&] { return Distance(foe.Pos(), Hero().Pos()); };
    for (int i = 0; i < 10; i++) {
        // Each round starts 3 centimetres farther off, from 7 to 7.27 metres, so that his steps
        // meet the corner at ten different points.
        PutHeroNear(foe, 7 + 0.03f * float(i));
        wall.SetPosition(Lerp(foe.Pos(), Hero().Pos(), 0.5f));
        // The wall can be placed only once the hero stands, and the mesh has to be made again
        // after it has moved, or the path would still go round its former place.
        Navigation::Rebuild();
        // At most 8 seconds. Whoever gets stuck at a corner is still 3.5 metres or more away when
        // they are over.
        for (int tenths = 0; tenths < 80 && away() > 3.5f; tenths++) player.Pass(0.1);
        EXPECT_LT(away(), 3.5f) << i;
    }
}

TEST_F(MainSceneTest, CompanionsWalkWithHimAndBiteWhomTheyAreSentAfter) {
    FriendModel& owned = *DataContral::CurrentWorld().Friend;
    const FollowerSeats& seats = *FollowerSeats::Inst();
    EXPECT_EQ(seats.Friend(0), nullptr);
    owned.GetItem(3).AddLV();
    owned.Equip(3);
    // Held as a Ref because the last line asks whether the fox is gone, which a plain pointer
    // couldn't tell.
    const Ref<BaseFriend> fox = seats.Friend(0);
    ASSERT_TRUE(fox && fox->ID() == 3);
    player.Do("skip lessons");
    // Measured from the fox to his own place beside the hero, not to the hero himself.
    const auto away = [&] { return Distance(fox->GetNode().Position(), Hero().FriendPointList()[0]->Position()); };
    EXPECT_LT(away(), 0.6f);
    player.Do("walk to (0, -9) within 0.9");
    player.Pass(1);
    EXPECT_LT(away(), 0.8f);

    BaseEnemy& foe = Foe(1006);
    LeaveOnly(foe);
    PutHeroNear(foe, 6);
    // No frame has run since the hero was moved, so the fox must have been taken along in the same
    // call rather than have walked.
    EXPECT_LT(away(), 0.1f);
    const float before = foe.HP;
    for (int i = 0; i < 15 && foe.HP == before; i++) {   // while it walks he often snaps at the air
        // The order is given anew in each round, and the hero is healed so that the foe doesn't
        // fell him in the up to 10.5 seconds this takes.
        FollowerSeats::Inst()->SetTargetEnemy(&foe);
        Hero().RecoveryAll();
        player.Pass(0.7);
    }
    EXPECT_LT(foe.HP, before);
    EXPECT_NE(fox->CurrentState(), FriendState::Follow);
    // Without a new order the fox gives up the foe and goes back to following.
    player.Pass(2.5);
    EXPECT_EQ(fox->CurrentState(), FriendState::Follow);
    owned.UnEquip(0);
    player.Pass(0.1);
    EXPECT_FALSE(fox);
}

// Closed while the second king falls, the game opens his land at the next start without another word.
TEST_F(MainSceneTest, TheMeridiansAreTaughtWhenTheyOpenedBeforeTheStart) {
    player.Do("skip lessons");
    // Takes back the skipping for this one group, which otherwise would count as taught already.
    std::erase(DataContral::PlayerData().CompletedTutorialGroups, "3:1");
    DataContral::PlayerData().UnlockedFeatures = {int(FeatureId::Upgrade)};
    DataContral::PlayerData().WorldInfos[0].AreaUnlockIndex = 2;
    // The changes must be written before the session is dropped, since the second start has only
    // the save to go by.
    DataContral::SaveData();
    Frame::Quit();
    DataContral::ResetSaveSession();
    Scenes::Load("S0");
    player.Do("wait for MainPlayer");
    player.Do("wait until shown TutorialPanel/ClickRoot is yes");
}
