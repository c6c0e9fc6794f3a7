/*
 * Wraps the native voice codec in functions that return buffers of their own, or nothing when the
 * input or the codec refuses. The encoders first skip a byte offset, then size the output for what
 * remains. Most calls go through outputOf, which allocates and then lets the codec fill the
 * memory; the opus encoders go through opusOf, as their size is known only after encoding.
 * Denoising alone works in place.
 */
#include "audio/voice/AudioCode.h"

#include "native/codec/VoiceCodec.h"

constinit TypeInfo AudioCode::Type{describeStatic("AudioCode")};

namespace {

// Moves the start of the span forward by an offset in bytes, whatever the unit. For floats an
// offset of 8 skips two samples, and one of 6 skips a single sample, as the division drops the
// rest. An offset equal to the whole size passes and leaves an empty span.
template <class Unit> bool skipBytes(std::span<const Unit>& samples, int offset) {
    if (offset < 0 || static_cast<std::size_t>(offset) > samples.size_bytes()) return false;
    samples = samples.subspan(offset / sizeof(Unit));
    return true;
}

// What the codec makes of the input, in memory of that size.
template <class Unit, class Entry, class Input, class... More>
std::optional<std::vector<Unit>> outputOf(Entry entry, std::size_t size, Input input, More... more) {
    // The vector has its full size before the call, because the codec writes through a span and
    // can't make it grow.
    std::vector<Unit> output(size);
    if (!entry(input, output, more...)) return std::nullopt;
    return output;
}

template <class Entry, class Unit>
AudioCode::Encoded opusOf(Entry encode, std::span<const Unit> samples, int offset, int bitrate) {
    std::size_t size = 0;
    // This call yields only the size. The data stays with the codec until opus_get_encode_data
    // fetches it, so the two calls belong together.
    if (!skipBytes(samples, offset) || !encode(samples, size, bitrate)) return {};
    std::vector<std::uint8_t> data(size);
    OrvelMobile::opus_get_encode_data(data);
    return data;
}

} // namespace

AudioCode::Encoded AudioCode::Compress(std::span<const float> samples, int offsetOfByte, int mode) {
    if (!skipBytes(samples, offsetOfByte)) return {};
    // Counts the samples left after the offset, the same ones that are passed on for compression.
    const std::size_t size = OrvelMobile::AudioCode_CalcCompressSize(samples.size(), mode);
    return outputOf<std::uint8_t>(OrvelMobile::AudioCode_Compress, size, samples, mode);
}

AudioCode::Encoded AudioCode::Compress_PCM(std::span<const std::uint8_t> samples, int offsetOfByte,
                                           int mode) {
    if (!skipBytes(samples, offsetOfByte)) return {};
    // The size is reckoned in samples and PCM takes two bytes for each, so 320 bytes count as 160.
    const std::size_t size = OrvelMobile::AudioCode_CalcCompressSize(samples.size() / 2, mode);
    return outputOf<std::uint8_t>(OrvelMobile::AudioCode_Compress_PCM, size, samples, mode);
}

AudioCode::Decoded AudioCode::Decompress(std::span<const std::uint8_t> compressedData) {
    // The compressed data itself tells how much room its decoded form needs.
    const std::size_t size = OrvelMobile::AudioCode_CalcDecompressSize(compressedData);
    return outputOf<float>(OrvelMobile::AudioCode_Decompress, size, compressedData);
}

AudioCode::Encoded AudioCode::opus_Compress_floatArray(std::span<const float> samples, int offsetOfByte,
                                                       int bitrate) {
    return opusOf(OrvelMobile::opus_encode_from_float, samples, offsetOfByte, bitrate);
}

AudioCode::Encoded AudioCode::opus_Compress_PCM(std::span<const std::uint8_t> samples, int offsetOfByte,
                                                int bitrate) {
    return opusOf(OrvelMobile::opus_encode_from_pcm, samples, offsetOfByte, bitrate);
}

AudioCode::Decoded AudioCode::opus_Decompress(std::span<const std::uint8_t> compressedData) {
    const std::size_t size = OrvelMobile::opus_get_decode_datasize(compressedData);
    return outputOf<float>(OrvelMobile::opus_decode_to_float, size, compressedData);
}

AudioCode::Encoded AudioCode::float_to_pcm(std::span<const float> samples, int offsetOfByte) {
    // The limit applies to what remains after the offset, so a longer recording can be converted
    // from a later start.
    if (!skipBytes(samples, offsetOfByte) || samples.size() > OrvelMobile::mostVoiceSamples) return {};
    return outputOf<std::uint8_t>(OrvelMobile::pcm_encode_from_float, samples.size() * 2, samples);
}

AudioCode::Decoded AudioCode::pcm_to_float(std::span<const std::uint8_t> samples) {
    // Two bytes make one float, and an odd last byte adds none: 7 bytes give room for 3 samples.
    if (samples.size() / 2 > OrvelMobile::mostVoiceSamples) return {};
    return outputOf<float>(OrvelMobile::float_decode_from_pcm, samples.size() / 2, samples);
}

void AudioCode::float_denoise(std::span<float> samples, int freq, int win) {
    // The caller's samples are overwritten, so whoever needs the originals must copy them first.
    OrvelMobile::float_denoise(samples, freq, win);
}
