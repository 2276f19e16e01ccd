// The shrine. Whoever comes home is healed, and what he carries becomes his.
#pragma once

#include "engine/object/Component.h"

class AnimHelper;
class MainPlayer;

class HomeArea : public Component {
    COMPONENT(HomeArea, Component)
public:
    static int GetAllResources(MainPlayer& player);      // returns how much gold it was

    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    void ShowOpen(bool isOpen);
    void PlayAnimation(const char* start, const char* idle);
    Ref<Node> hideRange, showRange;
    Ref<AnimHelper> animationHelper;
};
