#pragma once

#include <cmath>
#include <span>
#include <vector>

// Something like a voice: bursts of a hum whose pitch wanders. A steady tone would be taken for noise.
inline float spokenSample(std::size_t index, int frequency) {
    const double time = double(index) / frequency, turn = 2 * M_PI;
    const double phase = turn * 180 * time + 8 * std::sin(turn * 1.3 * time);
    const double loudness = std::max(0.0, -std::sin(turn * 2 * time));
    return float(loudness * (0.2 * std::sin(2 * phase) + 0.15 * std::sin(3 * phase) + 0.1 * std::sin(phase)));
}

inline std::vector<float> spoken(std::size_t count, int frequency) {
    std::vector<float> samples(count);
    for (std::size_t i = 0; i < count; ++i) samples[i] = spokenSample(i, frequency);
    return samples;
}

// 1 for the same sound, about 0 for an unrelated one. What is heard may be up to so many samples late.
inline double resemblance(std::span<const float> said, std::span<const float> heard, std::size_t latest = 0) {
    double best = 0;
    for (std::size_t delay = 0; delay <= latest; ++delay) {
        double both = 0, first = 0, second = 0;
        for (std::size_t i = 0; i < said.size() && i + delay < heard.size(); ++i) {
            both += said[i] * heard[i + delay];
            first += said[i] * said[i];
            second += heard[i + delay] * heard[i + delay];
        }
        best = std::max(best, both / std::sqrt(first * second));
    }
    return best;
}
