// Adverts, analytics and the cloud copy, behind one door.
//
//     SDKManager::Inst()->ShowRewardAD("Rebirth", Bind<&DeathPanel::OnAdvert>(this));
// Who shows a button for it uses ADButton.
#pragma once

#include "engine/device/Adverts.h"
#include "engine/object/Component.h"

#include <map>

class SDKManager : public Component {
    COMPONENT(SDKManager, Component)
public:
    static SDKManager* Inst() { return inst.Get(); }     // none before the game has started it
    void Init();

    virtual bool IsReadey() const { return isReady; }    // adverts can be asked for
    virtual bool IsFailed() const { return isFailed; }   // they never will be in this run

    // Game time stands still meanwhile. `completed` hears once whether it was watched to its end; it pays and saves.
    // While another one shows, or none is ready, it hears false at once.
    virtual void ShowRewardAD(const std::string& place, Callback<bool> completed);
    virtual bool IsRewardADReady() const;
    virtual bool IsRewardADShowing() const { return isShowing; }             // or its answer is still on its way

    // What is worth measuring. How far the player has come is added to each; no service listens yet.
    using EventParameters = std::map<std::string, std::string>;
    static void SendEvent(const std::string& name, EventParameters parameters);
    static Listeners<const std::string&, const EventParameters&>& EventSent();

    static std::string Version();                        // of the game

    void OnCreate() override;

private:
    static inline Ref<SDKManager> inst;
    void OnStarted(bool canShow);
    void OnNotice(Adverts::Notice notice, int number);
    Routine Finish(bool isWatched);

    bool isInitialized = false, isReady = false, isFailed = false;
    bool isShowing = false;
    int showing = 0;                                     // the advert that is waited for; 0 = none
    std::string place;                                   // it is shown for
    Callback<bool> answer;
};
