/*
 * Finds clips by name and plays one at a time, on layer 0 of the node's AnimationPlayer. Each
 * Play, Stop and natural end raises playVersion, and callbacks carry the version they were made
 * under, so late ones from an earlier clip do nothing. Both named and first-clip playing end in
 * the Play that takes a clip.
 */
#include "game/ui/AnimHelper.h"

#include "engine/base/Log.h"
#include "game/core/AudioControl.h"

COMPONENT_TYPE(AnimHelper)

AnimationPlayer& AnimHelper::Anim() { return GetNode().GetOrAdd<AnimationPlayer>(); }

static ClipRef FindAround(const Node& node, const std::string& clip) {
    if (clip.find('/') != std::string::npos) return Clip::Find(clip);
    // The nearest node wins: for "Open" on node "Door" below "Shop" it tries "Door/Open", then
    // "Shop/Open".
    for (const Node* each = &node; each; each = each->Parent()) if (ClipRef found = Clip::Find(each->name + "/" + clip)) return found;
    return nullptr;
}

const std::vector<ClipRef>& AnimHelper::AnimationClips() {
    // Collected at first use and then kept, so later changes to the names aren't seen once
    // something was found.
    if (!animationClips.empty()) return animationClips;
    if (clips.empty()) return animationClips = Clip::AllOf(Anim().clips);
    for (const std::string& each : clips) {
        const ClipRef clip = FindAround(GetNode(), each);
        if (clip && std::ranges::find(animationClips, clip) == animationClips.end()) animationClips.push_back(clip);
    }
    return animationClips;
}

ClipRef AnimHelper::GetClip(const std::string& animationName) {
    if (animationName.empty()) {
        Log::Error("动画名称不能为空。");
        return nullptr;
    }
    ClipRef found;
    for (const ClipRef& each : AnimationClips()) {
        if (each->name != animationName) continue;
        // Two clips of one name are refused rather than guessed between; the caller then has to
        // pass the clip itself.
        if (found) {
            Log::Error("动画列表中存在重名动画：" + animationName + "，请直接使用动画对象播放。");
            return nullptr;
        }
        found = each;
    }
    if (!found) Log::Error("未找到动画：" + animationName + "。");
    return found;
}

ClipState* AnimHelper::Play(const std::string& animationName, Callback<> end, const Events& events) {
    return Play(GetClip(animationName), std::move(end), events);
}

ClipState* AnimHelper::PlayFirst(Callback<> end, const Events& events) {
    if (AnimationClips().empty()) {
        Log::Error("AnimHelper 没有可播放的动画，请先刷新动画列表。");
        return nullptr;
    }
    return Play(animationClips.front(), std::move(end), events);
}

ClipState* AnimHelper::Play(const ClipRef& clip, Callback<> end, const Events& events) {
    if (!clip) return nullptr;
    if (current) {
        current->events.clear();
        current->onEnd = {};
    }
    const int version = ++playVersion;
    ClipState* const state = Anim().Play(0, clip, fadeDuration);
    current = state;
    if (!state) return nullptr;
    state->SetTime(0);
    state->speed = 1;
    state->isPlaying = true;
    state->events.clear();
    for (const ClipState::Event& event : events) {
        const auto tell = [this, version, callback = event.callback] { if (version == playVersion) callback(); };
        state->events.push_back({event.normalisedTime, {this, tell}});
    }
    onEnd = std::move(end);
    state->onEnd = {};
    // A clip that doesn't loop needs this even when nobody waits, as it clears current and ends
    // IsPlaying. A loop without a listener simply runs on.
    if (!clip->isLoop || onEnd) state->onEnd = {this, [this, version] { CompleteNaturally(version); }};
    return state;
}

void AnimHelper::CompleteNaturally(int version) {
    if (version != playVersion || !current) return;
    // Taken out before Stop, which empties onEnd, and called last, so the listener may start the
    // next clip without Stop cutting it off.
    const Callback<> end = std::exchange(onEnd, {});
    Stop();
    end();
}

void AnimHelper::StopAtStart() {
    if (current) {
        current->SetTime(0);
        Anim().Evaluate(0);
    }
    Stop();
}

void AnimHelper::OnClipEvent(std::string_view name, std::string_view text) {
    if (name == "Sound" && IsPlaying()) AudioControl::ShowSFX(std::string(text));
}

// The last pose stays until another clip plays.
void AnimHelper::Stop() {
    playVersion++;
    onEnd = {};
    if (current) {
        current->events.clear();
        current->onEnd = {};
        current->isPlaying = false;
    }
    current = nullptr;
}
