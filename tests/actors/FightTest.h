// A field, the hero with his real template and save, and things that can be struck.
#pragma once

#include "engine/animation/Animation.h"
#include "engine/object/Template.h"
#include "game/actors/MainPlayer.h"
#include "game/core/Const.h"
#include "tests/core/CoreTest.h"

// Takes blows and remembers them.
class Dummy : public Attacked {
    COMPONENT(Dummy, Attacked)
public:
    float full = 100;
    std::vector<DamageResult> blows;
    std::map<int, float> attributes;
    int deaths = 0;

    float FullHP() const override { return full; }
    float BeAttackDistance() const override { return 0.4f; }
    float GetAttribute(int typeID) const override {
        const auto found = attributes.find(typeID);
        return found == attributes.end() ? 0 : found->second;
    }
    void OnDamageReceived(const DamageResult& result) override { blows.push_back(result); }
    void OnDeath() override { deaths++; }
};

ClipRef MakeClip(float seconds, std::vector<ClipEvent> events = {});         // it moves nothing

class FightTest : public CoreTest {
protected:
    static constexpr float Frame90 = 1 / 90.f;

    FightTest();
    Dummy& Place(Vec3 position, float hitPoints = 1e6f);
    // A new weapon of the table's row, in his hand.
    void Arm(int weaponID);
    void SetAttribute(int typeID, float value);          // on top of what he has
    void Fight(float seconds) { Play(seconds, Frame90); }
    void FightInPlace(const Dummy& dummy, float seconds);                    // which comes back after each push, as a foe would

    MainPlayer* hero = nullptr;
};
