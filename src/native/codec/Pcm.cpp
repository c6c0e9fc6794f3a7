/*
 * Converts mono speech between floats and 16-bit PCM bytes, and takes noise out of floats in
 * place. Both conversions compare sizes before they write, so a false leaves the output untouched.
 * The denoiser cuts and puts back its frames with the helpers of Samples.h.
 */
#include "native/codec/Samples.h"
#include "native/codec/VoiceCodec.h"

#include <memory>
#include <speex/speex_preprocess.h>
#include <vector>

namespace OrvelMobile {

bool pcm_encode_from_float(std::span<const float> samples, std::span<std::uint8_t> out) {
    if (samples.size() > std::min(mostVoiceSamples, out.size() / 2)) return false;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const std::int16_t sample = Samples::toShort(samples[i]);
        std::memcpy(&out[i * 2], &sample, 2);
    }
    return true;
}

bool float_decode_from_pcm(std::span<const std::uint8_t> pcm, std::span<float> out) {
    if (Samples::count(pcm) > std::min(mostVoiceSamples, out.size())) return false;
    for (std::size_t i = 0; i < Samples::count(pcm); ++i)
        out[i] = Samples::toFloat(static_cast<std::int16_t>(pcm[i * 2] | pcm[i * 2 + 1] << 8));
    return true;
}

void float_denoise(std::span<float> samples, int freq, int win) {
    if (samples.size() > mostVoiceSamples || freq <= 0 || win < 32 || win > 4096) return;
    const std::unique_ptr<SpeexPreprocessState, void (*)(SpeexPreprocessState*)> state(
        speex_preprocess_state_init(win, freq), speex_preprocess_state_destroy);
    std::vector<std::int16_t> frame(win);
    const std::size_t delay = frame.size(); // the output is one window late
    // Runs one window past the end to fetch the last late output. With 1000 samples and a window
    // of 320, frames begin at 0, 320, 640, 960 and 1280: the first writes nothing, the last gives
    // samples 960 to 999. Writes land a window behind the reads, so no changed sample is read
    // again.
    for (std::size_t at = 0; at < samples.size() + delay; at += frame.size()) {
        Samples::readFrame<float>(samples, at, frame);
        speex_preprocess_run(state.get(), frame.data());
        Samples::writeFrame(frame, at, delay, samples);
    }
}

} // namespace OrvelMobile
