#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

// Mono speech to bytes and back; docs/voice.md has the formats. PCM is two bytes a sample, little end first,
// and an odd last byte is passed over. Output goes into the caller's memory, whose size is asked for first:
// it is 0 for what would fail. A call fails also when that memory is too small.
namespace OrvelMobile {

inline constexpr std::size_t mostVoiceSamples = 1 << 24; // that a call takes or gives

// AMR-NB, in the modes 0 to 7.
std::size_t AudioCode_CalcCompressSize(std::size_t sampleCount, int mode);
bool AudioCode_Compress(std::span<const float> samples, std::span<std::uint8_t> out, int mode);
bool AudioCode_Compress_PCM(std::span<const std::uint8_t> pcm, std::span<std::uint8_t> out, int mode);
std::size_t AudioCode_CalcDecompressSize(std::span<const std::uint8_t> data);
bool AudioCode_Decompress(std::span<const std::uint8_t> data, std::span<float> out);

// Opus. The size of an encoding is known only afterwards, so it waits until the same thread fetches it.
inline constexpr int opusSampleRate = 16000; // whatever the samples' own is
bool opus_encode_from_pcm(std::span<const std::uint8_t> pcm, std::size_t& outSize, int bitrate);
bool opus_encode_from_float(std::span<const float> samples, std::size_t& outSize, int bitrate);
std::size_t opus_get_encode_data(std::span<std::uint8_t> out);
std::size_t opus_get_decode_datasize(std::span<const std::uint8_t> data);
bool opus_decode_to_float(std::span<const std::uint8_t> data, std::span<float> out);

bool pcm_encode_from_float(std::span<const float> samples, std::span<std::uint8_t> out);
bool float_decode_from_pcm(std::span<const std::uint8_t> pcm, std::span<float> out);

// Looks at `win` samples at a time, 32 to 4096 of them. With other numbers the samples stay as they are.
void float_denoise(std::span<float> samples, int freq, int win);

} // namespace OrvelMobile
