// The tasks of a day: each pays points into the lamp, and along its wick lie the chests that they open.
#pragma once

#include "game/ui/BasePanel.h"

class Button;
class DayTaskModel;
struct DayTaskRewardData;

class DayTaskPanel : public PopUpPanel {
    COMPONENT(DayTaskPanel, PopUpPanel)
public:
    void Init() override;
    void RefreshUI();                                    // also when midnight passes

private:
    enum class ChestState { Unknown, Locked, Claimable, Claimed };
    struct Chest {
        const DayTaskRewardData* data;
        Ref<Button> button;
        ChestState state = ChestState::Unknown;
    };

    void RefreshTasks();
    void RefreshChest(Chest& chest);
    void ShowPreview(const Chest& chest);

    std::vector<Chest> chests;
};
