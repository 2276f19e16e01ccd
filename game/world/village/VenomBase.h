// The worm's egg: a second home, which heals the hero for as long as he stays.
#pragma once

#include "engine/object/Component.h"

class MainPlayer;

class VenomBase : public Component {
    COMPONENT(VenomBase, Component)
public:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    Routine IRecover(Ref<MainPlayer> player);
    RoutineHandle recovery;
};
