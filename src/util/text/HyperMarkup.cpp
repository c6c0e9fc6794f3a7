/*
 * Turns a source with link and picture tags into rich text, and records what the tags said. The
 * constructor walks from one "<" to the next, lets TagReader try the known forms there, and copies
 * the text between tags. Each tag that is read leaves a placeholder, whose position is noted in
 * m_placeholders; links and pictures refer to it by its number. textWithColoredLink uses those
 * positions to colour one link in a copy of the text.
 */
#include "util/text/HyperMarkup.h"

#include "util/Exceptions.h"
#include "util/ParseNumber.h"
#include "util/text/LineBreaker.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>

namespace {

constexpr char placeholder = OmbraEngine::DummyChar;

enum class Kind { LinkStart, LinkEnd, Image, Sprite };
enum Value { Href, Path, Prefix, Fps, Width, Height, Color, ValueCount };

struct Attribute {
    std::string_view opening, closing;
};
// Indexed by Value, so both must keep the same order. Where the closing includes a blank, a quote
// without one behind it is still part of the value.
constexpr Attribute attributes[ValueCount]{
    {"href=\"", "\""}, {"path=\"", "\" "}, {"prefix=\"", "\" "}, {"fps=", " "},
    {"width=", " "},   {"height=", " "},   {"color=#", " "},
};

struct Tag {
    Kind kind;
    std::size_t end;
    std::array<std::string_view, ValueCount> values;
};

// Reads the tags of one text, from left to right.
class TagReader {
public:
    explicit TagReader(std::string_view text) : m_text(text) {}

    std::optional<Tag> tagAt(std::size_t start) {
        for (Form& form : m_forms)
            if (std::size_t at = start; skip(form.opening, at)) return restOf(form, at);
        return std::nullopt;
    }

private:
    struct Form {
        Kind kind;
        std::string_view opening;
        std::vector<Value> values;
        std::string_view closing;
        // Where each value ended the last time. Until that is passed the search would find the same again,
        // and many tags that never close would each read the whole text.
        std::array<std::size_t, ValueCount> ends{};
    };

    // Moves the position only if the word is there, so a failed try leaves it as it was.
    bool skip(std::string_view word, std::size_t& at) const {
        if (!m_text.substr(at).starts_with(word)) return false;
        at += word.size();
        return true;
    }

    std::optional<Tag> restOf(Form& form, std::size_t at) const {
        Tag tag{form.kind, 0, {}};
        for (const Value value : form.values) {
            const Attribute& attribute = attributes[value];
            if (!skip(attribute.opening, at)) return std::nullopt;
            std::size_t& end = form.ends[value];
            // An end at or behind this position is still the nearest one, provided that tags are
            // tried from left to right. npos is the largest value and so never below the position:
            // once a search has failed, it isn't repeated.
            if (end < at) end = m_text.find(attribute.closing, at);
            if (end == m_text.npos) return std::nullopt;
            tag.values[value] = m_text.substr(at, end - at);
            at = end + attribute.closing.size();
        }
        if (!skip(form.closing, at)) return std::nullopt;
        tag.end = at;
        return tag;
    }

    std::string_view m_text;
    std::array<Form, 4> m_forms{{
        {Kind::LinkStart, "<a ", {Href}, ">"},
        {Kind::LinkEnd, "</a>", {}, ""},
        {Kind::Image, "<image ", {Path, Width, Height, Color}, "/>"},
        {Kind::Sprite, "<sprite ", {Path, Prefix, Fps, Width, Height, Color}, "/>"},
    }};
};

HyperMarkup::Picture pictureOf(const Tag& tag) {
    const std::optional<std::uint32_t> color = parseNumber<std::uint32_t>(tag.values[Color], 16);
    if (!color) throw FormatException(fmt::format("'{}' is no hexadecimal colour", tag.values[Color]));
    const auto number = [&](Value value) { return parseNumber<std::int32_t>(tag.values[value]).value_or(0); };
    HyperMarkup::Picture picture;
    picture.path = tag.values[Path];
    picture.prefix = tag.values[Prefix];
    picture.fps = number(Fps);
    picture.width = number(Width);
    picture.height = number(Height);
    // Only the lower 24 bits are kept: 0x80FF0000 becomes 0xFF0000.
    picture.rgb = *color & 0xFFFFFF;
    return picture;
}

} // namespace

HyperMarkup::HyperMarkup(std::string_view source) {
    TagReader reader(source);
    std::size_t copied = 0;
    // After a tag the search goes on at its end, so a "<" inside one of its values starts nothing.
    // After a "<" that is no tag it goes on one character later, and the text waits to be copied
    // along with what follows.
    for (std::size_t at = 0; (at = source.find('<', std::max(at, copied))) != source.npos; ++at) {
        const std::optional<Tag> tag = reader.tagAt(at);
        if (!tag) continue;
        addText(source.substr(copied, at - copied));
        copied = tag->end;
        if (tag->kind == Kind::LinkStart)
            m_links.push_back({std::string(tag->values[Href]), addPlaceholder(), std::nullopt});
        else if (tag->kind == Kind::LinkEnd)
            closeLink();
        else
            addPicture(pictureOf(*tag), tag->kind == Kind::Sprite);
    }
    addText(source.substr(copied));
}

// A placeholder of the source's own would be taken for that of the next tag.
void HyperMarkup::addText(std::string_view text) {
    std::ranges::remove_copy(text, std::back_inserter(m_text), placeholder);
}

std::size_t HyperMarkup::addPlaceholder() {
    // The position must be noted before the placeholder is added, so that it is that of the
    // placeholder itself.
    m_placeholders.push_back(m_text.size());
    m_text += placeholder;
    return m_placeholders.size() - 1;
}

void HyperMarkup::closeLink() {
    // Only the last link can be closed, and only once. An end tag without an open link disappears
    // from the text and leaves no placeholder.
    if (!m_links.empty() && !m_links.back().closing) m_links.back().closing = addPlaceholder();
}

void HyperMarkup::addPicture(Picture picture, bool isAnimated) {
    if (!m_links.empty()) picture.link = m_links.size() - 1;
    picture.placeholder = addPlaceholder();
    // The quad's width is a multiple of its size: a picture of 20 by 20 gets size 24 and width 20
    // / 24, about 0.83. Multiplying by 6 before dividing by 5 keeps whole results exact, which
    // ceil would otherwise be able to push up by one. A size of 0 must not become a divisor.
    const double size = std::ceil(picture.height * 6.0 / 5);
    const float widthFactor = size == 0 ? 0 : static_cast<float>(picture.width / size);
    m_text +=
        fmt::format("<quad {}size={} width={} />", isAnimated ? fmt::format("w={} ", picture.width) : "",
                    static_cast<std::int64_t>(size), widthFactor);
    m_pictures.push_back(std::move(picture));
}

std::string HyperMarkup::textWithColoredLink(std::size_t index, std::string_view colorCode) const {
    const Link& link = m_links.at(index);
    std::string text = m_text;
    if (colorCode.empty() || !link.closing) return text;
    // The later place comes first, as an insertion at the opening would shift it. Both
    // placeholders end up inside of the colour.
    text.insert(m_placeholders[*link.closing] + 1, "</color>");
    text.insert(m_placeholders[link.opening], fmt::format("<color={}>", colorCode));
    return text;
}
