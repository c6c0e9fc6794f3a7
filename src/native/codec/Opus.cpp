/*
 * Converts voice to Opus packets and back, in a layout of its own: a 32-bit sample count, then
 * packets of 320 samples, each after its 16-bit size. Encoding leaves its result in a buffer of
 * the calling thread and reports the size; opus_get_encode_data must then fetch it on that same
 * thread. Decoding first has countOpusSamples walk the whole data, and starts only if everything
 * fits.
 */
#include "native/codec/Samples.h"
#include "native/codec/VoiceCodec.h"
#include "util/LittleEndian.h"

#include <array>
#include <memory>
#include <optional>
#include <opus/opus.h>
#include <utility>

namespace OrvelMobile {

namespace {

// The codec's output lags behind its input by the look-ahead, so both directions run that many
// samples past the count to get the end of the voice out.
constexpr std::size_t opusPacketSamples = 320, opusLookAhead = 104;

thread_local std::string waitingEncoding;

// Takes a number from the front of the data; 0, and all that is left, when the data ends before.
template <class Number> Number takeNumber(std::span<const std::uint8_t>& data) {
    Number number = 0;
    // Copied, not cast, because the number may lie at an odd address.
    if (data.size() >= sizeof number) std::memcpy(&number, data.data(), sizeof number);
    data = data.subspan(std::min(sizeof number, data.size()));
    return number;
}

// Empty when there is no whole packet of the right duration.
std::span<const std::uint8_t> takePacket(std::span<const std::uint8_t>& data) {
    const std::uint16_t size = takeNumber<std::uint16_t>(data);
    // The size has been taken off the data by now, even if the packet is refused, so a caller
    // can't try again and has to give up.
    if (size == 0 || size > data.size()) return {};
    if (opus_packet_get_nb_samples(data.data(), size, opusSampleRate) != int{opusPacketSamples}) return {};
    return std::exchange(data, data.subspan(size)).first(size);
}

// The count that the data claims, if it has exactly the packets for it.
std::optional<std::size_t> countOpusSamples(std::span<const std::uint8_t> data) {
    const std::size_t count = takeNumber<std::uint32_t>(data);
    if (count > mostVoiceSamples) return {};
    // A count of 1000 needs packets up to 1104, so 4 of them, starting at 0, 320, 640 and 960.
    // Even a count of 0 needs one.
    for (std::size_t at = 0; at < count + opusLookAhead; at += opusPacketSamples)
        if (takePacket(data).empty()) return {};
    return data.empty() ? std::optional(count) : std::nullopt;
}

template <class Unit> bool encodeOpus(std::span<const Unit> samples, std::size_t& outSize, int bitrate) {
    // Done before any check, so that after a failure the thread can't fetch the encoding of an
    // earlier call.
    waitingEncoding.clear();
    outSize = 0;
    const std::size_t count = Samples::count(samples);
    if (count > mostVoiceSamples || bitrate <= 0) return false; // the library gives -1 and -1000 a meaning
    const std::unique_ptr<OpusEncoder, void (*)(OpusEncoder*)> encoder(
        opus_encoder_create(opusSampleRate, 1, OPUS_APPLICATION_VOIP, nullptr), opus_encoder_destroy);
    if (!encoder || opus_encoder_ctl(encoder.get(), OPUS_SET_BITRATE(bitrate)) != OPUS_OK) return false;

    std::string data;
    appendLittleEndian(data, static_cast<std::uint32_t>(count));
    std::array<std::int16_t, opusPacketSamples> frame;
    std::array<std::uint8_t, 1500> packet;
    for (std::size_t at = 0; at < count + opusLookAhead; at += frame.size()) {
        Samples::readFrame(samples, at, frame);
        const int size = opus_encode(encoder.get(), frame.data(), frame.size(), packet.data(), packet.size());
        if (size <= 0) return false;
        appendLittleEndian(data, static_cast<std::uint16_t>(size));
        data.append(packet.begin(), packet.begin() + size);
    }
    outSize = data.size();
    waitingEncoding = std::move(data);
    return true;
}

} // namespace

bool opus_encode_from_pcm(std::span<const std::uint8_t> pcm, std::size_t& outSize, int bitrate) {
    return encodeOpus(pcm, outSize, bitrate);
}

bool opus_encode_from_float(std::span<const float> samples, std::size_t& outSize, int bitrate) {
    return encodeOpus(samples, outSize, bitrate);
}

std::size_t opus_get_encode_data(std::span<std::uint8_t> out) {
    // Too small a buffer leaves the encoding in place, so the thread may ask again with a larger
    // one. Once fetched it is gone, and a further call gives 0.
    if (waitingEncoding.size() > out.size()) return 0;
    const std::string data = std::move(waitingEncoding);
    // A string that was moved from has no specified content, so it is emptied explicitly.
    waitingEncoding.clear();
    std::ranges::copy(data, out.begin());
    return data.size();
}

std::size_t opus_get_decode_datasize(std::span<const std::uint8_t> data) {
    // 0 stands for data that is not valid as well as for a valid count of 0.
    return countOpusSamples(data).value_or(0);
}

bool opus_decode_to_float(std::span<const std::uint8_t> data, std::span<float> out) {
    const std::optional<std::size_t> count = countOpusSamples(data);
    if (!count || *count > out.size()) return false;
    const std::unique_ptr<OpusDecoder, void (*)(OpusDecoder*)> decoder(
        opus_decoder_create(opusSampleRate, 1, nullptr), opus_decoder_destroy);
    if (!decoder) return false;

    // countOpusSamples worked on its own copy of the span, so the count is still at the front
    // here.
    takeNumber<std::uint32_t>(data);
    std::array<std::int16_t, opusPacketSamples> frame;
    for (std::size_t at = 0; !data.empty(); at += frame.size()) {
        const auto packet = takePacket(data);
        const int got = opus_decode(decoder.get(), packet.data(), static_cast<int>(packet.size()),
                                    frame.data(), frame.size(), 0);
        if (got != int{opusPacketSamples}) return false;
        // The last packet usually reaches past the voice: for a count of 1000, 4 packets hold 1280
        // samples, 176 more than 1000 and the look-ahead of 104. Cutting out to the count keeps
        // these from being written.
        Samples::writeFrame(frame, at, opusLookAhead, out.first(*count));
    }
    return true;
}

} // namespace OrvelMobile
