/*
 * Finds and reads shipped files as bytes or as text, and copies shipped folders to the disk. Reads
 * look in the debug folder first and fall back to the engine's streamingAssetsPath. A failed read
 * ends as an empty optional, a failed copy as an exception. The debug folder is one variable for
 * the whole process, so setting it changes later reads everywhere.
 */
#include "files/StreamingAssetHelper.h"

#include "engine/Engine.h"
#include "files/ReadToEnd.h"
#include "host/tasks/MainThreadTask.h"
#include "util/Utf8.h"

#include <filesystem>
#include <fmt/format.h>

using OmbraEngine::Log;
namespace fs = std::filesystem;

constinit TypeInfo StreamingAssetHelper::Type{describe<StreamingAssetHelper, Object>("StreamingAssetHelper")};

namespace {

std::optional<std::string> debugDir;

} // namespace

void StreamingAssetHelper::SetDebugBaseDir(const std::string& debugBaseDir) {
    debugDir = fs::path(debugBaseDir) / "streamingassets";
}
const std::optional<std::string>& StreamingAssetHelper::DebugDir() { return debugDir; }

std::string StreamingAssetHelper::MakePath(const std::string& subPath) {
    return fs::path(OmbraEngine::Engine::current().application.streamingAssetsPath) / subPath;
}

std::optional<std::string> StreamingAssetHelper::TryReadAllBytes(const std::string& filePath) {
    try {
        const OrvelMobile::File file(filePath);
        std::string content;
        readToEnd(file, [&](std::string_view block, std::int64_t offset) {
            // Only the first block has offset 0, so the space is reserved once. It is a hint:
            // content still grows if the file turns out longer than its size.
            if (offset == 0) content.reserve(static_cast<std::size_t>(file.size()));
            content += block;
        });
        return content;
    } catch (const IOException&) {
        return {};
    }
}

std::optional<std::string> StreamingAssetHelper::ReadFileBytes(const std::string& filePath) {
    std::error_code error;
    // With "/d" as base and "a/b.txt" as filePath this is "/d/streamingassets/a/b.txt". The error
    // code turns a missing file into false instead of an exception.
    const fs::path instead = fs::path(debugDir.value_or("")) / filePath;
    return TryReadAllBytes(debugDir && fs::is_regular_file(instead, error) ? instead.string()
                                                                           : MakePath(filePath));
}

Ref<ByteArray> StreamingAssetHelper::toByteArray(const std::optional<std::string>& bytes) {
    // An empty file gives an array without elements; null stands for a failed read alone.
    return bytes ? make<ByteArray>(std::vector<std::uint8_t>(bytes->begin(), bytes->end())) : nullptr;
}

std::optional<std::string> StreamingAssetHelper::ReadFileText(const std::string& filePath) {
    auto text = ReadFileBytes(filePath);
    if (text) *text = utf8::sanitise(std::move(*text));
    return text;
}

bool StreamingAssetHelper::CopyAssetDirectory(const std::string& sourceDir, const std::string& destDir,
                                              const std::string&) {
    Log::info(fmt::format("CopyAssetDirectory, sourceDir = {}, destDir = {}", sourceDir, destDir));
    fs::create_directories(destDir);
    // MakePath is used directly, so the debug folder has no part in copying. Files that exist only
    // in destDir stay.
    fs::copy(MakePath(sourceDir), destDir,
             fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    Log::info("CopyAssetDirectory finished");
    return true;
}

bool StreamingAssetHelper::CopyAssetDirectoryInThread(const std::string& sourceDir,
                                                      const std::string& destDir, const std::string& title) {
    // The task holds its own share of the flag, which thus lives as long as either side needs it.
    // It stays false until the copy has returned.
    const auto done = std::make_shared<std::atomic<bool>>(false);
    MainThreadTask::RunUntilFinish([=] { *done = CopyAssetDirectory(sourceDir, destDir, title); });
    return *done;
}
