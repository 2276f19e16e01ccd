// A player's months in a few seconds, on the real tables. New features add what they give to a chapter, or a chapter of their own.
#include "engine/base/Random.h"
#include "game/growth/PASystem.h"
#include "game/growth/SkinItemModel.h"
#include "game/growth/SkinModel.h"
#include "game/growth/StudyItemModel.h"
#include "game/growth/StudyModel.h"
#include "tests/growth/GrowthStory.h"

using GrowthStoryTest = GrowthStory;

TEST_F(GrowthStoryTest, FromAnEmptyHandToTheLastRank) {
    // A fixed seed makes the forge roll the same weapons on every run, so the expectations below
    // can be exact.
    Random().Seed(1);
    const float power = PASystem::Inst().GetMainlineCombatPower();
    Chapter("the first weapons are the written ones, and make the first merge", [&] {
        Forge(5);
        EXPECT_TRUE(DataContral::Weapon().HasQuickMergeWeapons());
        MergeAndEquip();
        EXPECT_EQ(DataContral::Weapon().GetCurrentWeapon(0)->DataID(), 302);
    });
    Chapter("levels open the seats", [&] {
        RiseTo(81);
        Forge(30);
        MergeAndEquip();
        // Needs both halves of the chapter: the levels open the seats, and the forged weapons fill
        // them.
        EXPECT_FALSE(DataContral::Weapon().HasFreeAttackSeat());
    });
    Chapter("gold goes into upgrades and weapons", [&] {
        Give(CurrencyType::Gold, 200000);
        Give(CurrencyType::WeaponUpgradeTicket, 500);
        // Weapons come first, because RaiseAll goes on buying for as long as the gold allows.
        LevelWeapons();
        RaiseAll(DataContral::EvolveSystem().ItemModels());
    });
    Chapter("evolution to the last rank", [&] {
        EvolveModel& evolve = DataContral::EvolveSystem();
        while (!evolve.IsMaxRank()) {
            const int rank = evolve.Rank();
            GiveAll(1e6f);
            RaiseAll(evolve.AdvancedItemModels());
            evolve.Evolve();
            // A failed assertion leaves only this lambda. That is enough to stop the loop, and
            // Chapter still saves and compares.
            ASSERT_EQ(evolve.Rank(), rank + 1);
        }
    });
    Chapter("other characters", [&] {
        SkinModel& skins = DataContral::Skin();
        for (const auto& skin : skins.GetItems()) {
            skins.TryAddCards(skin->ID(), 400);
            skins.TryUnlock(skin->ID());
            while (skins.TryAdvance(skin->ID()) || skins.TryLevelUp(skin->ID())) Give(CurrencyType::Elixir, 500);
        }
        EXPECT_TRUE(skins.TryEquip(1006));
    });
    // Counts with the member itself, so each Chapter opens one day later, and the last chapter is
    // played on day 8.
    for (day = 1; day <= 7; day++)
        Chapter("a week of studies", [&] {
            StudyModel& study = DataContral::Study();
            EvtDispatcher::Trigger(Events::OnOfflineBack, 86400.f);
            if (study.IsStudying()) study.StudyFinish();
            // StudyFinish has moved on to the next study, so the ID has to be read after it.
            study.StartStudy(study.CurrentID());
            Forge(20);
            MergeAndEquip();
            Give(CurrencyType::Gold, 1e6f);
            RaiseAll(DataContral::EvolveSystem().ItemModels());
        });
    Chapter("merging up to the top", [&] {
        // Grades rise only by luck and merging, so the number of rounds is open; the fixed seed
        // keeps it the same.
        while (BestGrade() < int(WeaponGradeType::Myth)) {
            Forge(100);
            MergeAndEquip();
        }
        GiveAll(1e7f);
        LevelWeapons();
    });
    EXPECT_GT(PASystem::Inst().GetMainlineCombatPower(), 100 * power);
}
