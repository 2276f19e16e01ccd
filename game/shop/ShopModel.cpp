#include "game/shop/ShopModel.h"

void ShopModel::Init(ShopInfo& saved, WorldModel& owner) {
    info = &saved;
    world = &owner;
}

void ShopModel::LaterInit() {}
void ShopModel::ResetAdvertisementQuota(ShopBoxType, int) {}
