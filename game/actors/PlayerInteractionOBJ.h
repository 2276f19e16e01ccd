// What the hero takes or starts by touching it: coins, boxes, people with tasks.
#pragma once

#include "engine/physics/Physics.h"

class MainPlayer;

enum class PlayerInteractionType : int { CurrencyPickup = 0, SceneBox = 1, TaskNPC = 3, TutorialWeapon = 4 };

class PlayerInteractionOBJ : public Component {
    COMPONENT(PlayerInteractionOBJ, Component)
public:
    virtual PlayerInteractionType InteractionType() const = 0;
    // The hero is there. False: it stays for later, as coins do when his bag is full (see MainPlayer::TryCollectCurrency).
    virtual bool OnTouched(MainPlayer& player) = 0;
    Ref<Collider> InteractionCollider;                   // the one on its own node; switched off it can't be touched

    void OnCreate() override { InteractionCollider = GetNode().Get<Collider>(); }
};
