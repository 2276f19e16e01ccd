// Keeps what is made often: a node that was given back is lent again. Each of its templates has a name of its own.
#pragma once

#include "engine/object/Template.h"

#include <map>
#include <set>

// Hears when its node is lent and given back.
class Pooled : public Component {
    COMPONENT(Pooled, Component)
public:
    virtual void OnSpawned() {}                          // its place and parent are set
    virtual void OnDespawned() {}
};

class ObjectPool : public Component {
    COMPONENT(ObjectPool, Component, templates)
public:
    std::vector<std::string> templates;                  // "world/WorldTip" is to be had as "WorldTip"; read when first wanted

    // Without a parent it stands in the scene and goes with it. Raises InvalidOperation for a name that isn't there.
    Node& Spawn(const std::string& name, Node* parent = nullptr);
    Node& Spawn(const TemplateRef& source, Node* parent = nullptr);          // joins the pool with its first use
    Node& Spawn(const TemplateRef& source, Vec3 position, Quat rotation);
    void Despawn(Node& node);                            // comes to rest under the pool

    bool HasSpawned(const Node* node) const;             // and not got it back yet
    // Which lending this is; 0 when it is at rest. A node that was lent again has another number.
    uint64_t SpawnNumber(const Node* node) const;
    TemplateRef Find(const std::string& name);           // none when there is none
    bool Holds(const TemplateRef& source) const { return resting.contains(source.get()); }

    static std::string NameOf(const Template& source);

private:
    Node& Lend(const TemplateRef& source, Node* parent, const std::pair<Vec3, Quat>* pose);
    void Join(const TemplateRef& source);
    void Tell(Node& node, void (Pooled::*hook)()) const;
    struct Lent { Ref<Node> node; const Template* source; uint64_t number; };            // number 0: it is back
    std::map<std::string, TemplateRef> byName;
    std::map<const Template*, std::vector<Ref<Node>>> resting;
    std::map<uint64_t, Lent> lent;                       // by the node's Id
    std::vector<TemplateRef> kept;                       // templates that joined live as long as the pool
};
