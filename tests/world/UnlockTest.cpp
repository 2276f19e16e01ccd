// Building ground: what the wallet loses is what the building gets.
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Controls.h"
#include "game/core/models/PlayerModel.h"
#include "game/world/village/Unlock.h"
#include "tests/actors/FightTest.h"
#include "tests/online/SlowAdvert.h"

// Builds on the fight fixture, whose hero and clock it uses. A test sets the wallet with Give,
// lays a piece of ground, moves the hero and lets time run.
class UnlockTest : public FightTest {
protected:
    // The price goes in before Init, because Init already compares it with what the save says is
    // paid and may build at once.
    Unlock& Ground(int price, const char* look = "world/Unlock") {
        Node& node = Instantiate(*Template::Load(look), Vec3{0, 0, 3}, Quat{});
        Unlock& pad = node.Need<Unlock>();
        pad.ConsumeNum = price;
        pad.Init();
        return pad;
    }
    // Reads the save and not the pad, 0 if nothing was paid. The number counts up while he pays
    // and ends as GameKey::Built.
    static int Paid() { return DataContral::Player->GetEventNum("Unlcok_WeaponShop", 0); }
    static float Gold() { return Money(CurrencyType::Gold); }
};

TEST_F(UnlockTest, ItGetsExactlyWhatTheWalletLoses) {
    Instantiate(*Template::Load("Pool/Pool_OBJ"));
    const auto coins = [] {
        const auto name = [](const ModelRenderer* each) { return each->GetNode().name; };
        return std::ranges::count(Scenes::FindAll<ModelRenderer>(false), "FlyMeat", name);
    };
    Give(CurrencyType::Gold, 600);
    Unlock& pad = Ground(1000);
    hero->TriggerEnter(pad);
    Fight(1.6f);
    hero->TriggerExit();                                 // coins in the air still arrive
    // Some coins still fly here, yet the sum is whole, so a coin in the air already counts on one
    // of the two sides.
    EXPECT_EQ(Paid() + Gold(), 600);                     // a save at this moment loses none of them
    EXPECT_GT(Paid(), 0);
    EXPECT_GT(Gold(), 0);
    EXPECT_GT(coins(), 0);
    Fight(0.5f);
    EXPECT_EQ(Paid() + Gold(), 600);
    EXPECT_EQ(coins(), 0) << "none stays on the ground";

    hero->TriggerEnter(pad);
    Fight(1.3f);
    // A negative gift empties the wallet while coins may be on their way. From here two more
    // seconds must add nothing to the ground.
    Give(CurrencyType::Gold, -Gold());                   // spent elsewhere meanwhile
    const int paid = Paid();
    Fight(2);
    EXPECT_EQ(Paid(), paid);
    EXPECT_FALSE(pad.IsUnlock());

    // The earlier payment still counts. With 400 paid, the ground takes 600 of the new 1000 and
    // leaves 400, which is why the wallet ends at paid.
    Give(CurrencyType::Gold, 1000);
    hero->TriggerEnter(pad);
    Fight(4);
    EXPECT_EQ(Paid(), GameKey::Built);
    EXPECT_EQ(Gold(), float(paid));
    pad.SetValue(5);                                     // a late coin
    EXPECT_EQ(Paid(), GameKey::Built);
}

// Such amounts change in steps, so that coins weigh more or less than they should.
TEST_F(UnlockTest, ARichMansWalletStillPays) {
    // Floats near 2e7 lie 2 apart, near 1e9 even 64 apart. Taking a coin worth 10 from 1e9 rounds
    // back to 1e9, so a payment that waits for the wallet to shrink by that much would not end.
    for (const float gold : {2e7f, 1e9f}) {
        // Both rounds share one save; without this the second would find the ground built.
        DataContral::Player->SetEventNum("Unlcok_WeaponShop", 0);
        Give(CurrencyType::Gold, gold - Gold());
        Unlock& pad = Ground(250);
        hero->TriggerEnter(pad);
        Fight(4);
        EXPECT_EQ(Paid(), GameKey::Built) << gold;
        // Not compared with gold - 250, which a float of this size can't hold exactly.
        EXPECT_LT(Gold(), gold);
    }
}

TEST_F(UnlockTest, WhatIsPaidInFullIsBuiltAfterAPriceCut) {
    DataContral::Player->SetEventNum("Unlcok_WeaponShop", 300);
    Unlock& pad = Ground(240);
    // The hero has not come near, so Init alone settled it: 300 paid covers 240.
    EXPECT_EQ(Paid(), GameKey::Built);
    EXPECT_FALSE(pad.GetNode().Get("UI").IsActiveSelf());
}

TEST_F(UnlockTest, SomeGroundIsPaidWithAdverts) {
    SlowAdvert& adverts = Node::Create("SDK").Add<SlowAdvert>();
    Unlock& pad = Ground(2, "world/UnlockAD");
    const Node& offer = pad.GetNode().Get("UI/ADRoot/Show");
    Fight(0.1f);
    EXPECT_FALSE(offer.IsActive());
    hero->TeleportTo({0, 0, 3});
    Fight(0.5f);
    EXPECT_TRUE(offer.IsActive());
    EXPECT_GT(offer.LocalScale().x, 0);

    Button& ask = offer.Get("BG/ADButton").Need<Button>();
    ask.onClick();
    adverts.Answer(false);                               // left early
    EXPECT_EQ(Paid(), 0);
    ask.onClick();
    adverts.Answer(true);
    EXPECT_EQ(Paid(), 1);
    // The last advert is asked for inside and answered after he has left. It still counts and
    // completes the price of 2.
    ask.onClick();
    hero->TeleportTo({0, 0, 9});
    Fight(0.5f);
    EXPECT_FALSE(offer.IsActive());
    adverts.Answer(true);
    EXPECT_EQ(Paid(), GameKey::Built);
}
