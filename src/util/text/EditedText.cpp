/*
 * Edits a UTF-16 text at a caret and keeps a UTF-8 copy in step with it. Deletions go through
 * erase, which converts the whole text again, while insert patches the copy in place. For that it
 * keeps a mark, one place known in both forms, which the other changes of the text reset.
 */
#include "util/text/EditedText.h"

#include "util/Utf8.h"
#include "util/text/Utf16.h"

namespace OmbraEngine {

static constexpr std::u16string_view separators = u" .,\t\r\n";

void EditedText::setText(std::u16string text) {
    m_text = std::move(text);
    convertAnew();
    // The old anchor has to be compared before setAnchor corrects it. With anchor 8, focus 2 and a
    // new length of 5, both end at 5 and nothing stays selected.
    setFocus(m_anchor > length() ? length() : m_focus);
    setAnchor(m_anchor);
}

void EditedText::convertAnew() {
    m_utf8 = utf8::fromUtf16(m_text);
    // Position 0 is byte 0 in whatever text, so the reset mark holds too.
    m_afterInsert = {};
}

int EditedText::allowed(int position) const {
    return static_cast<int>(utf16::boundary(m_text, static_cast<std::size_t>(std::max(position, 0))));
}

std::u16string EditedText::selectedText() const {
    return {m_text.begin() + selectionStart(), m_text.begin() + selectionEnd()};
}

void EditedText::selectAll() {
    m_anchor = length();
    m_focus = 0;
}

// ---- Moving

int EditedText::nextCharacter() const {
    return static_cast<int>(utf16::next(m_text, static_cast<std::size_t>(m_focus)));
}

// Both pass over the character beside the caret, so that a separator there doesn't hold it.
int EditedText::previousWordStart() const {
    if (m_focus < 2) return 0;
    // In "one two" with the caret at 4, the search starts at 2, misses the space at 3 and gives 0.
    const std::size_t found = m_text.find_last_of(separators, static_cast<std::size_t>(m_focus - 2));
    return found == m_text.npos ? 0 : static_cast<int>(found) + 1;
}

int EditedText::nextWordStart() const {
    const std::size_t found = m_text.find_first_of(separators, static_cast<std::size_t>(m_focus + 1));
    return found == m_text.npos ? length() : static_cast<int>(found) + 1;
}

void EditedText::moveTo(int position, bool selecting) {
    setFocus(position);
    if (!selecting) m_anchor = m_focus;
}

void EditedText::moveLeft(Step step, bool selecting) {
    if (hasSelection() && !selecting) return moveTo(selectionStart());
    moveTo(step == Step::Word ? previousWordStart() : previousCharacter(), selecting);
}

void EditedText::moveRight(Step step, bool selecting) {
    if (hasSelection() && !selecting) return moveTo(selectionEnd());
    moveTo(step == Step::Word ? nextWordStart() : nextCharacter(), selecting);
}

// ---- Changing

bool EditedText::erase(int start, int end) {
    if (start == end) return false;
    m_text.erase(m_text.begin() + start, m_text.begin() + end);
    convertAnew();
    moveTo(start);
    return true;
}

bool EditedText::backspace() { return deleteSelection() || erase(previousCharacter(), m_focus); }
bool EditedText::deleteForward() { return deleteSelection() || erase(m_focus, nextCharacter()); }

bool EditedText::insert(char16_t character, int limit) {
    if (utf16::isSurrogate(character)) return false;
    const bool deleted = deleteSelection();
    // The limit counts once the selection is gone, so a full text can still have a part replaced.
    // Without room the deletion stands, and is what gets reported.
    if (limit > 0 && length() >= limit) return deleted;
    // Typing on at the mark spares converting all that lies before the caret.
    const std::size_t byte = m_focus == m_afterInsert.position
                                 ? m_afterInsert.byte
                                 : utf8::fromUtf16({m_text.begin(), m_text.begin() + m_focus}).size();
    const std::string bytes = utf8::fromUtf16({&character, 1});
    m_text.insert(m_text.begin() + m_focus, character);
    m_utf8.insert(byte, bytes);
    moveTo(m_focus + 1);
    m_afterInsert = {m_focus, byte + bytes.size()};
    return true;
}

} // namespace OmbraEngine
