// A few amounts with their icons: what the hero carries, what a foe will drop. It shows what it was last given.
#pragma once

#include "engine/object/Component.h"
#include "game/core/GameTypes.h"

#include <span>

class Image;
class Label;
struct EnemyCurrencyReward;

class CurrencyTip : public Component {
    COMPONENT(CurrencyTip, Component)
public:
    void RefreshData(std::span<const int> values);       // by CurrencyType; only those above 0
    void RefreshData(const std::vector<EnemyCurrencyReward>& rewards);

    void OnCreate() override;

private:
    struct Line { Ref<Label> amount; Ref<Image> icon; };
    void AddLine(Node& node);
    void SetLine(size_t index, CurrencyType type, int amount);
    void HideFrom(size_t count);

    Ref<Node> group;
    std::vector<Line> lines;                             // the template first
};
