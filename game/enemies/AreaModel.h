// One area of the map, as far as it is saved: which of its foes are away, and for how long.
#pragma once

#include "engine/object/Ref.h"

#include <vector>

class EvtArgs;
struct AreaInfo;

class AreaModel : public Object {
public:
    void Init(AreaInfo& info, int index);

    int Index() const { return index; }
    bool IsUnlock() const;

    void AddSleepEnemy(int spawnId, float time);         // one that is away already keeps its time
    void RemoveSleepEnemy(int spawnId);
    bool IsSleep(int spawnId) const;
    float SleepTime(int spawnId) const;                  // seconds left; 0 when it isn't away
    const std::vector<int>& GetSleepingSpawnIDs();       // valid until the next call or tick
    void RefreshAIState(float time);                     // so many seconds have passed

private:
    void OnTimeChange();
    void OnOfflineBack(const EvtArgs& args);

    AreaInfo* info = nullptr;
    int index = 0;
    std::vector<int> buffer;
};
