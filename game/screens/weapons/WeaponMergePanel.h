// What merging has made: the old weapons circle the fire and fall in, the new ones come out. A tap closes it at any time.
#pragma once

#include "engine/time/Tween.h"
#include "game/growth/WeaponMergeResult.h"
#include "game/ui/BasePanel.h"

class WeaponMergePanel : public PopUpPanel {
    COMPONENT(WeaponMergePanel, PopUpPanel)
public:
    void ShowResults(std::vector<WeaponMergeResult> mergeResults);
    void Init() override;
    void Close() override;

private:
    std::vector<Node*> CreateMaterialIcons();
    void PlayMergeAnimation(const std::vector<Node*>& icons);
    void ShowReward();

    std::vector<WeaponMergeResult> results;
    Sequence showSequence;
};
