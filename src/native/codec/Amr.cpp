/*
 * Converts voice samples to AMR data and back: a fixed text at the start, then frames of 160
 * samples, each with a header byte that tells its size. The functions that calculate sizes and
 * those that convert rest on the same table and the same frame count, so a buffer sized by the
 * former suits the latter. Data to be decoded is walked once in full before the decoder gets any
 * of it.
 */
#include "native/codec/Samples.h"
#include "native/codec/VoiceCodec.h"

#include <array>
#include <memory>
#include <opencore-amrnb/interf_dec.h>
#include <opencore-amrnb/interf_enc.h>
#include <optional>
#include <string_view>

namespace OrvelMobile {

namespace {

constexpr std::string_view amrMagic = "#!AMR\n";
constexpr std::size_t amrFrameSamples = 160, mostAmrFrames = mostVoiceSamples / amrFrameSamples;

// With its header byte, by the frame's type; a mode makes frames of its own number. 0: it doesn't decode.
constexpr std::size_t amrFrameBytes[16] = {13, 14, 16, 18, 20, 21, 27, 32, 6, 0, 0, 0, 0, 0, 0, 1};

// The type is in bits 3 to 6. A header of 0x3C gives 0x3C >> 3 = 7, and so 32 bytes.
std::size_t amrFrameSize(std::uint8_t header) { return amrFrameBytes[header >> 3 & 15]; }

// The decoder takes no length: it may only see frames that are known to be whole.
std::optional<std::size_t> countAmrFrames(std::span<const std::uint8_t> data) {
    if (data.size() < amrMagic.size() || !std::ranges::equal(data.first(amrMagic.size()), amrMagic))
        return {};
    std::size_t frames = 0;
    for (data = data.subspan(amrMagic.size()); !data.empty(); ++frames) {
        const std::size_t size = amrFrameSize(data[0]);
        // A size of 0 would keep the loop in place for good, and one beyond the data means a frame
        // cut short. Either rejects the data as a whole, not just its tail.
        if (size == 0 || size > data.size() || frames == mostAmrFrames) return {};
        data = data.subspan(size);
    }
    return frames;
}

template <class Unit> bool encodeAmr(std::span<const Unit> samples, std::span<std::uint8_t> out, int mode) {
    // Also checks the mode, which is used as an index into the table below: a bad one gives 0.
    const std::size_t count = Samples::count(samples), size = AudioCode_CalcCompressSize(count, mode);
    if (size == 0 || size > out.size()) return false;
    const std::unique_ptr<void, void (*)(void*)> encoder(Encoder_Interface_init(0), Encoder_Interface_exit);
    if (!encoder) return false;

    auto end = std::ranges::copy(amrMagic, out.begin()).out;
    std::array<std::int16_t, amrFrameSamples> frame; // a copy, since the encoder overwrites its input
    std::array<std::uint8_t, 64> packet;
    for (std::size_t at = 0; at < count; at += frame.size()) {
        Samples::readFrame(samples, at, frame);
        const int bytes =
            Encoder_Interface_Encode(encoder.get(), static_cast<Mode>(mode), frame.data(), packet.data(), 0);
        // The room in out was worked out from the table, so a frame of another length, or a
        // negative result, must stop here before it is copied.
        if (static_cast<std::size_t>(bytes) != amrFrameBytes[mode]) return false;
        end = std::copy_n(packet.begin(), bytes, end);
    }
    return true;
}

} // namespace

std::size_t AudioCode_CalcCompressSize(std::size_t sampleCount, int mode) {
    if (mode < 0 || mode > 7 || sampleCount > mostAmrFrames * amrFrameSamples) return 0;
    // Rounds up to whole frames: 161 samples in mode 7 take 2 frames, so 6 + 2 * 32 = 70 bytes.
    return amrMagic.size() + (sampleCount + amrFrameSamples - 1) / amrFrameSamples * amrFrameBytes[mode];
}

bool AudioCode_Compress(std::span<const float> samples, std::span<std::uint8_t> out, int mode) {
    return encodeAmr(samples, out, mode);
}

bool AudioCode_Compress_PCM(std::span<const std::uint8_t> pcm, std::span<std::uint8_t> out, int mode) {
    return encodeAmr(pcm, out, mode);
}

std::size_t AudioCode_CalcDecompressSize(std::span<const std::uint8_t> data) {
    // 0 means either data that is not valid or a valid start without frames.
    return countAmrFrames(data).value_or(0) * amrFrameSamples;
}

bool AudioCode_Decompress(std::span<const std::uint8_t> data, std::span<float> out) {
    const std::optional<std::size_t> frames = countAmrFrames(data);
    if (!frames || *frames * amrFrameSamples > out.size()) return false;
    const std::unique_ptr<void, void (*)(void*)> decoder(Decoder_Interface_init(), Decoder_Interface_exit);
    if (!decoder) return false;

    data = data.subspan(amrMagic.size());
    for (std::size_t at = 0; !data.empty(); at += amrFrameSamples) {
        std::array<std::int16_t, amrFrameSamples> frame{};
        Decoder_Interface_Decode(decoder.get(), data.data(), frame.data(), 0);
        Samples::writeFrame(frame, at, 0, out);
        // Can't stall or overrun, as countAmrFrames has found each size to be above 0 and within
        // the data.
        data = data.subspan(amrFrameSize(data[0]));
    }
    return true;
}

} // namespace OrvelMobile
