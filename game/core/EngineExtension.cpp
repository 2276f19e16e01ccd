/*
 * Helpers that switch, walk, copy, place and turn nodes of the scene tree. They work on the node
 * that is passed in and keep nothing between calls, except AddRandomNum, which reuses one text
 * buffer. Larger helpers build on smaller ones: the walk with paths uses the plain walk and
 * GetPath, lists are shown through SetActiveBetter, and the XZ turns end in LookAtLerp. Positions
 * are set in world space, scales in local space.
 */
#include "game/core/EngineExtension.h"

#include "engine/animation/Animation.h"
#include "engine/object/Template.h"
#include "engine/render/Renderer.h"
#include "engine/time/Time.h"
#include "engine/ui/Graphics.h"

#include <deque>

void EngineExtension::SetActiveBetter(Node* node, bool state) {
    if (node && node->IsActiveSelf() != state) node->SetActive(state);
}

void EngineExtension::ForceCrossFade(AnimationPlayer& player, const std::string& clip, float seconds, int layer, float normalisedTime) {
    // Playing the current clip again without a fade leaves one plain clip to blend from. Clips are
    // looked up as player.clips + "/" + name.
    if (ClipState* const current = player.Current(layer)) player.Play(layer, Clip::Find(player.clips + "/" + current->GetClip().name));
    if (ClipState* const next = player.Play(layer, Clip::Find(player.clips + "/" + clip), seconds)) next->SetNormalisedTime(normalisedTime);
}

void EngineExtension::SetColora(Graphic& graphic, float alpha) { graphic.colour.a = alpha; }

std::shared_ptr<Material> EngineExtension::GetMaterial(const Renderer& renderer) {
    return renderer.Materials().empty() ? nullptr : renderer.Materials().front();
}

// The children are queued before the visit, so `visit` may destroy or move the node; children it
// adds to that node are not visited. The queue holds Refs, and a node that is gone by its turn is
// skipped.
void EngineExtension::IterateObject(Node& node, const std::function<void(Node&)>& visit) {
    std::deque<Ref<Node>> waiting{&node};
    for (; !waiting.empty(); waiting.pop_front()) {
        Node* const next = waiting.front().Get();
        if (!next) continue;
        for (int i = 0; i < next->ChildCount(); i++) waiting.push_back(&next->Child(i));
        visit(*next);
    }
}

void EngineExtension::IterateObject(Node& node, const std::function<void(Node&, const std::string&)>& visit) {
    IterateObject(node, [&](Node& each) { visit(each, GetPath(node, each)); });
}

std::string EngineExtension::GetPath(const Node& root, const Node& start) {
    std::string path;
    // The root itself gives an empty path. If `start` doesn't lie below `root`, the climb goes on
    // to the top and the path has every name on the way.
    for (const Node* each = &start; each && each != &root; each = each->Parent())
        path = path.empty() ? each->name : each->name + "/" + path;
    return path;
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
    // Counted from the end, so that the remaining indices hold even when a child leaves the list.
    for (int i = node.ChildCount(); i-- > 0;) Destroy(node.Child(i));
}

void EngineExtension::ShowOnlyChild(Node& list, int index) {
    for (int i = 0; i < list.ChildCount(); i++) SetActiveBetter(&list.Child(i), i == index);
}

std::vector<Node*> EngineExtension::CloneRows(Node& first, int count) {
    Node& list = *first.Parent();
    std::vector<Node*> rows;
    // Rows are known by name: the run ends at the first sibling called otherwise. Doomed ones
    // still stand in the list but must not be handed out. `first` needs a parent and must not be
    // doomed, as rows.back() below relies on one row.
    for (int i = first.SiblingIndex(); i < list.ChildCount() && list.Child(i).name == first.name; i++)
        if (!list.Child(i).IsDoomed()) rows.push_back(&list.Child(i));
    while (int(rows.size()) < count) {
        Node& row = Instantiate(first, &list);
        // Directly behind the last row, so that what follows the list stays behind it: with Row,
        // Row, Footer and a count of 3, the copy goes to index 2 and Footer to 3.
        row.SetSiblingIndex(rows.back()->SiblingIndex() + 1);
        rows.push_back(&row);
    }
    // With 5 rows and a count of 3, rows 3 and 4 are switched off and the result is cut to the
    // first three. A negative count hides all and returns none.
    for (int i = 0; i < int(rows.size()); i++) SetActiveBetter(rows[size_t(i)], i < count);
    rows.resize(size_t(std::max(count, 0)));
    return rows;
}

void EngineExtension::DeleteAllChildrenEdit(Node& node) {
    for (int i = node.ChildCount(); i-- > 0;) DestroyNow(node.Child(i));
}

void EngineExtension::SetScaleY(Node& node, float y) { node.SetLocalScale({node.LocalScale().x, y, node.LocalScale().z}); }
void EngineExtension::SetX(Node& node, float x) { node.SetPosition({x, node.Position().y, node.Position().z}); }
void EngineExtension::SetY(Node& node, float y) { node.SetPosition({node.Position().x, y, node.Position().z}); }
void EngineExtension::SetZ(Node& node, float z) { node.SetPosition({node.Position().x, node.Position().y, z}); }
void EngineExtension::SetXZ(Node& node, Vec3 position) { node.SetPosition({position.x, node.Position().y, position.z}); }

void EngineExtension::MoveToPerFrame(Node& node, Vec3 target, float speed) {
    node.SetPosition(node.Position() + (target - node.Position()).Normalised() * speed * Time::Delta());
}

void EngineExtension::SetAngle2D(Node& node, Vec3 target) {
    // A mirrored picture points the other way, so an angle of 30 becomes 210. A scale of 0 counts
    // as mirrored.
    node.SetDegrees({0, 0, ToolManager::GetAngle2D(node.Position(), target) + (node.Scale().x <= 0 ? 180.f : 0.f)});
}

bool EngineExtension::IsLegal(Vec3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

void EngineExtension::LookAtXZ(Node& node, Vec3 target) { LookAtXZLerp(node, target, 1); }

void EngineExtension::LookAtXZLerp(Node& node, Vec3 target, float lerp) {
    // The target is brought to the node's own height, which leaves no tilt.
    LookAtLerp(node, {target.x, node.Position().y, target.z}, lerp);
}

void EngineExtension::LookAtLerp(Node& node, Vec3 target, float lerp) {
    const Vec3 towards = target - node.Position();
    // A target at the node's own place gives no direction; the rotation stays.
    if (towards.LengthSquared() < 1e-10f) return;
    const Quat from = node.Rotation(), to = Quat::Look(towards);
    // A quaternion and its negative are the same rotation. When the dot product is negative, `to`
    // is subtracted, which takes the shorter way: a lerp of 0.25 gives 0.75 * from - 0.25 * to.
    // The mix is shorter than 1 and has to be normalised.
    const float side = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w < 0 ? -lerp : lerp;
    const auto mix = [&](float a, float b) { return a * (1 - lerp) + b * side; };
    node.SetRotation(Quat{mix(from.x, to.x), mix(from.y, to.y), mix(from.z, to.z), mix(from.w, to.w)}.Normalised());
}

Vec3 EngineExtension::GetRandomPos_RadiusXZ(Vec3 pos, float radius) { return ToolManager::GetRandomPos_RadiusXZ(pos, radius, 0); }

const std::string& EngineExtension::AddRandomNum(const std::string& s, int num) {
    static std::string made;
    // The upper bound is left out: a num of 3 asks for Int(1, 4) and gets 1, 2 or 3. A num below 1
    // counts as 1.
    return (made = s) += std::to_string(Random().Int(1, std::max(num, 1) + 1));
}
