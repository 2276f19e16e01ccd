/*
 * Moves playing clips forward and writes the blended result to the nodes. Animation::Step goes
 * through the enabled players and calls Evaluate, where Advance moves weights and times and
 * collects what has come due, Pose mixes each layer's clips and lays the layers over one another,
 * and only then Tell runs the callbacks. Clip states, wishes and masks all refer to nodes by index
 * into the shared list of parts, so whoever clears that list must bind every state again.
 */
#include "engine/animation/ClipTrack.h"
#include "engine/base/Guard.h"
#include "engine/render/Renderer.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"

COMPONENT_TYPE(AnimationPlayer)

// What a layer wants of one node, and how far its clips cover what lies below.
struct Wish {
    // These are weighted sums and not averages; Place divides them by cover before it uses them.
    Vec3 move, scale;
    Quat turn;
    float alpha, on;
    float cover[ClipTrack::Whats];
};

// A clip has at most one state in a layer, and a stopped state is kept for its next use, so
// current stays valid as long as the layer does.
struct AnimationPlayer::Layer {
    float weight = 1, target = 1, speed = 0;
    std::vector<std::unique_ptr<ClipState>> states;
    ClipState* current = nullptr;
    std::shared_ptr<const BodyMask> mask;
    std::vector<Wish> wishes;                            // one for each part
    // True where the mask leaves the part out. A size that differs from that of parts makes Pose
    // work it out again.
    std::vector<bool> isMasked;                          // worked out when first needed
};

struct AnimationPlayer::Part {
    std::string name;
    Ref<Node> node;
    Vec3 place, scale;                                   // at rest
    Quat turn;
    bool isMoved[ClipTrack::Whats] = {};                 // not at rest now
};

// Either event is set, for an event of the clip itself, or callback holds a copy, which still runs
// if the state's own handler is replaced meanwhile.
struct AnimationPlayer::Due { Ref<ClipState> state; Callback<> callback; const ClipEvent* event; };

// Defined here because Layer and Part are complete only in this file, and destroying the lists
// needs them whole.
AnimationPlayer::AnimationPlayer() = default;
AnimationPlayer::~AnimationPlayer() = default;

void ClipState::Stop() {
    weight = targetWeight = 0;
    isPlaying = false;
}

// ---------------------------------------------------------------------------------------------------- playing

AnimationPlayer::Layer& AnimationPlayer::LayerAt(int index) {
    // Asking for layer 3 also makes layers 0 to 2. They are held by pointer, so a Layer& stays
    // good when the list grows.
    if (index < 0 || index > 31) throw ArgumentOutOfRange("layer");
    while (int(layers.size()) <= index) layers.push_back(std::make_unique<Layer>());
    return *layers[index];
}

// Fades one clip of the layer in and all its others out; without a fade time the change is made at
// once.
ClipState* AnimationPlayer::Play(int index, ClipRef clip, float seconds) {
    if (!clip) return nullptr;
    Layer& layer = LayerAt(index);
    ClipState* state = nullptr;
    for (const auto& each : layer.states) if (each->clip == clip) state = each.get();
    if (!state) {
        state = layer.states.emplace_back(std::make_unique<ClipState>()).get();
        state->clip = std::move(clip);
        Bind(*state);
    }
    // A clip that is still fading out goes on from where it is; only one with no weight left
    // starts from the beginning.
    if (state->weight == 0) state->time = 0;
    for (const auto& each : layer.states) {
        each->targetWeight = each.get() == state ? 1.f : 0.f;
        // A fade of 0.25 s gives a speed of 4 per second, so a state already at half weight
        // arrives in 0.125 s.
        each->fadeSpeed = seconds > 0 ? 1 / seconds : 0;
        if (seconds <= 0 && each.get() != state) each->Stop();
    }
    if (seconds <= 0) state->weight = 1;
    state->isPlaying = true;
    return layer.current = state;
}

ClipState* AnimationPlayer::Play(std::string_view clip, float seconds) {
    const std::string name(clip);
    // With clips set to "hero", the name "walk" becomes "hero/walk"; a name that has a slash is
    // taken as the whole path.
    return Play(0, Clip::Find(name.find('/') == std::string::npos ? clips + "/" + name : name), seconds);
}

ClipState* AnimationPlayer::Current(int layer) const {
    if (layer < 0 || layer >= int(layers.size())) return nullptr;
    ClipState* current = layers[layer]->current;
    // StopLayer leaves current set, so the target weight tells whether that clip is still wanted
    // or only fading out.
    return current && current->targetWeight > 0 ? current : nullptr;
}

void AnimationPlayer::StopLayer(int index, float seconds) {
    for (const auto& state : LayerAt(index).states) {
        if (seconds <= 0) state->Stop();
        state->targetWeight = 0;
        state->fadeSpeed = seconds > 0 ? 1 / seconds : 0;
    }
}

void AnimationPlayer::Stop(bool keepPose) {
    for (size_t i = 0; i < layers.size(); i++) StopLayer(int(i));
    if (!keepPose) return Pose();
    // Place writes a part once more after its last clip lets go, to put it back at rest.
    // Forgetting that it was moved prevents this, and the node stays as it stands.
    for (Part& part : parts) std::fill(std::begin(part.isMoved), std::end(part.isMoved), false);
}

float AnimationPlayer::LayerWeight(int layer) const { return layer >= 0 && layer < int(layers.size()) ? layers[layer]->weight : 1; }
// Setting the target too ends a fade that is under way.
void AnimationPlayer::SetLayerWeight(int layer, float weight) { LayerAt(layer).weight = LayerAt(layer).target = weight; }

void AnimationPlayer::FadeLayer(int index, float weight, float seconds) {
    if (seconds <= 0) return SetLayerWeight(index, weight);
    Layer& layer = LayerAt(index);
    layer.target = weight;
    // Going from 1 to 0.4 in 0.3 s gives a speed of 2 per second.
    layer.speed = std::abs(weight - layer.weight) / seconds;
}

void AnimationPlayer::SetLayerMask(int layer, std::shared_ptr<const BodyMask> mask) {
    LayerAt(layer).mask = std::move(mask);
    LayerAt(layer).isMasked.clear();
}

// ---------------------------------------------------------------------------------------------------- the nodes

int AnimationPlayer::FindPart(const std::string& name) {
    // Tracks that name the same node share one part. The rest pose is read at the moment a name is
    // first seen, so the node must not be posed by a clip just then.
    for (size_t i = 0; i < parts.size(); i++) if (parts[i].name == name) return int(i);
    Node* node = GetNode().Find(name);
    if (!node) node = GetNode().FindDeep(name);
    Part& part = parts.emplace_back();
    part.name = name;
    part.node = node;
    // A name without a node still gets its part, which keeps the indices in step with the tracks;
    // Place passes over it.
    if (!node) return int(parts.size()) - 1;
    const Vec2 anchored = node->GetRect() ? node->GetRect()->AnchoredPosition() : Vec2{};
    part.place = node->GetRect() ? Vec3{anchored.x, anchored.y} : node->LocalPosition();
    part.turn = node->LocalRotation(), part.scale = node->LocalScale();
    return int(parts.size()) - 1;
}

void AnimationPlayer::Bind(ClipState& state) {
    state.parts.clear();
    // The entry at i belongs to the clip's track i, and Blend relies on that.
    for (const ClipTrack& track : state.clip->tracks) state.parts.push_back(FindPart(track.node));
}

// Looks up all nodes anew while the states keep their times and weights. The wishes must go first,
// so that Place finds nothing to apply and returns the nodes to rest; otherwise FindPart would
// take a posed node for its rest pose.
void AnimationPlayer::Rebind() {
    for (const auto& layer : layers) layer->wishes.clear();
    Place();                                             // at rest, where the places are taken again
    parts.clear();
    for (const auto& layer : layers) {
        // The number of parts may come out the same in another order, so the size alone wouldn't
        // show that this is out of date.
        layer->isMasked.clear();
        for (const auto& state : layer->states) Bind(*state);
    }
}

void AnimationPlayer::Blend(Layer& layer) {
    float whole = 0;
    for (const auto& state : layer.states) whole += state->weight;
    if (whole == 0 && layer.target == 0 && layer.weight > 0) return;         // what was stopped fades out as it stood
    // The turn starts from four zeros because it is a sum of quaternions and becomes a rotation
    // only when Place normalises it.
    layer.wishes.assign(parts.size(), Wish{{}, {}, {0, 0, 0, 0}, 0, 0, {}});
    for (const auto& state : layer.states) {
        if (state->weight == 0) continue;
        // Weights are scaled down only when they add up to more than 1: 1 and 0.6 become 0.625 and
        // 0.375, while 0.5 and 0.25 stay and leave a quarter to what lies below.
        const float weight = state->weight / std::max(whole, 1.f);
        float time = state->time;
        // Advance lets the time of a loop run on, as it needs the rounds to find events, so it is
        // wrapped here: 2.7 in a clip of 1 s is read at 0.7.
        if (state->clip->isLoop && state->clip->length > 0) time = std::fmod(time, state->clip->length);
        for (size_t i = 0; i < state->parts.size(); i++) {
            const ClipTrack& track = state->clip->tracks[i];
            Wish& wish = layer.wishes[state->parts[i]];
            const Vec3 value = track.At(time);
            wish.cover[track.what] += weight;
            if (track.what == ClipTrack::Move) wish.move += value * weight;
            else if (track.what == ClipTrack::Scale) wish.scale += value * weight;
            else if (track.what == ClipTrack::Alpha) wish.alpha += value.x * weight;
            else if (track.what == ClipTrack::On) wish.on += value.x * weight;
            else {
                const Quat turn = Quat::FromDegrees(value);
                Quat& sum = wish.turn;
                // A quaternion and its negative are the same rotation. Turning the sign to the
                // side of the sum keeps two similar turns from cancelling out.
                const float side = sum.x * turn.x + sum.y * turn.y + sum.z * turn.z + sum.w * turn.w < 0 ? -weight : weight;
                sum = {sum.x + turn.x * side, sum.y + turn.y * side, sum.z + turn.z * side, sum.w + turn.w * side};
            }
        }
    }
}

static void SetAlpha(Node& node, float alpha) {
    if (CanvasGroup* group = node.Get<CanvasGroup>()) group->alpha = alpha;
    else if (Graphic* graphic = node.Get<Graphic>()) graphic->colour.a = alpha;
    else if (SpriteRenderer* sprite = node.Get<SpriteRenderer>()) sprite->colour.a = alpha;
}

void AnimationPlayer::Pose() {
    for (const auto& layer : layers) {
        Blend(*layer);
        // The mask is worked out once and kept until a part is added, the mask is changed or the
        // player is rebound.
        if (!layer->mask || layer->isMasked.size() == parts.size()) continue;
        layer->isMasked.clear();
        for (const Part& part : parts) {
            bool isInside = false;
            // A part is inside when its node, or one above it up to and including the player's
            // own, is named in the mask. With "Spine" in the mask, a "Hand" below it counts as
            // well. A missing node counts as outside.
            for (const Node* node = part.node.Get(); node && !isInside; node = node == &GetNode() ? nullptr : node->Parent())
                isInside = std::find(layer->mask->nodes.begin(), layer->mask->nodes.end(), node->name) != layer->mask->nodes.end();
            layer->isMasked.push_back(!isInside);
        }
    }
    Place();
}

// Starts each part from no change and lets the layers cover it in order, later ones over earlier
// ones, then writes only what a clip moves or has just let go.
void AnimationPlayer::Place() {
    for (size_t i = 0; i < parts.size(); i++) {
        Part& part = parts[i];
        Node* node = part.node.Get();
        if (!node) continue;
        Vec3 move, scale = Vec3::One();
        Quat turn;
        float alpha = 1, on = 1;
        bool isMoved[ClipTrack::Whats] = {};
        for (const auto& layer : layers) {
            // The size is tested first, since a layer may have no wishes yet, or have kept those
            // from when there were fewer parts.
            if (i >= layer->wishes.size() || layer->weight == 0 || (layer->mask && layer->isMasked[i])) continue;
            const Wish& wish = layer->wishes[i];
            const auto covers = [&](ClipTrack::What what) {                  // how much of what lies below it hides
                isMoved[what] |= wish.cover[what] > 0;
                return wish.cover[what] * layer->weight;
            };
            // Turns the sum into an average: a cover of 0.75 and a sum of 7.5 give 10, of which a
            // full layer then takes 0.75. It is used only where the cover is above 0.
            const auto part = [&](ClipTrack::What what) { return 1 / wish.cover[what]; };
            if (const float t = covers(ClipTrack::Move); t > 0) move = Lerp(move, wish.move * part(ClipTrack::Move), t);
            if (const float t = covers(ClipTrack::Scale); t > 0) scale = Lerp(scale, wish.scale * part(ClipTrack::Scale), t);
            if (const float t = covers(ClipTrack::Turn); t > 0)
                turn = t >= 1 ? wish.turn.Normalised() : Slerp(turn, wish.turn.Normalised(), t);
            if (const float t = covers(ClipTrack::Alpha); t > 0) alpha = Lerp(alpha, wish.alpha * part(ClipTrack::Alpha), t);
            if (const float t = covers(ClipTrack::On); t > 0) on = Lerp(on, wish.on * part(ClipTrack::On), t);
        }
        // Stores whether the part is moved now and is true if it is or was the last time. So rest
        // is written once after a clip lets go, and from then on other code may set the node.
        const auto changes = [&](ClipTrack::What what) { return std::exchange(part.isMoved[what], isMoved[what]) || isMoved[what]; };
        if (changes(ClipTrack::Move)) {
            // Move, turn and scale are applied on top of the rest pose. Alpha and on have no
            // stored rest and fall back to 1.
            const Vec3 place = part.place + move;
            node->GetRect() ? node->GetRect()->SetAnchoredPosition({place.x, place.y}) : node->SetLocalPosition(place);
        }
        if (changes(ClipTrack::Turn)) node->SetLocalRotation(part.turn * turn);
        if (changes(ClipTrack::Scale)) node->SetLocalScale(part.scale * scale);
        if (changes(ClipTrack::Alpha)) SetAlpha(*node, alpha);
        if (changes(ClipTrack::On)) node->SetActive(on >= 0.5f);
    }
}

// ---------------------------------------------------------------------------------------------------- time

void AnimationPlayer::Advance(float seconds, std::vector<Due>& due) {
    // Only collects what is due and calls nothing, because a callback may add layers or states
    // while these loops run over them.
    for (const auto& layer : layers) {
        layer->weight = MoveTowards(layer->weight, layer->target, layer->speed * seconds);
        for (const auto& state : layer->states) {
            state->weight = MoveTowards(state->weight, state->targetWeight, state->fadeSpeed * seconds);
            if (state->weight == 0 && state->targetWeight == 0) state->isPlaying = false;
            const Clip& clip = *state->clip;
            const float before = state->time, length = clip.length;
            // A clip that stands at its end is passed over, so its end isn't told again, but a
            // negative speed can still take it back.
            if (!state->isPlaying || (!clip.isLoop && before >= length && state->speed > 0)) continue;
            state->time += state->speed * seconds;
            if (!clip.isLoop) state->time = std::clamp(state->time, 0.f, length);
            // Time that stands still or runs backwards tells no events.
            if (state->time <= before) continue;

            // The start of the round that the step begins in: for a loop of 1 s going from 2.9 to
            // 3.1 it is 2. A clip that doesn't loop has one huge round starting at 0.
            const float round = clip.isLoop && length > 0 ? length : 1e9f, start = std::floor(before / round) * round;
            const auto isPassed = [&](float at) {        // begins with an event at 0, and ends with one at the very end
                const bool isLast = !clip.isLoop && at >= length;
                // A step covers its beginning but not its end, so an event on the border is told
                // once. From 2.9 to 3.1, an event at 0.95 passes at 2.95, and one at 0.05 passes
                // in the next round at 3.05. A step longer than a round still tells each event
                // once.
                return (start + at >= before && (start + at < state->time || (isLast && state->time >= length))) ||
                       (start + at < before && start + at + round < state->time);
            };
            if (state->targetWeight > 0)                 // a blow that was broken off doesn't land
                for (const ClipEvent& event : clip.events) if (isPassed(event.time)) due.push_back({state.get(), {}, &event});
            // Unlike the clip's own events, these are told during a fade out too. A normalised
            // time above 1 counts as the end.
            for (const ClipState::Event& event : state->events)
                if (isPassed(std::min(event.normalisedTime, 1.f) * length)) due.push_back({state.get(), event.callback, nullptr});
            // Compares finished rounds, so a loop tells its end in each step that completes one:
            // 2.9 to 3.1 goes from 2 to 3.
            if (state->onEnd && std::floor(state->time / std::max(length, 1e-6f)) > std::floor(before / std::max(length, 1e-6f)))
                due.push_back({state.get(), state->onEnd, nullptr});
        }
    }
}

// A list that is needed for a moment, again and again: its memory is kept, also when one is wanted inside another.
template <class T>
struct Borrowed : std::vector<T> {
    // Takes the spare memory and leaves an empty list behind, so a second one borrowed meanwhile
    // starts with its own.
    Borrowed() : std::vector<T>(std::exchange(Spare(), {})) {}
    ~Borrowed() {
        this->clear();
        Spare() = std::move(*this);
    }
    static std::vector<T>& Spare() {
        static std::vector<T> spare;
        return spare;
    }
};

// What is told may stop clips, play others, or destroy everything here.
void AnimationPlayer::Tell(std::vector<Due>& due) {
    const Ref<AnimationPlayer> self = this;
    for (const Due& each : due) {
        // Checked before each call, since the one before may have destroyed the player, and its
        // states with it.
        if (!self || !each.state) return;
        if (!each.event) {
            Guarded("AnimationPlayer", [&] { each.callback(); });
            continue;
        }
        // The listeners are gathered before the first is called, and as Refs, because a listener
        // may destroy others.
        Borrowed<Ref<Component>> listeners;
        const auto listen = [&](const Node& node) { for (const auto& component : node.Components()) listeners.push_back(component.get()); };
        listen(GetNode());
        for (const int part : each.state->parts) {
            const Node* node = parts[part].node.Get();
            // Several tracks can lead to one node. If its first component is already listed, the
            // whole node is, and it isn't told twice.
            const bool isKnown = !node || node == &GetNode() || node->Components().empty() ||
                                 std::find(listeners.begin(), listeners.end(), node->Components()[0].get()) != listeners.end();
            if (!isKnown) listen(*node);
        }
        const ClipRef clip = each.state->clip;           // keeps the event's texts
        for (const Ref<Component>& listener : listeners)
            if (listener) Guarded(listener->Type().name, [&] { listener->OnClipEvent(each.event->name, each.event->text); });
    }
}

// With 0 seconds it poses without moving time or telling anything. Listeners find the nodes in
// their new pose, and Tell comes last because this player may be gone after it.
void AnimationPlayer::Evaluate(float seconds) {
    Borrowed<Due> due;
    if (seconds > 0) Advance(seconds, due);
    Pose();
    if (!due.empty()) Tell(due);
}

// Only Step looks at this; a direct call of Evaluate still works.
void AnimationPlayer::Pause() { isPaused = true; }
void AnimationPlayer::Resume() { isPaused = false; }

// ---------------------------------------------------------------------------------------------------- all players

static std::vector<AnimationPlayer*> players;            // a gap where one stopped during a step

void AnimationPlayer::OnEnable() {
    players.push_back(this);
    ClipState* const first = playOnStart.empty() ? nullptr : Play(playOnStart);
    if (first) first->SetTime(0);                        // again whenever it comes out of a pool
}

// Leaves a gap instead of erasing, so the indices of a Step under way stay right; the next Step
// removes it.
void AnimationPlayer::OnDisable() { std::replace(players.begin(), players.end(), this, static_cast<AnimationPlayer*>(nullptr)); }

void Animation::Step() {
    std::erase(players, nullptr);
    // The count is taken beforehand, so a player enabled during the step first moves in the next
    // one. Going by index also survives growth of the list.
    for (size_t i = 0, count = players.size(); i < count; i++) {
        AnimationPlayer* player = players[i];
        if (!player || player->isPaused) continue;
        player->Evaluate(player->realTime ? Time::RealDelta() : Time::Delta());
    }
}
