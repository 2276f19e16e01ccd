/*
 * Moves values over time and plays sequences of such movements. Tweens::Step goes through the
 * shared list; Advance turns elapsed time into a tween's own time, and Show turns that into a
 * loop, a progress and an eased value for Apply. A sequence is itself a tween whose Apply passes
 * its time on to nested tweens, which therefore leave the list. Callbacks may start tweens midway,
 * so the stepping and stopping loops go by index, and entries are removed only at the end of Step.
 */
#include "engine/time/Tween.h"

#include "engine/base/Guard.h"
#include "engine/object/Node.h"
#include "engine/time/TweenState.h"

static std::vector<std::shared_ptr<TweenState>>& Running() {
    static std::vector<std::shared_ptr<TweenState>> running;
    return running;
}

// An error in a callback is its own affair: the movement goes on.
static void Tell(const Callback<>& callback) {
    if (callback) Guarded("Tween", [&] { callback(); });
}

void TweenState::Run(std::shared_ptr<TweenState> state) { Running().push_back(std::move(state)); }

void TweenState::Show(double time) {
    // Begun at the first show rather than at creation, so a delay has passed by then.
    if (!hasBegun) {
        hasBegun = true;
        Begin();
        Tell(started);
    }
    const bool isOver = IsOver(time);
    // Loops count from 0, and the end belongs to the last one. With seconds = 2, time 2.5 is loop
    // 1 at progress 0.25; back and forth turns that into 0.75.
    const int loop = isOver ? std::max(loops - 1, 0) : int(time / seconds);
    float progress = isOver ? 1 : float(time / seconds - loop);
    if (loopKind == Loop::BackAndForth && loop % 2 == 1) progress = 1 - progress;
    // Eased after the turn, so the way back retraces the way there.
    Apply(curve ? curve->At(progress) : Eased(ease, progress, overshoot), loop);
    Tell(updated);
}

void TweenState::Advance() {
    // When the target is gone, it ends without telling completed.
    if (hasTarget && !target) return void(isActive = false);
    // The time of the frame in which it was born passed before it existed. Only one without delay
    // and length goes on, and is over at once.
    if (isPaused || (bornIn == Time::Frame() && delay + seconds > 0)) return;
    elapsed += isRealTime ? Time::RealDelta() : Time::Delta();
    const double time = elapsed - delay;
    if (time < 0) return;
    if (IsOver(time)) return Finish();
    Show(time);
}

void TweenState::Finish() {
    Show(Total());
    // A callback during Show may have stopped it already, and then completed isn't told. The flag
    // falls before the callback, so a Stop from inside doesn't finish it twice.
    if (std::exchange(isActive, false)) Tell(completed);
}

void TweenState::Stop(bool complete) {
    // A negative loop count has no end to jump to: such a tween just stops where it is.
    Guarded("Tween", [&] { complete && loops >= 0 ? Finish() : void(isActive = false); });
}

// ---------------------------------------------------------------------------------------------------- handles

Tween& Tween::SetEase(Ease ease, float overshoot) {
    // A curve would win over the ease in Show, so it is dropped.
    if (state) state->ease = ease, state->overshoot = overshoot, state->curve = nullptr;
    return *this;
}
Tween& Tween::SetEase(const Curve& curve) {
    if (state) state->curve = std::make_shared<Curve>(curve);
    return *this;
}
Tween& Tween::SetDelay(float seconds) {
    if (state) state->delay = seconds;
    return *this;
}
Tween& Tween::SetLoops(int count, Loop kind) {
    if (state) state->loops = count, state->loopKind = kind;
    return *this;
}
Tween& Tween::SetRealTime(bool real) {
    if (state) state->isRealTime = real;
    return *this;
}
Tween& Tween::SetTarget(const Object& target) {
    // A target set by hand is no guess, so GuessTarget leaves it alone.
    if (state) state->target = const_cast<Object*>(&target), state->hasTarget = true, state->isTargetGuessed = false;
    return *this;
}
Tween& Tween::From(float value) { return From({value, value, value}); }
Tween& Tween::From(Vec3 value) {
    if (state) state->BeginAt(value);
    return *this;
}
Tween& Tween::OnStart(Callback<> callback) {
    if (state) state->started = std::move(callback);
    return *this;
}
Tween& Tween::OnUpdate(Callback<> callback) {
    if (state) state->updated = std::move(callback);
    return *this;
}
Tween& Tween::OnComplete(Callback<> callback) {
    if (state) state->completed = std::move(callback);
    return *this;
}

bool Tween::IsActive() const { return state && state->isActive; }
bool Tween::IsPlaying() const { return IsActive() && !state->isPaused; }
void Tween::Pause() { if (state) state->isPaused = true; }
void Tween::Play() { if (state) state->isPaused = false; }
float Tween::Duration() const { return state ? state->seconds : 0; }

void Tween::Restart() {
    if (!IsActive()) return;
    // Puts the target back at once. Begin and started don't come again, but the delay does, as
    // elapsed falls to 0.
    if (state->hasBegun) state->Show(0);
    state->elapsed = 0;
    state->isPaused = false;
}

void Tween::Stop(bool complete) {
    const std::shared_ptr<TweenState> kept = state;      // a callback may drop this handle
    if (!kept || !kept->isActive) return;
    kept->Stop(complete);
}

// ---------------------------------------------------------------------------------------------------- sequences

namespace {
struct SequenceState : TweenState {
    struct Item { float at; std::shared_ptr<TweenState> tween; Callback<> callback; bool isDone = false; };
    std::vector<Item> items;                             // by time
    // Starts below 0, so that a callback at time 0 counts as newly reached.
    float shown = -1;                                    // the time that everything stands at
    int shownLoop = 0;

    // Progress times seconds is the time for the items, so another ease would bend the time of the
    // whole sequence.
    SequenceState() { ease = Ease::Linear; }

    void Add(Item item) {
        // Goes behind items of the same time, which keeps them in the order they were added.
        const auto later = std::find_if(items.begin(), items.end(), [&](const Item& each) { return each.at > item.at; });
        items.insert(later, std::move(item));
    }

    // Takes the target of the first item, so that stopping by target finds the sequence, and gives
    // it up when a tween with another target joins.
    void GuessTarget(const TweenState& tween) {
        if (items.empty() && !hasTarget) {
            target = tween.target;
            hasTarget = isTargetGuessed = tween.hasTarget;
        } else if (isTargetGuessed && target.Id() != tween.target.Id()) {
            target = nullptr;
            hasTarget = isTargetGuessed = false;
        }
    }

    void Apply(float progress, int loop) override {
        // A new loop first plays the old one to its end, then puts the tweens back. With 2
        // seconds, from 1.9 to 0.1 of the next loop, callbacks after 1.9 still run, and those up
        // to 0.1 run again. Back and forth needs no jump, as time just turns round.
        if (loop != shownLoop && loopKind != Loop::BackAndForth) {
            GoForward(seconds);
            GoBack(0);
            shown = -1;
        }
        shownLoop = loop;
        const float time = progress * seconds;
        if (time >= shown) GoForward(time);
        else GoBack(time);
        shown = time;
    }

    void GoForward(float time) {
        for (size_t i = 0; i < items.size() && items[i].at <= time + 1e-5f; i++) {
            // Copied, as is the tween below, because a callback may add items and move the list.
            if (const Callback<> callback = items[i].callback) {
                // shown is still the time of the last pass here: going from 0.5 to 1, a callback
                // at 0.8 runs and one at 0.5 doesn't.
                if (items[i].at > shown) Tell(callback);
                continue;
            }
            const std::shared_ptr<TweenState> tween = items[i].tween;
            // A finished tween is left alone, or its end value and completed would come again in
            // each later pass.
            if (!tween || items[i].isDone || (tween->hasTarget && !tween->target)) continue;
            const float own = time - items[i].at;
            tween->Show(std::min(own, tween->Total()));
            if (!tween->IsOver(own)) continue;
            items[i].isDone = true;
            Tell(tween->completed);
        }
    }

    void GoBack(float time) {
        // Last to first, so that where two tweens move the same value, the start of the earlier
        // one stands in the end. Callbacks are skipped on the way back.
        for (size_t i = items.size(); i-- > 0;) {
            Item& item = items[i];
            if (!item.tween || !item.tween->hasBegun || (item.tween->hasTarget && !item.tween->target)) continue;
            if (time >= item.at + item.tween->Total()) continue;
            // Free to play forward again. A tween that begins after time stands at its start:
            // begun at 1 and taken back to 0.5, it shows 0.
            item.isDone = false;
            item.tween->Show(std::max(time - item.at, 0.f));
        }
    }
};

// Valid only for the state of a Sequence, whose constructor makes a SequenceState.
SequenceState& Of(const std::shared_ptr<TweenState>& state) { return static_cast<SequenceState&>(*state); }
}

Sequence::Sequence() {
    state = std::make_shared<SequenceState>();
    TweenState::Run(state);
}

Sequence& Sequence::Append(const Tween& tween) { return Insert(state->seconds, tween); }

Sequence& Sequence::Insert(float at, const Tween& tween) {
    if (!tween.state) return *this;
    // The delay is read now and becomes part of the begin, as nested tweens are shown without
    // Advance. So delay and loops must be set before inserting.
    const float begin = at + tween.state->delay;
    // From now on the sequence keeps the tween alive and moves it; Step drops it from the list.
    tween.state->isNested = true;
    // Before Add, because the guess depends on whether the sequence is still empty.
    Of(state).GuessTarget(*tween.state);
    Of(state).Add({begin, tween.state, {}});
    // In a sequence of 2 seconds, a tween of 1 second with delay 0.5, inserted at 1.5, begins at 2
    // and makes the length 3.
    state->seconds = std::max(state->seconds, begin + tween.state->Total());
    return *this;
}

Sequence& Sequence::AppendInterval(float seconds) {
    state->seconds += seconds;
    return *this;
}

Sequence& Sequence::AppendCallback(Callback<> callback) { return InsertCallback(state->seconds, std::move(callback)); }

Sequence& Sequence::InsertCallback(float at, Callback<> callback) {
    // An item without a tween is what marks a callback.
    Of(state).Add({at, nullptr, std::move(callback)});
    state->seconds = std::max(state->seconds, at);
    return *this;
}

// ---------------------------------------------------------------------------------------------------- all of them

void Tweens::Step() {
    auto& running = Running();
    // Tweens started by callbacks in this round wait for the next one.
    for (size_t i = 0, count = running.size(); i < count; i++) {
        TweenState& tween = *running[i];
        // One whose step fails is ended, so that it doesn't fail again each frame.
        if (tween.isActive && !tween.isNested && !Guarded("Tween", [&] { tween.Advance(); })) tween.isActive = false;
    }
    std::erase_if(running, [](const auto& tween) { return !tween->isActive || tween->isNested; });
}

// Nested tweens are passed over: they stop with their sequence. Tweens that a completed callback
// starts during the call lie beyond the count and go on.
template <class Choice>
static void StopThose(bool complete, Choice&& isMeant) {
    auto& running = Running();
    for (size_t i = 0, count = running.size(); i < count; i++) {
        const std::shared_ptr<TweenState> tween = running[i];
        if (tween->isActive && !tween->isNested && isMeant(*tween)) tween->Stop(complete);
    }
}

void Tweens::StopAll(const Object& target, bool complete) {
    StopThose(complete, [&](const TweenState& tween) { return tween.target.Id() == target.Id(); });
}

void Tweens::StopBelow(Node& node, bool complete) {
    StopThose(complete, [&](const TweenState& tween) {
        const Object* target = tween.target.Get();
        const Node* at = dynamic_cast<const Node*>(target);
        // A component counts as its node. Targets that are gone or of another type give no node
        // and are not meant.
        if (const auto* component = dynamic_cast<const Component*>(target)) at = &component->GetNode();
        return at && at->IsBelow(node);
    });
}

void Tweens::FinishAll(const Object& target) {
    // Endless tweens are left running, since Stop could only break them off.
    StopThose(true, [&](const TweenState& tween) { return tween.loops >= 0 && tween.target.Id() == target.Id(); });
}

// Paused and delayed tweens count too, and a sequence counts by its own target, not by those of
// its items.
bool Tweens::IsTweening(const Object& target) {
    for (const auto& tween : Running())
        if (tween->isActive && !tween->isNested && tween->target.Id() == target.Id()) return true;
    return false;
}
