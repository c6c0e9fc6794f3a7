/*
 * Builds the Lua class tables for package variants, shipped files and the download, unzip and
 * checksum jobs. Small adapters stand in where a C++ signature doesn't suit a script call: they
 * reject nil, convert file contents or return two sizes at once.
 */
#include "files/AFilePackageDiffUtility.h"
#include "files/StreamingAssetHelper.h"
#include "files/download/FileDownloader.h"
#include "files/download/ScriptJobs.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {

namespace {

// Taking an optional lets nil arrive as an empty value, which is then refused with
// ArgumentNullException. An empty string is not nil and is passed on to Function.
template <auto Function> void refusingNil(const std::optional<std::string>& text) {
    Function(text ? *text : throw ArgumentNullException("#1"));
}

// Converts the file contents to a ByteArray, the object type that scripts receive.
Ref<ByteArray> readFileBytes(const std::string& path) {
    return StreamingAssetHelper::toByteArray(StreamingAssetHelper::ReadFileBytes(path));
}

// Reports both sizes in one call: with 30 of 100 bytes done, the result is 30 and totalSize is set
// to 100.
std::int64_t getProgress(FileDownloaderForLua& job, Out<std::int64_t>& totalSize) {
    totalSize.value = job.totalSize();
    return job.finishedSize();
}

} // namespace

ClassTable packageDiffUtility() {
    return Class<AFilePackageDiffUtility>()
        .function<&AFilePackageDiffUtility::ClearStaticState>("ClearStaticState")
        .function<&refusingNil<&AFilePackageDiffUtility::SetDiffNameForNextRun>>("SetDiffNameForNextRun")
        .function<&AFilePackageDiffUtility::GetDiffNameForNextRun>("GetDiffNameForNextRun")
        .function<&AFilePackageDiffUtility::GetDiffName>("GetDiffName");
}

ClassTable streamingAssetHelper() {
    return Class<StreamingAssetHelper>()
        .function<&refusingNil<&StreamingAssetHelper::SetDebugBaseDir>>("SetDebugBaseDir")
        .function<&StreamingAssetHelper::MakePath>("MakePath")
        .function<&readFileBytes>("ReadFileBytes")
        .function<&StreamingAssetHelper::ReadFileText>("ReadFileText");
}

// IsFileInProgress comes from Downloader::FileDownloader but is offered on this table, so scripts
// need only one class.
ClassTable fileDownloaderForLua() {
    return Class<FileDownloaderForLua>()
        .function<&FileDownloaderForLua::Start>("Start")
        .function<&FileDownloaderForLua::StartEx>("StartEx")
        .method<&getProgress>("GetProgress")
        .function<&Downloader::FileDownloader::IsFileInProgress>("IsFileInProgress");
}

ClassTable extractZipFileForLua() {
    return Class<ExtractZipFileForLua>().function<&ExtractZipFileForLua::Start>("Start");
}

ClassTable fileMd5ForLua() { return Class<FileMd5ForLua>().function<&FileMd5ForLua::Start>("Start"); }

} // namespace Bindings
