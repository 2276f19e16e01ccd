// The eight points. When all of them are full, the inner fire may rise to its next stage.
#pragma once

#include "engine/object/Node.h"

class BaseBuyButton;
class EvolveModel;
struct AdvancedReward;

class AdvancedUpgradeRoot : public Component {
    COMPONENT(AdvancedUpgradeRoot, Component)
public:
    void Init(EvolveModel& evolveModel);
    void RefreshUI();

    // What a stage gives, in a list whose first entry is copied: "攻击加成+5%".
    static void ShowRewards(Node& firstEntry, const std::vector<AdvancedReward>& rewards);

private:
    float GetOverallProgress() const;                    // how far the fire has come along its wick
    void RefreshProgress();
    void RefreshAdvancedButton();
    void RefreshStars();
    void AdvancedBtnCB();

    Ref<EvolveModel> EvolveSystem;
    Ref<BaseBuyButton> AdvancedBuyButton;
};
