// The light and the colours of a land, from content/areas.txt.
#pragma once

#include "engine/base/Maths.h"

#include <array>
#include <map>
#include <string>

struct Area {
    Vec3 toSun{-0.5f, 0.85f, -0.5f};
    // Linear, with their strength.
    Vec3 sun{1, 1, 1}, sky{0.5f, 0.5f, 0.5f}, earth{0.5f, 0.5f, 0.5f}, rim, fog{0.5f, 0.5f, 0.5f};
    float fogNear = 1.02f, fogFar = 1.32f, fogMost = 0.35f;                  // in distances of the camera from what it looks at
    float line = 2.2f;                                   // width of outlines in pixels, on a screen 1920 high
    float poolGlow = 0;
    bool hasGround = true;
    enum GroundColour { Grass, GrassLight, GrassDark, Path, PathEdge, Pool, PoolEdge, Bank, GroundColours };
    std::array<Vec3, GroundColours> ground{};            // linear too

    const Colour* Paint(const std::string& name) const;  // of scenery, as "leaf1"; none when there is no such colour
    static const Area& Find(const std::string& name);    // an unknown one is the first, and is logged once
    static Area Between(const Area& from, const Area& to, float t);

private:
    friend class AreaFile;
    std::map<std::string, Colour> paints;
};

inline Vec3 Linear(Colour c) { return {std::pow(c.r, 2.2f), std::pow(c.g, 2.2f), std::pow(c.b, 2.2f)}; }
