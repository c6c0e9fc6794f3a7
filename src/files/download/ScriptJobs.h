#pragma once

#include "host/lua/LuaRegistryRef.h"
#include "util/object/TypeInfo.h"

#include <atomic>
#include <stop_token>
#include <vector>

// Work on files that a script starts and doesn't wait for. At its end the script's function is called on the
// main thread, with the result and the text of a failure, unless that game has been stopped since.
class ScriptJob : public Object {
protected:
    template <class Work> void start(LuaInterface::LuaRegistryRef onFinish, Work work);

private:
    LuaInterface::LuaRegistryRef m_onFinish;
};

class FileDownloaderForLua final : public ScriptJob {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static Ref<FileDownloaderForLua> Start(std::string url, std::string destPath,
                                           LuaInterface::LuaRegistryRef onFinish);
    static Ref<FileDownloaderForLua> StartEx(std::vector<std::string> urls, std::string destPath,
                                             LuaInterface::LuaRegistryRef onFinish);

    std::int64_t finishedSize() const { return m_finishedSize; } // with the part that was resumed
    std::int64_t totalSize() const { return m_totalSize; }

private:
    std::atomic<std::int64_t> m_finishedSize = 0, m_totalSize = 0;
};

class ExtractZipFileForLua final : public ScriptJob {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static Ref<ExtractZipFileForLua> Start(std::string zipFilePath, std::string localDir,
                                           LuaInterface::LuaRegistryRef onFinish);
};

class FileMd5ForLua final : public ScriptJob {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static Ref<FileMd5ForLua> Start(std::string filePath, LuaInterface::LuaRegistryRef onFinish);
};
