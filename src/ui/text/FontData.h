#pragma once

#include "engine/text/TextGenerationSettings.h"

namespace OmbraEngine {
class Canvas;
}

namespace OmbraEngine::UI {

// How a widget sets its text.
struct FontData {
    static std::span<const Field> fields();

    Ref<Font> font;
    int fontSize = 14;
    FontStyle fontStyle = FontStyle::Normal;
    bool bestFit = false;
    int minSize = 10, maxSize = 40;
    TextAnchor alignment = TextAnchor::UpperLeft;
    bool alignByGeometry = false;
    bool ellipsisIfNeeded = false;
    bool richText = true;
    HorizontalWrapMode horizontalOverflow = HorizontalWrapMode::Wrap;
    VerticalWrapMode verticalOverflow = VerticalWrapMode::Truncate;
    float lineSpacing = 1;

    void OnAfterDeserialize(); // brings the sizes within their limits; its owner calls it when it is loaded

    float pixelsPerUnit(const Canvas* canvas) const; // a font that isn't dynamic is stretched to the size
    TextGenerationSettings generationSettings(const Canvas* canvas, Color color, Vector2 extents,
                                              Vector2 pivot) const;
};

} // namespace OmbraEngine::UI
