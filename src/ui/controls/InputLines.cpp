/*
 * Answers questions about a laid-out text: which part fits the rectangle, which position lies
 * under a point, and where the caret and the selection are drawn. Public methods turn plain
 * positions into the layout's own with inside, work on lines and characters in pixels, and turn
 * the results back with plain or the scale factor. Nothing is copied from the generator, so an
 * object is of use for its current layout and no longer.
 */
#include "ui/controls/InputLines.h"

#include "util/text/LineBreaker.h"

#include <algorithm>

namespace OmbraEngine::UI {

InputLines::InputLines(const OmbraEngineEx::TextGeneratorEx& generator, bool isMultiLine)
    : m_generator(generator),
      m_lines(generator.lines()),
      m_characters(generator.characters()),
      m_length(generator.characterCountVisible()),
      m_isMultiLine(isMultiLine) {}

UICharInfo InputLines::character(int at) const {
    // A negative position turns into a huge index, so it too gets the empty record, with place and
    // width zero.
    const auto index = static_cast<std::size_t>(at);
    return index < m_characters.size() ? m_characters[index] : UICharInfo{};
}

int InputLines::lineOf(int at) const {
    const auto next = std::ranges::upper_bound(m_lines.subspan(1), at, {}, &UILineInfo::startCharIdx);
    return static_cast<int>(next - m_lines.subspan(1).begin());
}

// ---- What is shown

InputLines::Range InputLines::fitAround(int caret, Range shown) const {
    if (m_lines.empty()) return shown;
    shown = {inside(shown.start), inside(shown.end)};
    shown = m_isMultiLine ? fitLines(inside(caret), shown) : fitCharacters(inside(caret), shown);
    return {plain(shown.start), plain(shown.end)};
}

InputLines::Range InputLines::fitLines(int caret, Range shown) const {
    const auto fit = [this](int first, int last) {
        // Vertical places grow upwards. The leading under the text's last line is taken off, since
        // nothing follows that it would have to separate.
        const float leading = last + 1 == lineCount() ? line(last).leading : 0;
        const float bottom = line(last).topY - static_cast<float>(line(last).height) + leading;
        return line(first).topY - bottom <= m_generator.rectExtents().height + sparePixel;
    };
    int last = lineOf(caret);
    if (caret <= shown.end) {
        const int first = lineOf(std::min(caret, shown.start));
        while (last + 1 < lineCount() && fit(first, last + 1)) ++last;
    }
    int first = last;
    while (first > 0 && fit(first - 1, last)) --first;
    return {startOf(first), endOf(last)};
}

InputLines::Range InputLines::fitCharacters(int caret, Range shown) const {
    float room = m_generator.rectExtents().width + sparePixel;
    // Both loops draw on the same room, and a character that doesn't fit leaves it negative, so
    // nothing more is taken after it.
    const auto takes = [&](int at) { return (room -= character(at).charWidth) >= 0; };
    auto [start, end] = shown;
    end = std::min(end, m_length);
    // A caret at or past the end is filled up to from the left. With characters 10 wide, room for
    // five and 0 to 5 shown, a caret at 8 gives 3 to 8; going back to 1 then gives 1 to 6.
    if (caret > end || (caret == end && start > 0)) {
        start = end = caret;
        while (start > 0 && takes(start - 1)) --start;
    } else {
        start = end = std::min(start, caret);
    }
    while (end < m_length && takes(end)) ++end;
    // Happens once at most: the second call takes the first branch, where the end is never left of
    // the caret.
    if (caret > end) return fitCharacters(caret, {start, end}); // what was typed has pushed it out
    return {start, end};
}

// ---- From line to line

// The first position of that line that isn't left of the character; at most the one before its break.
int InputLines::nearestIn(int index, int at) const {
    const int last = index + 1 < lineCount() ? endOf(index) - 1 : endOf(index);
    int found = startOf(index);
    while (found < last && character(found).cursorPos.x < character(at).cursorPos.x) ++found;
    return plain(found);
}

std::optional<int> InputLines::above(int position) const {
    const int at = inside(position);
    if (m_lines.empty() || lineOf(at) == 0) return std::nullopt;
    return nearestIn(lineOf(at) - 1, at);
}

std::optional<int> InputLines::below(int position) const {
    const int at = inside(position);
    if (m_lines.empty() || lineOf(at) + 1 == lineCount()) return std::nullopt;
    return nearestIn(lineOf(at) + 1, at);
}

// ---- Places

// The upper half of the gap between two lines belongs to the upper one.
int InputLines::lineAt(float y) const {
    float previousBottom = 0;
    for (int index = 0; index < lineCount(); ++index) {
        const float top = line(index).topY, bottom = top - static_cast<float>(line(index).height);
        if (y > top) return y > (top + previousBottom) / 2 ? index - 1 : index;
        if (y > bottom) return index;
        previousBottom = bottom;
    }
    return lineCount();
}

int InputLines::positionAt(Vector2 point) const {
    if (m_lines.empty()) return 0;
    point = point * m_generator.scaleFactor();
    const int index = m_isMultiLine ? lineAt(point.y) : 0;
    if (index < 0) return 0;
    if (index == lineCount()) return plain(m_length);
    int at = startOf(index), end = endOf(index);
    // A point right of the line's end has to land before the break; behind it, the caret would
    // stand in the next line. The loop then passes a character from its middle on: at x 10 and 8
    // wide, 13 stays before it and 14 goes behind.
    if (end > 0 && m_generator.LastInternalString()[std::size_t(end) - 1] == u'\n') --end;
    while (at < end && point.x >= character(at).cursorPos.x + character(at).charWidth / 2) ++at;
    return plain(at);
}

Rect InputLines::box(int index, float left, float right) const {
    const float top = line(index).topY, bottom = top - static_cast<float>(line(index).height);
    const float scale = m_generator.scaleFactor();
    return Rect::fromMinMax(Vector2{left, bottom} / scale, Vector2{right, top} / scale);
}

std::optional<Rect> InputLines::caretAt(int position) const {
    if (m_lines.empty()) return std::nullopt;
    const int at = inside(position);
    return box(lineOf(at), character(at).cursorPos.x, character(at).cursorPos.x);
}

std::vector<Rect> InputLines::boxesOf(Range selection) const {
    std::vector<Rect> boxes;
    if (m_lines.empty() || selection.end <= selection.start) return boxes;
    // The selection's end is exclusive, so last is the last character selected. With line starts
    // 0, 5 and 9 and no soft breaks, 3 to 7 gives one box for 3 and 4 and another for 5 and 6.
    const int first = inside(selection.start), last = std::min(inside(selection.end - 1), m_length - 1);
    for (int index = lineOf(first); index < lineCount() && std::max(first, startOf(index)) <= last; ++index) {
        const UICharInfo from = character(std::max(first, startOf(index)));
        const UICharInfo to = character(std::min(last, endOf(index) - 1));
        boxes.push_back(box(index, from.cursorPos.x, to.cursorPos.x + to.charWidth));
    }
    return boxes;
}

} // namespace OmbraEngine::UI
