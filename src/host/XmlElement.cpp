/*
 * Wraps pugixml nodes as objects for scripts and turns attribute texts into numbers; each element
 * shares ownership of the document its node points into.
 */
#include "host/XmlElement.h"

#include "util/ParseNumber.h"

#include <cmath>

constinit TypeInfo XmlElement::Type{describe<XmlElement, Object>("XmlElement")};

Ref<XmlElement> XmlElement::Parse(std::string_view text) {
    const auto document = std::make_shared<pugi::xml_document>();
    const auto result = // whatever encoding the text declares
        document->load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8);
    if (!result) throw FormatException(std::string("Invalid XML: ") + result.description());
    return new XmlElement(document->document_element(), document);
}

Ref<XmlElement> XmlElement::child(const std::string& tag) const {
    const pugi::xml_node found = node.child(tag.c_str());
    // Handing on m_document keeps the tree alive for the child even after its parent is released.
    return found ? new XmlElement(found, m_document) : nullptr;
}

std::optional<std::int32_t> strToInt(std::string_view text) { return parseNumber<std::int32_t>(text); }

std::optional<float> strToFloat(std::string_view text) {
    const std::optional<float> number = parseNumber<float>(text);
    // Infinity and NaN count as no number, so callers needn't test for them.
    return number && std::isfinite(*number) ? number : std::nullopt;
}
