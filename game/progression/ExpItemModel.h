// The player's level.
#pragma once

#include "engine/object/Ref.h"

struct ExpItemInfo;

class ExpItemModel : public Object {
public:
    void Init(int id, ExpItemInfo& info);

    int Rank() const;                                    // from 0; the level shown is one more

private:
    int id = 0;
    ExpItemInfo* info = nullptr;
};
