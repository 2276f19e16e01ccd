// The fence in the gate of a closed land. It tells those who come near why, and sinks when the king before it has fallen.
#pragma once

#include "engine/object/Component.h"

class NavObstacle;

class Obstacle : public Component {
    COMPONENT(Obstacle, Component)
public:
    static constexpr float DisappearDuration = 1.2f;

    void PlayDisappear();
    void DisableObstacle();
    void InitLevel(int lv);                              // it tells the level that opens it

    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    Ref<Node> info, areaFence, smoke;
    Ref<NavObstacle> navObstacle;
    bool isDisappearing = false;
};
