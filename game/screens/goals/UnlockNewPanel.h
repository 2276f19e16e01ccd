// A feature opens: its chains fall, and its picture flies to its place in the HUD.
#pragma once

#include "game/core/GameTypes.h"
#include "game/ui/BasePanel.h"

class FeatureEntry;

class UnlockNewPanel : public BasePanel {
    COMPONENT(UnlockNewPanel, BasePanel)
public:
    using BasePanel::Init;
    void Init(FeatureEntry& featureEntry);
    void Close() override;
    void OnQuit() override { isCompleted = true; }       // cut short: it will be shown again
    void OnDestroy() override { Complete(); }

private:
    Routine IStart();
    void Complete();                                     // once: whoever waits for the feature goes on

    Ref<FeatureEntry> entry;
    FeatureId feature{};
    bool isCompleted = true;                             // nothing is shown yet
};
