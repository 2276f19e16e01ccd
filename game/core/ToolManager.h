// Small things that the whole game needs: later, by chance, the largest, children by name.
//
//     ToolManager::DoAction(0.5f, {this, [this] { Close(); }});             // half a second of game time later, unless this is gone
#pragma once

#include "engine/base/Maths.h"
#include "engine/object/Callback.h"
#include "engine/object/Node.h"

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

class Scroll;
struct DateTime;

namespace ToolManager {
// ---- later, never within the call
void DoAction(float seconds, Callback<> action);         // game time
void DoAction(Callback<> action);                        // the next frame
void DoActionRealtime(float seconds, Callback<> action); // also while game time stands still
void DestroyObj(float seconds, Node& node);
Routine IDoAction(float seconds, Callback<> action);     // the same, for a component to run itself
Routine IDoAction(Callback<> action);
Routine IDoActionRealtime(float seconds, Callback<> action);

// ---- chance
// Weight w has the chance w / sum. -1 when all are 0: every caller tests it.
int GetIndexByWeight(const std::vector<int>& weights);
std::vector<int> GetIndexsByWeight(int num, std::vector<int>& weights);      // different ones; takes their weights away
int GetIndexByProbability(const std::vector<float>& probabilities);          // parts of 1, in hundredths; -1 beyond their sum
bool Probability(int percent);
bool Probability(float fraction);
std::vector<int> getRandoms(int sum, int min, int max);  // different ones, min <= n < max
int getRandoms(int min, int max);

// ---- the largest and the smallest
using ValueOf = std::function<float(int)>;
int GetMaxIndex(int count, const ValueOf& valueOf);      // the first largest; -1 when there is none, or when all are equal
int GetMinIndex(int count, const ValueOf& valueOf);
template <class T> int IndexOf(typename std::vector<T>::const_iterator best, const std::vector<T>& values) {
    const bool areEqual = values.empty() || (values.size() > 1 && std::ranges::count(values, values[0]) == std::ssize(values));
    return areEqual ? -1 : int(best - values.begin());
}
template <class T> int GetMaxIndex(const std::vector<T>& values) { return IndexOf(std::ranges::max_element(values), values); }
template <class T> int GetMinIndex(const std::vector<T>& values) { return IndexOf(std::ranges::min_element(values), values); }
// The element with it; among equals the first. The list must not be empty.
template <class T> const T& GetMaxValue(const std::vector<T>& list, const ValueOf& valueOf) {
    return list.at(size_t(std::max(GetMaxIndex(int(list.size()), valueOf), 0)));
}
template <class T> const T& GetMinValue(const std::vector<T>& list, const ValueOf& valueOf) {
    return list.at(size_t(std::max(GetMinIndex(int(list.size()), valueOf), 0)));
}
std::vector<int> GetOrderIndex(int count, bool min2max, const ValueOf& valueOf);

// ---- children: those named get the opposite of `isActive`, the others `isActive`
void SetAllChildActiveState(Node& parent, bool isActive, const std::vector<std::string>& names);
void SetAllChildActiveState(Node& parent, bool isActive, const std::vector<int>& indices);
void SetSomeChildActiveState(Node& parent, bool isActive, int startIndex);   // those before it are the others
template <class T> void AddChildrenToList(std::vector<T*>& list, const Node& parent) {
    for (int i = 0; i < parent.ChildCount(); i++) if (T* const each = parent.Child(i).Get<T>()) list.push_back(each);
}
template <class To, class From> void ChangeListType(std::vector<To>& list, const std::vector<From>& added) {
    for (const From& each : added) list.push_back(To(each));
}

// ---- texts
std::string ReplaceStarsWithStrings(const std::string& text, const std::vector<std::string>& replacements);
std::string RemoveTags(const std::string& text);
std::string RemoveNumbers(const std::string& text);
std::vector<int> GetListIntByStr(const std::string& text, char separator);   // raises FormatError; empty pieces are left out
std::vector<float> GetListFloatByStr(const std::string& text, char separator);
void GetListByStr(std::vector<float>& list, const std::string& text, char separator);
void GetListByStr(std::vector<int>& list, const std::string& text, char separator);        // an empty piece is an error here
std::string GetTimeStrChinese(float seconds);            // 01小时02分05秒
std::string GetDateTimeStr(const DateTime& date);        // 2026-03-01 08:05:00
DateTime GetDateTime();                                  // now, as the player's clock shows it
int64_t GetTimeSub(const DateTime& a, const DateTime& b);                    // seconds between them, whichever is earlier

// ---- places
float DistanceXZ(Vec3 a, Vec3 b);
float GetAngle(Vec3 start, Vec3 end);                    // degrees away from straight down
float GetAngle2D(Vec3 start, Vec3 end);                  // for a picture that turns about z: 0 is to the right
float GetMoveTime(Vec3 start, Vec3 end, float speed);
float GetMoveTime(Vec3 start, float speed, const std::vector<Vec3>& path);
Vec3 GetRandomPos_RadiusXZ(Vec3 pos, float outRadius, float inRadius);
Vec3 GetRandomPos_RadiusXY(Vec3 pos, float outRadius, float inRadius);
Vec3 GetRandomPos_XZ(float x, float z);                  // an offset
Vec3 GetRandomPos_XY(float x, float y);
float GetNewFloat(float value, int places);              // halves to the even neighbour
bool InOffsetRange(float a, float b, float offset);

void SetLocalScaleX(Node& node, float x);
void SetLocalScaleY(Node& node, float y);
void SetLocalScaleZ(Node& node, float z);
void SetLocalPositionX(Node& node, float x);
void SetLocalPositionY(Node& node, float y);
void SetLocalPositionZ(Node& node, float z);
void SetPositionX(Node& node, float x);
void SetPositionY(Node& node, float y);
void SetPositionZ(Node& node, float z);

// ---- what is seen
bool CheckInView(Vec3 worldPos);                         // inside the window, however far away
Vec3 GetUIPos(Vec3 worldPos);                            // for a node of the screens
Vec3 Screen2UIPos(Vec2 pixel);
// How far to scroll so that the target comes to the middle: 0 is the top (or the left); `isBack` counts from the other end.
float GetScrollViewVerticalPosValue(Node& target, Scroll& view, bool isBack);
float GetScrollViewHorizontalPosValue(Node& target, Scroll& view, bool isBack);
void SetColorFade(Node& root, float alpha, float seconds);                   // all pictures and texts below it; 0 at once
Box3 GetLocalBounds(Node& target, bool includeChildren); // of its models
}
