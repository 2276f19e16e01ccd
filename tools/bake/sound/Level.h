#pragma once

#include "tools/bake/sound/Synth.h"

namespace sound {

// LUFS of the whole, pauses left out.
float Loudness(const Samples& samples);

// LUFS of the loudest 0.4 seconds.
float LoudestMoment(const Samples& samples);

float Peak(const Samples& samples);

}
