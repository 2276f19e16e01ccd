// What somebody who plays on sees of the game when he makes up his mind.
#pragma once

#include "game/actors/MainPlayer.h"
#include "game/core/DataContral.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/goals/BaseTask.h"
#include "game/goals/FeatureUnlockModel.h"
#include "game/goals/TaskKinds.h"
#include "game/goals/TaskModel.h"
#include "game/growth/WeaponItemModel.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"
#include "game/world/village/Unlock.h"
#include "tools/playtest/Lessons.h"
#include "tools/playtest/LongPlay.h"
#include "tools/playtest/Playtest.h"

#include <fmt/format.h>

#include <iostream>

inline constexpr int FirstKing = 21;                     // his task
inline constexpr int Kings[]{1108, 2109, 3108, 4108, 5108, 6108};
inline constexpr double SpendEvery = 90;                 // seconds

inline FreeControl* World() { return FreeControl::Inst(); }
inline MainPlayer& Me() { return *World()->Player; }
inline WorldModel& Mine() { return DataContral::CurrentWorld(); }
inline float Money(CurrencyType type) { return Mine().GetCurrency(type); }
inline bool IsOpen(FeatureId feature) { return DataContral::Player->Features->IsOpen(feature); }
inline bool IsShown(const std::string& place) {
    const Node* const node = Playtest::Find(place);
    return node && node->IsActive();
}
inline bool IsOnHud() { return UIRoot::Inst()->ChackIsMainPanel(); }
inline bool IsAlone() { return World() && World()->Player && IsOnHud() && !Me().IsPause && !Me().IsDeath; }
// As far away as his blade reaches: most foes strike from nearer.
inline float Reach() {
    const WeaponItemModel* const weapon = Me().Weapon();
    if (!weapon) return 1.2f;
    return FindRow(DataContral::ExcleData().m_WeaponTypeData, &WeaponTypeData::WeaponType, weapon->WeaponType())->AttRange * 0.85f;
}
// What the main line asks for; none once the story is told.
inline const TaskData* CurrentTask() {
    const auto& tasks = DataContral::Task().Tasks();
    return tasks.empty() ? nullptr : &tasks.front()->Data();
}
inline int AskedFor() { return CurrentTask() ? CurrentTask()->TaskType : 0; }
inline const AIData* Foe(int id) { return FindRow(DataContral::ExcleData().m_AIData, &AIData::ID, id); }
