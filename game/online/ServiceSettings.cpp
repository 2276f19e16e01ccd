/*
 * Builds the settings once, at the first Get: the asset is read, then environment variables
 * replace its text fields. Later changes to either are not seen.
 */
#include "game/online/ServiceSettings.h"

#include "engine/resources/DataAsset.h"

#include <cstdlib>

const ServiceSettings& ServiceSettings::Get() {
    static const ServiceSettings settings = [] {
        ServiceSettings read = *LoadDataAsset<ServiceSettings>("Config/Services");
        ForEachField(read, []<class T>(std::string_view name, T& value) {
            const char* const given = std::getenv(("EMBERWALK_" + std::string(name)).c_str());
            // AdvertLog is a bool and keeps the asset's value. A variable that is set but empty
            // still replaces the text.
            if constexpr (std::is_same_v<T, std::string>) if (given) value = given;
        });
        return read;
    }();
    return settings;
}
