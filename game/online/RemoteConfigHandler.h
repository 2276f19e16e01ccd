// Asks the publisher for his gift codes: once at the start, and again when the player types one and there are none yet.
#pragma once

#include "engine/object/Component.h"
#include "engine/time/Routine.h"
#include "game/online/RedeemCodeConfig.h"

#include <optional>

class RemoteConfigHandler : public Component {
    COMPONENT(RemoteConfigHandler, Component)
public:
    static RemoteConfigHandler* Inst() { return inst.Get(); }                // none before the game has started it
    static void Init();

    const RedeemCodeConfig* RedeemConfig() const { return config ? &*config : nullptr; }     // none while it couldn't be had
    bool IsRedeemConfigLoading() const { return isLoading; }
    // Hears whether there are codes now; at once when that is known, or while another request runs.
    void LoadRedeemConfig(Callback<bool> completed);

private:
    Routine Load(Callback<bool> completed);
    // The document of that name; none when it couldn't be had.
    static Routine RequestConfig(std::string key, std::optional<std::string>& document);

    static inline Ref<RemoteConfigHandler> inst;
    std::optional<RedeemCodeConfig> config;
    bool isLoading = false;
};
