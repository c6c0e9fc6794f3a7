#pragma once

#include "assets/KZAssetBundleHeader.h"
#include "assets/ResSharedLock.h"
#include "engine/bundles/AssetBundle.h"
#include "host/tasks/TaskQueue.h"

namespace AssetUtility {

struct ResLoadOptions {
    bool syncIO = false;          // the file is opened on the calling thread
    bool createImmediate = false; // however large it is, the bundle is made in one step
    TaskQueuePriority priority = TaskQueuePriority::Normal;
};

struct BundleFileInfo {
    std::int64_t fileLength = 0;  // behind the header
    bool createFromFile = false;  // it is read where it lies on the disk
    bool hasSourceStream = false; // or from the inflated copy of a compressed file
};

struct LoadedBundle {
    Ref<OmbraEngine::AssetBundle> bundle; // null: it has failed, and the log says why
    KZAssetBundleHeader header;
    BundleFileInfo fileInfo;
};

// Turns a file of the game, packed or a text, into a bundle of the engine. For the main thread. A load calls
// back once, there, whatever goes wrong; only a stop of the game drops it.
namespace ResourceLoader {

using Callback = std::function<void(const LoadedBundle&)>;

LoadedBundle LoadAssetBundleImmediate(const std::string& path);
void AsyncLoadAssetBundle(const std::string& path, ResLoadOptions options, Callback callback);

// After a stop: waits for the bundles that are still being made, and unloads them.
OmbraEngine::Routine ReleaseLoadingAssetBundles();

inline std::int32_t CreateImmidiateThreshold = 0; // a smaller file, header and all, is made in one step
inline bool EnableLoadFromStream = true;
inline bool UncompressToCacheLayer = false;
inline bool SmallBundleLoadFromMemory = false; // these two are only recorded
inline std::int32_t SmallBundleLoadFromMemorySize = 65536;

inline ResSharedLock LargePrefabLock;

} // namespace ResourceLoader

} // namespace AssetUtility
