// One area of the main map: its foes and their circles, and how it looks while it is closed and once it is open.
#pragma once

#include "engine/object/Component.h"
#include "game/enemies/AreaMaskType.h"

#include <unordered_map>

class AreaModel;
class BaseEnemy;
class EnemySpawnArea;
class EvtArgs;

class AIMap : public Component {
    COMPONENT(AIMap, Component, AreaMask)
public:
    AreaMaskType AreaMask = AreaMaskType::Walkable;
    std::vector<Ref<BaseEnemy>> AIList;                  // placed ones first, then those of the circles; nobody ever leaves it
    std::vector<Ref<EnemySpawnArea>> SpawnAreas;
    Ref<Node> UnlockTra, LockTra;                        // how it looks once it is open, and until then, fences included

    void Init(AreaModel& model);                         // once
    bool InitMap();                                      // starts what is due; true when anybody new came
    virtual void InitAI();                               // the placed ones, once
    void ShowAI();
    void HideAI();
    void Unlock() { RefreshState(); }
    void RefreshState();
    void AddSleepEnemy(int spawnId, float time);

    AreaModel* MapModel() const { return mapModel.Get(); }
    int AreaIndex() const;
    uint32_t NavMask() const { return uint32_t(AreaMask); }
    Vec3 CenterPos() const;
    bool IsInArea(Vec3 pos) const;                       // half a metre off the area's ground still counts
    bool IsInRange(Vec3 pos) const;
    EnemySpawnArea* FindSpawnArea(int spawnId) const;

    void OnCreate() override;
    void OnDestroy() override;

private:
    void RegisterSpawnAreas();
    void DropStaleRecords();
    void OnEnemySleepOver(const EvtArgs& args);

    Ref<AreaModel> mapModel;
    std::unordered_map<int, Ref<EnemySpawnArea>> spawnAreasById;
    Ref<Node> centerTra, runtimeEnemyRoot;
    bool hasInitializedArea = false, hasInitializedPlacedEnemies = false;
};
