// Templates: text trees of nodes with components, from which nodes are made. content/trees.md describes the format.
#pragma once

#include "engine/object/Node.h"

#include <memory>
#include <set>
#include <string>

class Template {
public:
    // "panels/MainPanel" or "cells/Button"; the same object each time. None when there is no such file; errors in it are raised.
    static std::shared_ptr<const Template> Load(const std::string& path);
    // From text, for tests and tools.
    static std::shared_ptr<const Template> Parse(const std::string& text, const std::string& name);
    // Gives a node what the lines of another text say, as if they stood in its template. @paths begin at `home`.
    static void Change(Node& node, const struct TextLine& line, Node& home);
    // For looking at templates: all other components are left out. A screen then stands there without the game behind it.
    static void KeepOnly(std::set<std::string, std::less<>> componentNames);
    ~Template();

    const std::string& Name() const { return name; }
    // The node that copies are made of. It is never active; read it, don't change it.
    Node& Prototype() const { return *prototype; }

private:
    std::string name;
    std::unique_ptr<Node> prototype;
};
using TemplateRef = std::shared_ptr<const Template>;
void ReadValue(const struct Value& value, TemplateRef& out, struct TemplateScope& scope);      // "Pool/Slash"; an error when there is none

// A deep copy: references inside it point into it, name and active flag are kept. Without a parent it is a root of the
// current scene. Its components are created inside this call, with the pose in place.
Node& Instantiate(const Template& source, Node* parent = nullptr);
Node& Instantiate(const Template& source, Vec3 position, Quat rotation, Node* parent = nullptr);
Node& Instantiate(Node& source, Node* parent = nullptr);
Node& Instantiate(Node& source, Vec3 position, Quat rotation, Node* parent = nullptr);
