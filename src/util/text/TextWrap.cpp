/*
 * Breaks a text into lines for a room and keeps a map between its positions and those of the
 * source. The source is parsed into spans, the breaks are found as source positions, and a writer
 * then puts spans and breaks into the new text in one pass. Since the breaks count in the source,
 * escaping and rewritten size tags don't shift them.
 */
#include "util/text/TextWrap.h"

#include "util/Utf8.h"
#include "util/text/LineBreaker.h"

#include <algorithm>

namespace OmbraEngine {

using RichTextHelper::Markup;
using RichTextHelper::Span;

// A tag's size is scaled by fitSize over the size it was written for. When shrinking, that base is
// at most maxSize: with fontSize 40, maxSize 20 and fitSize 10, a tag of 30 gives 30 * 10 / 20 =
// 15, and the clamp keeps it from exceeding 30.
int TextSizes::of(const Span& span) const {
    if (fontSize == 0) return 0;
    if (span.size < 0) return std::max(fitSize, 0);
    const bool shrinks = fitSize < fontSize;
    const int divisor = shrinks ? std::min(fontSize, maxSize) : fontSize;
    const std::int64_t size = divisor == 0 ? 0 : std::int64_t(span.size) * fitSize / divisor;
    return static_cast<int>(std::clamp<std::int64_t>(size, 0, shrinks ? span.size : INT32_MAX));
}

int TextSizes::pixelsOf(const Span& span) const { return pixelsOfSize(of(span), scale); }
int TextSizes::quadHeight(const Span& quad) const { return pixelsOfSize(quad.quadSize, scale); }
int TextSizes::quadWidth(const Span& quad) const { return pixelsOfSize(quadHeight(quad), quad.quadWidth); }

std::vector<std::size_t> findLineBreaks(std::span<const Span> spans, GlyphMetrics& font,
                                        const TextSizes& sizes, std::int64_t width) {
    std::vector<std::size_t> breaks;
    // One breaker runs through all the spans, so a line goes on across tags.
    LineBreaker breaker(width);
    for (const Span& span : spans) {
        if (span.kind == Span::Quad && breaker.addBox(sizes.quadWidth(span), span.end()))
            breaks.push_back(span.begin);
        if (span.kind != Span::Text) continue;
        const int size = sizes.pixelsOf(span);
        font.request(span.text, size, span.style);
        for (std::size_t i = 0; i < span.text.size(); ++i) {
            const int advance = advanceAt(font, span.text, i, size, span.style);
            const LineBreaker::Step step = breaker.add(span.text[i], advance, span.begin + i);
            // The earlier break has to go in first, as the writer takes the breaks from the front
            // and needs them ascending.
            if (step.breakAt) breaks.push_back(*step.breakAt);
            if (step.breaksHere) breaks.push_back(span.begin + i);
        }
    }
    return breaks;
}

// Writes the spans one after the other, with the breaks between them.
class WrappedText::Writer {
public:
    Writer(WrappedText& result, Markup markup, std::span<const std::size_t> breaks = {})
        : m_text(result.m_text), m_positions(result.m_positions), m_markup(markup), m_breaks(breaks) {}

    void write(const Span& span) {
        if (span.kind != Span::Text) return writeTag(span, span.text);
        for (std::size_t i = 0; i < span.text.size(); ++i) {
            const bool wouldOpenTag = span.text[i] == '<' && m_markup != Markup::None;
            // The wrapping tag is written before reach(), so the position of the "<" leads to the
            // character itself and not to the tag.
            if (wouldOpenTag) m_text += u"<material>";
            reach(span.begin + i);
            m_text += span.text[i];
            if (wouldOpenTag) m_text += u"</material>";
        }
    }

    // However long its new spelling is, the positions inside of a tag stay inside.
    void writeTag(const Span& tag, std::u16string_view spelling) {
        // Neither text may be empty, or the subtraction wraps around. From "<size=20>" to
        // "<size=8>" common is 7: the first seven positions go along with their characters, and
        // the last two both stand before the ">".
        const std::size_t common = std::min(tag.text.size(), spelling.size()) - 1;
        for (std::size_t i = 0; i < tag.text.size(); ++i) {
            reach(tag.begin + i);
            if (i < common) m_text += spelling[i];
        }
        m_text += spelling.substr(common);
    }

    // What is written next stands for this position of the source, and for all that were passed over.
    void reach(std::size_t position) {
        // The break is written before the position is noted, which puts that position behind it.
        // Dropped backslashes are never reached themselves and get the place of what follows.
        for (; !m_breaks.empty() && m_breaks.front() <= position; m_breaks = m_breaks.subspan(1))
            m_text += SoftLineBreakChar;
        while (m_positions.size() <= position) m_positions.push_back(static_cast<int>(m_text.size()));
    }

private:
    std::u16string& m_text;
    std::vector<int>& m_positions;
    Markup m_markup;
    std::span<const std::size_t> m_breaks;
};

WrappedText::WrappedText(std::u16string_view source, Markup markup) {
    Writer writer(*this, markup);
    for (const Span& span : ParseRichText(source, markup)) writer.write(span);
    // Adds the end, so m_positions has one entry more than the source has units and is never
    // empty, even for an empty source.
    writer.reach(source.size());
}

WrappedText::WrappedText(std::u16string_view source, Markup markup, const Room& room) {
    const std::vector<Span> spans = ParseRichText(source, markup, room.style);
    const std::vector<std::size_t> breaks = findLineBreaks(spans, room.font, room.sizes, room.width);
    Writer writer(*this, markup, breaks);
    for (const Span& span : spans) {
        if (span.kind == Span::Open && span.text.starts_with(u"<size="))
            writer.writeTag(span, u"<size=" + utf8::toUtf16(std::to_string(room.sizes.of(span))) + u">");
        else
            writer.write(span);
    }
    writer.reach(source.size());
}

int WrappedText::fromSource(int position) const {
    // With "ab" broken before the b, m_positions is {0, 2, 3}: 1 becomes 2, and 9 becomes 3.
    return position <= 0 ? position : m_positions[std::min<std::size_t>(position, m_positions.size() - 1)];
}

int WrappedText::toSource(int position) const {
    // The positions never descend, so a binary search finds the first one at or behind the given
    // place. Leaving out the last entry makes anything beyond it come out as the end.
    if (position <= 0) return position;
    const auto first = std::lower_bound(m_positions.begin(), m_positions.end() - 1, position);
    return static_cast<int>(first - m_positions.begin());
}

} // namespace OmbraEngine
