// A movement that runs. What moves is decided by the kinds in Tweens.cpp; this keeps its time.
#pragma once

#include "engine/time/Time.h"
#include "engine/time/Tween.h"

struct TweenState {
    Ref<Object> target;
    bool hasTarget = false;                              // then it ends when the target is gone
    bool isTargetGuessed = false;                        // a sequence belongs to the target that all its tweens share
    float seconds = 0, delay = 0;                        // one loop
    int loops = 1;                                       // -1: for ever
    Loop loopKind = Loop::Restart;
    Ease ease = Ease::Default;
    float overshoot = DefaultOvershoot;
    std::shared_ptr<const Curve> curve;                  // instead of the ease
    bool isRealTime = false;
    bool isActive = true, isPaused = false, isNested = false;                // nested: a sequence moves it
    bool hasBegun = false;
    int bornIn = Time::Frame();
    double elapsed = 0;                                  // with the delay
    Callback<> started, updated, completed;

    virtual ~TweenState() = default;
    virtual void Begin() {}                              // finds out where it starts
    virtual void Apply(float progress, int loop) = 0;    // eased progress of this loop
    virtual void BeginAt(Vec3) {}                        // there instead of where the target is

    float Total() const { return loops < 0 ? seconds : seconds * float(loops); }
    bool IsOver(double time) const { return (loops >= 0 || seconds <= 0) && time + 1e-5 >= Total(); }
    void Show(double time);                              // counted after the delay
    void Advance();
    void Finish();
    void Stop(bool complete);                            // from outside; endless ones can't complete

    static void Run(std::shared_ptr<TweenState> state);
};
