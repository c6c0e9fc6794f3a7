/*
 * Turns the directory's XML into a VersionParam, and is strict about what an update can't do
 * without but lenient about the rest.
 */
#include "update/version/VersionParam.h"

#include "update/UpdateHelpers.h"

namespace ProgramUpdate {

VersionParam parseVersionXml(pugi::xml_node verNode) {
    const pugi::xml_node update = requiredChild(verNode, "update"),
                         description = requiredChild(verNode, "description");
    // The value must be a number, while a compatible_version must be present but counts as 0 if it
    // isn't one. The preview version and the size may be missing and are then 0, but have to be
    // numbers when given. A missing url or md5 becomes an empty text.
    return {.newestVersion = requiredNumber<std::int32_t>(verNode, "value"),
            .newestVersionShowName = requiredText(description, "name"),
            .newestVersionContent = requiredText(description, "content"),
            .compatibleVersion = strToInt(requiredText(verNode, "compatible_version")).value_or(0),
            .previewVersion = verNode.attribute("preview_version")
                                  ? requiredNumber<std::int32_t>(verNode, "preview_version")
                                  : 0,
            .minimumResourceVersion = requiredText(verNode, "minimum_resource_version"),
            .updateMethod = requiredText(update, "method"),
            .updateUrl = update.attribute("url").value(),
            .updateMd5 = update.attribute("md5").value(),
            .updateSize = update.attribute("size") ? requiredNumber<std::int64_t>(update, "size") : 0,
            .extractResBase = saysTrue(update, "extract_res_base")};
}

} // namespace ProgramUpdate
