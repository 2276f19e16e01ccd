// One step of the whole game, with or without a window. Its order is the law that everything else relies on.
#pragma once

#include "engine/object/Component.h"

#include <vector>

class Frame {
public:
    static void Run(float realSeconds);
    static void SetDrawing(bool on);                     // false: nothing is drawn although there is a window
    static void Pause(bool isPaused);                    // tells every component
    static void Focus(bool hasFocus);
    static void Quit();                                  // tells every component, then destroys all scenes

private:
    friend class Node;
    // Running components that have the hook; a gap stays where one stopped.
    struct Steps {
        int Component::*slot;                            // where a component keeps its place in this list
        std::vector<Component*> components;
        int gaps = 0;
        void Add(Component& component);
        void Remove(Component& component);
        void Run(void (Component::*hook)());
    };
    static void StartNew();
    static Steps steps, endSteps;
    static bool isDrawing;
    static std::vector<Component*> fresh;                // not started yet
};
