// Somebody who plays for the first time. He presses where a hand points, closes what lies in his way, and does his task.
#pragma once

#include "engine/object/Node.h"

#include <optional>

struct Wish {
    std::optional<Vec2> press;                           // a point on the screen, in pixels
    std::optional<Vec3> place;                           // else where he wants to be
    float near = 0.3f;                                   // metres
    bool hesitates = false;                              // perhaps he is about to be told something better
};
Wish NewcomersWish();
size_t LessonsLearnt();                                  // groups of the tutorial
