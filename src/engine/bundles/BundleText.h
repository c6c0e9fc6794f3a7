#pragma once

#include "engine/bundles/StoredClasses.h"
#include "util/object/StoredForm.h"

#include <pugixml.hpp>

namespace OmbraEngine {

// The text of a bundle, parsed (docs/bundles.md). One that is no bundle is a FormatException.
class BundleText {
public:
    explicit BundleText(std::string_view text);

    pugi::xml_node root() const { return m_document.document_element(); }

    // The attributes in and below an object's element that name a file, and what their fields make of it.
    struct Content {
        pugi::xml_attribute file;
        ContentDecoder decode;
    };
    static std::vector<Content> contentsOf(pugi::xml_node element, const StoredClasses& classes);

    // What an <asset>, a <component> or a <child> stands for; null when the class is unknown.
    static TypeInfo* classOf(pugi::xml_node element, const StoredClasses& classes);
    static bool isPartOfNode(pugi::xml_node element); // a <component> or a <child>

private:
    pugi::xml_document m_document;
};

} // namespace OmbraEngine
