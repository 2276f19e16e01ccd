// The pool of effects and shots.
#pragma once

#include "game/core/effects/ObjectPool.h"

class ProjectileObj;

class Pool_Effect : public ObjectPool {
    COMPONENT(Pool_Effect, ObjectPool)
public:
    // By name, or by a template of any sort: that one gets a life of two seconds when it has none of its own.
    // None when it can't be had, or was over at once.
    static Node* GetResources(const std::string& name, Node* parent, float scale);
    static Node* GetResources(const std::string& name, float scale) { return GetResources(name, nullptr, scale); }
    static Node* GetResources(const TemplateRef& source, Node* parent, float scale);
    static Node* GetResources(const TemplateRef& source, float scale) { return GetResources(source, nullptr, scale); }
    // The caller knows ProjectileObj; the pool needn't.
    template <class Projectile = ProjectileObj>
    static Projectile* SpawnProjectile(const TemplateRef& source, Vec3 position, Quat rotation) {
        const Node* const node = SpawnAt(source, position, rotation);
        return node ? node->Get<Projectile>() : nullptr;
    }
    static Node* SpawnAt(const TemplateRef& source, Vec3 position, Quat rotation);             // with the template's own size

    static bool CanSpawnTemplate(const TemplateRef& source);                 // false for a second one of the same name
    // False when this pool didn't lend it.
    static bool TryRemoveResources(Node* node);
    static bool TryRemoveResourcesDeferred(Node* node);                      // at the end of the frame
    static void RemoveResources(Node* node) { TryRemoveResources(node); }

    void OnCreate() override;
    void OnFrameEnd() override;

private:
    static constexpr float DefaultLazyEffectRecycleTime = 2;
    static inline Ref<Pool_Effect> inst;
    void PrepareLazyEffect(Node& node, const Template& source);

    struct Removal { Ref<Node> node; uint64_t number; };
    std::vector<Removal> pendingRemovals;
    std::set<const Template*> missingDestroySelfWarnings, duplicateNameWarnings;
};
