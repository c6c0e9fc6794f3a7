/*
 * Places two font files in the program's read-only data and hands them out as spans. LINK_IN has
 * the assembler copy a file in between two labels and declares these as arrays, so their distance
 * is the length and no size has to be kept.
 */
#include "engine/text/FontFiles.h"

// clang-format off
#define LINK_IN(name, path)                                   \
    asm(".pushsection .rodata\n"                              \
        #name "Begin: .incbin \"" path "\"\n"                 \
        #name "End:\n"                                        \
        ".popsection");                                       \
    extern "C" [[gnu::visibility("hidden")]] const std::uint8_t name##Begin[], name##End[]
// clang-format on

LINK_IN(standardFont, STANDARD_FONT);
LINK_IN(fallbackFont, FALLBACK_FONT);

namespace OmbraEngine::FontFiles {

// Nothing is copied, and the bytes last as long as the program runs.
std::span<const std::uint8_t> standard() { return {standardFontBegin, standardFontEnd}; }
std::span<const std::uint8_t> fallback() { return {fallbackFontBegin, fallbackFontEnd}; }

} // namespace OmbraEngine::FontFiles
