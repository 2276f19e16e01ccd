// One end of the portal home. BackHomePortal places and opens it, and asks it whether the hero has stood in it for long enough.
#pragma once

#include "game/world/village/Base3DUI.h"

class AnimHelper;
class Label;
class MainPlayer;
class SphereCollider;

class BackHomeBuilding : public Base3DUI {
    COMPONENT(BackHomeBuilding, Base3DUI)
public:
    Vec3 ArrivalPosition() const { return point->Position(); }               // who comes through it stands here
    Vec3 InteractionPosition() const;                                        // who wants to go through it goes here
    void AlignArrivalPoint(Vec3 place) { MoveBy(place - ArrivalPosition()); }
    void AlignInteractionPosition(Vec3 place) { MoveBy(place - InteractionPosition()); }

    void Activate(bool replayOpening);
    void RefreshRemainingTime(float remainingTime);
    bool TickInteraction(MainPlayer& player, const Collider& body, double now);              // real seconds. True: he goes through it
    void ResetInteraction();
    void ExpectArrival() { isArriving = true; }                              // he has to leave it before it counts again
    void ClosePortal();
    void HideImmediately();

    void OnMade() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnTriggerEnter(Collider&) override {}
    void OnTriggerExit(Collider&) override {}

private:
    void MoveBy(Vec3 offset) { GetNode().SetPosition(Pos() + offset); }
    void EndActivity();

    Ref<Node> point, countdownRoot;
    Ref<SphereCollider> range;
    Ref<Image> progress;
    Ref<Label> countdownText;
    Ref<AnimHelper> animation;
    int displayedSeconds = -1;
    Ref<MainPlayer> insidePlayer;
    double enteredAt = 0;
    bool isOpen = false, isArriving = false;
};
