/*
 * Checks the conversions between float samples and PCM, AMR and Opus, and the noise removal, with
 * generated speech and with byte strings made by hand. The helpers follow the order that the codec
 * functions need: ask for the size, allocate that much, then convert. They turn a refusal into an
 * empty optional.
 */
#include "native/codec/VoiceCodec.h"

#include "tests/support/Speech.h"

#include <gtest/gtest.h>

#include <limits>
#include <optional>
#include <random>

using namespace OrvelMobile;
using namespace std::string_literals;

namespace {

using Data = std::vector<std::uint8_t>;
using Sound = std::vector<float>;

std::optional<Data> amr(const Sound& samples, int mode) {
    Data data(AudioCode_CalcCompressSize(samples.size(), mode));
    return AudioCode_Compress(samples, data, mode) ? std::optional(data) : std::nullopt;
}
std::optional<Sound> fromAmr(const Data& data) {
    Sound samples(AudioCode_CalcDecompressSize(data));
    return AudioCode_Decompress(data, samples) ? std::optional(samples) : std::nullopt;
}
std::optional<Data> opus(const Sound& samples, int bitrate) {
    std::size_t size = 0;
    if (!opus_encode_from_float(samples, size, bitrate)) return {};
    Data data(size);
    // The call takes only a buffer, so it hands out the result of the encoding just before it and
    // has to follow it directly.
    EXPECT_EQ(opus_get_encode_data(data), size);
    return data;
}
std::optional<Sound> fromOpus(const Data& data) {
    Sound samples(opus_get_decode_datasize(data));
    return opus_decode_to_float(data, samples) ? std::optional(samples) : std::nullopt;
}
Data dataOf(const std::string& bytes) { return {bytes.begin(), bytes.end()}; }

TEST(VoiceCodec, SamplesAreRoundedAndClamped) {
    constexpr float infinity = std::numeric_limits<float>::infinity();
    const Sound samples{0.5f, 1, -1, -infinity, std::nanf(""), 1.6f / 32768};
    Data pcm(12);
    ASSERT_TRUE(pcm_encode_from_float(samples, pcm));
    // Little-endian pairs: 0.5 * 32768 is 16384, or 0x4000, and 1 is clamped to 0x7fff. Minus
    // infinity ends at 0x8000 like -1, and NaN becomes 0. The last sample, 1.6 steps, gives 2,
    // where cutting off would give 1.
    EXPECT_EQ(pcm, (Data{0, 0x40, 0xff, 0x7f, 0, 0x80, 0, 0x80, 0, 0, 2, 0}));
    // Six samples don't fit into five floats. Of 11 bytes, five samples are whole and the odd byte
    // is ignored.
    Sound back(5);
    EXPECT_FALSE(float_decode_from_pcm(pcm, back));
    ASSERT_TRUE(float_decode_from_pcm(std::span(pcm).first(11), back));
    EXPECT_EQ(back, (Sound{0.5f, 32767.0f / 32768, -1, -1, 0}));
}

TEST(VoiceCodec, AmrHasAFrameForEvery160SamplesBegun) {
    const Sound said = spoken(8001, 8000);
    const std::size_t frameBytes[]{13, 14, 16, 18, 20, 21, 27, 32};
    for (int mode = 0; mode < 8; ++mode) {
        const Data data = amr(said, mode).value();
        // 8001 samples are 50 full frames and one begun, so 51. In mode 7 that makes 6 + 51 * 32 =
        // 1638 bytes, where 6 is the file header.
        EXPECT_EQ(data.size(), 6 + 51 * frameBytes[mode]);
        EXPECT_EQ(Data(data.begin(), data.begin() + 7), dataOf("#!AMR\n"s + char(mode << 3 | 4)));
        const Sound heard = fromAmr(data).value();
        EXPECT_EQ(heard.size(), 51u * 160);
        EXPECT_GT(resemblance(said, heard, 60), 0.7) << mode;
    }
    for (const int mode : {-1, 8, 100}) EXPECT_FALSE(amr(said, mode));
    EXPECT_EQ(AudioCode_CalcCompressSize(mostVoiceSamples + 1, 5), 0u);
}

TEST(VoiceCodec, OpusGivesBackExactlyItsCountAndOnTime) {
    // The count must come back as it was, even when it doesn't fill a packet.
    for (const std::size_t count : {0, 1, 216, 217, 320})
        EXPECT_EQ(fromOpus(opus(Sound(count), 16000).value()).value().size(), count);
    const Sound said = spoken(16000, 16000);
    EXPECT_GT(resemblance(said, fromOpus(opus(said, 32000).value()).value()), 0.8);
    for (const int bitrate : {0, -1, -1000}) EXPECT_FALSE(opus(said, bitrate));
}

TEST(VoiceCodec, NoiseGoesAndTheVoiceStaysInItsPlace) {
    const Sound said = spoken(24050, 8000);
    Sound heard = said;
    // A fixed seed gives the same noise in each run.
    std::mt19937 chance(1);
    for (float& sample : heard) sample += std::uniform_real_distribution(-0.02f, 0.02f)(chance);
    const auto hissInAPause = [&] {
        double sum = 0;
        for (std::size_t i = 20800; i < 21600; ++i) sum += std::abs(heard[i]);
        return sum;
    };
    const double before = hissInAPause();
    // Works in place, so the hiss has to be measured before this call.
    float_denoise(heard, 8000, 160);
    EXPECT_LT(hissInAPause(), before / 2);
    EXPECT_GT(resemblance(said, heard), 0.9);
}

TEST(VoiceCodec, MalformedDataFailsBeforeMemoryIsTaken) {
    // In turn: nothing, a cut header, another format's header, a mode 5 frame with 4 of its 20
    // content bytes, two frame types that aren't accepted, and one empty frame more than the limit
    // allows.
    for (const std::string& bad :
         {""s, "#!AMR"s, "#!AMR-WB\n"s, "#!AMR\n\x2c cut"s, "#!AMR\n\x4c"s, "#!AMR\n\x64"s,
          "#!AMR\n" + std::string(mostVoiceSamples / 160 + 1, '\x7c')}) {
        EXPECT_EQ(AudioCode_CalcDecompressSize(dataOf(bad)), 0u);
        EXPECT_FALSE(fromAmr(dataOf(bad)));
    }
    // Type 15 is a single byte without content, and type 8 has five bytes after its first. Each
    // stands for 160 samples.
    EXPECT_EQ(fromAmr(dataOf("#!AMR\n\x7c\x44quiet")).value().size(), 320u);

    const std::string packet = "\1\0\x48"s; // the shortest one of 20 ms
    EXPECT_EQ(fromOpus(dataOf("\5\0\0\0"s + packet)).value().size(), 5u);
    // In turn: a cut count, no packet, a packet of length 0, one of 60 ms, a byte left over, and
    // two counts far beyond what one packet holds.
    for (const std::string& bad :
         {"\5\0"s, "\5\0\0\0"s, "\5\0\0\0\0\0"s, "\5\0\0\0\1\0\x58"s, "\5\0\0\0"s + packet + "x",
          "\0\0\xff\0"s + packet, "\xff\xff\xff\xff"s + packet}) {
        EXPECT_EQ(opus_get_decode_datasize(dataOf(bad)), 0u);
        EXPECT_FALSE(fromOpus(dataOf(bad)));
    }
}

} // namespace
