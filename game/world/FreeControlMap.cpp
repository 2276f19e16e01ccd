// The map of the main scene: seven pieces, and what in them belongs together.
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "game/core/Const.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/enemies/AIMap.h"
#include "game/enemies/EnemySpawnArea.h"
#include "game/world/FreeControl.h"
#include "game/world/scenery/BaseHouse.h"
#include "game/world/scenery/MapTargetMarker.h"
#include "game/world/scenery/OcclusionObstacle.h"

// Always returns false, so that a check can log its reason and give up in one statement.
static bool Fail(const std::string& reason) {
    Log::Error(reason + "，停止进入玩法。");
    return false;
}

// Builds the pieces under an inactive root and switches the root on only after houses, obstacles
// and chains are bound. If a binding fails, the pieces made so far are destroyed and the root
// stays off.
bool FreeControl::InitializeMainMap() {
    const Ref<AssetPackageManager> assets = AssetPackageManager::Inst;
    if (!assets || !assets->IsMainMapReady() || !mainMapRoot || mainMapRoot->IsActiveSelf())
        return Fail("主地图初始化配置无效：需要已准备的资源和未激活的 Map");
    constexpr int pieces = 7;
    std::vector<Node*> made;
    for (int i = 0; i < pieces; i++) made.push_back(&Instantiate(*assets->GetMainMapTemplate(i), mainMapRoot.Get()));
    // The last piece, index 6, is the scenery in which the chains are looked up.
    if (TryBindMainMapTargets() && TryBindAreaSixBossChains(*made.back())) {
        mainMapRoot->SetActive(true);
        return true;
    }
    for (Node* piece : made) Destroy(*piece);
    return false;
}

// ---- houses, and what hides the hero: each finds the marker of its kind and key

namespace {
using TargetKey = std::pair<MapTargetType, std::string>;
struct MarkedTarget { TargetKey key; Node* node; bool isUsed = false; };

bool IsBlank(const std::string& key) { return key.find_first_not_of(" \t") == std::string::npos; }
std::string Name(const TargetKey& key) { return fmt::format("{0} / {1}", EnumName(key.first), key.second); }

struct MapTargets {
    std::vector<MarkedTarget> targets;

    bool Collect(Node& root) {
        for (const MapTargetMarker* marker : root.GetAllInChildren<MapTargetMarker>()) {
            const TargetKey key{marker->type, marker->Key};
            if (EnumName(marker->type).empty() || IsBlank(marker->Key)) return Fail("地图目标标记的类型无效或绑定 Key 为空");
            // Find sees only what was collected so far, so the second of two equal markers fails
            // here.
            if (Find(key)) return Fail("地图目标标记重复：" + Name(key));
            targets.push_back({key, &marker->GetNode()});
        }
        return true;
    }

    // The result points into the vector and holds only until targets grows; Resolve therefore has
    // to run after Collect is done.
    MarkedTarget* Find(const TargetKey& key) {
        const auto found = std::ranges::find(targets, key, &MarkedTarget::key);
        return found == targets.end() ? nullptr : &*found;
    }

    // A target can be taken once: exchange marks it as used and hands back the old state, so a
    // second component with the same type and key fails.
    bool Resolve(MapTargetType type, const std::string& binding, Node*& target) {
        const TargetKey key{type, binding};
        if (IsBlank(binding)) return Fail("地图控制组件的绑定 Key 为空");
        MarkedTarget* const found = Find(key);
        if (!found) return Fail("地图控制组件缺少目标标记：" + Name(key));
        if (std::exchange(found->isUsed, true)) return Fail("地图控制组件绑定重复：" + Name(key));
        target = found->node;
        return true;
    }
};
}

bool FreeControl::TryBindMainMapTargets() {
    MapTargets map;
    if (!map.Collect(*mainMapRoot)) return false;
    std::vector<std::pair<Ref<Node>*, Node*>> bound;     // nothing is set before everything fits
    const auto resolve = [&](MapTargetType type, const auto& components) {
        return std::ranges::all_of(components, [&](auto* each) {
            // emplace_back returns the new pair and Resolve fills its second half in place. That
            // reference is good only until the next emplace_back, so it must not be kept.
            return map.Resolve(type, each->BindingKey, bound.emplace_back(&each->Target, nullptr).second);
        });
    };
    if (!resolve(MapTargetType::House, mainMapRoot->GetAllInChildren<BaseHouse>())) return false;
    if (!resolve(MapTargetType::Obstacle, mainMapRoot->GetAllInChildren<OcclusionObstacle>())) return false;
    // The check in the other direction: a marker that no component asked for is an error too, so
    // markers and components match one to one.
    for (const MarkedTarget& each : map.targets) if (!each.isUsed) return Fail("地图目标缺少控制组件：" + Name(each.key));
    for (const auto& [reference, target] : bound) *reference = target;
    return true;
}

// ---- the chains of the last king

bool FreeControl::TryBindAreaSixBossChains(const Node& areaScenery) {
    // Counted from zero, so at least six active areas are needed; with five, 5 <= 5 ends the
    // binding.
    constexpr size_t LastArea = 5;
    const std::vector<AIMap*> maps = ActiveAIMaps();
    if (maps.size() <= LastArea) return Fail("区域 6 Boss 锁链绑定失败：缺少索引 5 的玩法区域");

    const Node& map = maps[LastArea]->GetNode();
    EnemySpawnArea* circle = nullptr;
    for (EnemySpawnArea* each : maps[LastArea]->GetNode().GetAllInChildren<EnemySpawnArea>()) {
        if (each->ConfiguredEnemyID() != Const::ChainedBossID) continue;
        // A circle without the OnlyOne setting fails at once, and a second match fails because
        // circle is already set.
        if (!each->IsOnlyOne() || circle)
            return Fail(fmt::format("区域 6 Boss 锁链绑定失败：{0} 的怪物 {1} 必须对应唯一 OnlyOne 生成圈，发现无效或重复配置 {2}",
                map.name, Const::ChainedBossID, each->GetNode().name));
        circle = each;
    }
    if (!circle) return Fail(fmt::format("区域 6 Boss 锁链绑定失败：{0} 缺少怪物 {1} 的 OnlyOne 生成圈", map.name, Const::ChainedBossID));

    std::array<Node*, 3> chains;
    // For k = 0 the path is HellPortal (2), Column, Column_01 (1), SM_PROP_chain_dungeon_06 (1).
    // Each name is looked up only among the direct children of the node before, and a name found
    // twice is refused, since either could be meant.
    for (size_t k = 0; k < chains.size(); k++) {
        const std::array names{std::string("HellPortal (2)"), std::string("Column"), fmt::format("Column_01 ({0})", k + 1),
            fmt::format("SM_PROP_chain_dungeon_06 ({0})", k + 1)};
        const Node* place = &areaScenery;
        for (const std::string& name : names) {
            std::vector<Node*> found;
            for (int i = 0; i < place->ChildCount(); i++) if (place->Child(i).name == name) found.push_back(&place->Child(i));
            const std::string where = fmt::format("{0}/{1}/{2}/{3}/{4}", areaScenery.name, names[0], names[1], names[2], names[3]);
            if (found.size() > 1) return Fail(fmt::format("区域 6 Boss 锁链绑定失败：{0} 的节点 {1} 重复", where, name));
            if (found.empty()) return Fail(fmt::format("区域 6 Boss 锁链绑定失败：{0} 缺少节点 {1}", where, name));
            // Overwritten at each step down, so after the fourth name it holds the chain itself.
            chains[k] = found.front();
            place = chains[k];
        }
    }
    // Reached only with all three chains found, so the circle never gets a partial set.
    circle->BindBossChains(chains);
    return true;
}
