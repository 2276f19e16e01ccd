/*
 * Builds the paths that end in an id, such as Root|MainTask|7 for task 7.
 */
#include "game/core/RedPointNames.h"

#include <fmt/format.h>

// The enum's name becomes part of the path, so skin box 3 lands below Shop_SkinBox as
// Root|Shop|Box|Skin|3.
std::string RedPointNames::ShopBox(ShopBoxType type, int boxID) {
    return fmt::format("Root|Shop|Box|{0}|{1}", EnumName(type), boxID);
}

std::string RedPointNames::Enemy(int enemyID) { return fmt::format("{0}|{1}", EnemyCollection, enemyID); }
std::string RedPointNames::Task(int taskID) { return fmt::format("{0}|{1}", MainTask, taskID); }
