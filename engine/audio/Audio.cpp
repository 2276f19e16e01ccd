/*
 * Finds sound clips and mixer groups and starts and stops sources, while AudioWorld does the
 * playing. A source keeps only the moment it started, and works out from the clock whether it
 * still plays and where it is.
 */
#include "engine/audio/AudioWorld.h"
#include "engine/base/Errors.h"
#include "engine/object/TextTree.h"
#include "engine/resources/Files.h"
#include "engine/time/Time.h"

#include <map>

COMPONENT_TYPE(AudioSource)

std::shared_ptr<const AudioClip> AudioClip::Find(const std::string& path) {
    static std::map<std::string, std::shared_ptr<const AudioClip>> clips;
    if (const auto found = clips.find(path); found != clips.end()) return found->second;
    const std::string file = (Files::Root() / (path + ".ogg")).string();
    OggVorbis_File ogg;
    // A file that can't be opened is remembered as null, so it isn't tried again.
    if (ov_fopen(file.c_str(), &ogg) != 0) return clips[path] = nullptr;
    const auto clip = std::make_shared<AudioClip>();
    // Without a slash, rfind gives npos, and adding 1 wraps to 0, so the whole path is the name.
    clip->name = path.substr(path.rfind('/') + 1);
    clip->length = float(ov_time_total(&ogg, -1));
    clip->data = std::make_shared<ClipData>(ClipData{file});
    ov_clear(&ogg);
    return clips[path] = clip;
}

void AudioClip::LoadData() const { AudioWorld::Get().Load(*this); }

// ---------------------------------------------------------------------------------------------------- groups

// content/mixer.txt: a group, its volume and perhaps its rest on each line.
const std::vector<std::shared_ptr<AudioGroup>>& AudioMixer::Groups() {
    static const auto groups = [] {
        // Master is always there and always first; a line of that name changes its volume instead
        // of adding a second one.
        std::vector<std::shared_ptr<AudioGroup>> read{std::make_shared<AudioGroup>(AudioGroup{"Master", 1})};
        for (const TextLine& line : ReadTextTree(Files::Read("mixer.txt").value_or(""), "mixer.txt").below) {
            const auto words = SplitOutside(line.name, ' ');
            if (words.size() != 2 && words.size() != 3) throw FormatError(line.where + ": a group has a name, a volume, and maybe a rest");
            const auto number = [&](size_t at) { return float(Value{words[at], line.where}.Number()); };
            AudioGroup group{words[0], number(1)};
            if (words.size() == 3) group.rest = number(2);
            if (group.name == "Master") read[0]->volume = group.volume;
            else read.push_back(std::make_shared<AudioGroup>(group));
        }
        return read;
    }();
    return groups;
}

std::shared_ptr<AudioGroup> AudioMixer::FindGroup(const std::string& name) {
    for (const auto& group : Groups()) if (group->name == name) return group;
    return nullptr;
}

bool AudioMixer::Open() { return AudioWorld::Get().Open(false); }
bool AudioMixer::OpenUnheard() { return AudioWorld::Get().Open(true); }
std::vector<float> AudioMixer::Hear(int frames) { return AudioWorld::Get().Hear(frames); }
void AudioMixer::SetPaused(bool isPaused) { AudioWorld::Get().SetPaused(isPaused); }
void AudioMixer::Step() { AudioWorld::Get().Step(); }

// ---------------------------------------------------------------------------------------------------- sources

void AudioSource::OnSettings() { if (!clipName.empty()) clip = AudioClip::Find(clipName); }
void AudioSource::OnEnable() { if (playOnStart) Play(); }
void AudioSource::OnDisable() { Stop(); }

void AudioSource::Play(float from) {
    if (!clip || !IsActive()) return;
    // Puts the start back in time: from 2 s at pitch 2 it lies 1 s ago, which Position turns into
    // 2 again.
    startedAt = Time::RealNow() - from / pitch;
    AudioWorld::Get().Start(*this);
}

void AudioSource::Stop() {
    // Clears the start and tells AudioWorld only if there was one, so stopping twice does no more
    // than stopping once.
    if (std::exchange(startedAt, std::nullopt)) AudioWorld::Get().Stop(*this);
}

// A sound that doesn't loop ends when the time passed, multiplied by the pitch, reaches its
// length.
bool AudioSource::IsPlaying() const { return startedAt && clip && (loop || (Time::RealNow() - *startedAt) * pitch < clip->length); }

float AudioSource::Position() const {
    if (!IsPlaying()) return 0;
    // Wraps for loops: 4.5 s into a clip of 2 s is position 0.5.
    return std::fmod(float((Time::RealNow() - *startedAt) * pitch), clip->length);
}
