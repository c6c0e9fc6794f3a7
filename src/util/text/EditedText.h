#pragma once

#include <algorithm>
#include <string>
#include <string_view>

namespace OmbraEngine {

// A text with a caret and a selection. Positions count UTF-16 units; they never leave the text, and never lie
// inside of a surrogate pair.
class EditedText {
public:
    const std::u16string& text() const { return m_text; }
    const std::string& utf8Text() const { return m_utf8; }
    int length() const { return static_cast<int>(m_text.size()); }
    void setText(std::u16string text); // an anchor beyond its end takes the focus along

    // The selection reaches from the anchor to the focus, which is where the caret is.
    int anchor() const { return m_anchor; }
    int focus() const { return m_focus; }
    void setAnchor(int position) { m_anchor = allowed(position); }
    void setFocus(int position) { m_focus = allowed(position); }
    bool hasSelection() const { return m_anchor != m_focus; }
    int selectionStart() const { return std::min(m_anchor, m_focus); }
    int selectionEnd() const { return std::max(m_anchor, m_focus); }
    std::u16string selectedText() const;
    void selectAll();

    // While selecting, the anchor stays. Else a step out of a selection ends at that side of it.
    enum class Step { Character, Word };
    void moveTo(int position, bool selecting = false);
    void moveLeft(Step step, bool selecting);
    void moveRight(Step step, bool selecting);

    // Each says whether the text has changed. All of them take a selection away.
    bool deleteSelection() { return erase(selectionStart(), selectionEnd()); }
    bool backspace();
    bool deleteForward();
    bool insert(char16_t character, int limit = 0); // no half of a pair; 0 is no limit

private:
    int allowed(int position) const;
    int previousCharacter() const { return allowed(m_focus - 1); }
    int nextCharacter() const;
    int previousWordStart() const;
    int nextWordStart() const;
    bool erase(int start, int end);
    void convertAnew();

    std::u16string m_text;
    int m_anchor = 0, m_focus = 0;

    // A paste tells the whole text after each of its characters, and must not convert it that often.
    std::string m_utf8;
    struct Mark {
        int position = 0;
        std::size_t byte = 0;
    } m_afterInsert; // one place in both forms
};

} // namespace OmbraEngine
