#include "files/AFileWrapper.h"

#include "native/NativeLog.h"
#include "util/Exceptions.h"
#include "util/StringUtility.h"
#include "util/Utf8.h"
#include "util/image/ImageCodec.h"

#include <filesystem>
#include <fmt/format.h>
#include <sys/resource.h>

using namespace OrvelMobile;
namespace fs = std::filesystem;

namespace {

PackFs& packs() { return PackFs::shared(); }

// A file by its path on the disk or its "assets://" path. False when there is none.
template <class Action> bool withFile(std::string_view what, const std::string& path, Action action) {
    // The action runs only for a file that was found. Callers get their result through captured
    // variables, which keep their "nothing" value otherwise.
    return attempt(what, path, [&] {
        const auto file = packs().assets.find(path);
        if (file) action(*file);
        return file.has_value();
    });
}

// False, and nothing is left, when it was stopped.
bool copy(const FileRange& from, const std::string& to, const std::stop_token& stop) {
    // Pieces of 1 MiB bound the memory and let a stop take effect between them: 2.5 MiB are copied
    // as 1, 1 and 0.5. For an empty file the loop doesn't run, and finish() is still called.
    constexpr std::int64_t most = 1 << 20;
    FileReplacement copied(to);
    for (std::int64_t at = 0; at < from.length; at += most) {
        if (stop.stop_requested()) return false;
        copied.file().write(from.read(at, std::min(most, from.length - at)), at);
    }
    copied.finish();
    return true;
}

} // namespace

int AFileWrapper::PackageLayerCount() { return packs().layerCount(); }

bool AFileWrapper::af_InitPackageLayer(int layer, const std::string& folder, bool allowSeparateFiles) {
    return packs().initLayer(layer, folder, allowSeparateFiles);
}
bool AFileWrapper::af_InsertPackageLayer(int layer, const std::string& folder, bool allowSeparateFiles) {
    return packs().insertLayer(layer, folder, allowSeparateFiles);
}
void AFileWrapper::exp_af_SetReadOnly(int layer, bool readOnly) { packs().setReadOnly(layer, readOnly); }
void AFileWrapper::exp_af_SetKeepFullPath(int layer, bool keep) { packs().setKeepFullPath(layer, keep); }
void AFileWrapper::exp_af_SetFilePackageDiffName(const std::string& variant) { packs().setVariant(variant); }

void AFileWrapper::exp_af_SetAlgorithmID(int algorithm) {
    // Nothing is switched here; another number is only reported.
    if (algorithm != 161)
        log(LogType::Error, fmt::format("packages are read by algorithm 161, not {}", algorithm));
}

bool AFileWrapper::af_OpenFilePackage(int layer, const std::string& file, const std::string& virtualFolder) {
    return packs().openPackage(layer, file, virtualFolder);
}
bool AFileWrapper::af_CreateFilePackage(int layer, const std::string& file,
                                        const std::string& virtualFolder) {
    return packs().createPackage(layer, file, virtualFolder);
}
void AFileWrapper::exp_af_CloseAllFilePackages() { packs().closePackages(); }

void AFileWrapper::exp_af_RemoveAllPackageLayers() {
    packs().removeLayers();
    // Otherwise the old number could later name an unrelated layer that was set up under it.
    UncompressCachePackageLayer = -1;
}

void AFileWrapper::useAsCacheLayer(int layer) {
    // When the layer can't become the cache, the earlier number stays.
    if (packs().makeCache(layer)) UncompressCachePackageLayer = layer;
}
bool AFileWrapper::UncompressFileToCacheLayer(const std::string& path) {
    // Read once, so that the check and the call see the same number even if another thread changes
    // it.
    const int layer = UncompressCachePackageLayer;
    return layer > 0 && packs().uncompressToLayer(path, layer);
}
bool AFileWrapper::FlushAllPackagesOfLayer() {
    const int layer = UncompressCachePackageLayer;
    return layer >= 0 && packs().flushLayer(layer);
}

bool AFileWrapper::exp_af_IsFileExist(const std::string& path) { return packs().exists(path); }
std::optional<FileLocation> AFileWrapper::exp_af_GetFileInfoInRealPckFile(const std::string& path) {
    return packs().locate(path);
}
std::optional<std::string> AFileWrapper::af_ReadFileAllBytes(const std::string& path) {
    return packs().readAll(path);
}

std::string AFileWrapper::af_ReadAllBytes(const std::string& path) {
    // Turns the missing value of af_ReadFileAllBytes into an exception, for callers that can't go
    // on without the content.
    auto content = packs().readAll(path);
    return content ? std::move(*content) : throw IOException("failed to read file: " + path);
}
std::string AFileWrapper::af_ReadAllText(const std::string& path) {
    return utf8::sanitise(af_ReadAllBytes(path));
}

std::string AFileWrapper::checkAndUnifyPath(lua_State* L, int index) {
    // Raises a Lua error for anything but a string. Numbers are refused too, which lua_tolstring
    // would otherwise convert in place on the stack.
    luaL_checktype(L, index, LUA_TSTRING);
    std::size_t size;
    const char* path = lua_tolstring(L, index, &size);
    // Built with the size, so a zero byte within the string doesn't cut it short.
    return StringUtility::UnifyPath({path, size});
}

std::optional<std::string> AFileWrapper::af_ReadSepFileAllBytes(const std::string& path) {
    std::optional<std::string> content;
    withFile("read", path, [&](const FoundFile& file) { content = file.read(); });
    return content;
}

std::optional<std::int64_t> AFileWrapper::exp_GetPackageFileLength(const std::string& path) {
    std::optional<std::int64_t> length;
    withFile("open", path, [&](const FoundFile& file) { length = file.open().length; });
    return length;
}

bool AFileWrapper::exp_CopyPackageFile(const std::string& from, const std::string& to,
                                       const std::stop_token& stop) {
    // Kept apart from withFile's result, which tells that the file was found and so is true even
    // after a stopped copy.
    bool isCopied = false;
    withFile("copy", from, [&](const FoundFile& file) { isCopied = copy(file.open(), to, stop); });
    return isCopied;
}

bool AFileWrapper::setupAssetFILEWrapperPackageLayer(const std::string& package, int layer) {
    // The comma makes the result true once setPackage has returned.
    return attempt("open the package", package,
                   [&] { return packs().assets.setPackage(layer, package), true; });
}
bool AFileWrapper::setupAssetFILEWrapperFolderLayer(const std::string& folder, int layer) {
    std::error_code error;
    // With the error code, a folder that is missing or can't be examined gives false instead of an
    // exception.
    if (!fs::is_directory(folder, error)) return false;
    packs().assets.setFolder(layer, folder);
    return true;
}
bool AFileWrapper::removeAssetFILEWrapperLayer(int layer) { return packs().assets.remove(layer); }

int AFileWrapper::gifConvertPng(const std::string& path) {
    const bool converted = attempt("convert", path, [&] {
        const ColorImage picture = ImageCodec::decodeGif(ImageCodec::dataOf(FileRange::wholeOf(path).read()));
        // Decoding and encoding are done before replaceFile is called, so a broken GIF leaves an
        // existing PNG alone. "a/b.gif" becomes "a/b.png".
        replaceFile(fs::path(path).replace_extension(".png"),
                    ImageCodec::textOf(ImageCodec::encodePng(picture)));
        return true;
    });
    return converted ? 0 : -1;
}

void AFileWrapper::exp_af_start_res_loading_stats() { packs().startRecording(); }
void AFileWrapper::exp_af_finish_res_loading_stats(const std::string& file) { packs().finishRecording(file); }

std::int64_t AFileWrapper::exp_af_GetDiskFreeSpace(const std::string& path) {
    std::error_code error;
    // Climbs to the nearest folder that exists: for "/data/new/sub" with only "/data" there, the
    // space of "/data" is given. The root has no relative path, which ends the loop.
    fs::path existing = fs::absolute(path, error);
    while (!fs::exists(existing, error) && existing.has_relative_path()) existing = existing.parent_path();
    // On failure the library sets `available` to the largest unsigned value, which becomes -1
    // here.
    return static_cast<std::int64_t>(fs::space(existing, error).available);
}

int AFileWrapper::exp_af_SetMaxStdio(int files) {
    rlimit limit;
    if (files <= 0 || getrlimit(RLIMIT_NOFILE, &limit) != 0) return -1;
    // Never lowers the soft limit and never exceeds the hard one. With 1024 and 4096, asking for
    // 2048 gives 2048, 512 leaves 1024, and 10000 gives 4096. Callers must look at the result, as
    // it may be less than they asked for.
    limit.rlim_cur = std::min<rlim_t>(std::max<rlim_t>(limit.rlim_cur, files), limit.rlim_max);
    return setrlimit(RLIMIT_NOFILE, &limit) == 0 ? static_cast<int>(limit.rlim_cur) : -1;
}
