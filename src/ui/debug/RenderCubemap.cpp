/*
 * Offers pixel work for the faces of cube maps: repeating an edge strip in a texture, mirroring an
 * array of colours and writing a texture to a PNG file. The three helpers are static and share no
 * state, so they can be called in whatever order suits.
 */
#include "ui/debug/RenderCubemap.h"

#include "engine/Engine.h"
#include "engine/graphics/ImageConversion.h"
#include "native/File.h"
#include "util/image/ImageCodec.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo RenderCubemap::Type{describe<RenderCubemap, ScriptBehaviour>("RenderCubemap")};

std::span<const Field> RenderCubemap::fields() {
    static constexpr Field all[]{
        stored<&RenderCubemap::faceSize>("faceSize"),
        stored<&RenderCubemap::fileIndex>("fileIndex"),
    };
    return all;
}

void RenderCubemap::ExpandEdge(Texture2D& texture, int posX, int posY, int width, int expand,
                               Direction direction) {
    // A difference of two comparisons gives 1, 0 or -1: right makes the step (1, 0), and down
    // makes it (0, -1).
    const int stepX = (direction == Direction::right) - (direction == Direction::left);
    const int stepY = (direction == Direction::up) - (direction == Direction::down);
    // The strip lies at right angles to the step: going left or right it is a column of `width`
    // pixels, otherwise a row.
    const int columns = stepX ? 1 : width, rows = stepX ? width : 1;
    const Colors strip = texture.GetPixels(posX, posY, columns, rows);
    // The first round writes the strip onto itself. From posX 10 to the right with `expand` 3,
    // columns 10, 11 and 12 are written, so two are new.
    for (int i = 0; i < expand; ++i)
        texture.SetPixels(posX + i * stepX, posY + i * stepY, columns, rows, strip);
}

RenderCubemap::Colors RenderCubemap::FlipTextures(const Colors& colors, int width, int height, bool vertical,
                                                  bool horizontal) {
    checkImageSize(width, height);
    const auto index = [width](int x, int y) { return static_cast<std::size_t>(x + width * y); };
    // index(0, height) equals width * height, the number of colours needed. Surplus ones are
    // accepted but not copied: their places in the result keep the default colour.
    if (colors.size() < index(0, height)) throw ArgumentException("there are too few colours for that size");
    Colors flipped(colors.size());
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            flipped[index(x, y)] =
                colors[index(horizontal ? width - 1 - x : x, vertical ? height - 1 - y : y)];
    return flipped;
}

void RenderCubemap::SavePNG(const Texture2D& texture, const std::string& path) {
    OrvelMobile::replaceFile(path, ImageCodec::textOf(ImageConversion::EncodeToPNG(texture)));
    Log::info(Engine::current().application.dataPath + "/" + path);
}
