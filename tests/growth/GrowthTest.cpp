/*
 * Turns all that a player has into one text, so that two moments can be compared as strings: first
 * the saved record, then every attribute in three contexts, combat power and badge counts.
 */
#include "tests/growth/GrowthTest.h"

#include "engine/storage/RecordJson.h"
#include "game/core/RedPointNames.h"
#include "game/core/RedPointTree.h"
#include "game/core/save/SaveJson.h"
#include "game/growth/PASystem.h"

std::string GrowthTest::State() {
    std::string state = SaveJson(DataContral::PlayerData());
    for (const AttributeTypeData& row : Tables().m_AttributeTypeData)
        for (const auto context : {AttributeQueryContext::OwnerPanel, AttributeQueryContext::MainHand, AttributeQueryContext::SubWeapon}) {
            // The row's ID stands before each value, so a difference in the text names the
            // attribute.
            state += '\n' + std::to_string(row.ID) + ' ';
            WriteJson(state, PASystem::Inst().GetAttribute(row.ID, context));
        }
    state += "\npower ";
    WriteJson(state, PASystem::Inst().GetMainlineCombatPower());
    for (const char* path : RedPointNames::NodeList)
        state += std::string("\n") + path + ' ' + std::to_string(RedPointTree::Inst().GetRedPointCnt(path));
    return state;
}
