// The kinds of tasks: which event each one hears, and what it counts. A new kind is a row in TaskKinds.cpp and one in TaskTypeData.
#pragma once

#include "game/core/EvtDispatcher.h"

#include <optional>
#include <string>

struct TaskData;

struct TaskKind {
    enum Type : int {
        Build = 1, KillAny, KillOne, PickUpCoins, StoreBox, ChangeWeapon, OpenBox, Forge, ForgeRank, PlayerLevel, BodyLevel, PointLevel,
        OpenArea, DrawSilver, DrawGold, DrawSkin, WatchAdvert, Merge, Strengthen, PickUpWeapon, KillKings, RaiseAny, OpenSeats
    };
    static constexpr int First = Build, Last = OpenSeats;

    Type type;
    Events event;
    // What an event adds to the saved count; nothing when it doesn't concern the task.
    std::optional<int> (*hear)(const TaskData& task, const EvtArgs& args);
    // The count as it is now, for kinds that save none.
    int (*current)(const TaskData& task);
    // What stands for "{name}" in the text.
    std::string (*name)(const TaskData& task);

    static const TaskKind* Find(int type);               // none for a type that isn't there
};
