#include "game/enemies/AreaModel.h"

void AreaModel::Init(AreaInfo& saved, int areaIndex) {
    info = &saved;
    index = areaIndex;
}
