/*
 * Unpacks colours from integers and converts them between linear light and sRGB, channel by
 * channel.
 */
#include "util/math/Color.h"

namespace OmbraEngine {
namespace {

// Near black the sRGB curve is a straight line, and a power above that.
float toGamma(double c) { return float(c <= 0.0031308 ? c * 12.92 : 1.055 * std::pow(c, 1 / 2.4) - 0.055); }
float toLinear(double c) { return float(c <= 0.04045 ? c / 12.92 : std::pow((c + 0.055) / 1.055, 2.4)); }

} // namespace

// 0x80FF0000 gives a red of 1 and an opacity of 128 / 255, about 0.5.
Color Color::ColorFromInt(std::uint32_t argb) {
    const auto byte = [&](int shift) { return static_cast<std::uint8_t>(argb >> shift); };
    return Color32{byte(16), byte(8), byte(0), byte(24)}.toColor();
}

Color Color::gamma() const { return {toGamma(r), toGamma(g), toGamma(b), a}; }
Color Color::linear() const { return {toLinear(r), toLinear(g), toLinear(b), a}; }

} // namespace OmbraEngine
