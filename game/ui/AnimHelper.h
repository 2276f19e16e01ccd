// Plays the clips of one thing by their names. Who waited for a clip that was stopped or replaced is never called.
//
//     animation->Play("Open_Start", {this, [this] { ShowOpen(); }}, {{0.5f, ring}});       // at its end, and halfway
#pragma once

#include "engine/animation/Animation.h"

class AnimHelper : public Component {
    COMPONENT(AnimHelper, Component, clips, fadeDuration)
public:
    using Events = std::vector<ClipState::Event>;        // moments of the clip, from 0 to 1

    // None, with a log line, when it can't be played. A loop only ends when somebody waits for its end.
    ClipState* Play(const std::string& animationName, Callback<> onEnd = {}, const Events& events = {});
    ClipState* Play(const ClipRef& clip, Callback<> onEnd = {}, const Events& events = {});
    ClipState* PlayFirst(Callback<> onEnd = {}, const Events& events = {});
    void Stop();                                         // as it stands
    void StopAtStart();                                  // shows its first frame again
    bool IsPlaying() const { return current && current->isPlaying; }

    ClipRef GetClip(const std::string& animationName);
    const std::vector<ClipRef>& AnimationClips();
    AnimationPlayer& Anim();

    void OnDisable() override { Stop(); }
    void OnClipEvent(std::string_view name, std::string_view text) override;

private:
    void CompleteNaturally(int version);

    // By name out of the file of the node or of one above it, or "shrine/Open_Idle". None: all clips of the AnimationPlayer's file.
    std::vector<std::string> clips;
    float fadeDuration = 0;
    std::vector<ClipRef> animationClips;
    Ref<ClipState> current;
    Callback<> onEnd;
    int playVersion = 0;                                 // rises with every start, stop and end
};
