// The way up: the chosen storey, what it pays, and the next box.
//
//     UIRoot::Add<TowerEnterPanel>().InitFromBuilding(whenClosed);
// What was won in the tower is paid when this opens.
#pragma once

#include "game/core/EvtDispatcher.h"
#include "game/ui/BasePanel.h"

class TowerFloorPreview;

class TowerEnterPanel : public BasePanel {
    COMPONENT(TowerEnterPanel, BasePanel)
public:
    static constexpr Vec3 TowerReturnPosition{14.5f, 0, 1.2f};               // in front of its building

    void InitFromBuilding(Callback<> whenClosed);

    void OnCreate() override;
    void Init() override;
    void CloseBtnCB() override;
    void Close() override;

private:
    TowerFloorPreview& Preview() const;
    bool IsIdle() const;                                 // nothing is on its way

    void RefreshTicket();
    void RefreshProgress();
    void RefreshTowerBoxPreview();
    void RefreshCurrentNodeUI();
    void RefreshInteractionState();
    void OnCurrencyChange(const EvtArgs& args);

    void UpBtnCB() { TryMovePreview(1); }
    void DownBtnCB() { TryMovePreview(-1); }
    void TryMovePreview(int direction);
    void EnterBtnCB();
    void FastSweepBtnCB();
    void BoxRewardBtnCB();
    void AddTicketBtnCB();
    void OpenBattlePass();
    Vec3 GetBattleReturnPosition() const;
    void EnterTowerScene();
    Routine FocusNextNodeAfterReward(std::vector<struct ItemDisplayInfo> rewards);

    std::string boxClaimText, enterText;                 // as drawn
    bool hasBoxPreview = false, isEntering = false, openedFromBuilding = false;
    Callback<> onClose;
};
