#pragma once

#include "ui/text/TextGeneratorEx.h"

namespace OmbraEngine::UI {

// How high the lines of a plain text are at its font size, in units.
struct LineMetrics {
    float first = 0, step = 0; // one line, and each further one

    static LineMetrics of(OmbraEngineEx::TextGeneratorEx& generator, TextGenerationSettings settings) {
        settings.resizeTextForBestFit = false;
        const float one = generator.GetPreferredHeight(u"a", settings);
        const float two = generator.GetPreferredHeight(u"a\na", settings);
        return {one / settings.scaleFactor, (two - one) / settings.scaleFactor};
    }
};

} // namespace OmbraEngine::UI
