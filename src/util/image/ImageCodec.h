#pragma once

#include "util/image/Image.h"

#include <span>
#include <string_view>

// Images as the bytes of PNG, JPEG and GIF files. Samples are taken as they stand, whatever a file says of
// its gamma. Data that is no whole image, or one that is too large, is an exception that says why.
namespace ImageCodec {

using Bytes = std::vector<std::uint8_t>;
using Data = std::span<const std::uint8_t>;

// Files are read and written as texts.
inline Data dataOf(std::string_view file) {
    return {reinterpret_cast<const std::uint8_t*>(file.data()), file.size()};
}
inline std::string_view textOf(Data data) {
    return {reinterpret_cast<const char*>(data.data()), data.size()};
}

struct Decoded {
    ColorImage image;
    bool hasAlpha = false; // else all of it is opaque
};

// A few bytes can claim a gigabyte of pixels. Above this number, the file must be long enough to hold them.
constexpr std::size_t mostUnprovenPixels = 2048 * 2048;

bool isPng(Data data); // by its first bytes
bool isJpeg(Data data);

Decoded decode(Data data); // a PNG or a JPEG
Decoded decodePng(Data data);
Decoded decodeJpeg(Data data);
ColorImage decodeGif(Data data);    // its first picture, at its place on a transparent canvas
GreyImage decodeGreyPng(Data data); // any PNG: white is 65535, colours give their brightness

Bytes encodePng(const ColorImage& image, bool withAlpha = true);
Bytes encodePng(const GreyImage& image);
Bytes encodeJpeg(const ColorImage& image, int quality = 75); // 1 to 100

} // namespace ImageCodec
