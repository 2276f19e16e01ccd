// Sounds. Lengths and play states are right also without a sound card.
#pragma once

#include "engine/object/Node.h"

#include <optional>

struct ClipData;

class AudioClip {
public:
    std::string name;
    float length = 0;                                    // seconds
    void LoadData() const;                               // now instead of when first played
    static std::shared_ptr<const AudioClip> Find(const std::string& path);   // "Music/BGM"; none on a miss

private:
    friend class AudioWorld;
    std::shared_ptr<ClipData> data;
};

struct AudioGroup {
    std::string name;
    float volume = 1;
    float rest = 0;                                      // seconds; what begins sooner after another of the group isn't heard
    double heardAt = -1;                                 // real seconds
};

namespace AudioMixer {
const std::vector<std::shared_ptr<AudioGroup>>& Groups();                    // "Master" among them
std::shared_ptr<AudioGroup> FindGroup(const std::string& name);
bool Open();                                             // the sound card; without it nothing is heard
bool OpenUnheard();                                      // in its place: what it would play is taken with Hear
std::vector<float> Hear(int frames);                     // the next 44,100th parts of a second, left and right; 1 is full scale
void SetPaused(bool isPaused);                           // while the game is away
void Step();                                             // once a frame
}

class AudioSource : public Component {
    COMPONENT(AudioSource, Component, clipName, volume, pitch, loop, playOnStart)
public:
    std::shared_ptr<const AudioClip> clip;
    std::shared_ptr<AudioGroup> group;                   // none: "Master"
    std::string clipName;
    float volume = 1, pitch = 1;
    bool loop = false, playOnStart = false;

    void Play(float from = 0);                           // seconds
    void Stop();
    bool IsPlaying() const;
    float Position() const;                              // seconds
    void OnSettings() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class AudioWorld;
    std::optional<double> startedAt;                     // real seconds; none while it is stopped
};
