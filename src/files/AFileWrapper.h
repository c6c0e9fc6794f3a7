#pragma once

#include "host/lua/LuaApi.h"
#include "native/PackFs.h"

#include <stop_token>

// The host's door to the game's files: PackFs::shared() under the names that the host knows, with what it
// remembers about the layers. All of it but the two settings may be used on any thread.
class AFileWrapper {
public:
    AFileWrapper() = delete;

    static inline std::string PckDebugDir;                          // its loose files come before all others
    static inline std::atomic<int> UncompressCachePackageLayer{-1}; // -1: there is none

    // Layers and their packages. A layer to append gets the number PackageLayerCount().
    static int PackageLayerCount();
    static bool af_InitPackageLayer(int layer, const std::string& folder, bool allowSeparateFiles);
    static bool af_InsertPackageLayer(int layer, const std::string& folder, bool allowSeparateFiles);
    static bool af_SetBaseDir(const std::string& folder) { return af_InitPackageLayer(0, folder, true); }
    static void exp_af_SetReadOnly(int layer, bool readOnly);
    static void exp_af_SetKeepFullPath(int layer, bool keep);
    static void exp_af_SetFilePackageDiffName(const std::string& variant);
    static void exp_af_SetAlgorithmID(int algorithm); // there is only 161
    static bool af_OpenFilePackage(int layer, const std::string& file, const std::string& virtualFolder);
    static bool af_CreateFilePackage(int layer, const std::string& file, const std::string& virtualFolder);
    static void exp_af_CloseAllFilePackages();
    static void exp_af_RemoveAllPackageLayers(); // so there is no cache layer either

    // The cache layer; false without one.
    static void useAsCacheLayer(int layer);
    static bool UncompressFileToCacheLayer(const std::string& path);
    static bool FlushAllPackagesOfLayer();

    // Files by their path in the game.
    static bool exp_af_IsFileExist(const std::string& path);
    static std::optional<OrvelMobile::FileLocation> exp_af_GetFileInfoInRealPckFile(const std::string& path);
    static std::optional<std::string> af_ReadFileAllBytes(const std::string& path);
    static std::string af_ReadAllBytes(const std::string& path); // or an IOException
    static std::string af_ReadAllText(const std::string& path);  // the same, as UTF-8
    static std::string checkAndUnifyPath(lua_State* L, int index);

    // Files by their path on the disk or their "assets://" path.
    static std::optional<std::string> af_ReadSepFileAllBytes(const std::string& path);
    static std::optional<std::int64_t> exp_GetPackageFileLength(const std::string& path);
    static bool exp_CopyPackageFile(const std::string& from, const std::string& to,
                                    const std::stop_token& stop = {});

    // Writes the first picture of a GIF file on the disk beside it, with the extension ".png". It gives 0; or
    // -1, and the log says why.
    static int gifConvertPng(const std::string& path);

    // Where "assets://" paths are looked for.
    static bool setupAssetFILEWrapperPackageLayer(const std::string& package, int layer);
    static bool setupAssetFILEWrapperFolderLayer(const std::string& folder, int layer);
    static bool removeAssetFILEWrapperLayer(int layer);

    // The list of all files read in between.
    static void exp_af_start_res_loading_stats();
    static void exp_af_finish_res_loading_stats(const std::string& file);

    // What the system has: bytes on the disk of a path that needn't exist yet, and files that may be open at
    // once. -1 when it doesn't say, or doesn't allow more.
    static std::int64_t exp_af_GetDiskFreeSpace(const std::string& path);
    static int exp_af_SetMaxStdio(int files);
};
