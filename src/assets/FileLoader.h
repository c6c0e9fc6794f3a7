#pragma once

#include "files/AFileStream.h"
#include "util/ThreadPool.h"

// Opens the game's files, which may take long, on the calling thread or on a worker of its own.
namespace AssetUtility::FileLoader {

using Stream = std::unique_ptr<AFileStream>;

Stream LoadFile(const std::string& path, bool uncompressToCacheLayer); // null when it can't be read

// The callbacks run on the worker, each once and in order, unless a stop drops them.
void AsyncLoadFile(std::string path, bool uncompressToCacheLayer, std::function<void(Stream)> onFinish);
void SetThreadPriority(ThreadPool::Priority priority);

// How long each file took to open.
void EnableLog(bool enabled); // on: starts anew
std::string GetLog();

void ClearStaticState(); // returns when the worker has ended

} // namespace AssetUtility::FileLoader
