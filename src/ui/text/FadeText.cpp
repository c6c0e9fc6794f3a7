/*
 * Shows a window of a text by wrapping what lies before and behind it in colour tags with zero
 * alpha. The setters show the new window at once, while the update of each frame compares the
 * window with the one it saw last, because an animation writes the ratios without calling a
 * setter. Positions count UTF-16 units, and the parts become UTF-8 only when they are put
 * together.
 */
#include "ui/text/FadeText.h"

#include "util/Numbers.h"
#include "util/Utf8.h"
#include "util/object/Field.h"
#include "util/text/Utf16.h"

#include <fmt/format.h>

namespace OmbraEngine::UI {

constinit TypeInfo FadeText::Type{describe<FadeText, Text>("OmbraEngine.UI.FadeText")};

std::span<const Field> FadeText::fields() {
    static constexpr Field all[]{
        stored<&FadeText::loadOriginText>("m_originText"),
        stored<&FadeText::m_startRatio>("m_startRatio"),
        stored<&FadeText::m_endRatio>("m_endRatio"),
    };
    return all;
}

namespace {

// Added to a position before it becomes an integer: for 10 units and a ratio of 0.37, the first
// gives 3 and the second 4.
constexpr float down = 0, toNearest = 0.5f;

} // namespace

std::string FadeText::originText() const { return utf8::fromUtf16(m_originText); }
void FadeText::loadOriginText(std::string_view text) { m_originText = utf8::toUtf16(text); }

void FadeText::setOriginText(std::string_view text) {
    loadOriginText(text);
    show(window(down));
}

void FadeText::setStartRatio(float ratio) {
    m_startRatio = ratio;
    show(window(down));
}

void FadeText::setEndRatio(float ratio) {
    m_endRatio = ratio;
    show(window(down));
}

void FadeText::Update() {
    const Window now = window(toNearest);
    // Without this test the text would be set anew in every frame.
    if (m_lastChecked.has_value() && *m_lastChecked == now) return;
    m_lastChecked.emplace(now);
    show(now);
}

FadeText::Window FadeText::window(float rounding) const {
    const auto positionAt = [&](float ratio) {
        const float position = float(m_originText.size()) * clamp01(ratio) + rounding;
        return utf16::boundary(m_originText, toInteger<std::size_t>(position));
    };
    const std::size_t end = positionAt(m_endRatio);
    // A start behind the end gives an empty window instead of a negative length: ratios of 0.8 and
    // 0.5 over 10 units give 5 and 5.
    return {std::min(positionAt(m_startRatio), end), end};
}

void FadeText::show(Window window) {
    const auto part = [this](std::size_t begin, std::size_t end) {
        return utf8::fromUtf16(std::u16string_view(m_originText).substr(begin, end - begin));
    };
    const auto [begin, end] = window;
    setText(fmt::format("<color=#ffffff00>{}</color>{}<color=#ffffff00>{}</color>", part(0, begin),
                        part(begin, end), part(end, m_originText.size())));
}

} // namespace OmbraEngine::UI
