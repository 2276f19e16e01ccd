/*
 * Counts down the seconds that the foes of one area stay away, directly in the saved record, so
 * what is left survives with the save. Init must come first, since the other methods read that
 * record or the index. Each time event takes off one second, a return from offline the whole
 * absence, and both end in the same countdown, which announces every foe whose time is over.
 */
#include "game/enemies/AreaModel.h"

#include "game/core/DataContral.h"
#include "game/core/EvtDispatcher.h"
#include "game/core/models/WorldModel.h"
#include "game/enemies/AreaInfo.h"

void AreaModel::Init(AreaInfo& record, int areaIndex) {
    info = &record;
    index = areaIndex;
    EvtDispatcher::AddListener(Events::OnTimeChange, Bind<&AreaModel::OnTimeChange>(this));
    EvtDispatcher::AddListener(Events::OnOfflineBack, Bind<&AreaModel::OnOfflineBack>(this));
}

bool AreaModel::IsUnlock() const { return DataContral::CurrentWorld().CurrentAreaIndex() >= index; }

void AreaModel::AddSleepEnemy(int spawnId, float time) { info->SleepAIs.emplace(spawnId, time); }

void AreaModel::RemoveSleepEnemy(int spawnId) { info->SleepAIs.erase(spawnId); }

bool AreaModel::IsSleep(int spawnId) const { return info->SleepAIs.contains(spawnId); }

float AreaModel::SleepTime(int spawnId) const {
    const auto found = info->SleepAIs.find(spawnId);
    return found == info->SleepAIs.end() ? 0 : found->second;
}

const std::vector<int>& AreaModel::GetSleepingSpawnIDs() {
    buffer.clear();
    for (const auto& [spawnId, time] : info->SleepAIs) buffer.push_back(spawnId);
    return buffer;
}

void AreaModel::RefreshAIState(float time) {
    std::vector<int> over = std::move(buffer);           // a listener may ask for the buffer meanwhile
    over.clear();
    // Only a value below zero ends the wait: 60 seconds are 0 after 60 ticks, and over at the
    // 61st.
    for (auto& [spawnId, left] : info->SleepAIs) if ((left -= time) < 0) over.push_back(spawnId);
    // Erased before the event, so listeners find the foe awake already. An id that an earlier
    // listener removed is not announced.
    for (const int spawnId : over)
        if (info->SleepAIs.erase(spawnId)) EvtDispatcher::Trigger(Events::OnEnemySleepOver, index, spawnId);
    buffer = std::move(over);
}

void AreaModel::OnTimeChange() { if (!info->SleepAIs.empty()) RefreshAIState(1); }

void AreaModel::OnOfflineBack(const EvtArgs& args) { RefreshAIState(args.Get<float>(0)); }
