/*
 * Fills a map from XML entries and answers look-ups from it, handing back the asked wording itself
 * where the map has none.
 */
#include "native/StringTable.h"

#include "util/StringUtility.h"

#include <fmt/format.h>
#include <pugixml.hpp>

namespace PatcherSpace {

bool StringTable::LoadText(std::string_view content) {
    m_stringMap.clear();
    pugi::xml_document document;
    if (!document.load_buffer(content.data(), content.size())) return false;
    for (const pugi::xml_node entry : document.document_element()) {
        if (entry.type() != pugi::node_element) continue;
        if (!entry.first_attribute()) return false;
        const pugi::xml_attribute origin = entry.attribute("origin"),
                                  translation = entry.attribute("translation");
        // An entry with only one of the two is skipped. When an origin comes twice, the later
        // translation wins.
        if (origin && translation) m_stringMap[origin.value()] = translation.value();
    }
    return true;
}

std::string StringTable::operator[](std::string_view origin) const {
    const auto found = m_stringMap.find(origin);
    return found != m_stringMap.end() ? found->second : std::string(origin);
}

std::string StringTable::format(std::string_view origin, std::initializer_list<std::string> arguments) const {
    std::string text = (*this)[origin];
    // The outer pairs of braces are fmt's escape for a literal one, so the first argument replaces
    // "{0}" and the second "{1}".
    for (int place = 0; const std::string& argument : arguments)
        text = StringUtility::replaced(text, fmt::format("{{{}}}", place++), argument);
    return text;
}

} // namespace PatcherSpace
