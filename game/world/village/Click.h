// A patch of ground that does something while the hero stands on it.
#pragma once

#include "engine/object/Component.h"

enum class CollisionType : int { None, MeatArea, Unlock };
DESCRIBE_ENUM(CollisionType, None, MeatArea, Unlock)

class Click : public Component {
    COMPONENT(Click, Component, m_CollisionType)
public:
    CollisionType m_CollisionType = CollisionType::None;
};
