/*
 * Shows which areas have lost their king by lighting and chaining their stones. Each public call
 * reaches its stone through StoneOf, which looks up the scene nodes first, so a call may come
 * before OnCreate. RefreshState sets all stones at once with the chains already closed, while
 * ActivateArea plays the closing for one stone.
 */
#include "game/world/village/SuppressAltar.h"

#include "engine/object/Node.h"
#include "game/ui/AnimHelper.h"

#include <cstdio>

COMPONENT_TYPE(SuppressAltar)

static Node& Need(const Node& parent, std::string_view child, const std::string& error) {
    if (Node* const found = parent.Find(child)) return *found;
    throw InvalidOperation(error);
}

void SuppressAltar::Bind() {
    // Filled means complete, so later calls cost nothing.
    if (!stones.empty()) return;
    Node& mesh = Need(GetNode(), "Mesh", "镇压祭坛缺少 Mesh 根节点。");
    // Gathered aside and moved over at the end: if a node is missing and this throws, stones stays
    // empty and the next call searches again.
    std::vector<Stone> found;
    for (int i = 1; i <= BossStoneCount; i++) {
        // Nodes count from 1 and areas from 0, so area 0 owns Boss_Stone_01 and area 5 owns
        // Boss_Stone_06.
        const std::string name = fmt::format("Boss_Stone_0{0}", i);
        Node& node = Need(mesh, name, fmt::format("镇压祭坛缺少石像节点 {0}。", name));
        Node& effects = Need(node, "Effects", fmt::format("镇压祭坛石像 {0} 缺少 Effects 节点。", name));
        Node& chains = Need(node, "Chains", fmt::format("镇压祭坛石像 {0} 缺少 Chains 节点。", name));
        if (chains.ChildCount() != ChainsPerStone)
            throw InvalidOperation(fmt::format("镇压祭坛石像 {0} 的 Chains 节点应包含两条锁链，实际为 {1} 条。", name, chains.ChildCount()));
        Stone& made = found.emplace_back(Stone{node, effects, chains, {}});
        for (int c = 0; c < ChainsPerStone; c++) {
            made.animations[size_t(c)] = chains.Child(c).GetInChildren<AnimHelper>();
            if (!made.animations[size_t(c)]) throw InvalidOperation(fmt::format("镇压祭坛石像 {0} 的第 {1} 条锁链缺少 AnimHelper。", name, c + 1));
        }
    }
    stones = std::move(found);
}

void SuppressAltar::OnCreate() {
    Bind();
    for (const Stone& stone : stones) stone.chains->SetActive(false);
}

SuppressAltar::Stone& SuppressAltar::StoneOf(int areaIndex) {
    Bind();
    if (areaIndex < 0 || areaIndex >= BossStoneCount) throw ArgumentOutOfRange("areaIndex", "区域索引没有对应的祭坛石像。");
    return stones[size_t(areaIndex)];
}

Node& SuppressAltar::GetFocusTarget(int areaIndex) { return *StoneOf(areaIndex).node; }

void SuppressAltar::Show(Stone& stone, bool isBound) {
    stone.effects->SetActive(isBound);
    stone.chains->SetActive(isBound);
}

void SuppressAltar::PlayChain(AnimHelper& chain, bool isAtEnd) {
    const ClipRef clip = chain.GetClip("SK_Chains_Short_Anim_Start");
    if (!clip) throw InvalidOperation("锁链缺少动画 SK_Chains_Short_Anim_Start。");
    ClipState* const state = chain.Play(clip);
    if (!state) throw InvalidOperation("锁链动画 SK_Chains_Short_Anim_Start 播放失败。");
    if (!isAtEnd) return;
    // Jumps to the last moment of the clip and evaluates with a step of zero, so the chain takes
    // its closed pose without being seen to move.
    state->SetTime(clip->length);
    chain.Stop();
    chain.Anim().Evaluate(0);
}

void SuppressAltar::RefreshState(const std::vector<int>& defeatedAreaIndices) {
    for (int i = 0; i < BossStoneCount; i++) {
        Stone& stone = StoneOf(i);
        // With {0, 2} the first and third stones are bound and the other four are released. An
        // index outside the range matches no stone here, whereas ActivateArea throws on it.
        const bool isDefeated = std::ranges::find(defeatedAreaIndices, i) != defeatedAreaIndices.end();
        Show(stone, isDefeated);
        if (isDefeated) for (const Ref<AnimHelper>& chain : stone.animations) PlayChain(*chain, true);
    }
}

void SuppressAltar::ActivateArea(int areaIndex) {
    Stone& stone = StoneOf(areaIndex);
    Show(stone, true);
    for (const Ref<AnimHelper>& chain : stone.animations) PlayChain(*chain, false);
}
