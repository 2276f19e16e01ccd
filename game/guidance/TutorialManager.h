// The tutorial.
#pragma once

#include "engine/object/Component.h"

class TutorialManager : public Component {
    COMPONENT(TutorialManager, Component)
public:
    // False while there is no tutorial in the scene.
    static bool IsMainlineCompleted();
};
