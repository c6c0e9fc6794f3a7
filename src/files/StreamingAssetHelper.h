#pragma once

#include "util/object/ByteArray.h"

#include <optional>

// Reads the files that are shipped with the application, before and without any package. A folder beside them
// can hold others in their place.
class StreamingAssetHelper final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    StreamingAssetHelper() = delete;

    static void SetDebugBaseDir(const std::string& debugBaseDir); // its folder "streamingassets" comes first
    static const std::optional<std::string>& DebugDir();

    static std::string MakePath(const std::string& subPath);
    // Nothing when the file can't be read.
    static std::optional<std::string> ReadFileBytes(const std::string& filePath);
    static std::optional<std::string> ReadFileText(const std::string& filePath);
    static Ref<ByteArray> toByteArray(const std::optional<std::string>& bytes);     // for scripts; or null
    static std::optional<std::string> TryReadAllBytes(const std::string& filePath); // of any file on the disk

    // Copies a shipped folder to the disk. What fails is an exception. The other one has the main thread do
    // it, and tells whether it came to that.
    static bool CopyAssetDirectory(const std::string& sourceDir, const std::string& destDir,
                                   const std::string& title);
    static bool CopyAssetDirectoryInThread(const std::string& sourceDir, const std::string& destDir,
                                           const std::string& title);
};
