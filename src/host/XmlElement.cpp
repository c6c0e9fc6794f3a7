#include "host/XmlElement.h"

#include <charconv>
#include <cmath>

constinit TypeInfo XmlElement::Type{describe<XmlElement, Object>("XmlElement")};

Ref<XmlElement> XmlElement::Parse(std::string_view text) {
    const auto document = std::make_shared<pugi::xml_document>();
    if (const auto result = document->load_buffer(text.data(), text.size()); !result)
        throw FormatException(std::string("Invalid XML: ") + result.description());
    return new XmlElement(document->document_element(), document);
}

Ref<XmlElement> XmlElement::child(const std::string& tag) const {
    const pugi::xml_node found = node.child(tag.c_str());
    return found ? new XmlElement(found, m_document) : nullptr;
}

namespace {

template <class Number> std::optional<Number> parse(std::string_view text) {
    constexpr std::string_view blanks = " \t\n\v\f\r";
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    text = text.substr(0, text.find_last_not_of(blanks) + 1);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

} // namespace

std::optional<std::int32_t> strToInt(std::string_view text) { return parse<std::int32_t>(text); }

std::optional<float> strToFloat(std::string_view text) {
    const std::optional<float> number = parse<float>(text);
    return number && std::isfinite(*number) ? number : std::nullopt;
}
