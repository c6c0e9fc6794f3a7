/*
 * Tests the shrinking of images and the decoding of GIF files. The files are written with giflib
 * into memory, decoded and turned into rows of digits, so that an expected picture can be read in
 * the test. Broken and oversized files are made by changing single header bytes of a good one.
 */
#include "util/Exceptions.h"
#include "util/image/Downscale.h"
#include "util/image/ImageCodec.h"

#include <gif_lib.h>
#include <gtest/gtest.h>

namespace {

TEST(Downscale, SidesAreRoundedUpInSinglePrecisionAndPixelsMixedFromFour) {
    for (const auto& [width, height, limit, newWidth, newHeight] : {std::array{100, 50, 30, 31, 16},
                                                                    {1280, 720, 256, 256, 144},
                                                                    {101, 50, 50, 50, 25},
                                                                    {9, 1, 1, 1, 1},
                                                                    {9, 1, 0, 9, 1}}) {
        // As a float, 30 / 100 is slightly above 0.3. Multiplied by 100 and 50 it gives a bit more
        // than 30 and 15, which is rounded up to 31 x 16. A limit of 0 leaves the size as it is.
        const ColorImage small = limited(ColorImage(width, height), width, limit);
        EXPECT_EQ(std::pair(small.width, small.height), std::pair(newWidth, newHeight));
    }
    ColorImage corner(3, 3);
    corner.at(2, 2) = {200, 0, 0, 100};
    // One of the four pixels mixed has a colour and the others are clear: 200 / 4 = 50 and 100 / 4
    // = 25.
    EXPECT_EQ(limited(corner, 3, 2).pixels, (std::vector<OmbraEngine::Color32>{{}, {}, {}, {50, 0, 0, 25}}));
}

// A canvas of 3 x 6, and on it a picture 2 wide and 5 high. Its rows have these indices in the file's order;
// the colour of index i has the red i, and index 7 is transparent.
ImageCodec::Bytes gifOf(int left, int top, bool isInterlaced, std::array<GifPixelType, 5> rows) {
    ImageCodec::Bytes file;
    GifFileType* gif = EGifOpen(
        &file,
        [](GifFileType* to, const GifByteType* data, int count) {
            std::copy_n(data, count, std::back_inserter(*static_cast<ImageCodec::Bytes*>(to->UserData)));
            return count;
        },
        nullptr);
    GifColorType colors[8];
    for (GifByteType i = 0; i < 8; ++i) colors[i] = {i, 0, 0};
    const ColorMapObject palette{8, 3, false, colors};
    // The first byte switches transparency on, and the last names the transparent index.
    const GifByteType control[]{1, 0, 0, 7};
    EGifPutScreenDesc(gif, 3, 6, 8, 0, &palette);
    EGifPutExtension(gif, GRAPHICS_EXT_FUNC_CODE, 4, control);
    EGifPutImageDesc(gif, left, top, 2, 5, isInterlaced, nullptr);
    for (const GifPixelType index : rows) EGifPutLine(gif, std::array{index, index}.data(), 2);
    // Closing writes the end of the file, so it has to come before the bytes are returned.
    EGifCloseFile(gif, nullptr);
    return file;
}

std::string asRows(const ColorImage& image) { // from the top
    std::string text;
    // Row 0 is the bottom one, so counting down starts at the top.
    for (int y = image.height; y-- > 0; text += ' ')
        for (int x = 0; x < image.width; ++x) text += image.at(x, y).a ? char('0' + image.at(x, y).r) : '.';
    return text;
}

TEST(Gif, TheFirstPictureStandsAtItsPlaceOnTheCanvas) {
    using ImageCodec::decodeGif;
    EXPECT_EQ(asRows(decodeGif(gifOf(1, 1, false, {1, 2, 7, 4, 5}))), "... .11 .22 ... .44 .55 ");
    // Interlaced rows come in the order 0, 4, 2, 1, 3, so the values 1, 5, 3, 2, 4 end up sorted.
    EXPECT_EQ(asRows(decodeGif(gifOf(0, 0, true, {1, 5, 3, 2, 4}))), "11. 22. 33. 44. 55. ... ");
    // Only the left column and the first two rows of the picture still lie on the canvas; the rest
    // is cut off.
    EXPECT_EQ(asRows(decodeGif(gifOf(2, 4, false, {1, 2, 3, 4, 5}))), "... ... ... ... ..1 ..2 ");

    const ImageCodec::Bytes whole = gifOf(0, 0, false, {1, 2, 3, 4, 5});
    // Stops short of the file that lacks nothing but its last byte.
    for (std::size_t length = 0; length < whole.size() - 1; ++length)
        EXPECT_THROW(decodeGif(std::span(whole).first(length)), FormatException) << length;

    ImageCodec::Bytes shortPalette = whole, huge = whole;
    // The low three bits of this byte give the size of the palette. Its colours start at byte 13,
    // so two of them end before 19, and the other six take the 18 bytes erased below. The picture
    // then uses indices without a colour.
    shortPalette[10] &= 0xF8; // two colours
    shortPalette.erase(shortPalette.begin() + 19, shortPalette.begin() + 37);
    EXPECT_THROW(decodeGif(shortPalette), FormatException);
    // The high bytes of width and height, which makes the canvas 65283 x 65286.
    huge[7] = huge[9] = 0xFF;
    EXPECT_THROW(decodeGif(huge), HostException);

    // A large canvas needs a file that could fill it.
    const auto isAccepted = [&](GifByteType widthBy256, std::size_t fileSize) {
        ImageCodec::Bytes file = whole;
        // Sets the width to a multiple of 256 and the height to 2048. The small file may have 2048
        // x 2048 pixels, but 2304 x 2048 needs the padding to 1200 bytes.
        file[6] = file[8] = 0, file[7] = widthBy256, file[9] = 8;
        file.resize(fileSize);
        try {
            return !decodeGif(file).empty();
        } catch (const FormatException&) {
            return false;
        }
    };
    EXPECT_TRUE(isAccepted(8, whole.size()));
    EXPECT_FALSE(isAccepted(9, whole.size()));
    EXPECT_TRUE(isAccepted(9, 1200));
}

} // namespace
