/*
 * Drives an edited text with a caret and an anchor through moving, deleting, typing and typing
 * rules, and compares the whole state as one marked string. One helper builds the state from such
 * a string and another writes it back, so a table row shows text, caret and selection together.
 * Positions count UTF-16 units, yet the cases expect no step, deletion or position to split a
 * surrogate pair.
 */
#include "util/Utf8.h"
#include "util/text/CharacterValidation.h"
#include "util/text/EditedText.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

// "|" is the caret, and "^" the anchor where that is somewhere else.
EditedText parse(std::string_view marked) {
    std::u16string text;
    int anchor = -1, focus = 0;
    for (const char16_t unit : utf8::toUtf16(marked)) {
        // The position is the length of the text so far, so the marks themselves don't count:
        // "a^bc|d" gives anchor 1 and focus 3 in "abcd".
        if (unit == '|' || unit == '^')
            (unit == '|' ? focus : anchor) = static_cast<int>(text.size());
        else
            text += unit;
    }
    EditedText edit;
    edit.setText(text);
    // The text must be set first, because positions are limited to the text that is there. Without
    // "^" the anchor falls on the caret and nothing is selected.
    edit.setAnchor(anchor < 0 ? focus : anchor);
    edit.setFocus(focus);
    return edit;
}

std::string marked(const EditedText& edit) {
    std::u16string text = edit.text();
    text.insert(text.begin() + edit.focus(), '|');
    // The caret mark is already in the string, so an anchor behind it has moved by one: focus 1
    // and anchor 3 put "^" at 4, giving "a|bc^d".
    if (edit.hasSelection()) text.insert(text.begin() + edit.anchor() + (edit.anchor() > edit.focus()), '^');
    return utf8::fromUtf16(text);
}

using enum EditedText::Step;

TEST(EditedText, TheCaretStepsOverCharactersAndWords) {
    // A plain step with a selection only collapses it to the edge on that side, even for Word. A
    // selecting step moves the caret and leaves the anchor.
    const struct {
        const char* from;
        EditedText::Step step;
        bool selecting;
        const char *left, *right;
    } cases[]{
        {"|", Character, false, "|", "|"},
        {"a|b", Character, false, "|ab", "ab|"},
        {"😀|😀", Character, false, "|😀😀", "😀😀|"},
        {"a|bc^d", Character, false, "a|bcd", "abc|d"},
        {"a^bc|d", Word, false, "a|bcd", "abc|d"},
        {"a^b|c", Character, true, "a|bc", "a^bc|"},
        {"one two |three,four", Word, false, "one |two three,four", "one two three,|four"},
        {"one| two\nx", Word, true, "|one^ two\nx", "one^ two\n|x"},
        {"a|b", Word, false, "|ab", "ab|"},
        {"a.b|", Word, false, "a.|b", "a.b|"},
    };
    for (const auto& [from, step, selecting, left, right] : cases) {
        EditedText toLeft = parse(from), toRight = toLeft;
        toLeft.moveLeft(step, selecting);
        toRight.moveRight(step, selecting);
        EXPECT_EQ(marked(toLeft), left) << from;
        EXPECT_EQ(marked(toRight), right) << from;
    }
}

TEST(EditedText, ChangesSayWhetherTheyChangedAnything) {
    using E = EditedText&;
    const auto backspace = [](E edit) { return edit.backspace(); };
    const auto forward = [](E edit) { return edit.deleteForward(); };
    const auto typeUpTo3 = [](E edit) { return edit.insert('x', 3); };
    // The limit counts what is left after the selection goes. "a^b|c" drops to two units and has
    // room for x; "a^b|cde" drops to four, so x is refused, but the removal still counts as a
    // change. Lone surrogate halves are refused and leave the selection alone.
    const struct {
        const char* from;
        bool (*change)(E);
        const char* to;
    } cases[]{
        {"|ab", backspace, "|ab"},
        {"a😀|b", backspace, "a|b"},
        {"a^bc|d", backspace, "a|d"},
        {"ab|", forward, "ab|"},
        {"a|😀b", forward, "a|b"},
        {"a|bc^d", forward, "a|d"},
        {"a|b", typeUpTo3, "ax|b"},
        {"ab|c", typeUpTo3, "ab|c"},
        {"a^b|c", typeUpTo3, "ax|c"},
        {"a^b|cde", typeUpTo3, "a|cde"}, // it was too long already
        {"^a|", [](E edit) { return edit.insert(0xD83D) || edit.insert(0xDE00); }, "^a|"},
    };
    for (const auto& [from, change, to] : cases) {
        EditedText edit = parse(from);
        // The string_view makes this compare characters; two const char pointers would compare
        // addresses.
        EXPECT_EQ(change(edit), std::string_view(from) != to) << from;
        EXPECT_EQ(marked(edit), to) << from;
    }
}

TEST(EditedText, ItsUtf8FormFollowsEveryChange) {
    EditedText edit = parse("a😀|字");
    const auto type = [&](std::u16string_view text) {
        // The UTF-8 form is read after each batch, so every later edit happens when an earlier
        // form has already been asked for.
        for (const char16_t character : text) edit.insert(character);
        return edit.utf8Text();
    };
    EXPECT_EQ(type(u"é天b"), "a😀é天b字");
    edit.moveTo(1);
    EXPECT_EQ(type(u"地c"), "a地c😀é天b字");
    edit.moveTo(2);
    edit.backspace();
    edit.moveTo(2);
    EXPECT_EQ(type(u"d"), "acd😀é天b字");
    // The caret stood at 3 and stays there in the new text, so e lands before the last character.
    edit.setText(u"一二三四");
    EXPECT_EQ(type(u"e"), "一二三e四");
}

TEST(EditedText, PositionsStayInTheTextAndOutOfPairs) {
    const struct {
        const char* from;
        const char16_t* text;
        const char* to;
    } cases[]{{"|abcd^", u"xy", "xy|"}, {"a^bcd|", u"xy", "x^y|"}, {"a|b", u"😀", "|😀"}};
    for (const auto& [from, text, to] : cases) {
        EditedText edit = parse(from);
        edit.setText(text);
        EXPECT_EQ(marked(edit), to) << from;
    }
    EditedText edit = parse("|a😀b");
    // Far beyond the end, the anchor stops at 4. Focus 2 would lie inside the emoji's pair and
    // goes back to 1.
    edit.setAnchor(2'000'000'000);
    edit.setFocus(2);
    EXPECT_EQ(edit.selectedText(), u"😀b");
    edit.moveTo(-5);
    EXPECT_EQ(marked(edit), "|a😀b");
}

TEST(CharacterValidation, LetsInWhatFitsAtThatPlace) {
    using enum CharacterValidation;
    const struct {
        CharacterValidation rule;
        const char* from;
        std::u16string_view typed;
        const char* to;
    } cases[]{
        {None, "|", u"a <", "a <|"},
        {Integer, "|", u"--1a.2-", "-12|"},
        {Integer, "|-1", u"5-", "|-1"},
        {Integer, "^-|1", u"5", "5|1"},
        {Decimal, "|", u"-.1.2,", "-.12|"},
        {Alphanumeric, "|", u"aZ9 _é字", "aZ9|"},
        {Name, "|", u"mARY  o'neil'1", "Mary O'neil|"},
        {Name, "|", u"Émile d'Ö 李", "Émile D'Ö 李|"},
        {Name, "A| B", u" 'c", "Ac| B"},
        {EmailAddress, "|", u".a..b+{}@@c (d)", ".a.b+{}@cd|"},
        {EmailAddress, "a.|bc", u".", "a.|bc"},
        {EmailAddress, "a|.b", u".", "a|.b"},
        {CharacterValidation(77), "|", u"a1", "|"},
    };
    for (const auto& [rule, from, typed, to] : cases) {
        EditedText edit = parse(from);
        for (const char16_t character : typed) {
            // The point is rebuilt for each character, since every insertion changes it. It tells
            // of the selection because typing replaces it: 5 is refused before the minus of "|-1",
            // but allowed when that minus is selected.
            const InsertionPoint point{edit.text(), std::size_t(edit.selectionStart()), edit.hasSelection()};
            // The rule may return another character than the one typed, such as M for m; zero
            // means that nothing is inserted.
            if (const char16_t allowed = validate(rule, point, character)) edit.insert(allowed);
        }
        EXPECT_EQ(marked(edit), to) << utf8::fromUtf16(typed);
    }
}

} // namespace
