/*
 * Offers free-standing helpers for delays, chance, extremes, children, texts and places. Delayed
 * actions become coroutines, which the DoAction family hands to the one DelayedActions component,
 * so the caller need not run the wait itself. Choices by weight or share end in IndexAt, searches
 * for an extreme in BestIndex, switching of children in SetChildren and parsing of number lists in
 * Numbers, so a change in one of these reaches each public function that calls it.
 */
#include "game/core/ToolManager.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/time/Time.h"
#include "game/core/BehaviourSingleton.h"
#include "game/core/EngineExtension.h"

#include <charconv>
#include <cstdio>
#include <numeric>

namespace {
// Carries the waiting actions through all scenes.
class DelayedActions : public BehaviourSingleton<DelayedActions> {
    COMPONENT(DelayedActions, BehaviourSingleton<DelayedActions>)
};
COMPONENT_TYPE(DelayedActions)

Routine After(Wait wait, Callback<> action) {
    // Wait and action are taken by value and so live in the coroutine's frame; references would
    // dangle once the caller has returned.
    co_await wait;
    action();
}
}

Routine ToolManager::IDoAction(float seconds, Callback<> action) { return After(Seconds(seconds), std::move(action)); }
Routine ToolManager::IDoAction(Callback<> action) { return After(NextFrame(), std::move(action)); }
Routine ToolManager::IDoActionRealtime(float seconds, Callback<> action) { return After(RealSeconds(seconds), std::move(action)); }

void ToolManager::DoAction(float seconds, Callback<> action) { DelayedActions::inst().StartRoutine(IDoAction(seconds, std::move(action))); }
void ToolManager::DoAction(Callback<> action) { DelayedActions::inst().StartRoutine(IDoAction(std::move(action))); }
void ToolManager::DoActionRealtime(float seconds, Callback<> action) {
    DelayedActions::inst().StartRoutine(IDoActionRealtime(seconds, std::move(action)));
}
// The node is also the callback's owner, so the captured reference goes unused if the node is gone
// before the time is up.
void ToolManager::DestroyObj(float seconds, Node& node) { DoAction(seconds, {&node, [&node] { Destroy(node); }}); }

// ---- chance

static int IndexAt(int draw, const std::vector<int>& weights) {
    // total is the sum of the weights before i, so index i owns the draws from total + 1 to total
    // + weights[i]. With {2, 0, 3}, draws 1 and 2 give 0, draws 3 to 5 give 2, and the weight 0
    // owns none.
    int total = 0;
    for (size_t i = 0; i < weights.size(); i++) {
        if (total < draw && total + weights[i] >= draw) return int(i);
        total += weights[i];
    }
    Log::Info(fmt::format("{0}---1", draw));
    return -1;
}

int ToolManager::GetIndexByWeight(const std::vector<int>& weights) {
    // Int excludes its upper bound, hence the + 1: a sum of 5 draws from 1 to 5.
    return IndexAt(Random().Int(1, std::accumulate(weights.begin(), weights.end(), 0) + 1), weights);
}

std::vector<int> ToolManager::GetIndexsByWeight(int num, std::vector<int>& weights) {
    std::vector<int> picked;
    for (int i = 0; i < std::min(num, int(weights.size())); i++) {
        const int index = GetIndexByWeight(weights);
        if (index < 0) break;
        picked.push_back(index);
        // A zero weight cannot be drawn again, and as nothing is erased, later indices still fit
        // the caller's list. Once all weights are 0, the next draw gives -1 and the loop ends
        // early.
        weights[size_t(index)] = 0;
    }
    return picked;
}

int ToolManager::GetIndexByProbability(const std::vector<float>& probabilities) {
    std::vector<int> shares;
    // Cut down to whole hundredths, so a chance below 0.01 never comes up. {0.25, 0.5} becomes 25
    // and 50: draws 26 to 75 give 1, and 76 to 100 give -1.
    for (const float probability : probabilities) shares.push_back(int(probability * 100));
    return IndexAt(Random().Int(1, 101), shares);
}

bool ToolManager::Probability(int percent) { return Random().Int(0, 100) < percent; }
bool ToolManager::Probability(float fraction) { return Random().Unit() < fraction; }

std::vector<int> ToolManager::getRandoms(int sum, int min, int max) {
    // With fewer than sum numbers in the range the loop below would never end: 3 to 5 holds two,
    // so a sum of 3 is refused. The 64 bits keep the subtraction from overflowing.
    if (int64_t(max) - min < sum) {
        Log::Error("参数不对！");
        return {};
    }
    std::vector<int> drawn;
    while (int(drawn.size()) < sum) {
        const int n = Random().Int(min, max);
        if (std::ranges::count(drawn, n) == 0) drawn.push_back(n);
    }
    return drawn;
}

// An empty range yields an empty list, on which at(0) raises std::out_of_range.
int ToolManager::getRandoms(int min, int max) { return getRandoms(1, min, max).at(0); }

// ---- the largest and the smallest

template <class IsBetter>
static int BestIndex(int count, const ToolManager::ValueOf& valueOf, IsBetter isBetter) {
    if (count <= 1) return count - 1 < 0 ? -1 : 0;
    int best = 0;
    const float first = valueOf(0);
    float value = first;
    bool areEqual = true;
    for (int i = 1; i < count; i++) {
        const float next = valueOf(i);
        areEqual &= next == first;
        // The comparisons passed in are strict, so a tie keeps the earlier index: the maximum of
        // {3, 7, 7} is at 1, while {5, 5} ends as -1.
        if (isBetter(next, value)) {
            best = i;
            value = next;
        }
    }
    return areEqual ? -1 : best;
}

int ToolManager::GetMaxIndex(int count, const ValueOf& valueOf) { return BestIndex(count, valueOf, std::greater<>()); }
int ToolManager::GetMinIndex(int count, const ValueOf& valueOf) { return BestIndex(count, valueOf, std::less<>()); }

std::vector<int> ToolManager::GetOrderIndex(int count, bool min2max, const ValueOf& valueOf) {
    std::vector<int> order(size_t(std::max(count, 0)));
    std::iota(order.begin(), order.end(), 0);
    // The sort is stable, so equal values keep their index order both ways: {2, 1, 2} gives 1, 0,
    // 2 ascending and 0, 2, 1 descending. valueOf is asked at each comparison and must not change
    // its answers meanwhile.
    std::ranges::stable_sort(order, [&](int a, int b) { return min2max ? valueOf(a) < valueOf(b) : valueOf(a) > valueOf(b); });
    return order;
}

// ---- children

template <class IsListed>
static void SetChildren(Node& parent, bool isActive, IsListed isListed) {
    // != flips isActive for the listed: with true a listed child is switched off, with false it is
    // switched on.
    for (int i = 0; i < parent.ChildCount(); i++) EngineExtension::SetActiveBetter(&parent.Child(i), isActive != isListed(i));
}

void ToolManager::SetAllChildActiveState(Node& parent, bool isActive, const std::vector<std::string>& names) {
    SetChildren(parent, isActive, [&](int i) { return std::ranges::count(names, parent.Child(i).name) > 0; });
}
void ToolManager::SetAllChildActiveState(Node& parent, bool isActive, const std::vector<int>& indices) {
    SetChildren(parent, isActive, [&](int i) { return std::ranges::count(indices, i) > 0; });
}
void ToolManager::SetSomeChildActiveState(Node& parent, bool isActive, int startIndex) {
    SetChildren(parent, isActive, [&](int i) { return i < startIndex; });
}

// ---- texts

std::string ToolManager::ReplaceStarsWithStrings(const std::string& text, const std::vector<std::string>& replacements) {
    if (replacements.empty()) {
        Log::Warning("替换字符串数组为空，直接返回原文本");
        return text;
    }
    std::string replaced;
    size_t next = 0;
    for (const char c : text) {
        // Inserted text is not scanned again, so a star within it stays. So do stars beyond the
        // last replacement: "a*b*" with one "x" gives "axb*".
        if (c == '*' && next < replacements.size()) replaced += replacements[next++];
        else replaced += c;
    }
    return replaced;
}

// A tag is <, something, and >.
std::string ToolManager::RemoveTags(const std::string& text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); i++) {
        const size_t end = text[i] == '<' ? text.find('>', i + 1) : std::string::npos;
        // A bracket that is never closed, or closed at once, is plain text and stays. Otherwise i
        // jumps to the closing bracket and the loop's i++ steps past it.
        if (end == std::string::npos || end == i + 1) plain += text[i];
        else i = end;
    }
    return plain;
}

std::string ToolManager::RemoveNumbers(const std::string& text) {
    std::string plain = text;
    std::erase_if(plain, [](char c) { return c >= '0' && c <= '9'; });
    return plain;
}

template <class T>
static std::vector<T> Numbers(const std::string& text, char separator, bool skipsEmpty) {
    std::vector<T> numbers;
    // The <= lets a separator at the very end yield one last empty piece: "1,2," has three. An
    // empty text is one empty piece, so it gives no numbers or an error, depending on skipsEmpty.
    for (size_t begin = 0; begin <= text.size();) {
        const size_t end = std::min(text.find(separator, begin), text.size());
        T number{};
        const auto [stop, error] = std::from_chars(text.data() + begin, text.data() + end, number);
        if (begin != end || !skipsEmpty) {
            // from_chars accepts neither leading blanks nor a plus sign, and the test of stop
            // refuses leftovers such as "12a".
            if (error != std::errc{} || stop != text.data() + end) throw FormatError(text.substr(begin, end - begin) + " is no number");
            numbers.push_back(number);
        }
        begin = end + 1;
    }
    return numbers;
}

std::vector<int> ToolManager::GetListIntByStr(const std::string& text, char separator) { return Numbers<int>(text, separator, true); }
std::vector<float> ToolManager::GetListFloatByStr(const std::string& text, char separator) {
    return Numbers<float>(text, separator, false);
}
void ToolManager::GetListByStr(std::vector<float>& list, const std::string& text, char separator) {
    // Assigned after parsing has succeeded, so an error leaves the former list as it was.
    list = Numbers<float>(text, separator, false);
}
void ToolManager::GetListByStr(std::vector<int>& list, const std::string& text, char separator) {
    list = Numbers<int>(text, separator, false);
}

std::string ToolManager::GetTimeStrChinese(float seconds) { return EngineExtension::ToTimeStrChinese(seconds); }

std::string ToolManager::GetDateTimeStr(const DateTime& date) {
    char text[80];
    std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d:%02d", date.year, date.month, date.day, date.hour, date.minute, date.second);
    return text;
}

DateTime ToolManager::GetDateTime() { return Time::Local(); }
int64_t ToolManager::GetTimeSub(const DateTime& a, const DateTime& b) { return std::abs(Time::SecondsOf(a) - Time::SecondsOf(b)); }

// ---- places

float ToolManager::DistanceXZ(Vec3 a, Vec3 b) { return (a - b).Flat().Length(); }

float ToolManager::GetAngle(Vec3 start, Vec3 end) {
    // Straight down has y = -1, so the negation gives acos(1) = 0, and straight up gives 180.
    // Rounding may push y slightly beyond 1, where acos yields NaN, hence the clamp.
    return std::acos(std::clamp(-(end - start).Normalised().y, -1.f, 1.f)) / DegreesToRadians;
}

float ToolManager::GetAngle2D(Vec3 start, Vec3 end) {
    const float angle = GetAngle(start, end);
    // GetAngle does not tell left from right, so the side decides: straight right is 90 - 90 = 0,
    // straight left -(90 + 90) = -180, and straight up -(180 + 90) = -270, the same turn as 90.
    return end.x > start.x ? angle - 90 : -(angle + 90);
}

float ToolManager::GetMoveTime(Vec3 start, Vec3 end, float speed) { return Distance(start, end) / speed; }

float ToolManager::GetMoveTime(Vec3 start, float speed, const std::vector<Vec3>& path) {
    float length = 0;
    // exchange hands out the former place and moves start on, so each leg begins where the last
    // one ended.
    for (const Vec3 point : path) length += Distance(std::exchange(start, point), point);
    return length / speed;
}

static float RandomRadius(float outRadius, float inRadius) {
    // An inRadius of 0 means exactly on the outer circle, not anywhere within it. Otherwise the
    // two radii may come in either order.
    return inRadius == 0 ? outRadius : Random().Float(std::min(inRadius, outRadius), std::max(inRadius, outRadius));
}

Vec3 ToolManager::GetRandomPos_RadiusXZ(Vec3 pos, float outRadius, float inRadius) {
    const Vec3 direction = GetRandomPos_XZ(1, 1).Normalised();
    return pos + direction * RandomRadius(outRadius, inRadius);
}

Vec3 ToolManager::GetRandomPos_RadiusXY(Vec3 pos, float outRadius, float inRadius) {
    const Vec3 direction = GetRandomPos_XY(1, 1).Normalised();
    return pos + direction * RandomRadius(outRadius, inRadius);
}

Vec3 ToolManager::GetRandomPos_XZ(float x, float z) {
    const float across = Random().Float(-x, x);
    return {across, 0, Random().Float(-z, z)};
}

Vec3 ToolManager::GetRandomPos_XY(float x, float y) {
    const float across = Random().Float(-x, x);
    return {across, Random().Float(-y, y), 0};
}

float ToolManager::GetNewFloat(float value, int places) {
    // nearbyint rounds halves to even in the default mode: 0.125 to two places goes to 12.5, 12
    // and 0.12. The way back uses powers of 0.1f, so the last bits may differ from a division.
    return float(std::nearbyint(double(value) * std::pow(10., places)) * std::pow(double(0.1f), places));
}

bool ToolManager::InOffsetRange(float a, float b, float offset) { return std::fabs(a - b) <= offset; }

// ---- one axis of a place

using EngineExtension::SetX, EngineExtension::SetY, EngineExtension::SetZ;

void ToolManager::SetLocalScaleX(Node& node, float x) { node.SetLocalScale(SetX(node.LocalScale(), x)); }
void ToolManager::SetLocalScaleY(Node& node, float y) { node.SetLocalScale(SetY(node.LocalScale(), y)); }
void ToolManager::SetLocalScaleZ(Node& node, float z) { node.SetLocalScale(SetZ(node.LocalScale(), z)); }
void ToolManager::SetLocalPositionX(Node& node, float x) { node.SetLocalPosition(SetX(node.LocalPosition(), x)); }
void ToolManager::SetLocalPositionY(Node& node, float y) { node.SetLocalPosition(SetY(node.LocalPosition(), y)); }
void ToolManager::SetLocalPositionZ(Node& node, float z) { node.SetLocalPosition(SetZ(node.LocalPosition(), z)); }
void ToolManager::SetPositionX(Node& node, float x) { SetX(node, x); }
void ToolManager::SetPositionY(Node& node, float y) { SetY(node, y); }
void ToolManager::SetPositionZ(Node& node, float z) { SetZ(node, z); }
