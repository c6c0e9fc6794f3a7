#pragma once

#include "ui/text/TextGeneratorEx.h"

namespace OmbraEngine::UI {

// The generator shows that text with those settings. If some of it was cut off, it goes on to show as much as
// leaves room for "...". Tags stay whole and closed, and the dots look like the character before them.
void endWithEllipsis(OmbraEngineEx::TextGeneratorEx& generator, std::u16string_view text,
                     const TextGenerationSettings& settings);

} // namespace OmbraEngine::UI
