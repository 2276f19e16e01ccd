// What the game's services know it by. Read from "Config/Services"; what stands empty there is switched off.
#pragma once

#include "engine/base/Describe.h"

#include <string>

struct ServiceSettings {
    std::string AdvertAppID, AdvertAppKey;
    bool AdvertLog = false;                              // what the advert service does, for developing
    std::string RewardedVideoID, InterstitialID, BannerID;                   // places for adverts
    std::string PrivacyPage;                             // https
};
DESCRIBE(ServiceSettings, (), (AdvertAppID, AdvertAppKey, AdvertLog, RewardedVideoID, InterstitialID, BannerID, PrivacyPage))
