// When the pedlar's tray stands in the village: a minute after the scene has begun, and five after each purse, once the player
// has the feature.
#pragma once

#include "game/core/EvtDispatcher.h"

class ADBox;

class ADBoxVisits : public Component {
    COMPONENT(ADBoxVisits, Component)
public:
    static constexpr float FirstDelay = 60, RespawnDelay = 300;
    static ADBoxVisits* Inst() { return inst.Get(); }    // none outside the main scene

    void Begin();
    bool CanClaimADBox(const ADBox& target) const;
    void CompleteADBoxClaim(const ADBox& target);        // it leaves, and comes again

    void OnCreate() override;

private:
    Routine WaitForADBox(float delay);
    void OnADBoxFeatureStateChanged(const EvtArgs& args);
    void TryShowADBox();

    static inline Ref<ADBoxVisits> inst;
    Ref<ADBox> adBox;
    RoutineHandle wait;
    bool adBoxDelayFinished = false, adBoxAvailable = false;
};
