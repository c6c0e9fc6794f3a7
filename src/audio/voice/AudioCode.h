#pragma once

#include "util/object/TypeInfo.h"

#include <optional>
#include <vector>

// Voice samples to bytes and back, through the native codec. A failure gives nothing, never a part. An offset
// counts bytes, and what lies behind it is taken; one outside of the data is a failure.
class AudioCode {
public:
    static TypeInfo Type;

    // Those of AMR-NB.
    enum AudioCodeMode { MR475, MR515, MR59, MR67, MR74, MR795, MR102, MR122, MRDTX, MODE_COUNT };

    using Encoded = std::optional<std::vector<std::uint8_t>>;
    using Decoded = std::optional<std::vector<float>>;

    static Encoded Compress(std::span<const float> samples, int offsetOfByte, int mode);
    static Encoded Compress_PCM(std::span<const std::uint8_t> samples, int offsetOfByte, int mode);
    static Decoded Decompress(std::span<const std::uint8_t> compressedData);

    static Encoded opus_Compress_floatArray(std::span<const float> samples, int offsetOfByte, int bitrate);
    static Encoded opus_Compress_PCM(std::span<const std::uint8_t> samples, int offsetOfByte, int bitrate);
    static Decoded opus_Decompress(std::span<const std::uint8_t> compressedData);

    static Encoded float_to_pcm(std::span<const float> samples, int offsetOfByte);
    static Decoded pcm_to_float(std::span<const std::uint8_t> samples);

    static void float_denoise(std::span<float> samples, int freq, int win);
};
