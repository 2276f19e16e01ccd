// A companion in a list or on its bed: frame of its grade, level, and the way to the next one. A tap tells more.
#pragma once

#include "engine/object/Node.h"

class FriendItemModel;

class BaseFriendItem : public Component {
    COMPONENT(BaseFriendItem, Component)
public:
    void Init(FriendItemModel& model);                   // any number of times
    void OnMade() override;

private:
    void RefreshUI();
    void BtnCB();
    Ref<FriendItemModel> Model;
};
