// Movements that run by themselves.
//
//     Tweens::Scale(icon, 1.2f, 0.15f).SetEase(Ease::OutBack).SetLoops(2, Loop::BackAndForth).OnComplete(Bind<&Cell::Settle>(this));
//
// They run on game time unless told otherwise, begin with the next frame's tween step, and end silently when their target is gone.
#pragma once

#include "engine/base/Maths.h"
#include "engine/object/Callback.h"
#include "engine/time/Ease.h"

#include <functional>
#include <memory>
#include <vector>

class Node;
struct TweenState;

enum class Loop { Restart, BackAndForth, Incremental };

// A handle to a running movement. An empty or ended one may be asked and told anything.
class Tween {
public:
    Tween() = default;
    explicit Tween(std::shared_ptr<TweenState> state) : state(std::move(state)) {}

    Tween& SetEase(Ease ease, float overshoot = DefaultOvershoot);
    Tween& SetEase(const Curve& curve);
    Tween& SetDelay(float seconds);
    Tween& SetLoops(int count, Loop kind = Loop::Restart);                   // -1: for ever
    Tween& SetRealTime(bool real = true);
    Tween& SetTarget(const Object& target);                                  // for the calls by target, and to end with it
    Tween& From(float value);                                                // begin there instead of where the target is
    Tween& From(Vec3 value);
    Tween& OnStart(Callback<> callback);
    Tween& OnUpdate(Callback<> callback);
    Tween& OnComplete(Callback<> callback);

    bool IsActive() const;                                                   // neither complete nor stopped
    bool IsPlaying() const;
    void Pause();
    void Play();
    void Restart();
    void Stop(bool complete = false);                                        // complete: jumps to the end and tells so
    float Duration() const;                                                  // one loop, delay not counted

private:
    friend class Sequence;
    friend class Tweens;
    std::shared_ptr<TweenState> state;
};

// Several movements as one. Times count from its start.
class Sequence : public Tween {
public:
    Sequence();
    Sequence& Append(const Tween& tween);                                    // after everything so far
    Sequence& Insert(float at, const Tween& tween);
    Sequence& AppendInterval(float seconds);
    Sequence& AppendCallback(Callback<> callback);
    Sequence& InsertCallback(float at, Callback<> callback);
};

class Tweens {
public:
    static Tween Move(Node& node, Vec3 to, float seconds);                   // in the world
    static Tween LocalMove(Node& node, Vec3 to, float seconds);
    static Tween MoveAxis(Node& node, int axis, float to, float seconds);    // 0 x, 1 y, 2 z: writes only that one
    static Tween LocalMoveAxis(Node& node, int axis, float to, float seconds);
    static Tween Path(Node& node, std::vector<Vec3> points, float seconds);  // Catmull-Rom from where it is, through the points
    static Tween AnchoredMove(Node& node, Vec2 to, float seconds);           // on a screen
    static Tween AnchoredMoveAxis(Node& node, int axis, float to, float seconds);
    static Tween Size(Node& node, Vec2 to, float seconds);                   // the size delta
    static Tween Scale(Node& node, Vec3 to, float seconds);
    static Tween Scale(Node& node, float to, float seconds) { return Scale(node, Vec3{to, to, to}, seconds); }
    static Tween ScaleAxis(Node& node, int axis, float to, float seconds);
    static Tween Rotate(Node& node, Vec3 degrees, float seconds);            // local, past 360 when asked to
    static Tween Fade(Node& node, float alpha, float seconds);               // its CanvasGroup, Image, Label or sprite
    static Tween Tint(Node& node, Colour to, float seconds);
    static Tween Fill(Node& node, float amount, float seconds);              // of its Image
    static Tween Value(float from, float to, float seconds, std::function<void(float)> set, const Object* target = nullptr);
    // Swings about the start value in shrinking swings, the first one the whole vector, and ends exactly where it began.
    // `vibrato`: swings a second, at least one in all. `elasticity` 0 never passes the start on the other side, 1 swings there in full.
    static Tween PunchScale(Node& node, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
    static Tween PunchRotation(Node& node, Vec3 degrees, float seconds, int vibrato = 10, float elasticity = 1);
    static Tween ShakePosition(Node& node, float seconds, Vec3 strength, int vibrato = 10, float randomness = 90, bool fadeOut = true);
    static Tween ShakeRotation(Node& node, float seconds, Vec3 strength, int vibrato = 10, float randomness = 90, bool fadeOut = true);

    static void StopAll(const Object& target, bool complete = false);
    static void StopBelow(Node& node, bool complete = false);                // itself and everything below it
    static void FinishAll(const Object& target);                             // jumps to the ends; endless loops run on
    static bool IsTweening(const Object& target);

    static void Step();                                                      // once a frame, after the routines
};
