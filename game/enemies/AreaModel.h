// One area of the map, as far as it is saved: which of its foes are away, and for how long.
#pragma once

#include "engine/object/Ref.h"

struct AreaInfo;

class AreaModel : public Object {
public:
    void Init(AreaInfo& info, int index);

    int Index() const { return index; }

private:
    AreaInfo* info = nullptr;
    int index = 0;
};
