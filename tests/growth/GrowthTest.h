// For tests of growth: a loaded game, money, and weapons by their rows.
#pragma once

#include "game/core/EvtDispatcher.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"
#include "tests/core/CoreTest.h"

class GrowthTest : public CoreTest {
protected:
    GrowthTest() { DataContral::LoadData(); }

    static GameConfigurations& Tables() { return const_cast<GameConfigurations&>(DataContral::ExcleData()); }    // to break or simplify
    static float Money(CurrencyType type) { return DataContral::CurrentWorld().GetCurrency(type); }
    static void Give(CurrencyType type, float amount) { DataContral::CurrentWorld().SetCurrency(type, amount); }
    static void GiveAll(float amount) { for (int type = 0; type <= int(CurrencyType::GoldKey); type++) Give(CurrencyType(type), amount); }

    static std::shared_ptr<WeaponItemModel> AddWeapon(int dataID, int level = 0) {
        WeaponModel::Items created;
        const bool isAdded = DataContral::Weapon().TryAddWeapons(
            {FindRow(Tables().m_WeaponItemData, &WeaponItemData::ID, dataID)}, false, &created);
        if (!isAdded) throw InvalidOperation("no weapon " + std::to_string(dataID));
        created[0]->SetLV(level);
        return created[0];
    }

    // All that a player has: the saved records, and what the models make of them.
    static std::string State();
};

// Writes down events under names of its own, with their whole numbers: "seat(3,-1,0) type ".
//
//     EventLog log;
//     log.On<Events::OnCurrentWeaponChange>("seat").On<Events::OnAttributeConditionChanged>("type");
struct EventLog : Object {
    std::string heard;
    std::map<Events, const char*> names;

    template <Events evt> EventLog& On(const char* name) {
        names[evt] = name;
        EvtDispatcher::AddListener(evt, Bind<&EventLog::Hear<evt>>(this));
        return *this;
    }
    template <Events evt> void Hear(const EvtArgs& args) {
        std::string numbers;
        for (int i = 0; i < args.Count(); i++) if (args.Is<int>(i)) numbers += (i ? "," : "") + std::to_string(args.Get<int>(i));
        heard += names[evt] + (numbers.empty() ? "" : "(" + numbers + ")") + " ";
    }
    std::string Take() { return std::exchange(heard, {}); }
};
