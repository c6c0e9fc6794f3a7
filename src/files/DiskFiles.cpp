/*
 * Copies, moves and clears files and folders. The functions that return bool check their arguments
 * first and turn exceptions into a warning and false through refuse. File copies are written
 * through a FileReplacement, and a folder to be replaced is first set aside, so that it can be put
 * back.
 */
#include "files/DiskFiles.h"

#include "engine/Log.h"
#include "files/ReadToEnd.h"
#include "host/Directory.h"
#include "native/File.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <fmt/format.h>

namespace fs = std::filesystem;

namespace DiskFiles {
namespace {

bool refuse(std::string_view warning) {
    OmbraEngine::Log::warning(warning);
    return false;
}

void makeFolderFor(const fs::path& file) {
    // A bare name such as "a.txt" has no parent, and there is no folder to make.
    if (file.has_parent_path()) fs::create_directories(file.parent_path());
}

void copy(const std::string& source, const std::string& destination) {
    const OrvelMobile::File from(source);
    OrvelMobile::FileReplacement to(destination);
    readToEnd(from, [&](std::string_view block, std::int64_t offset) { to.file().write(block, offset); });
    to.finish();
}

bool holds(const fs::path& outer, const fs::path& inner) {
    // Compares whole path elements: "/a/b" holds "/a/b/c" and itself, but not "/a/bc". Both paths
    // must be canonical for this.
    return std::ranges::mismatch(outer, inner).in1 == outer.end();
}

// The old folder waits beside its place until the new one has taken it.
void replaceFolder(const fs::path& source, const fs::path& destination) {
    // Beside the destination, so that setting the old folder aside is a plain rename. mkdtemp
    // replaces the X's in this string with a unique ending.
    std::string aside = destination.string() + ".old-XXXXXX";
    if (!mkdtemp(aside.data())) throw std::system_error(errno, std::generic_category(), aside);
    std::error_code failure;
    fs::rename(destination, aside + "/old", failure);
    if (!failure) {
        fs::rename(source, destination, failure);
        // This overload throws, which skips the remove_all below; otherwise that would delete the
        // only copy of the old folder.
        if (failure) fs::rename(aside + "/old", destination); // should this fail too, it stays where it is
    }
    // After a successful move this deletes the old content; after a failed one the folder is
    // empty. Trouble here is only a warning, as the outcome is already settled.
    if (std::error_code left; fs::remove_all(aside, left), left)
        OmbraEngine::Log::warning(fmt::format("{} is left behind: {}", aside, left.message()));
    if (failure) throw fs::filesystem_error("cannot move", source, destination, failure);
}

} // namespace

bool isFile(const std::string& path) {
    std::error_code none;
    // Follows links, so a link to a folder is no file, and neither is one that leads nowhere.
    const fs::file_status status = fs::status(path, none);
    return fs::exists(status) && !fs::is_directory(status);
}

bool CopyFile(const std::string& source, const std::string& destination) try {
    if (!isFile(source)) return refuse("source file is not exist when CopyFile.");
    makeFolderFor(destination);
    copy(source, destination);
    return true;
} catch (const std::exception& failure) {
    return refuse(fmt::format("Copy File Exception: {}", failure.what()));
}

bool MoveFile(const std::string& source, const std::string& destination, bool overwrite) try {
    if (!isFile(source)) return refuse("source file is not exist when MoveFile.");
    makeFolderFor(destination);
    if (isFile(destination)) {
        if (!overwrite) return refuse("destination file already exists.");
        // Renaming a file onto itself or onto another hard link to it does nothing, yet reports
        // success.
        if (fs::equivalent(source, destination)) throw IOException("it is the same file");
    }
    std::error_code failure;
    fs::rename(source, destination, failure);
    // A rename can't cross file systems. The source is removed only after the copy is finished.
    if (failure == std::errc::cross_device_link) {
        copy(source, destination);
        fs::remove(source);
    } else if (failure) {
        throw fs::filesystem_error("cannot move", source, destination, failure);
    }
    return true;
} catch (const std::exception& failure) {
    return refuse(fmt::format("Move File Exception: {}", failure.what()));
}

bool MoveDir(const std::string& source, const std::string& destination, bool overwrite) try {
    if (!Directory::Exists(source)) return refuse("source directory not exist.");
    if (!Directory::Exists(destination)) {
        fs::rename(source, destination); // the system refuses a move into itself
        return true;
    }
    if (!overwrite) return refuse("destination directory already exists.");
    // Resolves links and "..", so that holds compares the real places. Moving a folder onto itself
    // is refused this way too.
    const fs::path from = fs::canonical(source), to = fs::canonical(destination);
    if (holds(from, to) || holds(to, from)) throw IOException("one of the folders holds the other");
    // Without its trailing slashes, because replaceFolder appends to the name: "maps/new/" would
    // put the folder set aside inside the one being replaced.
    replaceFolder(source, destination.substr(0, destination.find_last_not_of('/') + 1));
    return true;
} catch (const std::exception& failure) {
    return refuse(fmt::format("Move Directory Exception: {}", failure.what()));
}

void ClearFilesInDir(const std::string& folder) {
    if (!Directory::Exists(folder))
        return OmbraEngine::Log::warning("ClearFilesInDir failed, directory not exist. Dir is: " + folder);
    // A file that has vanished meanwhile is no failure, since remove then sets no error.
    for (const std::string& file : Directory::GetFiles(folder, "*", 0))
        if (std::error_code failure; fs::remove(file, failure), failure)
            return OmbraEngine::Log::warning(
                fmt::format("Delete File Exception {},reason:{}", file, failure.message()));
}

} // namespace DiskFiles
