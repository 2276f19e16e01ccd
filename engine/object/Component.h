// What nodes are made of. Derive, put COMPONENT(Name, Component, settings...) at the top, override the hooks you need.
#pragma once

#include "engine/object/ComponentType.h"
#include "engine/time/Routine.h"

#include <string_view>

class Collider;
class Node;

class Component : public Object {
public:
    static const ComponentType& StaticType();
    virtual const ComponentType& Type() const { return StaticType(); }
    ~Component() override;

    Node& GetNode() const { return *node; }
    // Enabled by itself, and its node active in the tree.
    bool IsActive() const { return isRunning; }
    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool enabled);

    // Its first part runs inside this call. A routine ends with its component, and when the component is switched off.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();

    // The hooks, in their order. An error in one is logged, and the frame goes on with the next component.
    virtual void OnMade() {}                             // once, when its node was copied from a template or another node, also while
                                                         // it is switched off; what is below it was made before
    virtual void OnCreate() {}                           // once, when the node first becomes active; its pose and settings are there
    virtual void OnEnable() {}
    virtual void OnStart() {}                            // once, before the first frame; everything of the scene has been created
    virtual void OnFrame() {}
    virtual void OnFrameEnd() {}                         // after the frame steps, routines, tweens and animation of all
    virtual void OnDisable() {}                          // also before being destroyed; the node already reads inactive
    virtual void OnDestroy() {}                          // only if it was created

    virtual void OnPause(bool) {}                        // the application went to the background or came back
    virtual void OnFocus(bool) {}
    virtual void OnQuit() {}

    // Another collider touched, or no longer touches, a trigger on this node (or below it, for the node with the body).
    virtual void OnTriggerEnter(Collider&) {}
    virtual void OnTriggerExit(Collider&) {}
    // A clip that moves this node reached an event.
    virtual void OnClipEvent(std::string_view, std::string_view) {}
    // After the settings of a template or of a copied component were set. May run before OnCreate.
    virtual void OnSettings() {}
    // This is a copy of `source`, whose settings it already has: take over what else belongs to it.
    virtual void OnCopy(const Component&) {}

private:
    friend class Node;
    friend class Frame;
    friend class Copier;
    Node* node = nullptr;
    bool isEnabled = true, isCreated = false, isStarted = false, isRunning = false, isDoomed = false, hasRoutines = false;
    int stepSlot = 0, endStepSlot = 0;
};
