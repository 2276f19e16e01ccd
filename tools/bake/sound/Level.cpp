/*
 * Measures how loud samples are to the ear, and how high they reach. Moments filters each channel
 * through Shelf and HighPass, sums the squares by tenths of a second and joins four neighbouring
 * tenths into one power. Loudness averages these powers behind two gates, LoudestMoment takes the
 * greatest, and Peak looks at the unfiltered samples.
 */
#include "tools/bake/sound/Level.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sound {
namespace {

struct Biquad {
    double b0, b1, b2, a1, a2, z1 = 0, z2 = 0;

    // z1 and z2 carry the filter's past, so each channel needs its own filter. z1 is set before z2
    // because it needs the z2 of the sample before.
    double operator()(double in) {
        const double out = b0 * in + z1;
        z1 = b1 * in - a1 * out + z2;
        z2 = b2 * in - a2 * out;
        return out;
    }
};

// The two filters of ITU-R BS.1770, for any rate.
Biquad Shelf(double rate) {
    const double k = std::tan(std::numbers::pi * 1681.974450955533 / rate), q = 0.7071752369554196;
    const double high = std::pow(10, 3.999843853973347 / 20), band = std::pow(high, 0.4996667741545416);
    const double a0 = 1 + k / q + k * k;
    return {(high + band * k / q + k * k) / a0, 2 * (k * k - high) / a0, (high - band * k / q + k * k) / a0,
            2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

Biquad HighPass(double rate) {
    const double k = std::tan(std::numbers::pi * 38.13547087602444 / rate), q = 0.5003270373238773;
    const double a0 = 1 + k / q + k * k;
    return {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

// The floor keeps silence finite: power 0 gives -0.691 - 120 = -120.691.
double Lufs(double power) { return -0.691 + 10 * std::log10(std::max(power, 1e-12)); }

// Power of 0.4 s each, every 0.1 s. One channel counts as heard from both sides.
std::vector<double> Moments(const Samples& samples) {
    const size_t step = size_t(samples.rate / 10), frames = samples.data.size() / size_t(samples.channels);
    // At least four tenths, so even the shortest sound yields one moment. 100000 frames at 44100
    // Hz give steps of 4410, 23 tenths and 20 moments.
    std::vector<double> tenths(std::max<size_t>(4, (frames + step - 1) / step), 0.0);
    for (int channel = 0; channel < samples.channels; ++channel) {
        Biquad shelf = Shelf(samples.rate), high = HighPass(samples.rate);
        for (size_t i = 0; i < frames; ++i) {
            const double heard = high(shelf(samples.data[i * size_t(samples.channels) + size_t(channel)]));
            tenths[i / step] += heard * heard * (samples.channels == 1 ? 2 : 1);
        }
    }
    std::vector<double> moments;
    for (size_t i = 0; i + 4 <= tenths.size(); ++i)
        moments.push_back((tenths[i] + tenths[i + 1] + tenths[i + 2] + tenths[i + 3]) / double(4 * step));
    return moments;
}

double MeanAbove(const std::vector<double>& moments, double gate) {
    double sum = 0;
    int count = 0;
    for (const double power : moments)
        if (Lufs(power) > gate) {
            sum += power;
            ++count;
        }
    return count == 0 ? 0 : sum / count;
}

}

float Loudness(const Samples& samples) {
    const auto moments = Moments(samples);
    // The first gate drops moments at or below -70 LUFS, the second those 10 or more below the
    // mean of the rest. For a mean of -20 only moments above -30 count.
    return float(Lufs(MeanAbove(moments, Lufs(MeanAbove(moments, -70)) - 10)));
}

float LoudestMoment(const Samples& samples) { return float(Lufs(std::ranges::max(Moments(samples)))); }

float Peak(const Samples& samples) {
    float peak = 0;
    for (const float value : samples.data) peak = std::max(peak, std::abs(value));
    return peak;
}

}
