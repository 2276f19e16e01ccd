// What the game's services know it by. Read from "Config/Services"; what stands empty there is switched off.
//
// The environment comes first, for tests and for whoever builds a release: EMBERWALK_SaveAppSecret and so on.
#pragma once

#include "engine/base/Describe.h"

#include <string>

struct ServiceSettings {
    std::string AdvertAppID, AdvertAppKey;
    bool AdvertLog = false;                              // what the advert service does, for developing
    std::string RewardedVideoID;                         // the place for adverts
    std::string PrivacyPage;                             // https
    std::string ConfigEndpoint;                          // gift codes: https, without a path
    std::string SaveEndpoint, SaveLoginEndpoint;         // the copy of the save: https; the second one with its path
    std::string SaveAppID, SaveAppSecret;

    static const ServiceSettings& Get();
    bool HasSaveService() const {
        return !SaveEndpoint.empty() && !SaveLoginEndpoint.empty() && !SaveAppID.empty() && !SaveAppSecret.empty();
    }
};
DESCRIBE(ServiceSettings, (), (AdvertAppID, AdvertAppKey, AdvertLog, RewardedVideoID, PrivacyPage, ConfigEndpoint,
    SaveEndpoint, SaveLoginEndpoint, SaveAppID, SaveAppSecret))
