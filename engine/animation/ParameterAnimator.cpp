/*
 * Chooses clips by named values. Setting a value makes Choose play the clip of the first state
 * whose condition holds, while a trigger plays its own clip and holds that choice back until Rest
 * or ResetTrigger.
 */
#include "engine/animation/Animation.h"

COMPONENT_TYPE(ParameterAnimator)

static constexpr float FadeSeconds = 0.12f;

AnimationPlayer& ParameterAnimator::Player() {
    AnimationPlayer& player = GetNode().GetOrAdd<AnimationPlayer>();
    // A folder already set on the player is kept.
    if (player.clips.empty()) player.clips = clips;
    return player;
}

void ParameterAnimator::OnStart() { if (!Player().Current()) Choose(0); }

void ParameterAnimator::SetBool(std::string_view name, bool value) { Set(name, value ? 1.f : 0.f); }
void ParameterAnimator::SetInt(std::string_view name, int value) { Set(name, float(value)); }
void ParameterAnimator::SetFloat(std::string_view name, float value) { Set(name, value); }
bool ParameterAnimator::GetBool(std::string_view name) const { return GetFloat(name) != 0; }
float ParameterAnimator::GetFloat(std::string_view name) const {
    const auto found = values.find(name);
    return found == values.end() ? 0 : found->second;
}

void ParameterAnimator::Set(std::string_view name, float value) {
    // The second test lets a first 0 through, though an unset value also reads as 0.
    if (GetFloat(name) == value && values.contains(name)) return;
    values[std::string(name)] = value;
    if (trigger.empty()) Choose(FadeSeconds);
}

// "State=1", or "Open" for anything but 0; nothing always holds.
static bool Holds(const ParameterAnimator& animator, const std::string& when) {
    const size_t equals = when.find('=');
    if (when.empty()) return true;
    if (equals == std::string::npos) return animator.GetBool(when);
    // "State=1" compares the value of State with exactly 1; stof throws if no number follows.
    return animator.GetFloat(when.substr(0, equals)) == std::stof(when.substr(equals + 1));
}

void ParameterAnimator::Choose(float seconds) {
    static const State idle{"Idle", "", ""};
    // The order of the states is their priority.
    const auto found = std::find_if(states.begin(), states.end(), [&](const State& each) { return Holds(*this, each.when); });
    const State& state = found == states.end() ? idle : *found;
    ClipState* playing = Player().Current();
    // A clip already playing isn't started again.
    if (!playing || playing->GetClip().name != state.clip) playing = Player().Play(state.clip, seconds);
    if (playing && !state.speed.empty()) playing->speed = GetFloat(state.speed);
}

void ParameterAnimator::SetTrigger(std::string_view name) {
    ClipState* playing = Player().Play(name, FadeSeconds);
    if (!playing) return;
    trigger = name;
    // Starts over even if the clip was already playing.
    playing->SetTime(0);
    playing->onEnd = Bind<&ParameterAnimator::Rest>(this);
}

void ParameterAnimator::Rest() {
    // After "Wave" comes "Wave_Idle" if there is one. The trigger is cleared first, so values can
    // choose again.
    if (!Player().Play(std::exchange(trigger, "") + "_Idle", FadeSeconds)) Choose(FadeSeconds);
}

void ParameterAnimator::ResetTrigger(std::string_view name) {
    if (trigger != name) return;
    trigger.clear();
    Choose(0);
}

void ParameterAnimator::Play(std::string_view clip, float normalisedTime) {
    trigger.clear();
    if (ClipState* playing = Player().Play(clip)) playing->SetNormalisedTime(normalisedTime);
    // Shows the pose at once, without moving time.
    Player().Evaluate(0);
}
