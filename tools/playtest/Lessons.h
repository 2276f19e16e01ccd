// The tutorial, for the play-tester: to skip it, and to play as somebody does who needs it.
#pragma once

#include "engine/object/Node.h"

#include <optional>

size_t LessonsLearnt();                                  // groups of the tutorial that are behind him
size_t StepsLearnt();                                    // their steps, and those of the one he is at
void SkipLessons();                                      // he knows the game
bool LetsThrough(const Node& lid, const Node& control);  // a forced step lies over everything, but not over what it asks for

inline constexpr Vec3 Shrine{-4, 0, 3};                  // what he carries is his once he stands there

// He presses where a hand points, closes what lies in his way, and does his task.
struct Wish {
    std::optional<Vec2> press;                           // a point on the screen, in pixels
    std::optional<Vec3> place;                           // else where he wants to be
    float near = 0.3f;                                   // metres
    bool hesitates = false;                              // perhaps he is about to be told something better
};
Wish NewcomersWish();
std::optional<Vec2> PointedAt();                         // by the tutorial's hand, in pixels
Vec2 MiddleOf(const Node& control);                      // in pixels
std::optional<Vec2> FindWayOut();                        // of the screen that lies on top
