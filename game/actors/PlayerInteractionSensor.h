// Stands on the hero's "Trigger" and hands him what he touches.
#pragma once

#include "engine/object/Component.h"

class MainPlayer;

class PlayerInteractionSensor : public Component {
    COMPONENT(PlayerInteractionSensor, Component)
public:
    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;

private:
    Ref<MainPlayer> player;
};
