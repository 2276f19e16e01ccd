// For tests of growth: a loaded game, and all that a player has in one text.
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

    static void GiveAll(float amount) { for (int type = 0; type <= int(CurrencyType::GoldKey); type++) Give(CurrencyType(type), amount); }

    // Each as far as it goes for now.
    template <class List> static void RaiseAll(const List& items) {
        for (const auto& item : items) while (item->CanUp()) {
            item->PayConsume();
            item->AddLV();
        }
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
