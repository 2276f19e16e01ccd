// Tells others what touches a trigger on its node.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Component.h"

// Passes each contact on unfiltered, so listeners must decide for themselves which colliders
// matter to them.
class ChildTriggerEvent : public Component {
    COMPONENT(ChildTriggerEvent, Component)
public:
    Listeners<Collider&> contactEnterEvent{"contactEnterEvent"}, contactExitEvent{"contactExitEvent"};
    // Drops the listeners of both events, whoever added them.
    void CleanEvent() {
        contactEnterEvent.Clear();
        contactExitEvent.Clear();
    }
    void OnTriggerEnter(Collider& other) override { contactEnterEvent(other); }
    void OnTriggerExit(Collider& other) override { contactExitEvent(other); }
};
