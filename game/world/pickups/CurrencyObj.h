// A piece of currency that a fallen foe leaves: it bounces, lies there for half a minute, and flies to the hero who touches it.
#pragma once

#include "game/actors/PlayerInteractionOBJ.h"
#include "game/core/GameTypes.h"

class Renderer;

class CurrencyObj : public PlayerInteractionOBJ {
    COMPONENT(CurrencyObj, PlayerInteractionOBJ)
public:
    static CurrencyObj* Take();                          // from the pool; none at the end of the run
    static void RecycleSceneCurrency();                  // before the scene is left
    static float GetDropGroundY(Vec3 initPos);           // the ground below a place, or its own height

    CurrencyType Currency() const { return currencyType; }
    int Num() const { return num; }
    bool IsLying() const { return stage == Stage::Resting; }
    static const std::vector<Ref<CurrencyObj>>& All() { return all; }        // in the scene

    void ConfigureDrop(CurrencyType type, int amount);
    void PutOut(Vec3 initPos) { PutOut(initPos, GetDropGroundY(initPos)); }
    void PutOut(Vec3 initPos, float groundY);
    void Fly(Node* target);
    void DestroySelf();
    void Offer();                                        // to the hero if he stands around it already: he touches nothing new

    PlayerInteractionType InteractionType() const override { return PlayerInteractionType::CurrencyPickup; }
    bool OnTouched(MainPlayer& player) override;
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void Bounce(float seconds);
    void Land();
    void FlyOn(float seconds);
    float GetDropRestY() const;                          // where its lowest corner touches the ground

    static inline std::vector<Ref<CurrencyObj>> all;

    enum class Stage { Resting, Bouncing, Flying, Gone };
    Stage stage = Stage::Gone;
    CurrencyType currencyType = CurrencyType::Gold;
    int num = 0;
    std::vector<Ref<Renderer>> flowRenderers;
    float lifetime = 0, groundY = 0;
    bool hasTouchedGround = false;                       // it topples from then on
    Vec3 velocity;

    Ref<Node> flyTarget;
    float flyElapsed = 0, flyEndY = 0;
    Vec3 flyStart, flyStartScale;
    Quat flyStartRotation, flyEndRotation;
};
