// Icons burst out of a reward, scatter, and fly to where the player keeps such things. On real time, above all panels.
//
// Places are world positions of nodes on a screen. Each call says whether anything flies; the callback comes in any case, once.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Component.h"
#include "game/core/GameTypes.h"

class Sprite;

class CurrencyFlyEffect : public Component {
    COMPONENT(CurrencyFlyEffect, Component)
public:
    static bool Play(CurrencyType type, Vec3 start, Node* target, Callback<> finishCB, int objNum);
    static bool Play(std::shared_ptr<const Sprite> icon, Vec3 start, Node* target, Callback<> finishCB, int objNum);
    static bool PlayOne(CurrencyType type, Vec3 start, Node* target, Callback<> finishCB);   // straight there
    // Gives and saves the currency first, also when nothing can fly.
    static bool AddCurrencyAndPlay(CurrencyType type, Vec3 start, double num, Node* target, Callback<> finishCB, int objNum);

private:
    struct Burst;                                        // the icons of one call
    struct Flight;
    static CurrencyFlyEffect* GetEffect();               // none without screens
    Routine Spawn(std::shared_ptr<Burst> burst, int count);
    bool CreateCurrencyIcon(const std::shared_ptr<Burst>& burst, bool scatterFirst, bool showSFX);
    void Fly(const std::shared_ptr<Flight>& flight);
    void Land(const std::shared_ptr<Flight>& flight);
    static void PunchTarget(Node& target, float elasticity);
};
