/*
 * Reads rich text into spans that each carry the look in force at their place. split cuts the text
 * into tags and what lies between them, turnUnmatchedIntoText demotes tags without a partner, and
 * ParseRichText follows the nesting with a stack of looks. shownParts and cut build on its spans,
 * whose begin is an offset in the source. Pieces hold views, so the source must outlive them.
 */
#include "util/text/RichTextHelper.h"

#include "util/ParseNumber.h"
#include "util/Utf8.h"
#include "util/text/Utf16.h"

#include <optional>

namespace RichTextHelper {

using OmbraEngine::FontStyle;
using View = std::u16string_view;

namespace {

enum class TagType { None, Bold, Italic, Size, Color, Quad, Material };
enum class TagStyle { None, Open, Close, Solo };

// A tag, or with no style the text between tags.
struct Piece {
    View content;
    std::size_t begin;
    TagStyle style = TagStyle::None;
    TagType type = TagType::None;
    View parameter;
};

TagType typeNamed(View name, Markup markup) {
    constexpr std::pair<View, TagType> types[]{{u"b", TagType::Bold},
                                               {u"i", TagType::Italic},
                                               {u"size", TagType::Size},
                                               {u"color", TagType::Color},
                                               {u"quad", TagType::Quad}};
    for (const auto& [known, type] : types)
        if (name == known) return type;
    return markup == Markup::Escaped && name == u"material" ? TagType::Material : TagType::None;
}

// Reads from the "<" at a position, which moves past all that is spent: nothing is read twice.
std::optional<Piece> readTag(View text, std::size_t& at, Markup markup) {
    // Passing the "<" at once makes sure that split gets ahead even if no tag comes of it.
    const std::size_t begin = at++;
    const auto take = [&](View word) {
        const bool isNext = text.substr(at).starts_with(word);
        if (isNext) at += word.size();
        return isNext;
    };
    const bool closes = take(u"/");
    const std::size_t name = at;
    while (at < text.size() && text[at] >= 'a' && text[at] <= 'z') ++at;
    const TagType type = typeNamed(text.substr(name, at - name), markup);
    const auto tag = [&](TagStyle style, View parameter) {
        return Piece{text.substr(begin, at - begin), begin, style, type, parameter};
    };

    if (type == TagType::None) return {};
    if (take(u">")) return tag(closes ? TagStyle::Close : TagStyle::Open, {});
    // A closing tag takes no parameter, and an opening one needs a space or an equals sign before
    // it.
    if (closes || !(take(u" ") || take(u"="))) return {};
    // Another "<" ends the try without being spent, so a tag can begin right there.
    for (const std::size_t first = at; at < text.size() && text[at] != '<';) {
        const View parameter = text.substr(first, at - first);
        if (take(u"/>")) return tag(TagStyle::Solo, parameter);
        if (take(u">")) return tag(TagStyle::Open, parameter);
        // A size takes digits only: "<size=20>" is a tag, "<size=20px>" stays text.
        if (const char16_t c = text[at++]; type == TagType::Size && (c < '0' || c > '9')) break;
    }
    return {};
}

std::vector<Piece> split(View text, Markup markup) {
    std::vector<Piece> pieces;
    std::size_t pending = 0;
    // Text gathers from pending on and becomes a piece only when something else begins. What
    // readTag has given up on is therefore still part of it.
    const auto endText = [&](std::size_t end, std::size_t nextBegin) {
        if (end > pending) pieces.push_back({text.substr(pending, end - pending), pending});
        pending = nextBegin;
    };
    // Without markup the loop doesn't run, and the whole text becomes a single piece.
    for (std::size_t at = 0; markup != Markup::None && at < text.size();) {
        if (text[at] == '<') {
            const std::optional<Piece> tag = readTag(text, at, markup);
            if (!tag) continue;
            endText(tag->begin, at);
            pieces.push_back(*tag);
        } else if (text[at] == '\\' && markup == Markup::Source && at + 1 < text.size()) {
            const View meant = text[at + 1] == 'n' ? u"\n" : text[at + 1] == 't' ? u"\t" : u"";
            // For "\n" and "\t" both characters are left out, and a piece with the meant one takes
            // their place. Before any other character only the backslash goes: that character
            // starts the next text and is stepped over, so "\<b>" shows as "<b>".
            endText(at, at + 1 + meant.size());
            if (!meant.empty()) pieces.push_back({meant, at + 1});
            at += 2;
        } else {
            ++at;
        }
    }
    endText(text.size(), text.size());
    return pieces;
}

void turnUnmatchedIntoText(std::vector<Piece>& pieces) {
    // These point into the vector, which must not grow or shrink meanwhile.
    std::vector<Piece*> open;
    for (Piece& piece : pieces) {
        if (piece.style == TagStyle::Open) open.push_back(&piece);
        if (piece.style != TagStyle::Close) continue;
        // Only the innermost open tag can be closed. In "<b><i></b>" the end tag meets the "i" and
        // becomes text, and then so do both that were left open.
        if (!open.empty() && open.back()->type == piece.type)
            open.pop_back();
        else
            piece.style = TagStyle::None;
    }
    for (Piece* piece : open) piece->style = TagStyle::None;
}

template <class Number> Number numberOr(View digits, Number otherwise) {
    return parseNumber<Number>(utf8::fromUtf16(digits)).value_or(otherwise);
}

// It counts only with a space behind it.
View attribute(View parameter, View name) {
    // From "size=24 width=0.83 " the name "width=" gets "0.83"; without the last space it would
    // get nothing.
    const std::size_t at = parameter.find(name);
    if (at == View::npos) return {};
    const View rest = parameter.substr(at + name.size());
    const std::size_t end = rest.find(u' ');
    return end == View::npos ? View() : rest.substr(0, end);
}

Span inside(Span look, const Piece& tag) {
    if (tag.type == TagType::Bold) look.style = look.style | FontStyle::Bold;
    if (tag.type == TagType::Italic) look.style = look.style | FontStyle::Italic;
    // An empty size gives 0, and one that can't be read as a number gives -1.
    if (tag.type == TagType::Size) look.size = tag.parameter.empty() ? 0 : numberOr(tag.parameter, -1);
    if (tag.type == TagType::Color) look.color = tag.parameter;
    return look;
}

} // namespace

std::vector<Span> ParseRichText(View text, Markup markup, FontStyle style) {
    std::vector<Piece> pieces = split(text, markup);
    turnUnmatchedIntoText(pieces);

    // The stack starts with the caller's style. It can't run empty, since a close that is left by
    // now has its open before it.
    std::vector<Span> spans, looks{{.style = style}};
    spans.reserve(pieces.size());
    const auto add = [&](Span::Kind kind, const Piece& piece) -> Span& {
        Span& span = spans.emplace_back(looks.back());
        span.kind = kind;
        span.text = piece.content;
        span.begin = piece.begin;
        return span;
    };
    for (const Piece& piece : pieces) {
        if (piece.style == TagStyle::None) {
            add(Span::Text, piece);
        } else if (piece.style == TagStyle::Open) {
            // The look changes before the span is added, so an opening tag already has the look of
            // its inside, and a closing one has that of its outside again.
            looks.push_back(inside(looks.back(), piece));
            add(Span::Open, piece);
        } else if (piece.style == TagStyle::Close) {
            looks.pop_back();
            add(Span::Close, piece);
        } else if (piece.type == TagType::Quad) {
            // Other tags that close themselves leave no span at all.
            Span& quad = add(Span::Quad, piece);
            quad.quadSize = numberOr(attribute(piece.parameter, u"size="), 0);
            quad.quadWidth = numberOr(attribute(piece.parameter, u"width="), 0.0f);
        }
    }
    return spans;
}

// Lists what is seen, one part for each character or quad, with its range in the source. A
// surrogate pair stays one part and is represented by its first unit; a quad is represented by the
// "<" of its tag.
std::vector<Shown> shownParts(View text, Markup markup) {
    std::vector<Shown> parts;
    for (const Span& span : ParseRichText(text, markup)) {
        if (span.kind == Span::Quad) parts.push_back({span.begin, span.end(), span.text.front()});
        if (span.kind != Span::Text) continue;
        for (std::size_t i = 0; i < span.text.size(); i = utf16::next(span.text, i))
            parts.push_back({span.begin + i, span.begin + utf16::next(span.text, i), span.text[i]});
    }
    return parts;
}

// Keeps the text before a position, adds the tail, and then closes the tags that were still open
// there. Cutting "<b>one <i>two</i></b>" at 5 gives "<b>on", the tail and "</b>": the "i" opened
// later, so its end is left out.
std::u16string cut(View text, Markup markup, std::size_t end, View tail) {
    std::u16string result(text.substr(0, end));
    result += tail;
    int openedLater = 0;
    for (const Span& span : ParseRichText(text, markup)) {
        if (span.begin < end) continue;
        if (span.kind == Span::Open) ++openedLater;
        // Has to come before the count goes down, or the end of a tag opened later would bring it
        // to 0 and be added too.
        if (span.kind == Span::Close && openedLater == 0) result += span.text;
        if (span.kind == Span::Close && openedLater > 0) --openedLater;
    }
    return result;
}

} // namespace RichTextHelper
