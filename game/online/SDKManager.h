// Adverts, analytics and the cloud copy, behind one door.
#pragma once

#include "engine/object/Component.h"

#include <map>

class SDKManager : public Component {
    COMPONENT(SDKManager, Component)
public:
    static SDKManager* Inst();                           // none before the game has started it
    void Init();

    virtual bool IsReadey() const;                       // adverts can be asked for
    virtual bool IsFailed() const;                       // they never will be in this run
    virtual bool IsRewardADReady() const;
    virtual bool IsRewardADShowing() const;

    // Ready to be sent; no service listens yet.
    static void SendEvent(const std::string& name, std::map<std::string, std::string> parameters);
};
