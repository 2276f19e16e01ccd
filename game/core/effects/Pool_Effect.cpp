/*
 * Lends effects through static calls that work on the one pool in inst, and return none while
 * there is no pool. An effect may end during its own spawning, so after lending the code asks
 * HasSpawned before it touches the node further. Removal happens at once or is queued until
 * OnFrameEnd, and the queue goes by spawn number, since the same node can be lent again.
 */
#include "game/core/effects/Pool_Effect.h"

#include "engine/base/Log.h"
#include "game/core/effects/ParticleDestroySelf.h"

COMPONENT_TYPE(Pool_Effect)

void Pool_Effect::OnCreate() {
    inst = this;
    GetNode().SurviveScenes();
}

// One that is over already may have been lent to somebody else by now.
static Node* Shown(const Ref<Pool_Effect>& pool, Node& node, float scale) {
    if (!pool->HasSpawned(&node)) return nullptr;
    node.SetLocalScale(Vec3::One() * scale);
    return &node;
}

Node* Pool_Effect::GetResources(const std::string& name, Node* parent, float scale) {
    return inst ? Shown(inst, inst->Spawn(name, parent), scale) : nullptr;
}

Node* Pool_Effect::GetResources(const TemplateRef& source, Node* parent, float scale) {
    if (!CanSpawnTemplate(source)) return nullptr;
    Node& node = inst->Spawn(source, parent);
    // An effect that ended while spawning is at rest again and must not be changed.
    if (inst->HasSpawned(&node)) inst->PrepareLazyEffect(node, *source);
    return Shown(inst, node, scale);
}

void Pool_Effect::PrepareLazyEffect(Node& node, const Template& source) {
    ParticleDestroySelf* life = node.Get<ParticleDestroySelf>();
    if (!life) {
        life = &node.Add<ParticleDestroySelf>();
        life->RefreshTime(DefaultLazyEffectRecycleTime);
        // The set lets the warning appear once for a template, however many of its nodes lack the
        // component.
        if (missingDestroySelfWarnings.insert(&source).second)
            Log::Warning("[Pool_Effect] 特效模板 " + NameOf(source) + " 根节点缺少 ParticleDestroySelf，已在运行时补充默认组件，回收时间为 2 秒。请按实际播放时长补全模板。");
    }
    // Overrides what the template says with each lending; otherwise the node could be destroyed or
    // offered to another pool at its end.
    life->UsePool = true;
    life->poolType = PoolType::Pool_Effect;
}

bool Pool_Effect::CanSpawnTemplate(const TemplateRef& source) {
    if (!inst || !source) return false;
    // Names are the pool's keys, so a template passes when its name is free or already its own. A
    // second template of that name is refused, and logged once.
    const TemplateRef known = inst->Find(NameOf(*source));
    if (!known || known == source) return true;
    if (inst->duplicateNameWarnings.insert(source.get()).second)
        Log::Error("[Pool_Effect] 懒注册失败：特效模板 " + NameOf(*source) + " 与池中已注册的另一个同名模板冲突，请重命名其中一个；该名称继续使用先注册的特效。");
    return false;
}

Node* Pool_Effect::SpawnAt(const TemplateRef& source, Vec3 position, Quat rotation) {
    if (!CanSpawnTemplate(source)) return nullptr;
    Node& node = inst->Spawn(source, position, rotation);
    if (!inst->HasSpawned(&node)) return nullptr;
    // The node may still have the scale that GetResources gave it in an earlier life.
    node.SetLocalScale(source->Prototype().LocalScale());
    return &node;
}

bool Pool_Effect::TryRemoveResources(Node* node) {
    if (!inst || !inst->HasSpawned(node)) return false;
    inst->Despawn(*node);
    return true;
}

bool Pool_Effect::TryRemoveResourcesDeferred(Node* node) {
    const uint64_t number = inst ? inst->SpawnNumber(node) : 0;
    if (number == 0) return false;
    // A lending that is queued already isn't queued twice, but the answer is still true: it will
    // be removed.
    const bool isQueued = std::ranges::any_of(inst->pendingRemovals, [&](const Removal& each) { return each.number == number; });
    if (!isQueued) inst->pendingRemovals.push_back({node, number});
    return true;
}

void Pool_Effect::OnFrameEnd() {
    for (size_t i = 0; i < pendingRemovals.size(); i++) {                    // may grow meanwhile
        // A copy, not a reference: removing a node may queue another, and a growing vector moves
        // its elements.
        const Removal removal = pendingRemovals[i];
        // Queued as number 7, given back, and lent again as 8: the numbers differ, and the new
        // user keeps the node.
        if (removal.node && SpawnNumber(removal.node.Get()) == removal.number) TryRemoveResources(removal.node.Get());
    }
    pendingRemovals.clear();
}
