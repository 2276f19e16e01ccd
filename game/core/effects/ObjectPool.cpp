/*
 * Lends nodes made from templates and takes them back for reuse. Lend prefers a resting node over
 * a new instance, enters it in lent under a fresh number and then tells its Pooled components;
 * Despawn reverses this and puts the node to rest under the same template. The number tells one
 * loan of a node from the next, and 0 means that it is not lent.
 */
#include "game/core/effects/ObjectPool.h"

COMPONENT_TYPE(Pooled)
COMPONENT_TYPE(ObjectPool)

std::string ObjectPool::NameOf(const Template& source) { return source.Prototype().name; }

void ObjectPool::Join(const TemplateRef& source) {
    if (Holds(source)) return;
    kept.push_back(source);
    resting[source.get()];
    byName.try_emplace(NameOf(*source), source);         // a name stays with whoever came first
}

TemplateRef ObjectPool::Find(const std::string& name) {
    if (const auto found = byName.find(name); found != byName.end()) return found->second;
    // Compares the last part of the path: "a/b/Boom" answers to "Boom". Without a slash, rfind
    // gives npos, and npos + 1 wraps to 0, so the whole path counts.
    const auto listed = std::ranges::find_if(templates, [&](const std::string& path) { return path.substr(path.rfind('/') + 1) == name; });
    const TemplateRef source = listed == templates.end() ? nullptr : Template::Load(*listed);
    if (source) Join(source);
    return source;
}

Node& ObjectPool::Lend(const TemplateRef& source, Node* parent, const std::pair<Vec3, Quat>* pose) {
    // Begins at 1, because 0 is kept for nodes at rest.
    static uint64_t next = 1;
    Join(source);
    std::vector<Ref<Node>>& rest = resting[source.get()];
    // Resting nodes can be destroyed from outside; dropping them here keeps back() from handing
    // out a dead one.
    std::erase_if(rest, [](const Ref<Node>& node) { return !node || node->IsDoomed(); });
    Node* node = nullptr;
    if (rest.empty()) {
        std::erase_if(lent, [](const auto& entry) { return !entry.second.node; });           // went with their scene
        node = pose ? &Instantiate(*source, pose->first, pose->second, parent) : &Instantiate(*source, parent);
        lent[node->Id()] = {node, source.get(), next++};
    } else {
        node = rest.back().Get();
        rest.pop_back();
        // Entered before SetActive, so code that runs on activation already finds the node lent.
        lent[node->Id()] = {node, source.get(), next++};
        node->SetParent(parent, false);
        if (pose) node->SetPose(pose->first, pose->second);
        node->SetActive(true);
    }
    Tell(*node, &Pooled::OnSpawned);
    return *node;
}

Node& ObjectPool::Spawn(const std::string& name, Node* parent) {
    const TemplateRef source = Find(name);
    if (!source) throw InvalidOperation("[" + GetNode().name + "] 对象池中没有模板：" + name);
    return Lend(source, parent, nullptr);
}

Node& ObjectPool::Spawn(const TemplateRef& source, Node* parent) { return Lend(source, parent, nullptr); }

Node& ObjectPool::Spawn(const TemplateRef& source, Vec3 position, Quat rotation) {
    const std::pair<Vec3, Quat> pose{position, rotation};
    return Lend(source, nullptr, &pose);
}

void ObjectPool::Despawn(Node& node) {
    const auto found = lent.find(node.Id());
    // Ignores nodes from elsewhere and a second return, which would otherwise put the same node to
    // rest twice and lend it to two users.
    if (found == lent.end() || found->second.number == 0) return;
    // Copied out now, since a hook may spawn or despawn and so alter lent before the last line
    // needs it.
    const Template* const source = found->second.source;
    // Cleared before anything else happens, so a nested Despawn of this node stops at the test
    // above.
    found->second.number = 0;
    node.SetActive(false);
    node.SetParent(&GetNode(), false);
    Tell(node, &Pooled::OnDespawned);
    // Comes after the hooks, so a spawn from within OnDespawned cannot get this node while it is
    // still being put away.
    resting[source].push_back(&node);
}

// Until one of them sends the node back, away, or to somebody else.
void ObjectPool::Tell(Node& node, void (Pooled::*hook)()) const {
    const Ref<Node> alive = node;
    const uint64_t number = SpawnNumber(&node);
    // Number and size are read anew on each pass, as a hook may end the loan or change the
    // components. During Despawn the number is 0 and stays so until the node is lent again.
    for (size_t i = 0; alive && SpawnNumber(&node) == number && i < node.Components().size(); i++)
        if (auto* const each = dynamic_cast<Pooled*>(node.Components()[i].get())) (each->*hook)();
}

uint64_t ObjectPool::SpawnNumber(const Node* node) const {
    const auto found = node ? lent.find(node->Id()) : lent.end();
    return found == lent.end() ? 0 : found->second.number;
}

bool ObjectPool::HasSpawned(const Node* node) const { return SpawnNumber(node) != 0; }
