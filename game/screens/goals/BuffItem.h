// One blessing: how strong it is, how far its next level is, and the advert that wakes it or the time that it still lasts.
#pragma once

#include "engine/object/Component.h"

class BuffModel;

class BuffItem : public Component {
    COMPONENT(BuffItem, Component)
public:
    void Init(BuffModel& blessings, int itemIndex);
    void SetFreeAvailable(bool isFree);                  // instead of an advert
    void OnMade() override;

private:
    void Refresh();
    void ADButtonBtnCB();
    void FreeBtnCB();

    Ref<BuffModel> owner;
    int index = 0;
    bool freeAvailable = false;
};
