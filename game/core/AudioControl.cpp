/*
 * Plays music through one source on this component's own node and sound effects through sources
 * borrowed from Pool_Sound. Names go through Find, which caches each one's clip and mixer group.
 * The music's volume is the player's setting times musicFade, so a fade and a changed setting can
 * meet without one undoing the other. OnCreate has to run first, since it sets inst and music;
 * Init also needs loaded player data, which RefreshMusicScale reads without asking. OnFrame runs
 * down the waits that ShowSingleSFX and ShowChangeSFX start.
 */
#include "game/core/AudioControl.h"

#include "engine/base/Log.h"
#include "engine/time/Time.h"
#include "game/core/DataContral.h"
#include "game/core/EngineExtension.h"
#include "game/core/effects/ParticleDestroySelf.h"
#include "game/core/effects/Pool_Sound.h"
#include "game/core/save/PlayerInfo.h"

COMPONENT_TYPE(AudioControl)

// The first buttons are pressed while the save still loads.
static float SFXScale() { return DataContral::HasWorld() ? DataContral::PlayerData().SFXScale : 1; }

void AudioControl::OnCreate() {
    inst = this;
    music = &GetNode().GetOrAdd<AudioSource>();
    music->clip = nullptr;
    GetNode().SurviveScenes();
}

void AudioControl::Init() {
    RefreshMusicScale();
    RefreshSFXScale();
    Preloading();
}

void AudioControl::PreloadSFX(const std::string& name) { if (const auto clip = GetClip(name)) clip->LoadData(); }

void AudioControl::Preloading() {
    // This one is only looked up and cached; the effects below have their data loaded too.
    GetClip("BGM");
    PreloadSFX("弓攻击音效");
    // Variants count from 1: "走路" with 7 loads "走路1" to "走路7".
    for (const auto& [name, variants] : {std::pair{"近战武器+飞镖攻击", 3}, {"怪物受击", 4}, {"走路", 7}, {"金币拾取", 8}})
        for (int i = 1; i <= variants; i++) PreloadSFX(name + std::to_string(i));
}

void AudioControl::RefreshMusicScale() { music->volume = DataContral::PlayerData().MusicScale * musicFade; }

// A loop keeps its own share: at 0.5 under a setting of 0.8 it plays at 0.4. Sounds from
// PlaySFXOnce aren't touched and end at the volume they began with.
void AudioControl::RefreshSFXScale() {
    const float scale = SFXScale();
    for (auto& [name, loop] : loops) if (loop.source) loop.source->volume = scale * loop.volume;
    for (auto& [name, single] : singles) if (single.source) single.source->volume = scale;
}

const AudioControl::Sound& AudioControl::Find(const std::string& name) {
    // A name without a clip gets an entry as well, so it is searched for only once. Entries of a
    // std::map stay where they are, so the returned reference outlives later insertions.
    const auto [found, isNew] = sounds.try_emplace(name);
    if (isNew) found->second = {AudioClip::Find("Music/" + name), GetMixerGroup(name, true)};
    return found->second;
}

// "怪物受击3" belongs to the group "怪物受击". Without a group of its own a sound goes to "Master".
std::shared_ptr<AudioGroup> AudioControl::GetMixerGroup(std::string name, bool removeDigits) const {
    if (removeDigits) name = ToolManager::RemoveNumbers(name);
    const auto own = AudioMixer::FindGroup(name);
    return own ? own : AudioMixer::FindGroup("Master");
}

// ---- music

void AudioControl::ShowMusic(const std::string& name) { if (inst) inst->PlayMusic(name); }

void AudioControl::PlayMusic(const std::string& name, float from) {
    // A fade that still ran would go on changing musicFade under the new piece.
    fading.Stop();
    musicFade = 1;
    // The place has to be read before the clip is replaced, and stored under the old name before
    // currentMusic changes.
    musicPlaces[currentMusic] = music->Position();
    music->clip = GetClip(name);
    music->group = GetMixerGroup(name, true);
    // FadeTo passes nextMusic itself as the name; assigning it to itself changes nothing.
    currentMusic = nextMusic = name;
    RefreshMusicScale();
    music->Play(from);
}

void AudioControl::FadeToMusic(const std::string& name) { if (inst && name != inst->nextMusic) inst->FadeTo(name); }

// Who turns back at a border while the music fades hears it grow again.
void AudioControl::FadeTo(const std::string& name) {
    // Set before the fade ends, so that FadeToMusic ignores further calls for the same piece
    // meanwhile.
    nextMusic = name;
    if (name == currentMusic) return void(FadeMusic(1));
    FadeMusic(0).OnComplete({this, [this] {
        // A piece that was never left has no place yet; the map then gives 0, its beginning.
        PlayMusic(nextMusic, musicPlaces[nextMusic]);
        // PlayMusic has put the fade back to 1. Without this the new piece would have nothing to
        // grow from.
        musicFade = 0;
        RefreshMusicScale();
        FadeMusic(1);
    }});
}

// Starts from the share reached so far, not from 0 or 1. Turning back at 0.4 climbs the remaining
// 0.6 in the same quarter of a second.
Tween& AudioControl::FadeMusic(float to) {
    constexpr float half = 0.25f;                        // seconds
    fading.Stop();
    const auto set = [this](float share) {
        musicFade = share;
        RefreshMusicScale();
    };
    fading = Tweens::Value(musicFade, to, half, set, this).SetRealTime();
    return fading;
}

void AudioControl::StopMusic() {
    music->Stop();
    music->clip = nullptr;
}

// Writes the volume of the source directly and leaves musicFade alone, so the next
// RefreshMusicScale brings the player's setting back.
void AudioControl::TempChangeMusicScale(float scale, float seconds) {
    const auto set = [source = music](float value) { if (source) source->volume = value; };
    Tweens::Value(music->volume, scale, seconds, set, this).SetEase(Ease::Linear);
}

// ---- sounds

AudioSource* AudioControl::Spawn(const char* kind, const std::string& name) {
    Node* const node = Pool_Sound::GetResources(kind);
    if (!node) return nullptr;
    AudioSource& source = node->Need<AudioSource>();
    node->name = name;
    const Sound& sound = Find(name);
    source.clip = sound.clip;
    source.group = sound.group;
    // A node from the pool may still carry the volume and pitch of its last play.
    source.volume = SFXScale();
    source.pitch = 1;
    return &source;
}

Node* AudioControl::PlaySFXOnce(const std::string& name, const std::string& key, float time, float pitch, float volume) {
    const auto clip = GetClip(name);
    if (!clip) {
        Log::Info("没有这个音乐:" + name);
        return nullptr;
    }
    AudioSource* const source = Spawn("SFX_Once", name);
    if (!source) return nullptr;
    // The key is taken as it stands, digits included, and replaces the group that Spawn found by
    // the clip's name.
    if (!key.empty()) source->group = GetMixerGroup(key, false);
    source->volume = SFXScale() * volume;
    source->pitch = pitch;
    source->Play();
    // With time 0 a clip of 1.5 seconds keeps its node for 1.6; any other time is taken as given.
    source->GetNode().Need<ParticleDestroySelf>().RefreshTime(time == 0 ? clip->length + 0.1f : time);
    return &source->GetNode();
}

void AudioControl::ShowRandomSFX(const std::string& name, int variantCount, int maxConcurrent) {
    if (inst) inst->PlayRandom(name, variantCount, maxConcurrent);
}

void AudioControl::PlayRandom(const std::string& name, int variantCount, int maxConcurrent) {
    if (name.empty() || variantCount < 1) return;
    std::vector<Playing>& playing = randoms[name];
    // A node that went back to the pool may play something else by now.
    std::erase_if(playing, [](const Playing& each) { return !each.node || Pool_Sound::NumberOf(each.node.Get()) != each.number; });
    // The limit is checked after the finished ones are gone and before a node is borrowed. Below 1
    // there is no limit.
    if (maxConcurrent >= 1 && int(playing.size()) >= maxConcurrent) return;
    Node* const node = PlaySFXOnce(EngineExtension::AddRandomNum(name, variantCount), "", 0, 1, 1);
    // One that came too soon after another isn't heard, and takes no place from the next.
    if (node && node->Need<AudioSource>().IsPlaying()) playing.push_back({node, Pool_Sound::NumberOf(node)});
}

void AudioControl::ShowSingleSFX(const std::string& name, float time) {
    const auto clip = GetClip(name);
    if (!clip) return;
    Single& single = singles[name];
    // One source per name is kept for later plays and only replaced once its Ref is empty.
    if (!single.source) single = {Spawn("SFX_Single", name), 0};
    if (!single.source || single.secondsLeft > 0) return;
    single.secondsLeft = time == 0 ? clip->length : time;
    single.source->Play();
}

void AudioControl::ShowLoopSFX(const std::string& name) {
    if (loops.contains(name)) return;
    AudioSource* const source = Spawn("SFX_Loop", name);
    if (!source) return;
    source->Play();
    loops[name] = {source, 1};
}

void AudioControl::HideLoopSFX(const std::string& name) {
    const auto found = loops.find(name);
    if (found == loops.end()) return;
    // The source may be gone already; the entry is erased all the same, so that the loop can be
    // started again.
    if (AudioSource* const source = found->second.source.Get()) Pool_Sound::RemoveResources(&source->GetNode());
    loops.erase(found);
}

// The name is copied, because HideLoopSFX erases the entry that holds it.
void AudioControl::HideAllLoopSFX() {
    while (!loops.empty()) HideLoopSFX(std::string(loops.begin()->first));
}

void AudioControl::SetLoopSFXVolume(const std::string& name, float volume) {
    const auto found = loops.find(name);
    if (found == loops.end()) return;
    // Kept apart from the player's setting, so that RefreshSFXScale can multiply the two anew.
    found->second.volume = volume;
    if (found->second.source) found->second.source->volume = SFXScale() * volume;
}

void AudioControl::PreloadChangeMusic(ChangeMusicData sound) {
    PreloadSFX(sound.Key);
    changes.insert_or_assign(sound.Key, std::move(sound));
}

void AudioControl::ShowChangeSFX(const std::string& name) {
    const auto found = changes.find(name);
    if (found == changes.end()) return Log::Info("没有此项变调音乐配置！！！！！");
    ChangeMusicData& sound = found->second;
    // A play that comes too soon changes nothing: neither the step nor the time until the reset.
    if (sound.IntervalTimeValue > 0) return;
    sound.IntervalTimeValue = sound.IntervalTime;
    // Has to be asked before the time is filled again in the next line. With 3 steps of 0.1 the
    // pitches are 1, 1.1, 1.2 and then 1 again.
    if (sound.TimeValue == 0) sound.NumValue = 0;
    sound.TimeValue = sound.ResetTime;
    PlaySFXOnce(name, "", 0, 1 + sound.OnceValue * float(sound.NumValue), 1);
    sound.NumValue = sound.NumValue + 1 >= sound.AllNum ? 0 : sound.NumValue + 1;
}

void AudioControl::ShowTalk() { if (inst) inst->StartRoutine(inst->IShowTalk()); }

Routine AudioControl::IShowTalk() {
    // Chosen once, so that one talk keeps to one set of clips.
    const std::string voice = ToolManager::Probability(50) ? "speech_" : "speech_sound_";
    for (const int syllable : ToolManager::getRandoms(ToolManager::getRandoms(3, 6), 1, 10)) {
        PlaySFXOnce(voice + std::to_string(syllable), "speech", 0, 1, 1);
        co_await Seconds(0.1f);
    }
}

void AudioControl::OnFrame() {
    // Stops at exactly 0, which ShowChangeSFX compares with to find the lowest step.
    const auto runDown = [](float& secondsLeft) { secondsLeft = std::max(secondsLeft - Time::Delta(), 0.f); };
    for (auto& [name, single] : singles) runDown(single.secondsLeft);
    for (auto& [name, sound] : changes) {
        runDown(sound.TimeValue);
        runDown(sound.IntervalTimeValue);
    }
}
