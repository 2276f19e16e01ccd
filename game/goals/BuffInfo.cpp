/*
 * Gives a new save one blank item per BuffData row.
 */
#include "game/goals/BuffInfo.h"

#include "game/core/DataContral.h"
#include "game/core/tables/GameConfigurations.h"

void BuffInfo::InitDefault() { Items.assign(DataContral::ExcleData().m_BuffData.size(), {}); }
