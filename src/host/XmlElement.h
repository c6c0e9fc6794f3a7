#pragma once

#include "util/object/TypeInfo.h"

#include <pugixml.hpp>

#include <memory>
#include <optional>

// An element of an XML text that scripts can hold and hand back. It keeps its document.
class XmlElement final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static Ref<XmlElement> Parse(std::string_view text); // the root; throws when the text is no XML

    const pugi::xml_node node;
    Ref<XmlElement> child(const std::string& tag) const; // the first of that name; null without one

private:
    using Document = std::shared_ptr<const pugi::xml_document>;
    XmlElement(pugi::xml_node element, Document document) : node(element), m_document(std::move(document)) {}

    const Document m_document;
};

// The whole text as a decimal number, with or without a sign and blanks around it; nothing when it is none.
std::optional<std::int32_t> strToInt(std::string_view text);
std::optional<float> strToFloat(std::string_view text); // a finite one
