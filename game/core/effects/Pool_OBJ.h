// The pool of things: pickups, numbers that rise, icons that fly.
#pragma once

#include "game/core/effects/ObjectPool.h"

class Tip;

enum class UITipType : int { Exp, Attack, CritAttack, Recovery };

class Pool_OBJ : public ObjectPool {
    COMPONENT(Pool_OBJ, ObjectPool)
public:
    // None once the pool is gone, at the end of the run.
    static Node* GetResources(const std::string& name, Node* parent);
    static Node* GetResources(const std::string& name, float scale);
    static void RemoveResources(Node* node);
    // A number that rises from a place of the world; none while there are no screens. The caller knows Tip; the pool needn't.
    template <class T = Tip>
    static T* ShowTip(UITipType type, const std::string& text, Vec3 worldPos, float scale) {
        Node* const node = SpawnTip(type);
        T* const tip = node ? &node->Need<T>() : nullptr;
        if (tip) {
            tip->Init(text);
            PlaceTip(*node, worldPos, scale);
        }
        return tip;
    }

    void OnCreate() override;

private:
    static Node* SpawnTip(UITipType type);
    static void PlaceTip(Node& tip, Vec3 worldPos, float scale);
    static inline Ref<Pool_OBJ> inst;
};
