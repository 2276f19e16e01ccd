/*
 * Keeps a tree of counters reached by paths. A write changes the own number of one node, then sums
 * are worked out again from there upwards for as long as they change. Listeners are told after the
 * numbers are settled, so a callback that reads another node finds it up to date. Open conditions
 * are not watched: they are asked when set and again in RefreshOpenConditions.
 */
#include "game/core/RedPointTree.h"

#include "game/core/RedPointNames.h"

#include <climits>

// A parent owns its children, and the pointer back up is a plain one, cleared when DeleteNode
// takes the node out.
struct RedPointNode : std::enable_shared_from_this<RedPointNode> {
    std::string name;
    RedPointNode* parent = nullptr;
    std::vector<std::shared_ptr<RedPointNode>> children;
    // own is what was written on this node and survives closing; sum is what is shown, 0 while
    // closed.
    int sum = 0, own = 0;
    bool isNamed = false;                                // by a path of its own, not only on the way to another
    bool isOpen = true;
    // Empty means open.
    std::function<bool()> condition;
    Listeners<int> listeners{"RedPoint"};

    RedPointNode* Child(std::string_view wanted) const {
        for (const auto& child : children) if (child->name == wanted) return child.get();
        return nullptr;
    }
};

namespace {
// Kept alive: a listener may delete nodes.
using Changed = std::vector<std::shared_ptr<RedPointNode>>;

// Relies on the children's sums being right already. With 1 of its own and children at 2 and 3 a
// node shows 6, or 0 when closed. Returns whether the sum changed.
bool Recount(RedPointNode& node, Changed& changed) {
    // Added up in 64 bits, so that several large counts cannot overflow before the limit is
    // applied.
    int64_t sum = node.isOpen ? node.own : 0;
    if (node.isOpen) for (const auto& child : node.children) sum += child->sum;
    sum = std::min<int64_t>(sum, INT_MAX);
    if (sum == node.sum) return false;
    node.sum = int(sum);
    changed.push_back(node.shared_from_this());
    return true;
}

void Tell(const Changed& changed) { for (const auto& node : changed) node->listeners(node->sum); }

// Ends at the first node whose sum stays the same, since nothing above it can change then. A
// closed branch stops a write this way.
void RecountUpwards(RedPointNode* node) {
    Changed changed;
    while (node && Recount(*node, changed)) node = node->parent;
    Tell(changed);
}

void RefreshOpen(RedPointNode& node) {
    node.isOpen = !node.condition || node.condition();
    for (const auto& child : node.children) RefreshOpen(*child);
}

void RecountAll(RedPointNode& node, Changed& changed) {
    // Children go first because Recount reads their sums.
    for (const auto& child : node.children) RecountAll(*child, changed);
    Recount(node, changed);
}

// The next part of the path, which loses it.
std::string_view TakePart(std::string_view& path) {
    // "Shop|Box" gives "Shop" and leaves "Box"; without a bar the whole rest is the part and the
    // path ends up empty.
    const size_t bar = std::min(path.find('|'), path.size());
    const std::string_view part = path.substr(0, bar);
    path = bar < path.size() ? path.substr(bar + 1) : std::string_view();
    return part;
}
}

RedPointTree& RedPointTree::Inst() {
    // Allocated and not deleted, so it can still be used while other static objects are being
    // destroyed.
    static RedPointTree& inst = *new RedPointTree;
    return inst;
}

RedPointTree::RedPointTree() : root(std::make_shared<RedPointNode>()) {
    for (const char* path : RedPointNames::NodeList) Make(path);
}

RedPointTree::~RedPointTree() = default;

// Creates nothing: an unknown path gives null.
RedPointNode* RedPointTree::Find(std::string_view path) const {
    if (path.empty()) return nullptr;
    RedPointNode* node = root.get();
    do node = node->Child(TakePart(path)); while (node && !path.empty());
    return node;
}

// Creates what is missing along the path. Nodes made on the way stay unnamed; the last one is
// marked.
RedPointNode* RedPointTree::Make(std::string_view path) {
    if (path.empty()) return nullptr;
    RedPointNode* node = root.get();
    while (!path.empty()) {
        const std::string_view part = TakePart(path);
        RedPointNode* child = node->Child(part);
        if (!child) {
            child = node->children.emplace_back(std::make_shared<RedPointNode>()).get();
            child->name = part;
            child->parent = node;
        }
        node = child;
    }
    node->isNamed = true;
    return node;
}

void RedPointTree::SetRedPointCnt(std::string_view path, int count) {
    RedPointNode* node = Make(path);
    // Negative counts are taken as 0, and writing the same number again tells nobody.
    if (!node || node->own == std::max(count, 0)) return;
    node->own = std::max(count, 0);
    RecountUpwards(node);
}

void RedPointTree::ChangeRedPointCnt(std::string_view path, int delta) {
    RedPointNode* node = Make(path);
    // Worked out in 64 bits and kept from 0 to INT_MAX: taking 3 from 2 leaves 0. It starts from
    // the own number, not the shown sum, which may include children.
    if (node) SetRedPointCnt(path, int(std::clamp<int64_t>(int64_t(node->own) + delta, 0, INT_MAX)));
}

int RedPointTree::GetRedPointCnt(std::string_view path) const {
    const RedPointNode* node = Find(path);
    return node ? node->sum : 0;
}

void RedPointTree::AddCallBack(std::string_view path, const Callback<int>& callback) {
    RedPointNode* node = Make(path);
    if (!node) return;
    // Removing it first keeps a callback from being listed twice.
    node->listeners.Remove(callback);
    node->listeners.Add(callback);
}

void RedPointTree::RemoveCallBack(std::string_view path, const Callback<int>& callback) {
    if (RedPointNode* node = Find(path)) node->listeners.Remove(callback);
}

void RedPointTree::SetOpenCondition(std::string_view path, std::function<bool()> isOpen) {
    RedPointNode* node = Make(path);
    if (!node) return;
    node->condition = std::move(isOpen);
    // Asked at once, so whatever the condition reads must be ready by now. An empty condition
    // opens the branch.
    node->isOpen = !node->condition || node->condition();
    RecountUpwards(node);
}

void RedPointTree::RefreshOpenConditions() {
    Changed changed;
    // All conditions are asked before any sum is worked out, and listeners hear of it last.
    RefreshOpen(*root);
    RecountAll(*root, changed);
    Tell(changed);
}

void RedPointTree::DeleteNode(std::string_view path) {
    RedPointNode* found = Find(path);
    if (!found) return;
    // Holds the node while it is taken out of its parent, which may drop the last other reference.
    std::shared_ptr<RedPointNode> node = found->shared_from_this();
    node->isNamed = false;
    node->own = 0;
    node->condition = nullptr;
    node->isOpen = true;
    // Takes the node's own number out of the sums above while it still has its parent. Children
    // stay and go on counting.
    RecountUpwards(node.get());
    // Climbs while nodes serve no purpose: deleting Root|Shop|Box|Weapon|3 also removes Weapon if
    // it was unnamed, has no other box and no listener, but Box stays for Skin. If a listener has
    // already removed the node, its parent is null and nothing happens.
    while (node->parent && !node->isNamed && node->children.empty() && node->listeners.IsEmpty()) {
        const std::shared_ptr<RedPointNode> parent = node->parent->shared_from_this();
        std::erase(parent->children, node);
        node->parent = nullptr;
        node = parent;
    }
}
