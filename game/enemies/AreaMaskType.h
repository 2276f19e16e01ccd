#pragma once

#include "engine/base/Describe.h"

// The bits of navigation areas, as scenes name them: area index i of the main map is bit i + 3.
enum class AreaMaskType : int {
    Walkable = 1, NotWalkable = 2,
    Area_1 = 8, Area_2 = 16, Area_3 = 32, Area_4 = 64, Area_5 = 128, Area_6 = 256, Area_7 = 512, Area_8 = 1024
};
DESCRIBE_ENUM(AreaMaskType, Walkable, NotWalkable, Area_1, Area_2, Area_3, Area_4, Area_5, Area_6, Area_7, Area_8)
