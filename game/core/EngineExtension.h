// Small things with nodes and places. Texts of amounts and times: NumberTexts.h.
#pragma once

#include "engine/base/Random.h"
#include "engine/object/Node.h"
#include "game/core/NumberTexts.h"
#include "game/core/ToolManager.h"

#include <fmt/format.h>

class AnimationPlayer;
class Graphic;
class Material;
class Renderer;

namespace EngineExtension {
void SetActiveBetter(Node* node, bool state);            // none is fine
inline void SetActiveBetter(const Ref<Node>& node, bool state) { SetActiveBetter(node.Get(), state); }
using ToolManager::SetAllChildActiveState;
// The nodes of a list of components: those before `startIndex` get the opposite.
template <class T> void SetAllChildActiveState(const std::vector<T*>& list, bool isActive, int startIndex) {
    for (size_t i = 0; i < list.size(); i++) SetActiveBetter(&list[i]->GetNode(), isActive != (int(i) < startIndex));
}

// The component of the node at this path, or none: Find<Label>(panel, "Root/Top/Num").
template <class T> T* Find(const Node& node, std::string_view path) {
    const Node* found = node.Find(path);
    return found ? found->Get<T>() : nullptr;
}

template <class T> T& GetMissingComponent(Node& node) { return node.GetOrAdd<T>(); }
template <class T> T* GetComFromParent(const Node& node) { return node.GetInParents<T>(); }                      // on itself or above
template <class T> T* GetParentComponent(const Node& node) { return node.Parent() ? node.Parent()->GetInParents<T>() : nullptr; }
template <class T> std::vector<T*> GetListFormChild(const Node& node) {
    std::vector<T*> list;
    ToolManager::AddChildrenToList(list, node);
    return list;
}
// Never blends from the middle of another fade: that one ends at once.
void ForceCrossFade(AnimationPlayer& player, const std::string& clip, float seconds, int layer = 0, float normalisedTime = 0);
void SetColora(Graphic& graphic, float alpha);
std::shared_ptr<Material> GetMaterial(const Renderer& renderer);             // its first; all that use it share it

// Itself, its children, then theirs, level by level; with the path from the first node.
void IterateObject(Node& node, const std::function<void(Node&)>& visit);
void IterateObject(Node& node, const std::function<void(Node&, const std::string& path)>& visit);
std::string GetPath(const Node& root, const Node& start);                    // "B/C": without the root's own name
std::string GetPathToRoot(const Node& node);
Node& CreateObject(Node& parent, std::string_view name); // empty, at the parent's place
void ResetTransformView(Node& node);
inline void Reset(Node& node) { ResetTransformView(node); }
void DeleteAllChildren(Node& node);                      // at the end of the frame
void DeleteAllChildrenEdit(Node& node);                  // now
// A list on a screen: `first` and as many copies behind it as it takes. Rows that are too many are hidden and kept for later.
//     for (Node* row : CloneRows(GetNode().Get("Root/List/Row"), int(skins.size()))) ...
std::vector<Node*> CloneRows(Node& first, int count);
void ShowOnlyChild(Node& list, int index);               // the others are switched off: a frame of a grade; -1 hides all
inline void SetAllLayer(Node& node, int layer) { node.SetLayer(layer, true); }

void SetScaleY(Node& node, float y);
void SetX(Node& node, float x);
void SetY(Node& node, float y);
void SetZ(Node& node, float z);
void SetXZ(Node& node, Vec3 position);
inline void SetXZ(Node& node, float x, float z) { SetXZ(node, {x, 0, z}); }
inline void SetLocalX(Node& node, float x) { ToolManager::SetLocalPositionX(node, x); }
inline void SetLocalY(Node& node, float y) { ToolManager::SetLocalPositionY(node, y); }
inline void SetLocalZ(Node& node, float z) { ToolManager::SetLocalPositionZ(node, z); }
inline Vec2 position2D(const Node& node) { return {node.Position().x, node.Position().y}; }
void MoveToPerFrame(Node& node, Vec3 target, float speed);                   // one frame's step, also beyond the target

constexpr Vec3 SetX(Vec3 v, float x) { return {x, v.y, v.z}; }
constexpr Vec3 SetY(Vec3 v, float y) { return {v.x, y, v.z}; }
constexpr Vec3 SetZ(Vec3 v, float z) { return {v.x, v.y, z}; }
constexpr Vec2 ToV2(Vec3 v) { return {v.x, v.y}; }
constexpr Vec3 ToV3(Vec2 v) { return {v.x, v.y, 0}; }
constexpr Vec2 IgnoreY(Vec3 v) { return v.XZ(); }
constexpr Vec3 SimplePlus(Vec3 a, Vec3 b) { return a * b; }
inline Vec2 NormalVector(Vec2 v) { return Vec2{-v.y, v.x}.Normalised(); }    // a quarter turn against the clock
inline float DistanceXY(Vec3 a, Vec3 b) { return Distance(ToV2(a), ToV2(b)); }
constexpr float Abs(float value) { return value < 0 ? -value : value; }
constexpr int Abs(int value) { return value < 0 ? int(0u - unsigned(value)) : value; }                         // the smallest one stays
using ToolManager::DistanceXZ;
inline Vec3 NormalizedXZ(Vec3 pos, Vec3 target) { return (pos - target).Flat().Normalised(); }     // from the target towards pos
bool IsLegal(Vec3 v);                                    // all of it finite

void LookAtXZ(Node& node, Vec3 target);                  // turns about the vertical only
void LookAtXZLerp(Node& node, Vec3 target, float lerp);
void LookAtLerp(Node& node, Vec3 target, float lerp);
void SetAngle2D(Node& node, Vec3 target);                // turns a picture about z, also a mirrored one
inline float GetZRotAngle(Quat rotation) { return rotation.Degrees().z; }    // 0 to 360

// On the circle around pos.
Vec3 GetRandomPos_RadiusXZ(Vec3 pos, float radius);
inline Vec3 GetRandomPos_RadiusXY(Vec3 pos, float radius) { return ToolManager::GetRandomPos_RadiusXY(pos, radius, 0); }
// In the rectangle around pos.
inline Vec3 GetRandomPos_XY(Vec3 pos, float x, float y) { return pos + ToolManager::GetRandomPos_XY(x, y); }
inline Vec3 GetRandomPos_XY(Vec3 pos, float radius) { return GetRandomPos_XY(pos, radius, radius); }

template <class List> int RandomIndex(const List& list) { return list.empty() ? 0 : Random().Int(0, int(list.size())); }
template <class List> auto& RandomValue(List& list) { return list.at(size_t(RandomIndex(list))); }
template <class List> void SwitchAt(List& list, int a, int b) { std::swap(list.at(size_t(a)), list.at(size_t(b))); }
const std::string& AddRandomNum(const std::string& s, int num);           // one of s1, s2, ... s<num>, until the next call

// The element with the smallest value; among equals the first.
template <class T> const T& GetMinIndex(const std::vector<T>& list, const ToolManager::ValueOf& valueOf) {
    return ToolManager::GetMinValue(list, valueOf);
}
template <class T> const T& GetMaxIndex(const std::vector<T>& list, const ToolManager::ValueOf& valueOf) {
    return ToolManager::GetMaxValue(list, valueOf);
}

using ToolManager::RemoveTags;
inline std::string SubStringFromStartToEnd(const std::string& text, int startIndex, int endIndex) {
    return text.substr(size_t(startIndex), size_t(endIndex - startIndex));
}
// "Root|Friend" and 3 make "Root|Friend|3".
template <class... Parts> std::string NewNodeName(std::string name, const Parts&... parts) {
    ((name += fmt::format("|{0}", parts)), ...);
    return name;
}
}
