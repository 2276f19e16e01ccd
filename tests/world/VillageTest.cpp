// What the places of the village do when the hero walks in.
#include "engine/navigation/Navigation.h"
#include "engine/object/Template.h"
#include "engine/ui/Controls.h"
#include "game/actors/MainPlayer.h"
#include "game/core/Const.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TaskModel.h"
#include "game/goals/TempAbilityModel.h"
#include "game/growth/StudyModel.h"
#include "game/screens/hud/MainPanel.h"
#include "game/screens/tower/TowerEnterPanel.h"
#include "game/ui/UIRoot.h"
#include "game/world/pickups/DiamondArea.h"
#include "game/world/pickups/DiamondMachine.h"
#include "game/world/village/ADBox.h"
#include "game/world/village/ADBoxVisits.h"
#include "game/world/village/BackHomePortal.h"
#include "game/world/village/BaseMachine.h"
#include "game/world/village/ChildTriggerEvent.h"
#include "game/world/village/TaskNPC.h"
#include "tests/online/SlowAdvert.h"
#include "tests/ui/ScreenTest.h"

// A screen test with a hero, flat ground and adverts that wait for an answer. Tests build one
// place from a line of template text, put the hero into its trigger and let time run.
class VillageTest : public ScreenTest {
protected:
    // The ground reaches 100 m from the middle each way, so the places some 30 m out lie on it.
    // Navigation is rebuilt after the ground is added, or it would not know it.
    VillageTest() {
        Instantiate(*Template::Load("Pool/Pool_Effect"));
        Node::Create("Ground").Add<NavGround>().size = {200, 0, 200};
        Navigation::Rebuild();
        hero = Instantiate(*Template::Load("actors/MainPlayer")).Get<MainPlayer>();
        hero->Init();
        UIRoot::Add<MainPanel>();
    }
    Node& Build(const std::string& tree) { return Instantiate(*Template::Parse(tree, "village")); }
    void Go(Vec3 place) { hero->TeleportTo(place); }
    // std::stod throws if the reply is no number, so a wrong path breaks the test instead of
    // reading as 0.
    double FillOf(const std::string& image) const { return std::stod(player.Read({"fill", image})); }
    // Calls the handler directly, whatever may lie over the button; Tap goes by a path on the
    // screen instead.
    static void Press(const Node& button) { button.Need<Button>().onClick(); }

    MainPlayer* hero = nullptr;
    // A member initialiser runs before the constructor's body, so the adverts exist before the
    // hero and the panel are made.
    SlowAdvert& adverts = Node::Create("SDK").Add<SlowAdvert>();
};

// ---- the portal home

class PortalTest : public VillageTest {
protected:
    // Both buildings start switched off, and the portal shows them when it opens. The feature is
    // unlocked before the portal is built.
    PortalTest() {
        DataContral::Player->Features->Unlock(FeatureId::BackHome);
        portal = Build("BackHome | BackHomePortal backHomeBuilding=@Home outsideBackHomeBuilding=@Outside\n"
                       "  Home | off | use world/BackHomeBuilding\n"
                       "  Outside | off | use world/BackHomeBuilding\n").Get<BackHomePortal>();
        portal->Init(*hero);
    }
    // The result tells whether the request was taken, and answers tells how it ended. They differ
    // for an advert: the request returns true at once, and the answer follows when the advert is
    // over, or not at all if the portal was switched off.
    bool Ask(bool useAD) { return portal->TryUseBackHome(useAD, {portal, [this](bool isOpen) { answers.push_back(isOpen); }}); }
    // The place is read at the moment of the call, because the portal moves Outside near the hero
    // when it opens.
    void EnterOutside() { Go(portal->GetNode().Get("Outside").Position()); }

    BackHomePortal* portal;
    std::vector<bool> answers;
    const Vec3 field{30, 0, 5};
};

TEST_F(PortalTest, ItCarriesHimHomeAndBackToWhereHeWas) {
    // Exactly the minimum distance is still too close; he must be beyond it.
    Go({Const::BackHomeMinimumDistance, 0, 0});
    EXPECT_FALSE(Ask(false)) << "too close";
    Go(field);
    EXPECT_FALSE(Ask(true)) << "the first time is free";
    EXPECT_TRUE(Ask(false));
    EXPECT_EQ(answers, std::vector{true});
    Wait(1.5);
    EXPECT_LT(Distance(hero->Pos(), field), 0.1f) << "he is carried off without having gone in";
    EXPECT_TRUE(IsShown("Outside/UI/Root/Time"));

    // Leaving starts the count anew. 0.6 s, a step outside and 0.6 s again make 1.2 s in sum, but
    // he stays; another 0.6 s without a break carries him off.
    EnterOutside();
    Wait(0.6);
    Go(field);
    Wait(0.1);
    EnterOutside();
    Wait(0.6);
    EXPECT_GT(hero->Pos().x, 20) << "a second in one go";
    Wait(0.6);
    EXPECT_LT(hero->Pos().Length(), 4);
    Wait(2);
    EXPECT_LT(hero->Pos().Length(), 4) << "arriving is not going in";

    // Moving to the middle is a real entry into Home, unlike the arrival before, so 1.2 s now take
    // him back to the field.
    Go({});
    Wait(1.2);
    EXPECT_LT(Distance(hero->Pos(), field), 0.1f);
    // One update as long as the whole ability ends it at once, and the building outside goes.
    DataContral::CurrentWorld().TempAbilities->Update(Const::BackHomeDuration);
    Wait(1);
    EXPECT_FALSE(IsShown("Outside"));
    // He is far enough away, so the refusal comes from the free use being spent.
    EXPECT_FALSE(Ask(false));
}

TEST_F(PortalTest, NobodyIsCarriedOutOfAPresentation) {
    Go(field);
    Ask(false);
    EnterOutside();
    {
        // The hold lasts to the closing brace. Two seconds would be more than enough to carry him
        // off, were he not held.
        const PauseHold stage(PlayerPauseSource::Presentation);
        Wait(2);
        EXPECT_GT(hero->Pos().x, 20);
    }
    Wait(1.2);
    EXPECT_LT(hero->Pos().x, 20);
}

TEST_F(PortalTest, ALateAdvertOpensNothing) {
    Go(field);
    Ask(false);
    // Ends the free portal opened above, so that the next requests are about the advert alone.
    DataContral::CurrentWorld().TempAbilities->RemoveAbility(TempAbility::BackHomeKey);
    answers.clear();
    EXPECT_TRUE(Ask(true));
    EXPECT_FALSE(Ask(true)) << "one at a time";
    adverts.Answer(false);
    EXPECT_TRUE(Ask(true));
    // Switching the portal off drops the pending request. The later success neither calls back nor
    // grants the ability, so answers holds just the false of the advert before.
    portal->SetEnabled(false);
    portal->SetEnabled(true);
    adverts.Answer(true);
    EXPECT_EQ(answers, std::vector{false});
    EXPECT_FALSE(DataContral::CurrentWorld().TempAbilities->HasAbility(TempAbility::BackHomeKey));
}

// ---- the pedlar's tray

TEST_F(VillageTest, ThePedlarPaysOnceAVisit) {
    Node& pedlar = Build("Pedlar | at 0 0 30 | ADBoxVisits\n  ADBox | use world/ADBox | SphereCollider radius=1 trigger\n");
    pedlar.Need<ADBoxVisits>().Begin();
    Wait(ADBoxVisits::FirstDelay + 1);
    EXPECT_FALSE(IsShown("ADBox")) << "before the player knows him";
    DataContral::Player->Features->Unlock(FeatureId::ADBox);
    // No wait stands between unlocking and this check: the first delay had already run out, and
    // the tray was held back by the feature alone.
    EXPECT_TRUE(IsShown("ADBox"));
    Go({0, 0, 30});
    Wait(0.5);

    const Node& claim = pedlar.Get("ADBox/UI/Root/Show/BG/ADButton");
    const float gold = Money(CurrencyType::Gold), jade = Money(CurrencyType::Diamond);
    Press(claim);
    // An advert left early pays nothing and keeps the offer open, so the same button can be
    // pressed again.
    adverts.Answer(false);
    EXPECT_EQ(Money(CurrencyType::Diamond), jade);
    Press(claim);
    // The reward belongs to the request and not to his standing there, so it is paid though he has
    // left the trigger.
    Go({});                                              // he may walk on meanwhile
    Wait(0.1);
    adverts.Answer(true);
    EXPECT_EQ(Money(CurrencyType::Diamond), jade + ADBox::DiamondReward);
    EXPECT_EQ(Money(CurrencyType::Gold), gold + float(DataContral::CurrentWorld().GetADBoxCoinReward()));
    EXPECT_FALSE(IsShown("ADBox"));
    EXPECT_FALSE(hero->IsInBuilding);
    Wait(ADBoxVisits::RespawnDelay + 1);
    EXPECT_TRUE(IsShown("ADBox"));
}

// ---- the tower

TEST_F(VillageTest, TheTowerAsksInOnceAVisit) {
    Build("Tower | at 0 0 30 | use world/SceneTower | SphereCollider radius=1 trigger\n");
    DataContral::Player->SetEventNum("Unlcok_Tower", -1);
    Go({0, 0, 30});
    Wait(0.5);
    // The ring fills in about a second while he stands inside, so half a second must show more
    // than 0.3.
    EXPECT_GT(FillOf("Tower/UI/Base/Progress"), 0.3);
    // The presentation throws away the half second gathered before it. If it were kept, 0.5 + 0.7
    // s would open the panel; counted anew, it takes 0.7 + 0.5 s.
    hero->SetPauseSource(PlayerPauseSource::Presentation, true);
    Wait(1.5);
    hero->SetPauseSource(PlayerPauseSource::Presentation, false);
    Wait(0.7);
    EXPECT_FALSE(UIRoot::Get<TowerEnterPanel>()) << "a presentation lets it begin again";
    Wait(0.5);
    ASSERT_TRUE(UIRoot::Get<TowerEnterPanel>());
    // He still stands inside, and closing the panel must not start another round. Leaving and
    // coming back does.
    UIRoot::Close<TowerEnterPanel>();
    Wait(2);
    EXPECT_FALSE(UIRoot::Get<TowerEnterPanel>());
    Go({});
    Wait(0.1);
    Go({0, 0, 30});
    Wait(1.2);
    EXPECT_TRUE(UIRoot::Get<TowerEnterPanel>());
    Go({});
    Wait(0.1);
    EXPECT_FALSE(UIRoot::Get<TowerEnterPanel>()) << "it belongs to the visit";
}

// ---- houses with a button

TEST_F(VillageTest, OnlyTheHeroOpensABubble) {
    BaseMachine& hut = Build("FriendFactory | at 0 0 30 | use world/FriendFactory | SphereCollider radius=1 trigger\n").Need<BaseMachine>();
    const Node& bubble = hut.GetNode().Get("ShowUI");
    // A foe with its own trigger and body touches the hut just as the hero does, so the hut has to
    // tell them apart by who it is.
    Node& foe = Build("Foe | layer Enemy | at 0 0 30 | CapsuleCollider trigger | RigidBody kinematic\n");
    Wait(0.7);
    EXPECT_EQ(bubble.LocalScale().x, 0);
    Go({0, 0, 30});
    Wait(0.7);
    EXPECT_EQ(bubble.LocalScale().x, 1);
    // The foe's going must not count as the hero's, or the bubble would shrink while he stands
    // there.
    Destroy(foe);
    Wait(0.7);
    EXPECT_EQ(bubble.LocalScale().x, 1);
    Go({});
    Wait(0.7);
    EXPECT_EQ(bubble.LocalScale().x, 0);
}

TEST_F(VillageTest, TheLibraryTellsWhatIsBeingRead) {
    BaseMachine& library =
        Build("StudyFactory | at 0 0 30 | use world/StudyFactory | SphereCollider radius=1 trigger\n").Need<BaseMachine>();
    library.Init();
    EXPECT_FALSE(IsShown("StudyFactory/UI"));
    // The sign over the library shows while a study runs or waits to be collected, and the bubble
    // is kept back for that time.
    DataContral::Study().StartStudy(1);
    Go({0, 0, 30});
    Wait(1);
    EXPECT_EQ(library.GetNode().Get("ShowUI").LocalScale().x, 0) << "the bubble would lie under the sign";
    EXPECT_TRUE(Text("StudyFactory/UI/Root/Show/Time").starts_with("06分"));
    EXPECT_FALSE(IsShown("StudyFactory/UI/Root/Show/Finish"));
    Press(library.GetNode().Get("UI/Root/Show/ADButton"));
    // One advert is enough to end this study: the time gives way to the finish mark.
    adverts.Answer(true);
    EXPECT_TRUE(IsShown("StudyFactory/UI/Root/Show/Finish/Finish"));
    EXPECT_FALSE(IsShown("StudyFactory/UI/Root/Show/Time"));
    DataContral::Study().StudyFinish();
    EXPECT_FALSE(IsShown("StudyFactory/UI"));
    Wait(1);
    EXPECT_EQ(library.GetNode().Get("ShowUI").LocalScale().x, 1) << "he stands there still, and the next one waits";
}

TEST_F(VillageTest, AMachineRestsWhileItsPileIsFull) {
    DiamondMachine& well = Build("Well | at 0 0 30 | use world/DiamondMachine\n").Need<DiamondMachine>();
    well.Init();
    const DiamondArea& pile = well.GetNode().Get("DiamondArea").Need<DiamondArea>();
    const Vec3 corner = pile.TargetPos(0);
    // The spot fits layers of four by four: 21 = 16 + 4 + 1, so one layer up and one step along
    // each side from the corner.
    EXPECT_LT(Distance(pile.TargetPos(21), corner + Vec3{0.7f, 0.4f, -0.7f}), 0.001f);
    // Far longer than filling takes, so that the machine has to stop at 32 by itself.
    Wait(100);
    EXPECT_EQ(pile.Num(), 32);

    const float before = Money(CurrencyType::Gold);
    Go(pile.GetNode().Position());
    Wait(0.5);
    Go({});
    Wait(0.5);                                           // what flies already still arrives
    // Counted after the flight has ended. With 27 left he took 5, and the gold must have grown by
    // five times the price.
    const int taken = 32 - pile.Num();
    EXPECT_GT(taken, 3);
    EXPECT_EQ(Money(CurrencyType::Gold) - before, float(taken * Const::DiamondPrice));
    Wait(100);
    EXPECT_EQ(pile.Num(), 32) << "it goes on as soon as there is room";
}

TEST_F(VillageTest, ARoomDrawsHimIn) {
    Node& node = Build(
        "Room | at 0 0 30 | use world/Machine | GeneModificationRoom | SphereCollider radius=1 trigger | ChildTriggerEvent\n"
        "  TargetPoint | at 0 3 2\n");
    BaseMachine& room = node.Need<BaseMachine>();
    // The machine runs the routine, while the trigger on the same node starts it when somebody
    // enters.
    node.Need<ChildTriggerEvent>().contactEnterEvent.Add({&room, [&](Collider&) { room.StartRoutine(room.IReleaseResources()); }});
    Go({0, 0, 30});
    // For about the first second he is left where he entered; then he is drawn to the target. Its
    // height is ignored: the point lies at 0 3 32, and he ends at 0 0 32.
    Wait(0.9);
    EXPECT_LT(hero->Pos().z, 30.1f);
    Wait(0.9);
    EXPECT_LT(Distance(hero->Pos(), {0, 0, 32}), 0.1f);
}

// ---- people

TEST_F(VillageTest, SomebodyAsksUntilHisChainIsDone) {
    TaskNPC& aman = Build("Aman | at 0 0 30 | use world/TaskNPC | TaskNPC TaskGroupID=2\n").Need<TaskNPC>();
    aman.Init();
    EXPECT_TRUE(aman.CanGetTask());
    // He stops 1.2 m short of the man, which is near enough to be asked.
    Go({0, 0, 28.8f});
    Wait(0.5);
    EXPECT_NE(Text("NPCTaskPanel/Root/TaskInfo").find("40"), std::string::npos);
    Tap("NPCTaskPanel/Root/Exit");
    Wait(0.5);
    EXPECT_FALSE(IsShown("NPCTaskPanel")) << "who says no can go on";
    // A new question needs a new visit, so he goes away and returns.
    Go({});
    Wait(0.5);
    Go({0, 0, 28.8f});
    Wait(0.5);
    Tap("NPCTaskPanel/Root/Get");
    EXPECT_FALSE(aman.CanGetTask());
    Go({});
    Wait(0.5);
    Go({0, 0, 28.8f});
    Wait(0.5);
    EXPECT_FALSE(IsShown("NPCTaskPanel")) << "he waits for the first";

    TaskModel& tasks = DataContral::Task();
    for (int i = 0; i < 5; i++) {
        // Checked before each reward, so after four of them he must still be there; the fifth ends
        // the chain and he goes.
        EXPECT_TRUE(aman.GetNode().IsActive());
        tasks.CreatGroupTask(2);
        tasks.GetReward({}, tasks.GroupTasks().at(2));
    }
    EXPECT_FALSE(aman.GetNode().IsActive());
}
