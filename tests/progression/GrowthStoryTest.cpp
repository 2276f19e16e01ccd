// A player's months in a few seconds, on the real tables. After each chapter the game is closed and opened again, and all is as it was.
// New features add what they give to a chapter, or a chapter of their own.
#include "engine/base/Random.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/progression/BaseItemModel.h"
#include "game/progression/EvolveModel.h"
#include "game/progression/ExpItemModel.h"
#include "game/progression/PASystem.h"
#include "game/progression/SkinItemModel.h"
#include "game/progression/SkinModel.h"
#include "game/progression/StudyItemModel.h"
#include "game/progression/StudyModel.h"
#include "game/progression/WeaponForgeModel.h"
#include "game/progression/WeaponMergeResult.h"
#include "tests/progression/GrowthTest.h"

// Plays one long game in chapters that build on each other, from no weapons to the highest grade.
// Chapter wraps each part in a restart, a save and a second restart, and compares the State on
// both sides. The static helpers do what a player would do over and over: forge, merge, equip and
// pay for levels. They hand out currency as they go, so the story tests growth and saving rather
// than income.
class GrowthStoryTest : public GrowthTest {
protected:
    int day = 0;

    // Both restarts use the same time, noon of `day`, so a difference in State comes from saving
    // or loading and not from the clock. The name is shown with a failure inside the chapter.
    template <class F> void Chapter(const char* name, F&& play) {
        SCOPED_TRACE(name);
        Restart(Noon + day * 86400);
        play();
        DataContral::SaveData();
        const std::string before = State();
        Restart(Noon + day * 86400);
        EXPECT_EQ(State(), before);
    }

    // Counts weapons and not batches, since one batch may give several; the last one may go beyond
    // `times`. A refused batch ends the loop and hands false to CommitSaveBatch.
    static void Forge(int times) {
        WeaponForgeModel& forge = *DataContral::Weapon().Forge;
        DataContral::PlayerData().HasMultipleForge = true;
        DataContral::CommitSaveBatch([&] {
            std::vector<ItemDisplayInfo> rewards;
            for (int done = 0; done < times; done += int(rewards.size())) {
                Give(CurrencyType::WeaponStone, 2000);
                // A forge that can't complete is paid for and upgraded first, or the batch below
                // would be refused.
                if (!forge.CanCompleteForge()) Give(CurrencyType::Gold, 60000), forge.Upgrade();
                if (!forge.TryForgeBatch(rewards)) return false;
            }
            return true;
        });
    }

    // What comes out of a merge may be merged again, so it goes on until nothing is left to merge.
    // Equipping comes last, when the best weapons are known.
    static void MergeAndEquip() {
        std::vector<WeaponMergeResult> results;
        while (DataContral::Weapon().TryQuickMergeWeapons(results)) {}
        DataContral::Weapon().TryEquipBestWeapons();
    }

    static void LevelWeapons() {
        for (const auto& weapon : DataContral::Weapon().ItemList())
            while (weapon->SeatIndex() >= 0 && weapon->CanUp()) weapon->PayConsume(), weapon->AddLV();
    }

    // CanUp is asked again before each level, since paying uses up what the next one needs.
    static void RaiseUpgrades(const EvolveModel::Items& items) {
        for (const auto& item : items) while (item->CanUp()) item->PayConsume(), item->AddLV();
    }

    // Gives 0 without any weapon, so a loop that waits for a grade still starts.
    static int BestGrade() {
        int best = 0;
        for (const auto& weapon : DataContral::Weapon().ItemList()) best = std::max(best, int(weapon->GradeType()));
        return best;
    }
};

TEST_F(GrowthStoryTest, FromAnEmptyHandToTheLastRank) {
    // With a fixed seed the draws are the same in each run.
    Random().Seed(1);
    // Taken before the first chapter, as the measure for the last line of the story.
    const float power = PASystem::Inst().GetMainlineCombatPower();
    Chapter("the first weapons are the written ones, and make the first merge", [&] {
        Forge(5);
        EXPECT_TRUE(DataContral::Weapon().HasQuickMergeWeapons());
        MergeAndEquip();
        EXPECT_EQ(DataContral::Weapon().GetCurrentWeapon(0)->DataID(), 302);
    });
    Chapter("levels open the seats", [&] {
        ExpItemModel& exp = DataContral::EXP();
        while (exp.Rank() < 80) exp.AddExp(exp.MaxLv() - exp.LV()), exp.Advanced();
        Forge(30);
        MergeAndEquip();
        EXPECT_FALSE(DataContral::Weapon().HasFreeAttackSeat());
    });
    Chapter("gold goes into upgrades and weapons", [&] {
        Give(CurrencyType::Gold, 200000);
        Give(CurrencyType::WeaponUpgradeTicket, 500);
        LevelWeapons();
        RaiseUpgrades(DataContral::EvolveSystem().ItemModels());
    });
    Chapter("evolution to the last rank", [&] {
        EvolveModel& evolve = DataContral::EvolveSystem();
        while (!evolve.IsMaxRank()) {
            // The rank has to rise by exactly one. If it doesn't, ASSERT leaves the chapter, where
            // the loop would otherwise go on for ever.
            const int rank = evolve.Rank();
            GiveAll(1e6f);
            RaiseUpgrades(evolve.AdvancedItemModels());
            evolve.Evolve();
            ASSERT_EQ(evolve.Rank(), rank + 1);
        }
    });
    Chapter("other characters", [&] {
        SkinModel& skins = DataContral::Skin();
        // Advancing is tried first and a level when that is refused; a character is done when both
        // are. The elixir after each success pays for later steps.
        for (const auto& skin : skins.GetItems()) {
            skins.TryAddCards(skin->ID(), 400);
            skins.TryUnlock(skin->ID());
            while (skins.TryAdvance(skin->ID()) || skins.TryLevelUp(skin->ID())) Give(CurrencyType::Elixir, 500);
        }
        EXPECT_TRUE(skins.TryEquip(1006));
    });
    // `day` is the member that Chapter reads, so each round opens a day later. The loop leaves it
    // at 8, and the last chapter plays then.
    for (day = 1; day <= 7; day++)
        Chapter("a week of studies", [&] {
            StudyModel& study = DataContral::Study();
            // 86400 seconds, a whole day away. A study that still runs after it is finished by
            // hand, so that the next one can start.
            EvtDispatcher::Trigger(Events::OnOfflineBack, 86400.f);
            if (study.IsStudying()) study.StudyFinish();
            study.StartStudy(study.CurrentID());
            Forge(20);
            MergeAndEquip();
            Give(CurrencyType::Gold, 1e6f);
            RaiseUpgrades(DataContral::EvolveSystem().ItemModels());
        });
    Chapter("merging up to the top", [&] {
        while (BestGrade() < int(WeaponGradeType::Myth)) Forge(100), MergeAndEquip();
        GiveAll(1e7f);
        LevelWeapons();
    });
    EXPECT_GT(PASystem::Inst().GetMainlineCombatPower(), 100 * power);
}
