// Short notices that rise and fade. The panel closes by itself when the last one has gone, and is used again for the next.
//
//     UIRoot::Add<TipPanel>().ShowNormalTip("钱袋已满");
#pragma once

#include "engine/time/Tween.h"
#include "game/ui/BasePanel.h"

class TipPanel : public BasePanel {
    COMPONENT(TipPanel, BasePanel)
public:
    void ShowNormalTip(const std::string& content);
    void ShowPowerChange(float oldPower, float newPower);                    // one note, which counts on while it stands
    void Close() override;
    void OnCreate() override;

private:
    static constexpr float TipDuration = 2;              // seconds
    static constexpr float TipBaseY = 200, PowerBaseY = 115;                 // units above the middle, above the lower edge
    static constexpr float TipRiseDistance = 100;
    struct Kind { Ref<Node> source; std::vector<Ref<Node>> tips; };          // what was ever copied from it
    Node& CreateTip(Kind& kind);
    void PlayTip(Node& tip, float baseY);
    void EndTip(Ref<Node> tip);
    Routine CloseAfterDelay();

    Ref<Node> TipList;
    Kind NormalTip, PowerUpTip, PowerDownTip;
    Ref<Node> PowerTip;                                  // the last one
    float PowerBefore = 0;                               // when it came
    std::vector<std::pair<Ref<Node>, Sequence>> ActiveTips;
    RoutineHandle CloseRoutine;
};
