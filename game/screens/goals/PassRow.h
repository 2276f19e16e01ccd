// One step of a pass. The gift for an advert is offered once the free one is taken.
#pragma once

#include "game/goals/RewardTrack.h"

class PassRow : public Component {
    COMPONENT(PassRow, Component)
public:
    void Init(RewardTrack& rewards, const RewardTrack::Step& data, const char* place);
    void Refresh();
    void OnMade() override;

private:
    void NormalGetBtnCB();
    void ADGetBtnCB();

    Ref<RewardTrack> track;
    int level = 0;
    std::string advertPlace;
};
