#pragma once

#include "engine/Routine.h"

#include <string>

class UIPanelUpdate;

// The expansion files: packages that hold some of the shipped files, and come from the store or the update's
// servers. The shipped "config/obb_config.xml" lists them; without it there are none.
namespace ObbHelper {

struct ObbFile {
    std::int32_t versionCode;
    std::string md5;
    std::int64_t size;
};

// Reads the list, waits until the folder may be written, and deletes what doesn't belong there.
OmbraEngine::Routine Init();
void InitConfig(); // throws when the list is malformed, or the store's folder can't be found
const std::vector<ObbFile>& ObbFileList();
bool IsGooglePlayerPackage(); // the store brings the files

std::string GetObbDir();
std::string GetObbTempDir(); // where they are downloaded to
std::string GetObbLocalFileName(std::size_t index);
std::string GetObbRemoteFileName(std::size_t index);
std::string GetBundleId();

bool CheckObbPermission(const std::string& folder);
OmbraEngine::Routine EnsureObbPermission(std::string folder);
void DeleteOldObbFile(const std::string& folder, bool strict); // not strict: parts of the listed files stay

std::vector<std::size_t> ListObbToDownload();
inline bool IsLocalFilesReady() { return ListObbToDownload().empty(); }
OmbraEngine::Routine DownloadObbCoroutine(UIPanelUpdate& updatePanel); // ends when all are there

// While they are mounted, "assets://" paths lead into them.
bool SetupAssetFILEWrapper();
void ClearAssetFILEWrapper();
OmbraEngine::Routine clearAfter(OmbraEngine::Routine lastReads); // the next Init waits for it

} // namespace ObbHelper
