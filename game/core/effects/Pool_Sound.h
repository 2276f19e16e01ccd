// The pool of sounding things. Play sounds with AudioControl.
#pragma once

#include "game/core/effects/ObjectPool.h"

class Pool_Sound : public ObjectPool {
    COMPONENT(Pool_Sound, ObjectPool)
public:
    static Node* GetResources(const std::string& name);                      // none once the pool is gone
    static Node* ShowSound(const std::string& name) { return GetResources(name); }
    static void RemoveResources(Node* node);
    static uint64_t NumberOf(const Node* node) { return inst ? inst->SpawnNumber(node) : 0; }

    void OnCreate() override;

private:
    static inline Ref<Pool_Sound> inst;
};
