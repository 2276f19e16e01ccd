// Six stones, one for the king of each area. A fallen king's stone burns and is bound with two chains.
#pragma once

#include "engine/object/Component.h"

#include <array>

class AnimHelper;

class SuppressAltar : public Component {
    COMPONENT(SuppressAltar, Component)
public:
    void RefreshState(const std::vector<int>& defeatedAreaIndices);          // at once
    Node& GetFocusTarget(int areaIndex);                 // where the camera looks
    void ActivateArea(int areaIndex);                    // to be seen

    void OnCreate() override;

private:
    static constexpr int BossStoneCount = 6, ChainsPerStone = 2;
    struct Stone { Ref<Node> node, effects, chains; std::array<Ref<AnimHelper>, ChainsPerStone> animations; };
    void Bind();
    Stone& StoneOf(int areaIndex);
    static void Show(Stone& stone, bool isBound);
    static void PlayChain(AnimHelper& chain, bool isAtEnd);
    std::vector<Stone> stones;
};
