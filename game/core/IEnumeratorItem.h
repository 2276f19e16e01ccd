// A place for one routine: starting the next one stops the one before.
//
//     IEnumeratorItem sleep;                            // runs on the game clock: it outlives scene changes
//     IEnumeratorItem blend{this};                      // runs on this component and ends with it
//     sleep.Start(Wake());
#pragma once

#include "engine/object/Component.h"

class IEnumeratorItem {
public:
    explicit IEnumeratorItem(Component* host = nullptr) : host(host) {}

    void Start(Routine routine);
    void Stop() { item.Stop(); }
    bool IsRunning() const { return item.IsRunning(); }

private:
    Ref<Component> host;
    RoutineHandle item;
};
