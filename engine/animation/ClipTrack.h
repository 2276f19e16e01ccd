#pragma once

#include "engine/animation/Animation.h"
#include "engine/time/Ease.h"

// How one thing of one node changes over time.
struct ClipTrack {
    enum What : uint8_t { Move, Turn, Scale, Alpha, On, Whats };
    enum class Reach : uint8_t { InOut, In, Out, Linear, Back, Step };       // how a key is reached from the one before
    struct Key { float time; Reach reach; Vec3 value; };

    std::string node;
    What what;
    std::vector<Key> keys;

    Vec3 At(float time) const;
};
