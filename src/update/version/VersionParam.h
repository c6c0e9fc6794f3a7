#pragma once

#include "host/XmlElement.h"

namespace ProgramUpdate {

// What the directory server says of the program's versions.
struct VersionParam {
    std::int32_t newestVersion;
    std::string newestVersionShowName, newestVersionContent;
    std::int32_t compatibleVersion; // the oldest that may go on running
    std::int32_t previewVersion;    // from this one on the preview is played; 0: none
    std::string minimumResourceVersion;

    std::string updateMethod;
    std::string updateUrl; // of the installer or a page, or the message to show
    std::string updateMd5;
    std::int64_t updateSize;
    // The shipped packages are copied out first, since the next program comes without them.
    bool extractResBase;
};

VersionParam parseVersionXml(pugi::xml_node verNode); // or a FormatException

} // namespace ProgramUpdate
