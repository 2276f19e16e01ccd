// The companions' hut: their beds, and below them everyone who might sleep there.
#pragma once

#include "game/ui/BasePanel.h"

class FriendItemModel;

class FriendPanel : public BasePanel {
    COMPONENT(FriendPanel, BasePanel)
public:
    void Init() override;
    void ShowSelect(FriendItemModel& model);             // all beds are taken: the player says whose it gets
    void Select(int seatIndex);
    void ShowCompanions(bool isShown);                   // there is one stage, and a popup over the hut may need it
    void CloseBtnCB() override;
    void Close() override;

private:
    void SetSelecting(bool isSelecting);
    Ref<FriendItemModel> CurrentSelectItemModel;
};
