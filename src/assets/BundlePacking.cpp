/*
 * Turns the XML text of a bundle into bytes: first the header with its dependencies, read from the
 * root element, then the engine's packed data. KZAssetBundleHeader::Load reads them in that order.
 */
#include "assets/BundlePacking.h"

#include "assets/KZAssetBundleHeader.h"
#include "engine/bundles/BundleData.h"
#include "host/XmlElement.h"

#include <fmt/format.h>

namespace AssetUtility {

namespace {

// A missing attribute counts as 0, but one such as special="big" throws. The message quotes 80
// characters of it at most.
std::int32_t numberOf(pugi::xml_attribute attribute) {
    if (const std::optional<std::int32_t> number = strToInt(attribute.as_string("0"))) return *number;
    throw FormatException(
        fmt::format("{}=\"{:.80}\" of a bundle is not an integer", attribute.name(), attribute.value()));
}

KZAssetBundleHeader headerOf(pugi::xml_node root) {
    KZAssetBundleHeader header;
    header.specialType =
        static_cast<KZAssetBundleHeader::BundleSpecialType>(numberOf(root.attribute("special")));
    header.option = numberOf(root.attribute("options"));
    // Keeps the order of the elements. A missing name or path becomes an empty text, not an error.
    for (const pugi::xml_node dependency : root.children("depends"))
        header.deps.push_back({dependency.attribute("name").value(), dependency.attribute("path").value()});
    return header;
}

} // namespace

std::string packBundle(std::string_view text, const OmbraEngine::StoredClasses& classes,
                       const std::function<std::string(const std::string&)>& readFile) {
    const std::string header = headerOf(OmbraEngine::BundleText(text).root()).Save();
    return header + OmbraEngine::BundleData::pack(text, classes, readFile);
}

} // namespace AssetUtility
