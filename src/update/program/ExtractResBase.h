#pragma once

#include "update/UIPanelUpdate.h"
#include "update/UpdateTypes.h"
#include "update/version/VersionParam.h"

namespace ProgramUpdate {

struct PackageFileInfo {
    std::string filePath; // in the folder of a base
    std::int64_t fileSize;
};

// The shipped packages, with their parts and the variant that is played.
std::vector<PackageFileInfo> CollectPackageFileList(bool bUsePrologueRes);
std::int64_t CalcPackageFileListTotalSize(const std::vector<PackageFileInfo>& packFileInfos);

// Copies them into the assets folder if the description asks for it, so that they outlast this program. Their
// version is written last: a copy that was cut off counts for nothing.
OmbraEngine::Routine ExtractResBaseCoroutine(const VersionParam& versionParam, UIPanelUpdate& updatePanel,
                                             Result& result);

} // namespace ProgramUpdate
