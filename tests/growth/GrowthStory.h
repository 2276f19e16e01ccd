// A player's months in chapters. After each the game is closed and opened again, and all is as it was.
#pragma once

#include "game/core/models/PlayerModel.h"
#include "game/core/save/PlayerInfo.h"
#include "game/growth/BaseItemModel.h"
#include "game/growth/EvolveModel.h"
#include "game/growth/WeaponForgeModel.h"
#include "game/growth/WeaponMergeResult.h"
#include "tests/growth/GrowthTest.h"

// Plays chapters on one continuing save and holds the steps that chapters share. The helpers give
// themselves stones and gold for the forge, while LevelWeapons spends only what the chapter has
// given.
class GrowthStory : public GrowthTest {
protected:
    // Days since Noon of the first one. Chapter only reads it, so a story that wants time to pass
    // has to raise it.
    int day = 0;

    template <class F> void Chapter(const char* name, F&& play) {
        SCOPED_TRACE(name);
        Restart(Noon + day * 86400);
        play();
        DataContral::SaveData();
        const std::string before = State();
        // Opened at the same moment as before, so no time away can change the state, and any
        // difference comes from saving and loading.
        Restart(Noon + day * 86400);
        EXPECT_EQ(State(), before);
    }

    static void Forge(int times) {
        WeaponForgeModel& forge = *DataContral::Weapon().Forge;
        DataContral::PlayerData().HasMultipleForge = true;
        DataContral::CommitSaveBatch([&] {
            std::vector<ItemDisplayInfo> rewards;
            // Counts whole batches, so it may go past the wanted number: a batch of 10 ends a wish
            // for 5.
            for (int done = 0; done < times; done += int(rewards.size())) {
                Give(CurrencyType::WeaponStone, 2000);
                if (!forge.CanCompleteForge()) {
                    Give(CurrencyType::Gold, 60000);
                    forge.Upgrade();
                }
                if (!forge.TryForgeBatch(rewards)) return false;
            }
            return true;
        });
    }

    static void MergeAndEquip() {
        std::vector<WeaponMergeResult> results;
        // Repeated, since merged weapons can form new groups of three. Equipping comes last, when
        // the list has settled.
        while (DataContral::Weapon().TryQuickMergeWeapons(results)) {}
        DataContral::Weapon().TryEquipBestWeapons();
    }

    static void LevelWeapons() {
        for (const auto& weapon : DataContral::Weapon().ItemList())
            while (weapon->SeatIndex() >= 0 && weapon->CanUp()) {
                weapon->PayConsume();
                weapon->AddLV();
            }
    }

    static int BestGrade() {
        int best = 0;
        for (const auto& weapon : DataContral::Weapon().ItemList()) best = std::max(best, int(weapon->GradeType()));
        return best;
    }
};
