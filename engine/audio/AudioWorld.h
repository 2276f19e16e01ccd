// The sound card behind the sources. Whether a source plays is a matter of the game's clock; the card only makes it heard.
#pragma once

#include "engine/audio/Audio.h"

#include <AL/al.h>
#include <vorbis/vorbisfile.h>

struct ClipData {
    std::string file;
    ALuint buffer = 0;                                   // all of a short sound, once it was loaded
};

class AudioWorld {
public:
    static AudioWorld& Get();
    bool Open(bool isUnheard);
    std::vector<float> Hear(int frames);
    void SetPaused(bool isPaused);
    void Load(const AudioClip& clip);
    void Start(AudioSource& source);
    void Stop(AudioSource& source);
    void Step();

private:
    // One sound that is heard.
    struct Voice {
        ALuint al = 0;
        AudioSource* source = nullptr;                   // none: free
        std::shared_ptr<const AudioClip> clip;
        OggVorbis_File stream{};                         // of a long sound
        bool isStreaming = false;
        std::vector<ALuint> buffers;                     // of the stream
    };
    Voice* FreeVoice();
    static void Mix(const Voice& voice);
    static void Refill(Voice& voice);
    static bool FillBuffer(Voice& voice, ALuint buffer);
    static void Silence(Voice& voice);

    std::vector<Voice> voices;                           // none without a sound card
};
