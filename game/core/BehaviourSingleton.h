// A component that exists once, from its first use to the end of the run.
//
//     class Clockwork : public BehaviourSingleton<Clockwork> { COMPONENT(Clockwork, BehaviourSingleton<Clockwork>) ... };
//     Clockwork::inst().Wind();
#pragma once

#include "engine/object/Scene.h"

template <class T>
class BehaviourSingleton : public Component {
public:
    // The one that a scene has, else one on a node of its own that outlives all scenes.
    static T& inst() {
        static Ref<T> known;
        if (known) return *known;
        const std::vector<T*> placed = Scenes::FindAll<T>();
        known = placed.empty() ? &Make() : placed.front();
        known->OnInit();
        return *known;
    }
    virtual void OnInit() {}

private:
    static T& Make() {
        Node& node = Node::Create(T::StaticType().name);
        node.SurviveScenes();
        return node.Add<T>();
    }
};
