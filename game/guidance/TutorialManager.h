// The tutorial.
#pragma once

#include "engine/object/Component.h"

class TutorialManager : public Component {
    COMPONENT(TutorialManager, Component)
public:
    // Always false: there is no tutorial yet. The forge's adverts and the book of foes wait for it.
    static bool IsMainlineCompleted();
};
