// Somebody at a gate who asks for help: one request after the other, until his chain is done and he goes home.
#pragma once

#include "game/actors/PlayerInteractionOBJ.h"
#include "game/core/EvtDispatcher.h"

class BaseTask;

class TaskNPC : public PlayerInteractionOBJ {
    COMPONENT(TaskNPC, PlayerInteractionOBJ, TaskGroupID)
public:
    int TaskGroupID = 0;

    void Init();
    bool CanGetTask() const { return ArrowTra->IsActiveSelf(); }
    void TriggerTask();

    PlayerInteractionType InteractionType() const override { return PlayerInteractionType::TaskNPC; }
    bool OnTouched(MainPlayer& player) override;
    void OnMade() override;
    void OnFrame() override;

private:
    void ChackState();
    void OnGroupTaskChange(const EvtArgs& args);
    Ref<Node> ArrowTra;
    std::shared_ptr<BaseTask> CurrentTask;               // that he waits for
    Ref<MainPlayer> asked;                               // whoever says no isn't asked again before he has gone away
};
