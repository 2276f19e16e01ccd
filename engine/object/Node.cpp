/*
 * Keeps the tree of nodes, their poses, and the life of nodes and components. Parents and scenes
 * own their nodes, so SetParent takes one out with Leave, hands it to its new owner and then calls
 * UpdateActivity. Activity spreads downwards and reaches components through UpdateRunning, which
 * calls their hooks and enters them in the lists of Frame. World poses are cached: MarkMoved
 * outdates them downwards, and World rebuilds them from the parent when asked. Destroy only
 * queues; RemoveDoomed runs the last hooks and frees the memory a round later.
 */
#include "engine/object/Node.h"

#include "engine/Frame.h"
#include "engine/base/Guard.h"
#include "engine/object/Scene.h"
#include "engine/ui/Rect.h"

void Node::SetLayer(int value, bool withChildren) {
    if (value < 0 || value > 31) throw ArgumentOutOfRange("layer");
    layer = value;
    if (withChildren) for (const auto& child : children) child->SetLayer(value, true);
}

// ---------------------------------------------------------------------------------------------------- the tree

std::unique_ptr<Node> Node::Make(std::string_view name) {
    std::unique_ptr<Node> node(new Node);
    node->name = name;
    return node;
}

Node::~Node() = default;

// Links and owns the child, no more: layer, activity and the outdated pose are left to the caller.
Node& Node::Adopt(std::unique_ptr<Node> child) {
    child->parent = this;
    if (rect) rect->MarkArrangement();
    return *children.emplace_back(std::move(child));
}

Node& Node::Create(std::string_view name, Node* parent) {
    std::unique_ptr<Node> made = Make(name);
    Node& node = *made;
    if (parent) {
        node.layer = parent->layer;
        if (parent->HoldsRects()) node.MakeRect();
        parent->Adopt(std::move(made));
    } else {
        node.scene = &Scenes::Current();
        node.scene->roots.push_back(std::move(made));
    }
    // Has to follow the linking, since a node with neither parent nor scene counts as inactive.
    node.UpdateActivity();
    return node;
}

std::vector<std::unique_ptr<Node>>& Node::Siblings() const {
    if (parent) return parent->children;
    if (scene) return scene->roots;
    throw InvalidOperation("\"" + name + "\" stands in no scene.");
}

// The caller gets the ownership and must keep it, or the node dies with the result. isActive stays
// as it was, so that a later UpdateActivity can tell whether anything changed.
std::unique_ptr<Node> Node::Leave() {
    if (parent && parent->rect) parent->rect->MarkArrangement();
    auto& siblings = Siblings();
    const auto found = std::find_if(siblings.begin(), siblings.end(), [&](const auto& each) { return each.get() == this; });
    std::unique_ptr<Node> self = std::move(*found);
    siblings.erase(found);
    parent = nullptr;
    scene = nullptr;
    return self;
}

Node& Node::Root() {
    Node* root = this;
    while (root->parent) root = root->parent;
    return *root;
}

void Node::SetParent(Node* newParent, bool keepWorldPose) {
    // A root that is to become a root stays in its scene, even if another scene is current.
    if (newParent == parent && (parent || scene)) return;
    if (newParent && newParent->IsBelow(*this)) throw InvalidOperation("\"" + name + "\" can't be put below itself.");
    // Taken before Leave, while the old parent still counts in them.
    const Affine pose = World();
    const Quat rotation = Rotation();
    const Vec3 scale = Scale();
    std::unique_ptr<Node> self = Leave();
    if (newParent) {
        newParent->Adopt(std::move(self));
        if (newParent->HoldsRects()) MakeRect();
    } else {
        scene = &Scenes::Current();
        scene->roots.push_back(std::move(self));
    }
    MarkMoved();
    if (keepWorldPose) {
        // The local scale is what the new parent leaves to do: a scale of 6 below a parent of 2
        // becomes 3. On an axis where the parent has 0 no factor could restore it, so 0 is set
        // instead of dividing.
        const Vec3 above = newParent ? newParent->Scale() : Vec3::One();
        SetLocalScale({above.x ? scale.x / above.x : 0, above.y ? scale.y / above.y : 0, above.z ? scale.z / above.z : 0});
        SetPose(pose.at, rotation);
    }
    UpdateActivity();
}

Node& Node::Child(int index) const {
    if (index < 0 || index >= ChildCount()) throw ArgumentOutOfRange("index");
    return *children[index];
}

int Node::SiblingIndex() const {
    const auto& siblings = Siblings();
    return int(std::find_if(siblings.begin(), siblings.end(), [&](const auto& each) { return each.get() == this; }) - siblings.begin());
}

void Node::SetSiblingIndex(int index) {
    auto& siblings = Siblings();
    const int from = SiblingIndex(), to = std::clamp(index, 0, int(siblings.size()) - 1);
    // Rotating shifts those in between by one and keeps their order. In A B C D, moving A to 2
    // gives B C A D; moving D to 1 gives A D B C.
    if (from < to) std::rotate(siblings.begin() + from, siblings.begin() + from + 1, siblings.begin() + to + 1);
    if (from > to) std::rotate(siblings.begin() + to, siblings.begin() + from, siblings.begin() + from + 1);
    if (parent && parent->rect) parent->rect->MarkArrangement();
}

Node* Node::Find(std::string_view path) const {
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (const auto& child : children) {
        if (child->name != first) continue;
        if (slash == std::string_view::npos) return child.get();
        // If the rest of the path fails here, the next child of the same name is tried: with two
        // children "A", "A/B" finds the B in the second.
        if (Node* found = child->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Node& Node::Get(std::string_view path) const {
    if (Node* found = Find(path)) return *found;
    throw MissingReference("\"" + name + "\" has no node \"" + std::string(path) + "\".");
}

Node* Node::FindDeep(std::string_view wanted) {
    if (name == wanted) return this;
    for (const auto& child : children) if (Node* found = child->FindDeep(wanted)) return found;
    return nullptr;
}

bool Node::IsBelow(const Node& other) const {
    for (const Node* node = this; node; node = node->parent) if (node == &other) return true;
    return false;
}

// ---------------------------------------------------------------------------------------------------- components

Component* Node::FindComponent(const ComponentType& type) const {
    for (const auto& each : components) if (!each->isDoomed && each->Type().Is(type)) return each.get();
    return nullptr;
}

Component* Node::FindComponentNamed(std::string_view typeName) const {
    for (const auto& each : components) if (!each->isDoomed && each->Type().name == typeName) return each.get();
    return nullptr;
}

// Unlike Node::FindComponent, this doesn't pass over components that are doomed.
Component* FindComponentOf(Node& node, const ComponentType& type) {
    for (const auto& each : node.Components()) if (each->Type().Is(type)) return each.get();
    return nullptr;
}

void Node::Collect(const ComponentType& type, bool withInactive, const std::function<void(Component&)>& visit) {
    // Leaves out the whole branch, as nothing below an inactive node is active.
    if (!withInactive && !isActive) return;
    for (const auto& each : components) if (!each->isDoomed && each->Type().Is(type)) visit(*each);
    for (const auto& child : children) child->Collect(type, withInactive, visit);
}

void Node::RaiseMissing(const ComponentType& type) const {
    throw MissingReference("\"" + name + "\" has no " + std::string(type.name) + ".");
}

Component& Node::AddComponent(const ComponentType& type) {
    if (!type.make) throw InvalidOperation(std::string(type.name) + " can't stand on a node by itself.");
    Component& component = *components.emplace_back(type.make());
    component.node = this;
    // On an active node OnCreate and OnEnable run in here, before the caller has the component. On
    // an inactive one they wait for UpdateActivity.
    if (isActive) UpdateRunning(component);
    return component;
}

// ---------------------------------------------------------------------------------------------------- activity

void Node::SetActive(bool active) {
    if (isActiveSelf == active) return;
    isActiveSelf = active;
    if (parent && parent->rect) parent->rect->MarkArrangement();
    UpdateActivity();
}

// A visited child may leave, or send others away: then the next one has moved to its place.
template <class Visitor>
static void VisitEach(const std::vector<std::unique_ptr<Node>>& children, Visitor&& visit) {
    for (size_t i = 0; i < children.size();) {
        // Used after the visit only to compare addresses. If A leaves A B while visited, B stands
        // at 0, so i stays and B comes next.
        Node* const child = children[i].get();
        visit(*child);
        if (i < children.size() && children[i].get() == child) i++;
    }
}

// Hooks may change the tree while this walks over it: whoever is no longer what it was set to has been seen to already.
void Node::UpdateActivity() {
    const bool active = isActiveSelf && IsParentActive();
    if (active == isActive) return;
    // Set before the hooks and the children, because both UpdateRunning and IsParentActive read
    // it.
    isActive = active;
    // Goes by index because a hook may add components and move the storage. One that was added has
    // been run by AddComponent, and a second UpdateRunning changes nothing.
    for (size_t i = 0; i < components.size() && isActive == active; i++) UpdateRunning(*components[i]);
    VisitEach(children, [](Node& child) { child.UpdateActivity(); });
}

void Node::UpdateRunning(Component& component) {
    const bool shouldRun = component.isEnabled && component.node->isActive && !component.isDoomed;
    const std::string_view name = component.Type().name;
    // Creation asks for an active node, not for an enabled component. The flag is set first, so
    // that a call coming back from OnCreate doesn't create it twice.
    if (component.node->isActive && !component.isCreated && !component.isDoomed) {
        component.isCreated = true;
        Guarded(name, [&] { component.OnCreate(); });
    }
    // OnCreate may have disabled or destroyed the component or switched its node off. The state is
    // therefore worked out again, and an outdated wish is dropped.
    if (component.isRunning == shouldRun || shouldRun != (component.isEnabled && component.node->isActive && !component.isDoomed)) return;
    // Set before the hooks: OnEnable may start routines, OnDisable no longer can, and a nested
    // call compares with the new state.
    component.isRunning = shouldRun;
    const unsigned hooks = component.Type().hooks;
    if (shouldRun) {
        if (!component.isStarted) Frame::fresh.push_back(&component);
        // Entered before OnEnable, so that a component which disables itself there is found and
        // removed by the nested call.
        if (hooks & HookFrame) Frame::steps.Add(component);
        if (hooks & HookFrameEnd) Frame::endSteps.Add(component);
        Guarded(name, [&] { component.OnEnable(); });
    } else {
        // Emptied instead of erased, so the other entries keep their places and the list may hold
        // nulls.
        if (!component.isStarted) std::replace(Frame::fresh.begin(), Frame::fresh.end(), &component, static_cast<Component*>(nullptr));
        if (hooks & HookFrame) Frame::steps.Remove(component);
        if (hooks & HookFrameEnd) Frame::endSteps.Remove(component);
        component.StopRoutines();
        Guarded(name, [&] { component.OnDisable(); });
    }
}

// ---------------------------------------------------------------------------------------------------- the end

static std::vector<Ref<Node>> doomedNodes;
static std::vector<Ref<Component>> doomedComponents;

// Whoever is gone keeps its memory until the end of the next frame: its code may still be running, and the contacts that
// ended with it are told by the next physics step.
struct Remains { std::vector<std::unique_ptr<Node>> nodes; std::vector<std::unique_ptr<Component>> components; };
// Two generations: what ended in this round, and what ended in the one before.
static Remains remains, olderRemains;

void Destroy(Node& node) {
    if (std::exchange(node.isDoomed, true)) return;
    doomedNodes.push_back(&node);
}

// Sets no flag, so the component is still found and keeps running until RemoveDoomed. If it is
// queued twice, the second Ref reads as none after Retire.
void Destroy(Component& component) { doomedComponents.push_back(&component); }

void DestroyNow(Node& node) {
    // Out of the tree first, then the hooks, and only then Retire, so that references to the node
    // and what is below it still work in those hooks.
    std::unique_ptr<Node> self = node.Leave();
    node.isDoomed = true;
    node.EndAll();
    node.ForEachBelow([](Node& each) {
        for (const auto& component : each.components) component->Retire();
        each.Retire();
    });
    remains.nodes.push_back(std::move(self));
}

void Node::End(Component& component) {
    // Makes shouldRun false for good and keeps UpdateRunning from creating a component that was
    // never active. Clearing isCreated below lets OnDestroy run once, even if End is called again.
    component.isDoomed = true;
    UpdateRunning(component);
    if (std::exchange(component.isCreated, false)) Guarded(component.Type().name, [&] { component.OnDestroy(); });
}

void Node::EndAll() {
    // Set directly instead of through UpdateActivity, since every component must get End, also
    // those of a node that was inactive already.
    isActive = false;
    for (size_t i = 0; i < components.size(); i++) End(*components[i]);
    VisitEach(children, [](Node& child) { child.EndAll(); });
}

void Node::RemoveDoomed() {
    while (!doomedNodes.empty() || !doomedComponents.empty()) {              // the last hooks may doom others
        // The exchange empties the queue before the walk, so hooks add to a new one, which the
        // outer loop takes up next.
        for (const Ref<Component>& ref : std::exchange(doomedComponents, {}))
            if (Component* component = ref.Get()) {
                End(*component);
                component->Retire();
                auto& siblings = component->node->components;
                // Searched for after End, whose hooks may have added components and shifted the
                // places.
                const auto at = std::find_if(siblings.begin(), siblings.end(), [&](const auto& each) { return each.get() == component; });
                remains.components.push_back(std::move(*at));
                siblings.erase(at);
            }
        for (const Ref<Node>& ref : std::exchange(doomedNodes, {}))
            if (Node* node = ref.Get()) DestroyNow(*node);
    }
    // What ended in this round moves to olderRemains, and what lay there is freed on return.
    // Something destroyed in round 1 thus lives until the end of round 2.
    const Remains gone = std::exchange(olderRemains, std::exchange(remains, {}));
}

void Node::SurviveScenes() {
    // Only roots have a scene, so it becomes one first. The move to the surviving scene needs no
    // UpdateActivity: a root's activity asks whether it has a scene, not which.
    if (parent) SetParent(nullptr);
    if (scene == &Scenes::Surviving()) return;
    std::unique_ptr<Node> self = Leave();
    scene = &Scenes::Surviving();
    scene->roots.push_back(std::move(self));
}

// ---------------------------------------------------------------------------------------------------- the pose

void Node::MarkMoved() {
    if (std::exchange(isMoved, true)) return;            // then everything below is marked too
    // Counts once between two calls of World(), however often the node moves in between.
    moves++;
    for (const auto& child : children) child->MarkMoved();
}

const Affine& Node::World() const {
    if (!isMoved) return world;
    // Around brings the parent up to date first. MarkMoved relies on that when it stops at a
    // marked node: nothing below may be current while this one is not.
    world = Around() * Affine::From(LocalPosition(), localRotation, localScale);
    isMoved = false;
    return world;
}

Affine Node::Around() const {
    const Affine around = parent ? parent->World() : Affine{};
    // The unit of a screen is applied once, at the topmost Rect of a tree that stands in the
    // world. Rects below it inherit it through their parent's World().
    if (!rect || rect->isScreenRoot || (parent && parent->rect)) return around;
    return around * Affine::From({}, {}, Vec3::One() * Rect::WorldUnit);
}

Vec3 Node::LocalPosition() const { return rect ? rect->LocalPosition() : localPosition; }

void Node::SetLocalPosition(Vec3 position) {
    if (rect) return rect->SetLocalPosition(position);
    localPosition = position;
    MarkMoved();
}

void Node::SetLocalRotation(Quat rotation) {
    localRotation = rotation;
    MarkMoved();
}

void Node::SetLocalScale(Vec3 scale) {
    localScale = scale;
    MarkMoved();
}

// Goes through Around, so the units of a screen are undone too. For a root without a Rect, local
// and world position are the same.
void Node::SetPosition(Vec3 position) { SetLocalPosition(parent || rect ? Around().Inverse().Point(position) : position); }
Quat Node::Rotation() const { return parent ? parent->Rotation() * localRotation : localRotation; }
void Node::SetRotation(Quat rotation) { SetLocalRotation(parent ? parent->Rotation().Inverse() * rotation : rotation); }
// Multiplies axis by axis and leaves rotations out, so below a turned parent these are not the
// lengths of the world axes.
Vec3 Node::Scale() const { return parent ? parent->Scale() * localScale : localScale; }

void Node::SetPose(Vec3 position, Quat rotation) {
    SetRotation(rotation);
    SetPosition(position);
}

// A node with a Canvas counts even without a Rect of its own. The name must match exactly, so a
// derived type doesn't count.
bool Node::HoldsRects() const { return rect || FindComponentNamed("Canvas"); }

Rect& Node::MakeRect() {
    if (!rect) {
        rect = std::make_unique<Rect>(*this);
        // Everything below gets a Rect too, down to nodes that already have one. MarkMoved follows
        // because LocalPosition and Around now go by the Rect.
        for (const auto& child : children) child->MakeRect();
        MarkMoved();
    }
    return *rect;
}
