/*
 * Looks up colours in whatever image() a subclass provides. sample() turns a point from 0 to 1
 * into pixel positions, split() makes them whole indices, and texel() wraps those back onto the
 * image.
 */
#include "engine/graphics/Texture.h"

#include "engine/graphics/Surface.h"
#include "util/object/Field.h"

namespace OmbraEngine {

constinit TypeInfo Texture::Type{describe<Texture, EngineObject>("OmbraEngine.Texture")};

std::span<const Field> Texture::fields() {
    static constexpr Field all[]{
        stored<&Texture::filterMode>("filterMode"),
        stored<&Texture::wrapMode>("wrapMode"),
        stored<&Texture::anisoLevel>("anisoLevel"),
        stored<&Texture::mipMapBias>("mipMapBias"),
    };
    return all;
}

namespace {

int wrapped(int index, int size, TextureWrapMode mode) {
    if (index >= 0 && index < size) return index;
    if (mode == TextureWrapMode::Clamp) return index < 0 ? 0 : size - 1;
    const int period = mode == TextureWrapMode::Mirror ? 2 * size : size;
    // The remainder of a negative index is negative, hence the added period. At size 4, Repeat
    // takes -1 to 3; Mirror has a period of 8 and takes 5 to 2 and -1 to 0.
    const int place = (index % period + period) % period;
    return place < size ? place : period - 1 - place;
}

// A coordinate in pixels: the pixel that it lies in, and how far into that.
std::pair<int, float> split(double position) {
    // Keeps the cast to int in range, and leaves room for the x + 1 and y + 1 in bilinear().
    constexpr double farthest = 1 << 30;
    position = std::isnan(position) ? 0 : std::clamp(position, -farthest, farthest);
    const double whole = std::floor(position);
    return {static_cast<int>(whole), static_cast<float>(position - whole)};
}

} // namespace

Color Texture::texel(int x, int y) const {
    const ColorImage& from = image();
    if (from.empty()) return {};
    return from.at(wrapped(x, from.width, wrapMode), wrapped(y, from.height, wrapMode)).toColor();
}

Color Texture::bilinear(Vector2 uv) const {
    // At a width of 4, a u of 0.5 gives 1.5: half of pixel 1 and half of pixel 2.
    const auto [x, across] = split(double{uv.x} * width() - 0.5); // a pixel's colour lies at its middle
    const auto [y, up] = split(double{uv.y} * height() - 0.5);
    return lerp(lerp(texel(x, y), texel(x + 1, y), across),
                lerp(texel(x, y + 1), texel(x + 1, y + 1), across), up);
}

Color Texture::sample(Vector2 uv) const {
    if (filterMode != FilterMode::Point) return bilinear(uv);
    return texel(split(double{uv.x} * width()).first, split(double{uv.y} * height()).first);
}

void Texture::drawInto(Surface& target) const { target.copyFrom(image()); }

} // namespace OmbraEngine
