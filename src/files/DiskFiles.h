#pragma once

#include <string>

// Copies and moves on the disk. What fails gives false and a warning, and leaves the destination as it was.
namespace DiskFiles {

// These two make the destination's folder.
bool CopyFile(const std::string& source, const std::string& destination);
bool MoveFile(const std::string& source, const std::string& destination, bool overwrite);

bool MoveDir(const std::string& source, const std::string& destination, bool overwrite);
void ClearFilesInDir(const std::string& folder); // not the folders in it; ends at the first failure

bool isFile(const std::string& path); // anything but a folder

} // namespace DiskFiles
