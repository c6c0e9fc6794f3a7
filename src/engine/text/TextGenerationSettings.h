#pragma once

#include "engine/text/Font.h"
#include "util/math/Color.h"
#include "util/text/TextAnchor.h"
#include "util/text/TextWrap.h"

namespace OmbraEngine {

enum class HorizontalWrapMode { Wrap, Overflow };
enum class VerticalWrapMode { Truncate, Overflow };

// All that a layout depends on besides its text. Sizes and extents are in units.
struct TextGenerationSettings {
    static TypeInfo Type;

    Ref<Font> font;
    Color color;
    int fontSize = 0;
    float lineSpacing = 1;
    bool richText = false;
    float scaleFactor = 1; // pixels for each unit
    FontStyle fontStyle{};
    TextAnchor textAnchor{};
    bool alignByGeometry = false; // changes nothing
    bool resizeTextForBestFit = false;
    int resizeTextMinSize = 0, resizeTextMaxSize = 0;
    bool updateBounds = false; // rectExtents is the text's own rectangle, and not the given one
    VerticalWrapMode verticalOverflow{};
    HorizontalWrapMode horizontalOverflow{};
    Vector2 generationExtents, pivot;
    bool generateOutOfBounds = false; // no line is dropped

    bool wraps() const { return horizontalOverflow == HorizontalWrapMode::Wrap; }
    TextSizes sizesAt(int fitSize) const { return {fontSize, fitSize, resizeTextMaxSize, scaleFactor}; }
    int bestFit(const std::function<float(int size)>& pixelHeightAt) const;

    // Bit by bit, so that settings with a NaN equal themselves, as the key of a cache must.
    bool operator==(const TextGenerationSettings& other) const;
    std::size_t hash() const;
};

} // namespace OmbraEngine
