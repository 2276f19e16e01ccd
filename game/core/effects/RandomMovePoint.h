// A point that drifts about its node, from one place in a cube to the next. Who follows it asks for WorldPos.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Node.h"

class RandomMovePoint : public Component {
    COMPONENT(RandomMovePoint, Component, Value)
public:
    float Value = 5;                                     // half the width of the cube; 0: it stays

    Vec3 WorldPos() const { return Value == 0 ? GetNode().Position() : GetNode().World().Point(Pos); }
    void Move();                                         // to the next place, and on from there
    void SetScaleChange(Vec3 from, Vec3 to, Callback<> whenThere);           // takes a second or two

    void OnEnable() override { if (Value != 0) Move(); }
    void OnFrame() override;

private:
    Vec3 Pos, OldPos, TargetPos;                         // local
    float TimeValue = 0, TimeScale = 0;                  // seconds left, and how much of the way a second is
    Callback<> ChangeCB;
};
