#pragma once

#include "engine/Routine.h"
#include "host/StartConfig.h"
#include "host/XmlElement.h"
#include "update/UpdateTypes.h"

// What several steps of the update need.
namespace ProgramUpdate {

const StartConfig& startConfig(); // of the running application

// What the shipped "config/local_version.xml" says. They throw when it is missing or malformed.
inline constexpr const char* localVersionFile = "config/local_version.xml";
const ProgramVersionInfo& GetProgramCurrentVersionInfo(); // read once in each game
inline std::int32_t GetProgramCurrentVersion() { return GetProgramCurrentVersionInfo().version; }
bool GetResBaseCanDowngrade();

// A text without a colon is a path on each of the update's servers.
std::vector<std::string> MakeDownloadFullUrls(const std::string& configedUrl);
std::string makeLauncherTempDir();

std::string FormatFileSize(std::int64_t size);
std::string FormatProgressSize(std::int64_t finished, std::int64_t total); // "1.00 KB/3.00 KB"
double fractionOf(std::int64_t finished, std::int64_t total);              // a total of 0 counts as 1

// Tells the player, again and again, until there is that much room and 10 MiB more.
OmbraEngine::Routine EnsureDiskSpaceWithExtraSpaceCoroutine(std::int64_t needSize);

// The update's files are XML. What they must have and don't is a FormatException.
Ref<XmlElement> readShippedXml(const std::string& path);
pugi::xml_node requiredChild(pugi::xml_node element, const char* name);
std::string requiredText(pugi::xml_node element, const char* attribute);
template <class Number> Number requiredNumber(pugi::xml_node element, const char* attribute) {
    const auto number = parseNumber<Number>(requiredText(element, attribute));
    return number
               ? *number
               : throw FormatException(std::string(attribute) + " of " + element.name() + " is not a number");
}
inline bool saysTrue(pugi::xml_node element, const char* attribute) {
    return std::string_view(element.attribute(attribute).value()) == "true";
}

} // namespace ProgramUpdate

namespace ResourceUpdate {

std::vector<std::string>
GetUpdateAddresses(); // of the servers that have the files, as the directory has told them
using ProgramUpdate::FormatFileSize;

} // namespace ResourceUpdate

namespace PatcherSpace::Utility {

std::string AddRandomParamToUrl(const std::string& url); // so that no cache answers it

} // namespace PatcherSpace::Utility
