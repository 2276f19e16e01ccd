// Clips and who plays them. content/FORMATS.md describes clip files.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Node.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Animation { void Step(); }                     // once a frame, after tweens

struct ClipTrack;
struct ClipEvent { float time; std::string name, text; };

class Clip {
public:
    Clip();
    ~Clip();
    std::string name;
    float length = 0;
    bool isLoop = false;
    std::vector<ClipEvent> events;
    std::vector<ClipTrack> tracks;

    // "hero/Attack_Sword_1": the file and the clip in it. None on a miss; the same object each time.
    static std::shared_ptr<const Clip> Find(const std::string& path);
    static std::vector<std::shared_ptr<const Clip>> AllOf(const std::string& file);      // in the file's order
};
using ClipRef = std::shared_ptr<const Clip>;
void ReadValue(const struct Value& value, ClipRef& out, struct TemplateScope& scope);

// Nodes that a layer may move, by name; everything below them belongs to it.
struct BodyMask { std::vector<std::string> nodes; };

// One clip on one layer. It lives as long as somebody holds it, also while its node is switched off.
class ClipState : public Object {
public:
    const Clip& GetClip() const { return *clip; }
    float Time() const { return time; }
    void SetTime(float value) { time = value; }
    float NormalisedTime() const { return clip->length > 0 ? time / clip->length : 1; }     // reaches 1 at the end, beyond it in a loop
    void SetNormalisedTime(float value) { SetTime(value * clip->length); }
    float Length() const { return clip->length; }
    float Weight() const { return weight; }
    void Stop();                                         // weight 0 at once

    float speed = 1;
    bool isPlaying = true;                               // false holds it where it is
    Callback<> onEnd;                                    // when it reaches its end; a loop tells after each round
    struct Event { float normalisedTime; Callback<> callback; };
    std::vector<Event> events;                           // beside those of the clip; all are told once a round

private:
    friend class AnimationPlayer;
    ClipRef clip;
    float time = 0, weight = 0, targetWeight = 0, fadeSpeed = 0;
    std::vector<int> parts;                              // what each track of the clip moves
};

// Plays clips in layers on the nodes below its own. Higher layers cover lower ones by their weight, inside their mask.
class AnimationPlayer : public Component {
    COMPONENT(AnimationPlayer, Component, clips, playOnStart, realTime)
public:
    AnimationPlayer();
    ~AnimationPlayer() override;
    std::string clips;                                   // the clip file, for names without a path
    std::string playOnStart;
    bool realTime = false;

    // Fades the clip in and the others of the layer out. A fade takes `seconds` from 0 to 1, less when it is partly in.
    // A clip that has a state on the layer keeps it, and its time while it is still partly in. `seconds` 0 is at once.
    // None when there is no such clip.
    ClipState* Play(int layer, ClipRef clip, float seconds = 0);
    ClipState* Play(std::string_view clip, float seconds = 0);               // on layer 0
    ClipState* Current(int layer = 0) const;             // the last one played there and not stopped
    void StopLayer(int layer, float seconds = 0);
    void Stop(bool keepPose = false);                    // all layers; else the nodes go back to where they rest

    float LayerWeight(int layer) const;
    void SetLayerWeight(int layer, float weight);
    void FadeLayer(int layer, float weight, float seconds);
    void SetLayerMask(int layer, std::shared_ptr<const BodyMask> mask);

    void Pause();                                        // the whole graph; Evaluate still works
    void Resume();
    bool IsPaused() const { return isPaused; }
    void Evaluate(float seconds);                        // advances by hand and poses at once; 0 only poses
    void Rebind();                                       // the nodes below have changed

    void OnEnable() override;
    void OnDisable() override;

private:
    friend void Animation::Step();
    struct Layer;
    struct Part;
    struct Due;
    Layer& LayerAt(int index);
    int FindPart(const std::string& name);
    void Bind(ClipState& state);
    void Advance(float seconds, std::vector<Due>& due);
    void Blend(Layer& layer);
    void Pose();
    void Place();                                        // the nodes, as the layers last wished
    void Tell(std::vector<Due>& due);
    std::vector<std::unique_ptr<Layer>> layers;
    std::vector<Part> parts;                             // the nodes that clips move
    bool isPaused = false;
};

// Parameters by name beside states with a clip each, for machines, boxes and followers that are told "Open" or "State 1".
// The clips are those of the AnimationPlayer on the same node, which it makes when there is none.
class ParameterAnimator : public Component {
    COMPONENT(ParameterAnimator, Component, clips, states)
public:
    struct State { std::string clip, when, speed; };     // when="State=1"; speed names a parameter. The first one that holds
    std::string clips;
    std::vector<State> states;                           // none: the clip "Idle"
    void SetBool(std::string_view name, bool value);
    void SetInt(std::string_view name, int value);
    void SetFloat(std::string_view name, float value);
    void SetTrigger(std::string_view name);              // plays the clip of that name once, then "NAME_Idle" or the state again
    void ResetTrigger(std::string_view name);
    bool GetBool(std::string_view name) const;
    float GetFloat(std::string_view name) const;
    void Play(std::string_view clip, float normalisedTime = 0);              // at once, and stays there until a parameter changes
    AnimationPlayer& Player();
    void OnStart() override;

private:
    void Set(std::string_view name, float value);
    void Choose(float seconds);
    void Rest();
    std::map<std::string, float, std::less<>> values;
    std::string trigger;                                 // being played
};
DESCRIBE(ParameterAnimator::State, (), (clip, when, speed))
