// Music and sounds, by the names of their clips.
//
//     AudioControl::ShowSFX("按钮点击");
//     AudioControl::ShowRandomSFX("怪物受击", 4, 4);                          // one of four, never more than four at a time
// The static ones are silent while there is no AudioControl.
#pragma once

#include "engine/audio/Audio.h"
#include "engine/time/Tween.h"

#include <map>

// A sound that climbs by a step with each play: coins that are counted, blows in a row.
struct ChangeMusicData {
    std::string Key;                                     // the clip
    float ResetTime = 0;                                 // so long without a play, and it begins at the lowest step again
    int AllNum = 0;                                      // number of steps
    float OnceValue = 0;                                 // pitch of a step
    float IntervalTime = 0;                              // sooner than this it isn't played again
    int NumValue = 0;                                    // the next step
    float TimeValue = 0, IntervalTimeValue = 0;          // what is left of both times
};

class AudioControl : public Component {
    COMPONENT(AudioControl, Component)
public:
    static inline Ref<AudioControl> inst;                // none before the game has started it

    void Init();                                         // volumes, and the clips that are heard most
    void RefreshMusicScale();                            // after the player changed his setting
    void RefreshSFXScale();

    static void ShowMusic(const std::string& name);      // from its beginning
    static void FadeToMusic(const std::string& name);    // in half a second, and it goes on where it was left
    void StopMusic();
    void TempChangeMusicScale(float scale, float seconds);
    void SetPos(Vec3 position) { GetNode().SetPosition(position); }
    const std::string& CurrentMusic() const { return currentMusic; }

    static void ShowSFX(const std::string& name, float time = 0, float pitch = 1, float volume = 1) {
        if (inst) inst->PlaySFXOnce(name, "", time, pitch, volume);
    }
    static void ShowSFX(const std::string& name, const std::string& key) { if (inst) inst->PlaySFXOnce(name, key, 0, 1, 1); }
    // `key` names the group of the mixer instead of the clip; `time` is how long it lasts, 0 for the whole clip.
    Node* PlaySFXOnce(const std::string& name, const std::string& key, float time, float pitch, float volume);
    static void ShowRandomSFX(const std::string& name, int variantCount, int maxConcurrent);   // 0: as many as you like
    void ShowSingleSFX(const std::string& name, float time);                 // not again before it is over

    void ShowLoopSFX(const std::string& name);
    void HideLoopSFX(const std::string& name);
    void HideAllLoopSFX();
    void SetLoopSFXVolume(const std::string& name, float volume);

    void PreloadChangeMusic(ChangeMusicData sound);      // once, before it is played
    void ShowChangeSFX(const std::string& name);
    static void ShowTalk();                              // some syllables of nobody's language

    std::shared_ptr<const AudioClip> GetClip(const std::string& name) { return Find(name).clip; }
    bool ChackClip(const std::string& name) { return GetClip(name) != nullptr; }
    void PreloadSFX(const std::string& name);            // so that its first play doesn't wait for the disk
    std::shared_ptr<AudioGroup> GetMixerGroup(std::string name, bool removeDigits) const;

    void OnCreate() override;
    void OnFrame() override;

private:
    void Preloading();
    void PlayMusic(const std::string& name, float from = 0);
    void FadeTo(const std::string& name);
    Tween& FadeMusic(float to);
    void PlayRandom(const std::string& name, int variantCount, int maxConcurrent);
    struct Sound {
        std::shared_ptr<const AudioClip> clip;           // none when there is none of that name
        std::shared_ptr<AudioGroup> group;
    };
    const Sound& Find(const std::string& name);
    struct Loop { Ref<AudioSource> source; float volume = 1; };
    struct Single { Ref<AudioSource> source; float secondsLeft = 0; };
    struct Playing { Ref<Node> node; uint64_t number; };
    AudioSource* Spawn(const char* kind, const std::string& name);
    Routine IShowTalk();

    Ref<AudioSource> music;
    std::string currentMusic, nextMusic;                 // two while it fades
    std::map<std::string, float> musicPlaces;            // seconds, where each piece was left
    float musicFade = 1;
    Tween fading;
    std::map<std::string, Sound> sounds;
    std::map<std::string, Loop> loops;
    std::map<std::string, Single> singles;
    std::map<std::string, std::vector<Playing>> randoms;
    std::map<std::string, ChangeMusicData> changes;
};
