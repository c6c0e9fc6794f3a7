/*
 * Tests the PNG and JPEG codecs, the scaling and copying of pixels, and the packing of images into
 * an atlas. PngFile and progressive() put together files that the encoders wouldn't write, and
 * refusal() turns a failed decode into its message. Images hold their bottom row first while files
 * begin at the top, so expected pixels appear in reverse order of rows.
 */
#include "util/Exceptions.h"
#include "util/image/Atlas.h"
#include "util/image/ImageCodec.h"

#include <gtest/gtest.h>
#include <zlib.h>

#include <climits>
#include <random>

using namespace ImageCodec;
using OmbraEngine::Color32;

namespace {

constexpr Color32 red{255, 0, 0, 255}, blue{0, 0, 255, 255};

// The generator has its default seed, so each run sees the same pixels and a failure can be
// repeated.
ColorImage noise(int width, int height) {
    ColorImage image(width, height);
    std::minstd_rand random;
    for (Color32& pixel : image.pixels)
        for (std::uint8_t* channel : {&pixel.r, &pixel.g, &pixel.b, &pixel.a})
            *channel = static_cast<std::uint8_t>(random());
    return image;
}

// A PNG file put together by hand, so that the decoder isn't only tried on what the encoder writes.
struct PngFile {
    std::uint32_t width, height;
    std::uint8_t bits, colorType;
    Bytes rows; // from the top, each behind the number of its filter
    std::vector<std::pair<std::string, Bytes>> more = {};
    std::uint8_t interlaced = 0;

    static void put(Bytes& to, uLong number) {
        // The highest byte goes first, as PNG wants it: 0x1234 becomes 00 00 12 34.
        for (const int shift : {24, 16, 8, 0}) to.push_back(static_cast<std::uint8_t>(number >> shift));
    }
    static void chunk(Bytes& to, std::string_view kind, const Bytes& data) {
        put(to, data.size());
        // Taken behind the length, because the checksum covers the kind and the data but not the
        // length.
        const std::size_t start = to.size();
        to.insert(to.end(), kind.begin(), kind.end());
        to.insert(to.end(), data.begin(), data.end());
        put(to, crc32_z(0, &to[start], to.size() - start));
    }
    Bytes bytes() const {
        Bytes file{0x89, 'P', 'N', 'G', 13, 10, 26, 10}, header, packed(256);
        put(header, width);
        put(header, height);
        header.insert(header.end(), {bits, colorType, 0, 0, interlaced});
        chunk(file, "IHDR", header);
        // Palette, transparency and gamma have to stand between the header and the image data.
        for (const auto& [kind, data] : more) chunk(file, kind, data);
        // Goes in as the room available and comes back as the size used, to which `packed` is then
        // cut.
        uLongf size = packed.size();
        compress(packed.data(), &size, rows.data(), rows.size());
        packed.resize(size);
        chunk(file, "IDAT", packed);
        chunk(file, "IEND", {});
        return file;
    }
};

// Gives an empty text when the file decodes. Exceptions other than HostException pass through,
// which is what the test with damaged bytes watches for.
std::string refusal(const Bytes& file) {
    try {
        decode(file);
        return "";
    } catch (const HostException& failure) {
        return std::string(failure.message());
    }
}

// A progressive JPEG file of one black pixel. Its first scan says so, and the others that there is no more.
Bytes progressive(int scans) {
    Bytes file = encodeJpeg(ColorImage(1, 1));
    *(std::ranges::search(file, Bytes{0xff, 0xc0}).begin() + 1) = 0xc2;
    *(std::ranges::search(file, Bytes{0xff, 0xda}).begin() + 12) = 0; // its first coefficient is its last
    // Takes off the end marker so that more scans can follow; it is put back below.
    file.resize(file.size() - 2);
    // The first scan counts too, so progressive(100) adds 99 of these.
    const Bytes empty{0xff, 0xda, 0, 8, 1, 1, 0, 1, 63, 0, 0xaf};
    while (--scans > 0) file.insert(file.end(), empty.begin(), empty.end());
    file.insert(file.end(), {0xff, 0xd9});
    return file;
}

TEST(ImageCodec, ReadsEveryKindOfPngFromTheBottomRowUp) {
    // In the first case the top row has the bit 1 and is white, so white comes second in the
    // pixels. In the last, the byte 0x10 holds the palette indices 1 and 0, and only colour 0 has
    // an entry in the transparency table, with alpha 40.
    const struct {
        PngFile file;
        std::vector<Color32> pixels;
        bool hasAlpha;
        // Grey values have 16 bits. Smaller ones are stretched by repetition, so 2 becomes 0x0202
        // and a single set bit 65535. The 16-bit 0x1234 survives here, while the colour image
        // keeps its high byte, 18, and the gamma chunk changes neither.
        std::vector<std::uint16_t> grey;
    } cases[]{
        {{1, 2, 1, 0, {0, 0x80, 0, 0}}, {{0, 0, 0, 255}, {255, 255, 255, 255}}, false, {0, 65535}},
        {{1, 1, 16, 0, {0, 0x12, 0x34}, {{"gAMA", {0, 0, 0xb1, 0x8f}}}},
         {{18, 18, 18, 255}},
         false,
         {0x1234}},
        {{1, 1, 8, 4, {0, 2, 9}}, {{2, 2, 2, 9}}, true, {0x0202}},
        {{1, 2, 8, 2, {0, 1, 1, 1, 0, 7, 7, 7}, {}, 1},
         {{7, 7, 7, 255}, {1, 1, 1, 255}},
         false,
         {0x707, 0x101}},
        {{2, 1, 4, 3, {0, 0x10}, {{"PLTE", {3, 3, 3, 5, 5, 5}}, {"tRNS", {40}}}},
         {{5, 5, 5, 255}, {3, 3, 3, 40}},
         true,
         {0x505, 0x303}},
    };
    for (const auto& c : cases) {
        // Adds the index of the case to a failure message.
        SCOPED_TRACE(&c - cases);
        const Decoded decoded = decode(c.file.bytes());
        EXPECT_EQ(decoded.image.pixels, c.pixels);
        EXPECT_EQ(decoded.hasAlpha, c.hasAlpha);
        EXPECT_EQ(decodeGreyPng(c.file.bytes()).pixels, c.grey);
    }
}

TEST(ImageCodec, WhatIsWrittenComesBack) {
    ColorImage image = noise(70, 50);
    EXPECT_EQ(decode(encodePng(image)).image, image);
    const Decoded opaque = decode(encodePng(image, false));
    // The file was written without alpha, so the original is made opaque before the two are
    // compared.
    for (Color32& pixel : image.pixels) pixel.a = 255;
    EXPECT_TRUE(opaque.image == image && !opaque.hasAlpha);

    GreyImage heights(2, 2);
    heights.pixels = {0, 1, 0x1234, 65535};
    EXPECT_EQ(decodeGreyPng(encodePng(heights)), heights);

    // JPEG doesn't keep noise exactly. A plain red strip along the bottom gives a place where the
    // colour can be checked with a small tolerance.
    copyPixels(ColorImage(70, 16, red), {0, 0, 70, 16}, image, 0, 0);
    const Bytes jpeg = encodeJpeg(image, 100);
    const ColorImage back = decode(jpeg).image;
    EXPECT_TRUE(back.width == 70 && back.height == 50);
    EXPECT_TRUE(back.at(5, 2).r > 250 && back.at(5, 2).b < 5 && back.at(5, 2).a == 255);
    EXPECT_GT(jpeg.size(), 2 * encodeJpeg(image, 20).size());
    // Blank images shrink to very little, and the check for data too short for its size must still
    // let them pass.
    for (const Bytes& blank : {encodePng(ColorImage(2048, 1024)), encodeJpeg(ColorImage(2048, 1024), 1)})
        EXPECT_EQ(refusal(blank), ""); // however well it is packed
    EXPECT_THROW(encodePng(ColorImage()), ArgumentException);
    EXPECT_THROW(encodeJpeg(ColorImage()), ArgumentException);
}

TEST(ImageCodec, SaysWhyDataIsNoImage) {
    const auto half = [](const Bytes& file) {
        return Bytes(file.begin(), file.begin() + std::ssize(file) / 2);
    };
    // The height was 1, so with 0x40 as its high byte it becomes 0x4001 = 16385, one more than the
    // longest side accepted.
    Bytes hugeJpeg = encodeJpeg(ColorImage(1, 1));
    *(std::ranges::search(hugeJpeg, Bytes{0xff, 0xc0}).begin() + 5) = 0x40; // the high byte of its height
    Bytes hollowJpeg = encodeJpeg(ColorImage(1, 1));
    // Bytes 5 and 7 behind the marker are the high bytes of height and width. Both sides become
    // 0x3f01 = 16129, which is within the limit, so the refusal has to come from the lack of data.
    for (const int side : {5, 7}) *(std::ranges::search(hollowJpeg, Bytes{0xff, 0xc0}).begin() + side) = 0x3f;
    Bytes arithmeticJpeg = hollowJpeg;
    *(std::ranges::search(arithmeticJpeg, Bytes{0xff, 0xc0}).begin() + 1) = 0xc9;
    const std::pair<Bytes, std::string_view> cases[]{
        {{}, "neither a PNG nor a JPEG"},
        {half(encodePng(noise(40, 40))), "ends too early"},
        {half(encodeJpeg(noise(80, 80))), "premature end"},
        {PngFile{16385, 16385, 8, 0, {0}}.bytes(), "cannot be 16385 x 16385"},
        {hugeJpeg, "cannot be 1 x 16385"},
        {PngFile{16384, 16384, 8, 6, {0}}.bytes(), "too early for its size"}, // before a gigabyte is taken
        {hollowJpeg, "too early for its size"},
        {arithmeticJpeg, "too early for its size"},
        {progressive(101), "too many scans"},
    };
    // Looks for a part of the message, and prints the whole of it if that is missing.
    for (const auto& [file, why] : cases) EXPECT_NE(refusal(file).find(why), why.npos) << refusal(file);
    EXPECT_EQ(refusal(progressive(100)), "");

    // Whichever byte is damaged, it ends with an image or a refusal.
    for (const Bytes& whole : {encodePng(noise(4, 4)), encodeJpeg(noise(4, 4))})
        for (std::size_t i = 0; i < whole.size(); ++i) {
            Bytes damaged = whole;
            // Flips three bits, so the byte is certain to change.
            damaged[i] ^= 0x83;
            EXPECT_NO_THROW(refusal(damaged)) << i;
        }
}

TEST(Image, ScalesByAveragingAndCopiesOnlyWhatLiesOnBoth) {
    ColorImage pair(2, 1), one(1, 1), four(4, 1);
    pair.pixels = {red, blue};
    scale(pair, one);
    scale(pair, four);
    // The mean of 255 and 0 is 127.5, rounded up to 128.
    EXPECT_EQ(one.at(0, 0), (Color32{128, 0, 128, 255}));
    EXPECT_EQ(four.pixels, (std::vector{red, red, blue, blue}));

    ColorImage to(4, 1);
    // Source column -2 lands on column 1, so red in column 0 lands on 3 and blue on 4, beyond the
    // edge. Row -1 goes to -1 and thus row 0 to 0.
    copyPixels(pair, {-2, -1, 9, 9}, to, 1, -1);
    // Position plus width would overflow an int here, and nothing may be copied. The target is -1
    // - far because -far itself would overflow for INT_MIN.
    for (const int far : {INT_MIN, INT_MAX}) copyPixels(pair, {far, 0, INT_MAX, 1}, to, -1 - far, 0);
    EXPECT_EQ(to.pixels, (std::vector<Color32>{{}, {}, {}, red}));
}

TEST(Atlas, KeepsItsImagesApartAndShrinksThemToFit) {
    const ColorImage wide(30, 4, red), tall(6, 20, blue), none;
    const std::vector<const ColorImage*> images{&wide, &none, &tall, &wide, &tall, &wide};
    // The red image is 30 wide and is halved until the atlas fits: 30, then 15, then 7.
    for (const auto& [maxSide, wideSide] : {std::pair{64, 30}, {32, 15}, {20, 7}}) {
        const Atlas atlas = Atlas::of(images, 2, maxSide);
        EXPECT_LE(std::max(atlas.image.width, atlas.image.height), maxSide);
        EXPECT_EQ(atlas.places[0].width, wideSide);
        // An empty image keeps its index but gets an empty place.
        EXPECT_EQ(atlas.places[1], PixelRect());
        for (const std::size_t i : {0u, 2u, 3u, 4u, 5u}) {
            const PixelRect place = atlas.places[i];
            // Cuts out the place with two pixels around it. Where that reaches over the edge of
            // the atlas, copyPixels() leaves the pixels clear.
            ColorImage around(place.width + 4, place.height + 4);
            copyPixels(atlas.image, {place.x - 2, place.y - 2, around.width, around.height}, around, 0, 0);
            EXPECT_EQ(std::ranges::count(around.pixels, images[i]->at(0, 0)), place.width * place.height);
            // The border has (w + 4)(h + 4) - wh = 4(w + h) + 16 pixels. As they are clear, no
            // neighbour comes closer than the gap.
            EXPECT_EQ(std::ranges::count(around.pixels, Color32{}), 4 * (place.width + place.height) + 16);
        }
    }
    EXPECT_THROW(Atlas::of(images, 2, 4), ArgumentException);
}

} // namespace
