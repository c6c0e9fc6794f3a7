#include "ui/text/Ellipsis.h"

#include "util/text/LineBreaker.h"

#include <algorithm>
#include <ranges>

namespace OmbraEngine::UI {

using OmbraEngineEx::TextGeneratorEx;
using RichTextHelper::Shown;

namespace {

constexpr std::u16string_view dots = u"...";

// The characters and quads of a text that are in view, each with its width.
struct Part {
    std::size_t end;
    float width;
};

// None when nothing was cut off, or all. Line breaks at the end don't count.
std::optional<std::vector<Part>> partsInView(const TextGeneratorEx& generator, std::span<const Shown> all) {
    const std::size_t end = generator.PlainCharPosFromInternal(generator.characterCountVisible());
    std::size_t count = std::ranges::lower_bound(all, end, {}, &Shown::begin) - all.begin();
    if (end == 0 || count == all.size()) return {};
    while (count > 0 && endsLine(all[count - 1].first)) --count;

    std::vector<Part> parts;
    for (const Shown& shown : all.first(count))
        parts.push_back(
            {shown.end,
             generator.characters()[generator.PlainCharPosToInternal(int(shown.begin))].charWidth});
    return parts;
}

} // namespace

void endWithEllipsis(TextGeneratorEx& generator, std::u16string_view text,
                     const TextGenerationSettings& settings) {
    if (generator.characterCountVisible() == std::ssize(generator.LastInternalString())) return;
    const RichTextHelper::Markup markup = generator.markupOf(settings);
    const std::optional<std::vector<Part>> parts = partsInView(generator, shownParts(text, markup));
    if (!parts) return;

    // Lays out so many parts, and gives the dots that aren't in view behind them.
    const auto showWithDots = [&](std::size_t count) {
        const std::size_t end = count == 0 ? 0 : (*parts)[count - 1].end;
        generator.Populate(cut(text, markup, end, dots), settings);
        const std::size_t inView = generator.PlainCharPosFromInternal(generator.characterCountVisible());
        return dots.substr(std::min(std::max(inView, end) - end, dots.size()));
    };
    std::size_t count = parts->size();
    const std::u16string_view missing = showWithDots(count);
    if (missing.empty()) return;
    for (float needed = generator.GetPreferredWidth(missing, settings); needed > 0 && count > 0;)
        needed -= (*parts)[--count].width;
    if (showWithDots(count).empty()) return;

    // That was too little: spaces ran past the end of the line, or the dots are larger than measured.
    const auto counts = std::views::iota(0, int(count));
    const auto tooMany = std::ranges::partition_point(counts, [&](int n) { return showWithDots(n).empty(); });
    showWithDots(std::max<std::ptrdiff_t>(tooMany - counts.begin() - 1, 0));
}

} // namespace OmbraEngine::UI
