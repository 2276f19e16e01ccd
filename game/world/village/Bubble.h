// A sign over a thing in the world that grows out of it and goes back.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Node.h"
#include "game/core/Const.h"

namespace Bubble {
void Open(Node& sign, Vec3 scale, Callback<> opened = {}, float seconds = Const::UI_3DShowTime);
void Close(Node& sign, bool immediately = false, float seconds = Const::UI_3DShowTime);
}
