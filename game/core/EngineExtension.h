// Small things with nodes and places. Texts of amounts and times: NumberTexts.h.
#pragma once

#include "engine/base/Random.h"
#include "engine/object/Node.h"
#include "game/core/NumberTexts.h"
#include "game/core/ToolManager.h"

namespace EngineExtension {
void SetActiveBetter(Node* node, bool state);            // none is fine
inline void SetActiveBetter(const Ref<Node>& node, bool state) { SetActiveBetter(node.Get(), state); }

// The component of the node at this path, or none: Find<Label>(panel, "Root/Top/Num").
template <class T> T* Find(const Node& node, std::string_view path) {
    const Node* found = node.Find(path);
    return found ? found->Get<T>() : nullptr;
}

std::string GetPathToRoot(const Node& node);
Node& CreateObject(Node& parent, std::string_view name); // empty, at the parent's place
void ResetTransformView(Node& node);
void DeleteAllChildren(Node& node);                      // at the end of the frame
// A list on a screen: `first` and as many copies behind it as it takes. Rows that are too many are hidden and kept for later.
//     for (Node* row : CloneRows(GetNode().Get("Root/List/Row"), int(skins.size()))) ...
std::vector<Node*> CloneRows(Node& first, int count);
inline void SetAllLayer(Node& node, int layer) { node.SetLayer(layer, true); }

void SetScaleY(Node& node, float y);
void SetX(Node& node, float x);
void SetY(Node& node, float y);
void SetZ(Node& node, float z);
void SetXZ(Node& node, Vec3 position);

inline float DistanceXZ(Vec3 a, Vec3 b) { return (a - b).Flat().Length(); }
inline Vec3 NormalizedXZ(Vec3 pos, Vec3 target) { return (pos - target).Flat().Normalised(); }     // from the target towards pos
bool IsLegal(Vec3 v);                                    // all of it finite

void LookAtXZ(Node& node, Vec3 target);                  // turns about the vertical only
void LookAtXZLerp(Node& node, Vec3 target, float lerp);
void LookAtLerp(Node& node, Vec3 target, float lerp);

// On the circle around pos.
Vec3 GetRandomPos_RadiusXZ(Vec3 pos, float radius);

template <class List> auto& RandomValue(List& list) { return list.at(size_t(Random().Int(0, int(list.size())))); }
std::string AddRandomNum(const std::string& s, int num); // one of s1, s2, ... s<num>

// The element with the smallest value; among equals the first.
template <class T> const T& GetMinIndex(const std::vector<T>& list, const ToolManager::ValueOf& valueOf) {
    return list.at(size_t(std::max(ToolManager::GetMinIndex(int(list.size()), valueOf), 0)));
}
template <class T> const T& GetMaxIndex(const std::vector<T>& list, const ToolManager::ValueOf& valueOf) {
    return list.at(size_t(std::max(ToolManager::GetMaxIndex(int(list.size()), valueOf), 0)));
}

// "Root|Friend" and 3 make "Root|Friend|3".
template <class... Parts> std::string NewNodeName(std::string name, const Parts&... parts) {
    const auto text = [](const auto& part) { if constexpr (std::is_integral_v<std::decay_t<decltype(part)>>) return std::to_string(part); else return std::string(part); };
    ((name += "|" + text(parts)), ...);
    return name;
}
}
