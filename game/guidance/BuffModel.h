// The blessings.
#pragma once

#include "engine/object/Ref.h"

struct BuffInfo;

class BuffModel : public Object {
public:
    explicit BuffModel(BuffInfo& info);
    void LaterInit();

private:
    // Held by reference, so the record must outlive the model.
    BuffInfo& info;
};
