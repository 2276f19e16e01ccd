// A thing in a scene: a name, a place, children, and components that make it what it is.
#pragma once

#include "engine/base/Maths.h"
#include "engine/object/Component.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Rect;
struct Scene;

// Layers by number and name, as content/layers.txt has them; the physics and the cameras go by them.
namespace Layers {
int Find(std::string_view name);                         // -1 when there is none
int Numbered(const struct Value& number);                // raises FormatError, with the place, when it is none
std::string_view Name(int layer);
uint32_t TouchedBy(int layer);                           // the bits of the layers that its colliders touch
constexpr uint32_t Bit(int layer) { return 1u << layer; }
}

class Node final : public Object {
public:
    // New nodes are active, at the end of their parent's children, or a root of the current scene.
    static Node& Create(std::string_view name, Node* parent = nullptr);
    ~Node() override;

    std::string name;

    int Layer() const { return layer; }
    void SetLayer(int value, bool withChildren = false);

    // ---- activity
    bool IsActiveSelf() const { return isActiveSelf; }
    bool IsActive() const { return isActive; }           // in the tree: itself and everything above it
    void SetActive(bool active);

    // ---- the tree
    Node* Parent() const { return parent; }
    Node& Root();
    // No parent makes it a root of the current scene.
    void SetParent(Node* parent, bool keepWorldPose = true);
    int ChildCount() const { return int(children.size()); }
    Node& Child(int index) const;                        // raises ArgumentOutOfRange
    int SiblingIndex() const;
    void SetSiblingIndex(int index);                     // too large: the last
    Node* Find(std::string_view path) const;             // "Root/Text (Label)": first match, inactive included; none when absent
    Node& Get(std::string_view path) const;              // the same, but raises MissingReference
    Node* FindDeep(std::string_view name);               // itself or anything below, depth first
    bool IsBelow(const Node& other) const;               // or the same
    template <class Visitor> void ForEachBelow(Visitor&& visit) {  // itself first, then depth first
        visit(*this);
        for (size_t i = 0; i < children.size(); i++) children[i]->ForEachBelow(visit);
    }

    // ---- components, by type or base type
    template <class T> T* Get() const { return static_cast<T*>(FindComponent(T::StaticType())); }
    template <class T> T& Need() const { if (T* found = Get<T>()) return *found; RaiseMissing(T::StaticType()); }
    template <class T> T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    template <class T> T& Add() { return static_cast<T&>(AddComponent(T::StaticType())); }
    template <class T> T* GetInParents() const {         // on itself or the nearest above
        for (const Node* n = this; n; n = n->parent) if (T* found = n->Get<T>()) return found;
        return nullptr;
    }
    template <class T> T* GetInChildren(bool withInactive = true) {
        for (T* each : GetAllInChildren<T>(withInactive)) return each;
        return nullptr;
    }
    template <class T> std::vector<T*> GetAllInChildren(bool withInactive = true) {  // itself first, then depth first
        std::vector<T*> found;
        Collect(T::StaticType(), withInactive, [&](Component& each) { found.push_back(static_cast<T*>(&each)); });
        return found;
    }
    template <class T> std::vector<T*> GetAll() const {  // on itself
        std::vector<T*> found;
        for (const auto& each : components)
            if (!each->isDoomed && each->Type().Is(T::StaticType())) found.push_back(static_cast<T*>(each.get()));
        return found;
    }
    Component& AddComponent(const ComponentType& type);
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }
    Component* FindComponentNamed(std::string_view typeName) const;          // exactly of this type

    // ---- the pose; on a screen the Rect keeps the place and the local position follows it
    Vec3 LocalPosition() const;
    void SetLocalPosition(Vec3 position);
    Quat LocalRotation() const { return localRotation; }
    void SetLocalRotation(Quat rotation);
    void SetLocalDegrees(Vec3 degrees) { SetLocalRotation(Quat::FromDegrees(degrees)); }
    Vec3 LocalScale() const { return localScale; }
    void SetLocalScale(Vec3 scale);

    const Affine& World() const;
    Vec3 Position() const { return World().at; }
    void SetPosition(Vec3 position);
    Quat Rotation() const;
    void SetRotation(Quat rotation);
    void SetDegrees(Vec3 degrees) { SetRotation(Quat::FromDegrees(degrees)); }
    Vec3 Scale() const;                                  // accumulated
    void SetPose(Vec3 position, Quat rotation);
    Vec3 Forward() const { return Rotation() * Vec3::Forward(); }
    Vec3 ToLocal(Vec3 worldPoint) const { return World().Inverse().Point(worldPoint); }
    Affine Around() const;                               // what the local pose counts in: the parent's, in the units of a screen
    // Grows whenever the world pose may have changed since World() was last asked.
    uint32_t Moves() const { return moves; }

    // ---- on a screen
    Rect* GetRect() const { return rect.get(); }         // none in the world
    Rect& MakeRect();
    bool HoldsRects() const;                             // what is put below it has its place on a screen
    void MarkMoved();                                    // its Rect gave it another place

    // ---- life
    void SurviveScenes();                                // with everything below it; moves it out of its scene
    bool IsDoomed() const { return isDoomed; }           // Destroy was called, the frame has not ended yet

private:
    friend class Component;
    friend class Frame;
    friend class Scenes;
    friend class Copier;
    friend class TemplateBuilder;
    friend struct Scene;
    friend void Destroy(Node& node);
    friend void Destroy(Component& component);
    friend void DestroyNow(Node& node);

    Node() = default;
    static std::unique_ptr<Node> Make(std::string_view name);
    Node& Adopt(std::unique_ptr<Node> child);
    std::unique_ptr<Node> Leave();                       // its parent or scene
    std::vector<std::unique_ptr<Node>>& Siblings() const;

    Component* FindComponent(const ComponentType& type) const;
    void Collect(const ComponentType& type, bool withInactive, const std::function<void(Component&)>& visit);
    [[noreturn]] void RaiseMissing(const ComponentType& type) const;

    bool IsParentActive() const { return parent ? parent->isActive : scene != nullptr; }
    void UpdateActivity();
    static void UpdateRunning(Component& component);
    static void End(Component& component);               // for good: its last hooks
    void EndAll();
    static void RemoveDoomed();

    int layer = 0;
    Node* parent = nullptr;
    Scene* scene = nullptr;                              // only roots have one
    std::vector<std::unique_ptr<Node>> children;
    std::vector<std::unique_ptr<Component>> components;
    std::unique_ptr<Rect> rect;
    Vec3 localPosition, localScale{1, 1, 1};
    Quat localRotation;
    mutable Affine world;
    mutable bool isMoved = true;                         // `world` is out of date, here and below
    uint32_t moves = 1;
    bool isActiveSelf = true, isActive = false, isDoomed = false;
};

// At the end of the frame; until then the node is still listed. Destroying twice does nothing more.
void Destroy(Node& node);
void Destroy(Component& component);
// Its hooks run and references read as none at once; its memory goes at the end of the frame.
void DestroyNow(Node& node);
