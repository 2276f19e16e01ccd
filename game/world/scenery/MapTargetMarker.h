// Marks what fades with a house, or with something that stands in the way. The main scene joins it to the component with its key.
#pragma once

#include "engine/object/Component.h"

enum class MapTargetType : int { House, Obstacle };
DESCRIBE_ENUM(MapTargetType, House, Obstacle)

class MapTargetMarker : public Component {
    COMPONENT(MapTargetMarker, Component, type, Key)
public:
    MapTargetType type = MapTargetType::House;
    std::string Key;
};
