// The second home takes what he carries, and heals him only while he is inside.
#include "engine/physics/Physics.h"
#include "game/world/village/VenomBase.h"
#include "tests/actors/FightTest.h"

TEST_F(FightTest, TheWormsEggHealsHimForAsLongAsHeStays) {
    Node& egg = Node::Create("VenomBase");
    egg.SetPosition({0, 0, 6});
    egg.Add<BoxCollider>().SetTrigger(true);
    egg.Add<VenomBase>();
    // What he collects is carried first and reaches the wallet at a home, so the gold read next
    // does not yet hold these 20.
    hero->TryCollectCurrency(CurrencyType::Gold, 20);
    const float gold = Money(CurrencyType::Gold);

    hero->TeleportTo({0, 0, 6});
    Fight(0.1f);
    EXPECT_EQ(Money(CurrencyType::Gold), gold + 20);
    EXPECT_EQ(hero->ResourcesWeight(), 0);
    // Twice, since a single healing on arrival would pass the first round and fail the second.
    for (int i = 0; i < 2; i++) {
        hero->AdjustHP(-10);
        Fight(0.05f);
        EXPECT_EQ(hero->HP, hero->FullHP());
    }

    hero->TeleportTo({0, 0, 0});
    // Physics needs a few steps to notice that he left; then the wound must stay.
    Fight(0.1f);
    EXPECT_FALSE(hero->IsInBase);
    hero->AdjustHP(-10);
    Fight(0.05f);
    EXPECT_LT(hero->HP, hero->FullHP());
}
