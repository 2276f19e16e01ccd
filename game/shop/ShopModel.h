// The shop.
#pragma once

#include "engine/object/Ref.h"
#include "game/core/GameTypes.h"

class WorldModel;
struct ShopInfo;

class ShopModel : public Object {
public:
    void Init(ShopInfo& info, WorldModel& world);
    void LaterInit();

    void ResetAdvertisementQuota(ShopBoxType boxType, int boxId);            // saves

private:
    ShopInfo* info = nullptr;
    WorldModel* world = nullptr;
};
