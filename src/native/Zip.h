#pragma once

#include <stop_token>
#include <string>

namespace OrvelMobile {

// Unpacks a zip archive into a folder, over the files that are there. What would lead out of the folder, and
// links, make it fail; the log says why. A file is replaced only once its new content is whole and checked.
bool exp_extractZipFile(const std::string& zipFile, const std::string& folder, std::stop_token stop = {});

} // namespace OrvelMobile
