// A pool of its own for what scenes show by themselves. It is there while a scene holds one: "Pool/VFX".
#pragma once

#include "game/core/effects/ObjectPool.h"

class VFX : public ObjectPool {
    COMPONENT(VFX, ObjectPool)
public:
    static Node* GetResources(const std::string& name, Node* parent = nullptr);              // none without a pool
    static Node* GetTentacle(Node* parent) { return GetResources("Tentacl_UV", parent); }
    static void RemoveResources(Node* node);
    static void ShowTip(const std::string& text, Vec3 worldPos);

    void OnCreate() override { inst = this; }

private:
    static inline Ref<VFX> inst;
};
