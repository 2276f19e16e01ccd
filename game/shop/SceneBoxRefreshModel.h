// A spot of the map where treasure boxes appear, one kind after the other.
#pragma once

#include "engine/object/Ref.h"

class SceneBoxModel;
struct SceneBoxRefreshData;
struct SceneBoxRefreshInfo;

class SceneBoxRefreshModel : public Object {
public:
    SceneBoxRefreshModel(SceneBoxModel& owner, const SceneBoxRefreshData& data, SceneBoxRefreshInfo& info)
        : owner(owner), data(data), info(info) {}

    int RefreshDataID() const;
    int RemainingSeconds() const;
    bool CanSpawn() const;
    int GetCurrentBoxDataID() const;                     // 0 while there is none
    void OnCollected();                                  // the hero took it. Saves.

    bool AdvanceTime(int seconds);                       // for SceneBoxModel; true: it was waiting

private:
    SceneBoxModel& owner;
    const SceneBoxRefreshData& data;
    SceneBoxRefreshInfo& info;
};
