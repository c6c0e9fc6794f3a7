/*
 * Gives scripts access to folders, files, package layers and file contents. Paths are read from
 * the Lua stack by one of three helpers, which differ in how they complain about a wrong argument,
 * and all refuse a zero byte. The work is then done by the file classes, the game or the system.
 * Some failures are thrown and others come back as a value or are ignored, so look at each
 * function before relying on one way.
 */
#include "engine/Log.h"
#include "files/AFileWrapper.h"
#include "files/DiskFiles.h"
#include "files/StreamingAssetHelper.h"
#include "game/KZGame.h"
#include "gameutil/GameUtil.h"
#include "host/Directory.h"
#include "native/File.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <ctime>
#include <fcntl.h>
#include <filesystem>
#include <fmt/format.h>
#include <sys/stat.h>

namespace fs = std::filesystem;
using LuaInterface::Out;

namespace GameUtil {

namespace {

using Names = std::vector<std::string>;

// The system would end the path at a zero byte, and mean another file.
std::string whole(std::string_view path) {
    if (path.find('\0') != path.npos) throw ArgumentException("Illegal characters in path.");
    return std::string(path);
}

// The three ways in which a path is read. Several functions complain under the name of the first one.
std::string testedPath(lua_State* L, int index, std::string_view function = "CreateDirectoryForFile") {
    // Numbers pass this test too, as Lua turns them into text.
    if (!lua_isstring(L, index)) raiseBare(L, fmt::format("{}: param {} must be string", function, index));
    return whole(LuaInterface::textAt(L, index));
}
std::string strictPath(lua_State* L) { return whole(LuaInterface::checkText(L, 1)); }
std::string untestedPath(lua_State* L, int index = 1) { return whole(requiredBytes(L, index, "path")); }

// ---- Folders and files

void CreateDirectoryForFile(lua_State* L) {
    // For "a/b/c.txt" this makes "a" and "a/b", and not the file. A bare "c.txt" has no folder
    // part and is an error.
    const fs::path file = testedPath(L, 1);
    if (!file.has_parent_path())
        throw ArgumentException(fmt::format("\"{}\" names no folder", file.string()));
    // A folder that can't be made raises nothing; a script finds out with CheckDirExist.
    std::error_code ignored;
    fs::create_directories(file.parent_path(), ignored);
}

bool CheckDirExist(lua_State* L) { return Directory::Exists(testedPath(L, 1)); }
bool CheckFileExist(lua_State* L) { return DiskFiles::isFile(testedPath(L, 1)); }
bool IsSystemFileExsit(lua_State* L) { return DiskFiles::isFile(strictPath(L)); }
void ClearFilesInDir(lua_State* L) { DiskFiles::ClearFilesInDir(testedPath(L, 1)); }

bool CopyFile(lua_State* L) {
    // The source is read in a statement of its own because C++ leaves the order of arguments open.
    // This way a wrong first argument is reported before a wrong second one. MoveFile and MoveDir
    // do the same.
    const std::string source = testedPath(L, 1);
    return DiskFiles::CopyFile(source, testedPath(L, 2));
}
bool MoveFile(lua_State* L) {
    const std::string source = testedPath(L, 1, "MoveFile");
    // A missing third argument counts as false.
    return DiskFiles::MoveFile(source, testedPath(L, 2, "MoveFile"), lua_toboolean(L, 3));
}
bool MoveDir(lua_State* L) {
    const std::string source = testedPath(L, 1, "MoveDir");
    return DiskFiles::MoveDir(source, testedPath(L, 2, "MoveDir"), lua_toboolean(L, 3));
}

void ListDir(lua_State* L, Out<Names>& folders, Out<Names>& files) {
    const std::string folder = testedPath(L, 1, "ListDir");
    // A missing folder is no error: both lists are left as they are.
    if (!Directory::Exists(folder)) return;
    std::error_code none;
    // Names come without the folder and in no set order. A link to a folder is listed as a folder,
    // and an entry whose kind can't be read goes to the files.
    for (const fs::directory_entry& entry : fs::directory_iterator(folder))
        (entry.is_directory(none) ? folders : files).value.push_back(entry.path().filename());
}

void DeleteFile(lua_State* L) {
    const fs::path file = untestedPath(L);
    // A missing folder is an error of its own. A bare file name has no folder part and skips this
    // test.
    if (file.has_parent_path() && !Directory::Exists(file.parent_path()))
        throw IOException(fmt::format("there is no folder \"{}\"", file.parent_path().string()));
    OrvelMobile::deleteFile(file);
}

void DeleteDirectory(lua_State* L) {
    const std::string folder = untestedPath(L);
    if (!Directory::Exists(folder)) throw IOException(fmt::format("there is no folder \"{}\"", folder));
    // With true the folder goes with all that is in it. Otherwise it has to be empty, as
    // fs::remove throws for one that isn't.
    if (lua_toboolean(L, 2))
        fs::remove_all(folder);
    else
        fs::remove(folder);
}

std::int64_t GetDiskFreeSpace(lua_State* L) {
    // The path is the last argument, however many there are. With none the index is still 1, so
    // the complaint is about the first.
    return AFileWrapper::exp_af_GetDiskFreeSpace(untestedPath(L, std::max(lua_gettop(L), 1)));
}

// In units of 100 ns since the year 1, local time. A missing file was last seen in 1601.
double GetFileLastAccessTime(lua_State* L) {
    // Seconds from 1970 back to the start of the years 1 and 1601, which is why both are negative.
    constexpr std::time_t year1 = -62'135'596'800, year1601 = -11'644'473'600;
    struct stat status;
    const timespec time = stat(untestedPath(L).c_str(), &status) == 0 ? status.st_atim : timespec{year1601};
    std::tm local{};
    // Needed for the offset from UTC at that very time, so summer time is counted as it was then.
    localtime_r(&time.tv_sec, &local);
    // Subtracting the negative year1 moves the start to the year 1: 1970 in UTC gives 62135596800
    // s, or 621355968000000000 units. A double is exact to 128 units at that size, about 13
    // microseconds.
    return (static_cast<double>(time.tv_sec) + static_cast<double>(local.tm_gmtoff - year1)) * 1e7 +
           static_cast<double>(time.tv_nsec / 100);
}

void SetFileLastAccessTime(lua_State* L) { // in seconds since 1970
    const std::string path = whole(LuaInterface::textAt(L, 1));
    // The first entry is the access time; UTIME_OMIT in the second leaves the time of modification
    // alone.
    const timespec times[] = {{toInteger<std::int32_t>(lua_tonumber(L, 2))}, {0, UTIME_OMIT}};
    // A path that is no file is passed over in silence, while a failure to set the time is logged
    // and not raised.
    if (DiskFiles::isFile(path) && utimensat(AT_FDCWD, path.c_str(), times, 0) != 0)
        OmbraEngine::Log::warning(std::strerror(errno));
}

// ---- Layers of packages

bool AppendFilePackageLayer(lua_State* L) {
    // Flags that are left out count as false.
    return KZGame::Instance().AppendFilePackageLayer(strictPath(L), lua_toboolean(L, 2), lua_toboolean(L, 3));
}
bool OpenUncompressCachePackageLayer(lua_State* L) {
    return KZGame::Instance().OpenUncompressCachePackageLayer(strictPath(L), lua_toboolean(L, 2));
}

// (path): found, the real file, offset, length, compressed
int GetFileInfoInRealPckFile(lua_State* L) {
    const auto found = AFileWrapper::exp_af_GetFileInfoInRealPckFile(strictPath(L));
    // When nothing is found this empty place supplies the remaining values, so the script gets
    // five results in either case: false, nil and then a length of 0 among them.
    const auto place = found.value_or(OrvelMobile::FileLocation{.length = 0});
    lua_pushboolean(L, found.has_value());
    if (found)
        LuaInterface::pushText(L, place.file);
    else
        lua_pushnil(L);
    lua_pushnumber(L, static_cast<lua_Number>(place.offset));
    lua_pushnumber(L, static_cast<lua_Number>(place.length));
    lua_pushboolean(L, place.compressed);
    // Has to match the pushes above, which make one value for each in both branches.
    return 5;
}

// ---- Readers

std::optional<std::string> ReadFileAllContent(lua_State* L) {
    return AFileWrapper::af_ReadFileAllBytes(
        whole(testedText(L, 1, "ReadFileAllContent: #1 param must be string")));
}
std::optional<std::string> ReadStreamingAssetFileAllContent(lua_State* L) {
    return StreamingAssetHelper::ReadFileBytes(strictPath(L));
}
std::optional<std::string> ReadSystemFileAllContent(lua_State* L) {
    return StreamingAssetHelper::TryReadAllBytes(strictPath(L));
}
Ref<ByteArray> ReadSystemFileAllContentBytes(lua_State* L) {
    // The same read as the function above, handed over as a byte array object instead of a Lua
    // string.
    return StreamingAssetHelper::toByteArray(ReadSystemFileAllContent(L));
}

bool holdsAnything(const std::optional<std::string>& folder) {
    // The order matters: is_empty throws for a missing folder, and an unset one must not be read,
    // so Exists has to answer first.
    return Directory::Exists(folder) && !fs::is_empty(*folder);
}
bool HasDebugResourcePath() { return holdsAnything(AFileWrapper::PckDebugDir); }
bool HasDebugStreamingAssetPath() { return holdsAnything(StreamingAssetHelper::DebugDir()); }

} // namespace

Family fileFunctions() {
    // GetFileInfoInRealPckFile pushes its own results and returns their number, so it is bound
    // through guarded and not through entry.
    static constexpr Function all[]{
        entry<&CreateDirectoryForFile>("CreateDirectoryForFile"),
        entry<&CheckDirExist>("CheckDirExist"),
        entry<&CheckFileExist>("CheckFileExist"),
        entry<&IsSystemFileExsit>("IsSystemFileExsit"),
        entry<&ClearFilesInDir>("ClearFilesInDir"),
        entry<&CopyFile>("CopyFile"),
        entry<&MoveFile>("MoveFile"),
        entry<&MoveDir>("MoveDir"),
        entry<&ListDir>("ListDir"),
        entry<&DeleteFile>("DeleteFile"),
        entry<&DeleteDirectory>("DeleteDirectory"),
        entry<&GetDiskFreeSpace>("GetDiskFreeSpace"),
        entry<&GetFileLastAccessTime>("GetFileLastAccessTime"),
        entry<&SetFileLastAccessTime>("SetFileLastAccessTime"),

        entry<&AppendFilePackageLayer>("AppendFilePackageLayer"),
        entry<&OpenUncompressCachePackageLayer>("OpenUncompressCachePackageLayer"),
        entry<&AFileWrapper::FlushAllPackagesOfLayer>("FlushUncompressCachePackageLayer"),
        {"GetFileInfoInRealPckFile", LuaInterface::LuaStatic::guarded<GetFileInfoInRealPckFile>},

        entry<&ReadFileAllContent>("ReadFileAllContent"),
        entry<&ReadStreamingAssetFileAllContent>("ReadStreamingAssetFileAllContent"),
        entry<&ReadSystemFileAllContent>("ReadSystemFileAllContent"),
        entry<&ReadSystemFileAllContentBytes>("ReadSystemFileAllContentBytes"),
        entry<&HasDebugResourcePath>("HasDebugResourcePath"),
        entry<&HasDebugStreamingAssetPath>("HasDebugStreamingAssetPath"),
    };
    return all;
}

} // namespace GameUtil
