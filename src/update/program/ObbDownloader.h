#pragma once

#include "native/StringTable.h"
#include "update/UIPanelUpdate.h"
#include "update/UpdateTypes.h"
#include "update/UpdateWorker.h"

namespace ObbHelper {

// Fetches the expansion files that are missing, on a thread that ends with it.
class ObbDownloader {
public:
    enum class DownloadObbErrorCode : std::int32_t { OK, Fail, Cancel, NoSpace };

    OmbraEngine::Routine executeCoroutine(UIPanelUpdate& updatePanel); // tries until all are there
    OmbraEngine::Routine executeCoroutineOnce(UIPanelUpdate& updatePanel,
                                              ReturnTuple<DownloadObbErrorCode>& result);

private:
    struct Wanted {
        std::string name, md5;
        std::int64_t size;
        std::vector<std::string> urls;
        std::string tempPath, path;
    };

    // On the thread.
    DownloadObbErrorCode download(const std::vector<Wanted>& files, const std::stop_token& stop);
    DownloadObbErrorCode fetch(const Wanted& file, std::int64_t finishedBefore, const std::stop_token& stop);
    bool verify(const Wanted& file, const std::stop_token& stop);

    PatcherSpace::StringTable m_texts;
    UpdateWorker m_worker;
};

} // namespace ObbHelper
