/*
 * Puts the playing sources through OpenAL voices and keeps those in step with the game's clock.
 * Open makes a context and a fixed set of voices; without them the other calls find no voice and
 * do nothing, and Hear gives silence. Start takes a voice and either attaches a clip's whole
 * buffer or opens a Vorbis stream with a queue of small buffers. From then on Step must run
 * regularly: it silences voices whose source has ended, renews volume and pitch, and refills the
 * streams.
 */
#include "engine/audio/AudioWorld.h"

#include "engine/base/Log.h"
#include "engine/object/Scene.h"
#include "engine/time/Time.h"

#include <AL/alc.h>
#include <AL/alext.h>
#include <cstdlib>

namespace {
constexpr int MostVoices = 32, StreamBuffers = 6;
constexpr float LongestInMemory = 8;                     // seconds; longer sounds are read while they play
// At 44,100 Hz, stereo, 16 bits, a second is 176,400 bytes. Six such buffers hold 1.5 seconds,
// which is how long a stream lasts between two Steps.
constexpr size_t StreamBytes = 44100;                    // a quarter of a second

template <class Function> Function Extension(const char* name) { return reinterpret_cast<Function>(alcGetProcAddress(nullptr, name)); }

ALCcontext* OpenCard() {
    constexpr ALCint limited[]{ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};        // who doesn't know the wish ignores it
    ALCdevice* const card = alcOpenDevice(nullptr);
    return card ? alcCreateContext(card, limited) : nullptr;
}

// Mixes as a card does, but only when it is asked to, and without a limiter: so it shows what is too loud.
ALCcontext* OpenLoopback() {
    if (!alcIsExtensionPresent(nullptr, "ALC_SOFT_loopback")) return nullptr;
    // Stereo floats at 44,100 Hz: Hear relies on this layout when it sizes its result.
    constexpr ALCint format[]{ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, 44100, 0};
    ALCdevice* const device = Extension<LPALCLOOPBACKOPENDEVICESOFT>("alcLoopbackOpenDeviceSOFT")(nullptr);
    return device ? alcCreateContext(device, format) : nullptr;
}

// The 16 bits match the two-byte samples that Read asks the decoder for.
ALenum FormatOf(OggVorbis_File& file) { return ov_info(&file, -1)->channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }

// Up to `most` bytes of 16-bit samples; at the end of a loop it goes on at the start.
std::vector<char> Read(OggVorbis_File& file, size_t most, bool loop) {
    std::vector<char> samples(most);
    size_t size = 0;
    while (size < most) {
        int section = 0;
        // One call may give less than was asked, so the loop goes on from `size`. Zero means the
        // end of the file, a negative count an error.
        const long count = ov_read(&file, samples.data() + size, int(std::min<size_t>(most - size, 1 << 16)), 0, 2, 1, &section);
        if (count > 0) size += size_t(count);
        else if (count < 0 || !loop || ov_pcm_seek(&file, 0) != 0) break;
    }
    samples.resize(size);
    return samples;
}
}

AudioWorld& AudioWorld::Get() {
    // Never destroyed, so the voices outlast whatever else is torn down at exit.
    static AudioWorld& world = *new AudioWorld;
    return world;
}

bool AudioWorld::Open(bool isUnheard) {
    // Having voices is the mark of being open, so a second call changes nothing, whichever kind it
    // asks for.
    if (!voices.empty()) return true;
    ALCcontext* const context = isUnheard ? OpenLoopback() : OpenCard();
    if (!context || !alcMakeContextCurrent(context)) {
        Log::Warning("[Audio] there is no sound card; the game goes on without sound.");
        return false;
    }
    // The device is asked for while its context still exists, and the context is released as
    // current before it is destroyed.
    std::atexit([] {
        ALCcontext* const last = alcGetCurrentContext();
        ALCdevice* const device = alcGetContextsDevice(last);
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(last);
        alcCloseDevice(device);
    });
    voices.resize(MostVoices);
    for (Voice& voice : voices) alGenSources(1, &voice.al);
    // Those that began before anything could be heard.
    for (AudioSource* each : Scenes::FindAll<AudioSource>()) if (each->IsPlaying()) Start(*each);
    return true;
}

std::vector<float> AudioWorld::Hear(int frames) {
    static const auto render = Extension<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT");
    // Two floats a frame, all zero at first, so the result is silence of the right length when
    // nothing is open.
    std::vector<float> samples(size_t(frames) * 2);
    if (!voices.empty()) render(alcGetContextsDevice(alcGetCurrentContext()), samples.data(), frames);
    return samples;
}

void AudioWorld::SetPaused(bool isPaused) {
    for (const Voice& voice : voices) {
        ALint state = 0;
        alGetSourcei(voice.al, AL_SOURCE_STATE, &state);
        // Only what was playing is paused and only what was paused resumes, so free and finished
        // voices don't start up.
        if (isPaused && state == AL_PLAYING) alSourcePause(voice.al);
        if (!isPaused && state == AL_PAUSED) alSourcePlay(voice.al);
    }
}

void AudioWorld::Load(const AudioClip& clip) {
    OggVorbis_File file;
    // The file is opened last, so the early returns before it have nothing to close. A buffer
    // other than 0 means the clip is already loaded; long clips keep 0, which sends Start to
    // streaming.
    if (voices.empty() || clip.data->buffer || clip.length > LongestInMemory || ov_fopen(clip.data->file.c_str(), &file) != 0) return;
    const std::vector<char> samples = Read(file, size_t(ov_pcm_total(&file, -1)) * ov_info(&file, -1)->channels * 2, false);
    alGenBuffers(1, &clip.data->buffer);
    alBufferData(clip.data->buffer, FormatOf(file), samples.data(), ALsizei(samples.size()), ALsizei(ov_info(&file, -1)->rate));
    ov_clear(&file);
}

// When all are taken, the oldest that would end by itself makes room. Voices stay where they are: a stream points into itself.
AudioWorld::Voice* AudioWorld::FreeVoice() {
    // Null when each voice holds a looping source; Start then gives up and the new sound isn't
    // heard.
    Voice* oldest = nullptr;
    for (Voice& voice : voices) {
        if (!voice.source) return &voice;
        if (!voice.source->loop && (!oldest || voice.source->startedAt < oldest->source->startedAt)) oldest = &voice;
    }
    if (oldest) Silence(*oldest);
    return oldest;
}

// Many blows at once are one sound, not a wall.
static bool IsTooSoon(AudioGroup* group) {
    if (!group || group->rest <= 0) return false;
    const double now = Time::RealNow();
    if (group->heardAt >= 0 && now - group->heardAt < group->rest) return true;
    // Noted only for a sound that passes, so a steady rattle isn't muted for good. With a rest of
    // 0.1, blows at 0, 0.05 and 0.12 give the first and the third.
    group->heardAt = now;
    return false;
}

void AudioWorld::Start(AudioSource& source) {
    // First give back the voice it may still have, so that a source never holds two.
    Stop(source);
    if (IsTooSoon(source.group.get())) return source.startedAt.reset();
    Voice* voice = FreeVoice();
    if (!voice) return;
    voice->clip = source.clip;
    Load(*source.clip);
    if (source.clip->data->buffer) {
        alSourcei(voice->al, AL_BUFFER, ALint(source.clip->data->buffer));
        alSourcei(voice->al, AL_LOOPING, source.loop);
        // Begins where the source's clock already is, so a sound that started before the card was
        // opened joins in the middle.
        alSourcef(voice->al, AL_SEC_OFFSET, source.Position());
    } else {
        if (ov_fopen(source.clip->data->file.c_str(), &voice->stream) != 0) return;
        voice->isStreaming = true;
        ov_time_seek(&voice->stream, source.Position());
        // Read does the looping of a stream. With AL_LOOPING on, OpenAL wouldn't report queued
        // buffers as processed and Refill would get none back.
        alSourcei(voice->al, AL_LOOPING, AL_FALSE);
        voice->buffers.resize(StreamBuffers);
        alGenBuffers(StreamBuffers, voice->buffers.data());
    }
    // Must come before the buffers are filled, as FillBuffer reads the source's loop flag.
    voice->source = &source;
    // A short rest of a file may fill fewer than six; the others stay in `buffers` and are deleted
    // by Silence.
    for (const ALuint buffer : voice->buffers) if (FillBuffer(*voice, buffer)) alSourceQueueBuffers(voice->al, 1, &buffer);
    Mix(*voice);
    alSourcePlay(voice->al);
}

void AudioWorld::Stop(AudioSource& source) {
    for (Voice& voice : voices) if (voice.source == &source) Silence(voice);
}

void AudioWorld::Silence(Voice& voice) {
    // The order matters: OpenAL changes AL_BUFFER only on a source that isn't playing, and deletes
    // only buffers that no source holds.
    alSourceStop(voice.al);
    alSourcei(voice.al, AL_BUFFER, 0);
    if (voice.isStreaming) {
        ov_clear(&voice.stream);
        alDeleteBuffers(ALsizei(voice.buffers.size()), voice.buffers.data());
        voice.buffers.clear();
        voice.isStreaming = false;
    }
    voice.source = nullptr;
    voice.clip = nullptr;
}

void AudioWorld::Mix(const Voice& voice) {
    static const std::shared_ptr<AudioGroup> master = AudioMixer::FindGroup("Master");
    const AudioSource& source = *voice.source;
    // A source in "Master" itself counts that volume once, not twice. With 0.5 for the source, 0.8
    // for its group and 0.5 for the master, the gain is 0.2.
    const float group = source.group && source.group != master ? source.group->volume : 1;
    alSourcef(voice.al, AL_GAIN, std::max(source.volume, 0.f) * group * master->volume);
    // OpenAL takes only pitches above zero.
    alSourcef(voice.al, AL_PITCH, std::max(source.pitch, 0.01f));
}

bool AudioWorld::FillBuffer(Voice& voice, ALuint buffer) {
    const std::vector<char> samples = Read(voice.stream, StreamBytes, voice.source->loop);
    // Nothing left to read: the buffer stays out of the queue, which runs empty at the end of the
    // sound.
    if (samples.empty()) return false;
    alBufferData(buffer, FormatOf(voice.stream), samples.data(), ALsizei(samples.size()), ALsizei(ov_info(&voice.stream, -1)->rate));
    return true;
}

void AudioWorld::Refill(Voice& voice) {
    ALint played = 0, state = 0;
    alGetSourcei(voice.al, AL_BUFFERS_PROCESSED, &played);
    // A buffer can be given new samples only once it is out of the queue. Each goes back at the
    // end, which keeps the order.
    for (; played > 0; played--) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(voice.al, 1, &buffer);
        if (FillBuffer(voice, buffer)) alSourceQueueBuffers(voice.al, 1, &buffer);
    }
    alGetSourcei(voice.al, AL_SOURCE_STATE, &state);
    if (state == AL_STOPPED) alSourcePlay(voice.al);     // a slow frame let it run dry
}

void AudioWorld::Step() {
    for (Voice& voice : voices) {
        if (!voice.source) continue;
        // The source's own state decides, not the card's, so a voice is freed also when the card
        // lags behind.
        if (!voice.source->IsPlaying()) {
            Silence(voice);
            continue;
        }
        Mix(voice);
        if (voice.isStreaming) Refill(voice);
    }
}
