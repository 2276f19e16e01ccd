#include "game/core/EngineExtension.h"

#include "engine/object/Template.h"

void EngineExtension::SetActiveBetter(Node* node, bool state) {
    if (node && node->IsActiveSelf() != state) node->SetActive(state);
}

std::string EngineExtension::GetPathToRoot(const Node& node) {
    std::string path = node.name;
    for (const Node* above = node.Parent(); above; above = above->Parent()) path = above->name + "/" + path;
    return path;
}

Node& EngineExtension::CreateObject(Node& parent, std::string_view name) {
    Node& node = Node::Create(name, &parent);
    ResetTransformView(node);
    return node;
}

void EngineExtension::ResetTransformView(Node& node) {
    node.SetLocalPosition({});
    node.SetLocalRotation({});
    node.SetLocalScale(Vec3::One());
}

void EngineExtension::DeleteAllChildren(Node& node) {
    for (int i = node.ChildCount(); i-- > 0;) Destroy(node.Child(i));
}

std::vector<Node*> EngineExtension::CloneRows(Node& first, int count) {
    Node& list = *first.Parent();
    std::vector<Node*> rows;
    for (int i = first.SiblingIndex(); i < list.ChildCount() && list.Child(i).name == first.name; i++)
        if (!list.Child(i).IsDoomed()) rows.push_back(&list.Child(i));
    while (int(rows.size()) < count) {
        Node& row = Instantiate(first, &list);
        row.SetSiblingIndex(rows.back()->SiblingIndex() + 1);
        rows.push_back(&row);
    }
    for (int i = 0; i < int(rows.size()); i++) SetActiveBetter(rows[size_t(i)], i < count);
    rows.resize(size_t(std::max(count, 0)));
    return rows;
}

void EngineExtension::SetScaleY(Node& node, float y) { node.SetLocalScale({node.LocalScale().x, y, node.LocalScale().z}); }
void EngineExtension::SetX(Node& node, float x) { node.SetPosition({x, node.Position().y, node.Position().z}); }
void EngineExtension::SetY(Node& node, float y) { node.SetPosition({node.Position().x, y, node.Position().z}); }
void EngineExtension::SetZ(Node& node, float z) { node.SetPosition({node.Position().x, node.Position().y, z}); }
void EngineExtension::SetXZ(Node& node, Vec3 position) { node.SetPosition({position.x, node.Position().y, position.z}); }

bool EngineExtension::IsLegal(Vec3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

void EngineExtension::LookAtXZ(Node& node, Vec3 target) { LookAtXZLerp(node, target, 1); }

void EngineExtension::LookAtXZLerp(Node& node, Vec3 target, float lerp) {
    LookAtLerp(node, {target.x, node.Position().y, target.z}, lerp);
}

void EngineExtension::LookAtLerp(Node& node, Vec3 target, float lerp) {
    const Vec3 towards = target - node.Position();
    if (towards.LengthSquared() < 1e-10f) return;
    const Quat from = node.Rotation(), to = Quat::Look(towards);
    const float side = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w < 0 ? -lerp : lerp;
    const float rest = 1 - lerp;
    node.SetRotation(Quat{from.x * rest + to.x * side, from.y * rest + to.y * side, from.z * rest + to.z * side, from.w * rest + to.w * side}.Normalised());
}

Vec3 EngineExtension::GetRandomPos_RadiusXZ(Vec3 pos, float radius) { return ToolManager::GetRandomPos_RadiusXZ(pos, radius, 0); }

std::string EngineExtension::AddRandomNum(const std::string& s, int num) { return s + std::to_string(Random().Int(1, std::max(num, 1) + 1)); }
