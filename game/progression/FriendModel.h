// The followers and their seats.
#pragma once

#include "engine/object/Ref.h"

struct FriendInfo;

class FriendModel : public Object {
public:
    void Init(FriendInfo& info);
    void LaterInit();

private:
    FriendInfo* info = nullptr;
};
