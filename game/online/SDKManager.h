// Adverts, analytics and the cloud copy, behind one door.
//
//     SDKManager::Inst()->ShowRewardAD("Rebirth", Bind<&DeathPanel::OnAdvert>(this));
// Who shows a button for it uses ADButton.
#pragma once

#include "engine/object/Component.h"
#include "game/online/Adverts.h"
#include "game/online/CloudSave.h"

#include <map>

enum class CloudSaveIdentityMode : int { Device, ExternalAccount };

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

    // Who the player is for the copy of his save: this device, or an account that is named from outside.
    static inline CloudSaveIdentityMode cloudSaveIdentityMode = CloudSaveIdentityMode::Device;
    void SetCloudSaveUserId(const std::string& stableUserId, Callback<CloudSaveResult> completed);

    void OnCreate() override;

private:
    static inline Ref<SDKManager> inst;
    void OnStarted(bool canShow);
    void OnNotice(Adverts::Notice notice, int number);
    Routine Finish(bool isWatched);
    void InitCloudSave();
    void BindCloudSaveIdentity(const std::string& stableUserId, Callback<CloudSaveResult> completed);

    bool isInitialized = false, isReady = false, isFailed = false;
    bool isShowing = false;
    int showing = 0;                                     // the advert that is waited for; 0 = none
    std::string place;                                   // it is shown for
    Callback<bool> answer;
    std::string cloudSaveUserId;                         // empty: none was accepted yet
    bool cloudSaveInitialized = false;
};
