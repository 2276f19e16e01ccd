// A corner of the map where treasure boxes appear, one after the other; between them it tells how long the next one takes.
#pragma once

#include "engine/object/Node.h"

class BasePlayer;
class SceneBoxObject;
class SceneBoxRefreshModel;

class SceneBoxRefreshPoint : public Component {
    COMPONENT(SceneBoxRefreshPoint, Component, RefreshDataID, AreaID)
public:
    int RefreshDataID = 0;                               // of SceneBoxRefreshData
    int AreaID = 1;                                      // from 1: so far must the player have come to take one

    void Init();
    bool HasSceneBox() const { return bool(currentObject); }
    bool TryCollect(SceneBoxObject& box, BasePlayer& player);
    void OnMade() override;

private:
    void OnRefreshPointChanged(int id) { if (id == RefreshDataID) RefreshView(); }
    void RefreshView();
    Ref<class Label> refreshTimeText;
    Ref<SceneBoxRefreshModel> refreshModel;
    Ref<SceneBoxObject> currentObject;
};
