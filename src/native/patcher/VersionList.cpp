/*
 * Parses the XML that names the newest resources and the packs leading to them, and chooses a pack
 * for an installed version. Malformed text ends in a FormatException from wherever it is noticed,
 * so a caller gets a complete list or none. packFor then only compares numbers.
 */
#include "native/patcher/VersionList.h"

#include "util/Exceptions.h"
#include "util/MD5Helper.h"
#include "util/ParseNumber.h"

#include <fmt/format.h>
#include <pugixml.hpp>

namespace OrvelMobile {
namespace {

FormatException malformedList(std::string_view what) {
    return FormatException(fmt::format("the version list is malformed: {}", what));
}

template <class Number> Number listedNumber(pugi::xml_node element, const char* name) {
    const auto number = parseNumber<Number>(element.attribute(name).value());
    return number && *number >= 0 ? *number : throw malformedList(fmt::format("{} needs a number", name));
}

} // namespace

VersionList VersionList::parse(std::string_view text) {
    pugi::xml_document document;
    if (!document.load_buffer(text.data(), text.size())) throw malformedList("it is no XML");
    const pugi::xml_node root = document.document_element();
    VersionList list{listedNumber<std::int32_t>(root, "newest")};
    for (const pugi::xml_node pack : root.children("pack")) {
        const std::string md5 = pack.attribute("md5").value();
        if (!MD5Helper::isDigest(md5)) throw malformedList("md5 needs 32 hexadecimal digits");
        list.packs.push_back(
            {listedNumber<std::int32_t>(pack, "from"), listedNumber<std::int64_t>(pack, "size"), md5});
    }
    return list;
}

const VersionList::Pack* VersionList::packFor(std::int32_t installed) const {
    const Pack* smallest = nullptr;
    // A pack fits from its `from` upwards: with 7 installed, one from 5 of 900 bytes and one from
    // 7 of 200 both do, and the second wins. Of equal sizes the first listed stays.
    for (const Pack& pack : packs)
        if (pack.from <= installed && (!smallest || pack.size < smallest->size)) smallest = &pack;
    return smallest;
}

} // namespace OrvelMobile
