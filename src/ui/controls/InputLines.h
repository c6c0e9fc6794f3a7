#pragma once

#include "ui/text/TextGeneratorEx.h"

#include <optional>
#include <vector>

namespace OmbraEngine::UI {

// What an input field asks of a text that was laid out. Positions that go in and come out are those of the
// plain text, without the layout's soft breaks; places are in the label's units. It holds until the
// generator lays out something else.
class InputLines {
public:
    InputLines(const OmbraEngineEx::TextGeneratorEx& generator, bool isMultiLine);

    struct Range {
        int start = 0, end = 0;
    };
    Range fitAround(int caret, Range shown) const; // what fits the rectangle, moved no more than need be

    // In the next line, at the same place. None when there is no such line.
    std::optional<int> above(int position) const;
    std::optional<int> below(int position) const;

    int positionAt(Vector2 point) const;
    std::optional<Rect> caretAt(int position) const;  // it has no width
    std::vector<Rect> boxesOf(Range selection) const; // one for each line

private:
    // All of these count the soft breaks, and take pixels.
    int lineCount() const { return static_cast<int>(m_lines.size()); }
    const UILineInfo& line(int index) const { return m_lines[static_cast<std::size_t>(index)]; }
    UICharInfo character(int at) const;
    int lineOf(int at) const;
    int lineAt(float y) const; // -1 above all, the count below
    int startOf(int index) const { return line(index).startCharIdx; }
    int endOf(int index) const { return index + 1 < lineCount() ? startOf(index + 1) : m_length; }
    int nearestIn(int index, int at) const;
    Range fitLines(int caret, Range shown) const;
    Range fitCharacters(int caret, Range shown) const;
    Rect box(int index, float left, float right) const;

    int inside(int position) const { return m_generator.PlainCharPosToInternal(position); }
    int plain(int at) const { return m_generator.PlainCharPosFromInternal(at); }

    const OmbraEngineEx::TextGeneratorEx& m_generator;
    std::span<const UILineInfo> m_lines;
    std::span<const UICharInfo> m_characters;
    int m_length;
    bool m_isMultiLine;
};

} // namespace OmbraEngine::UI
