#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <span>

// The libraries work on frames of 16-bit samples. These two cut such frames from the caller's samples and put
// them back.
namespace OrvelMobile::Samples {

inline std::size_t count(std::span<const float> samples) { return samples.size(); }
inline std::size_t count(std::span<const std::uint8_t> pcm) { return pcm.size() / 2; }

inline float toFloat(std::int16_t sample) { return sample / 32768.0f; }
inline std::int16_t toShort(float sample) {
    if (std::isnan(sample)) return 0;
    return static_cast<std::int16_t>(std::lrint(std::clamp(sample * 32768, -32768.0f, 32767.0f)));
}

// The frame that begins with that sample. Behind the end there is silence.
template <class Unit>
void readFrame(std::span<const Unit> from, std::size_t first, std::span<std::int16_t> frame) {
    const std::size_t there = std::min(frame.size(), count(from) - std::min(first, count(from)));
    if constexpr (std::same_as<Unit, float>)
        for (std::size_t i = 0; i < there; ++i) frame[i] = toShort(from[first + i]);
    else if (there > 0)
        std::memcpy(frame.data(), from.data() + first * 2, there * 2);
    std::ranges::fill(frame.subspan(there), 0);
}

// For a library whose output is `delay` samples late. What lies before the beginning or behind the end is
// dropped.
inline void writeFrame(std::span<const std::int16_t> frame, std::size_t first, std::size_t delay,
                       std::span<float> to) {
    for (std::size_t at = std::max(first, delay); at < std::min(first + frame.size(), to.size() + delay);
         ++at)
        to[at - delay] = toFloat(frame[at - first]);
}

} // namespace OrvelMobile::Samples
