// The way home, for a minute: two portals, one in the village and one where the hero has opened it. Whoever stands in one for a
// second comes out of the other. The first time is free, later ones cost an advert.
//
// Screens ask FreeControl: FreeControl::Inst()->TryUseBackHome(...).
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Component.h"

class BackHomeBuilding;
class MainPlayer;

class BackHomePortal : public Component {
    COMPONENT(BackHomePortal, Component, backHomeBuilding, outsideBackHomeBuilding)
public:
    static BackHomePortal* Inst() { return inst.Get(); } // none outside the main scene
    void Init(MainPlayer& player);

    bool IsTooCloseToBackHome() const;
    bool IsBackHomeADPending() const { return backHomeADPending; }
    // False: refused, and `completed` hears nothing. Otherwise it hears whether the portal is open.
    bool TryUseBackHome(bool useAD, Callback<bool> completed);

    void OnFrameEnd() override;
    void OnDisable() override;

private:
    void ActivateBackHome(Vec3 position);
    void OnAbilityChanged(const std::string& key);
    void Open(Vec3 arrival, bool replayOpening);
    void ClearBackHome();
    void PlaceOutside(Vec3 arrival);
    Vec3 ResolveBackHomeInteractionPosition(Vec3 initialPosition) const;
    void TransferBackHome(BackHomeBuilding& destination, Vec3 place);

    static inline Ref<BackHomePortal> inst;
    Ref<BackHomeBuilding> backHomeBuilding, outsideBackHomeBuilding;         // beside the shrine; where he opened it
    Ref<MainPlayer> player;
    Vec3 arrivalPosition;                                // where he stood then
    bool backHomeActive = false, backHomeADPending = false;
    int backHomeSessionVersion = 0;                      // rises with every end: late answers of adverts count no more
};
