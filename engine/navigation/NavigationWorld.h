// All grounds, obstacles and agents, and the mesh that is made of them.
#pragma once

#include "engine/navigation/NavMesh.h"
#include "engine/navigation/Navigation.h"

#include <recastnavigation/DetourCrowd.h>

class NavigationWorld {
public:
    static NavigationWorld& Get();

    void Add(const Component& part);                     // a ground or an obstacle; looked at when the mesh is next asked
    void Remove(const Component& part);
    NavMesh& Mesh();                                     // as things stand now

    void Add(NavAgent& agent);
    void Remove(NavAgent& agent);
    dtCrowdAgent* StateOf(NavAgent& agent);              // none off the mesh
    bool Go(NavAgent& agent, Vec3 target);
    void ForgetWay(NavAgent& agent);
    bool Warp(NavAgent& agent, Vec3 to);
    void Slide(NavAgent& agent, Vec3 by);
    void Give(NavAgent& agent, float seconds);           // its place to its node
    void Step(float seconds);

private:
    struct Part {
        const Component* component;
        Footprint place;
        uint32_t moves = 0, lastMoves = 0;               // of its node: when it was placed, and in the last step
        bool isPlaced = false;
    };

    NavigationWorld();
    void Place(Part& part);
    void FollowMoved();
    int FilterIndex(uint32_t mask);
    void Take(NavAgent& agent);                          // its place from its node
    bool Put(NavAgent& agent, Vec3 place, Vec3 reach);   // on the mesh; it keeps its way
    void Prepare(NavAgent& agent);

    NavMesh mesh;
    std::unique_ptr<dtCrowd, void (*)(dtCrowd*)> crowd;
    std::vector<Part> parts;
    std::vector<NavAgent*> agents;
    std::vector<uint32_t> masks;                         // of the crowd's filters
    bool hasNew = false;
};
