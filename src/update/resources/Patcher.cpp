/*
 * Joins the native patcher to the game. One object registers static callbacks with the patcher,
 * hands it a configuration and runs its stages on a worker thread. During a stage the patcher
 * calls back on that thread to record progress and texts in the worker's state, to handle files,
 * to download and to ask the player. Questions are carried to the main thread while the stage
 * waits, and a single stop token cuts those waits and the downloads short. A caller uses Init
 * first and then starts a stage; Release cancels, ends the waits and stops the worker before it
 * lets the native side go.
 */
#include "update/resources/Patcher.h"

#include "engine/Log.h"
#include "host/StopGameCleaner.h"
#include "update/GameUpdateManager.h"
#include "update/UpdateMessageBox.h"
#include "update/resources/PatcherDownload.h"
#include "util/Utf8.h"

#include <deque>
#include <filesystem>

using OmbraEngine::Log;
using OmbraEngine::Routine;
using UpdateMessageBox::MessageBoxType;

namespace PatcherSpace {
namespace {

// The callbacks reach the object through this, since the native functions that set progress and
// texts carry no pointer to it.
std::optional<Patcher> thePatcher; // its stage has ended before it goes
Patcher::PopMessageBox overridePopMessageBoxImpl;

// It may go on after the stage has stopped waiting, and after the override was removed.
Routine PopMessageBoxCoroutine(std::string message, MessageBoxType type,
                               std::shared_ptr<std::atomic<std::int32_t>> answer) {
    // A copy in the coroutine's own frame, so that removing the override while the box is open
    // does not destroy the function being awaited.
    const Patcher::PopMessageBox pop =
        overridePopMessageBoxImpl ? overridePopMessageBoxImpl : UpdateMessageBox::Pop;
    UpdateMessageBox::Result result;
    co_await pop(message, type, &result);
    *answer = static_cast<std::int32_t>(result.value_0);
}

} // namespace

// What the native patcher calls, on the thread of its stage. The update's manager belongs to the main thread.
struct Patcher::Callbacks {
    using State = UpdateWorker::State;
    // Shared by the downloads and by the waits for the main thread, so one request in Release ends
    // whichever the stage is in.
    static std::stop_token quit() { return thePatcher->m_quit.get_token(); }

    static void setTotalProgress(double fraction) { thePatcher->m_worker.set(&State::progress, fraction); }
    static void setCurrentProgress(double fraction) {
        thePatcher->m_worker.set(&State::currentProgress, fraction);
    }
    static void setStatusText(const char* text) { thePatcher->m_worker.set(&State::statusText, text); }
    static void setErrorText(const char* text) { thePatcher->m_worker.set(&State::errorText, text); }

    // Visits the files of all subdirectories too, with paths that begin with dir. A missing
    // directory gives no visits, and an error while walking ends the walk quietly. The type query
    // has its own error code, so a failed query does not end the walk: that entry is passed on as
    // a file.
    static void forEachFile(const char* dir, void* userdata, PatcherFileVisitor pfunc) {
        std::error_code failure;
        for (std::filesystem::recursive_directory_iterator entry(dir, failure), end; !failure && entry != end;
             entry.increment(failure))
            if (std::error_code none; !entry->is_directory(none))
                Patcher_forEachFile_callCallback(pfunc, userdata, entry->path().c_str());
    }
    // Removes the directory itself with its contents. One that does not exist is no error, and a
    // failure part of the way is not told to the patcher.
    static void deleteDirectory(const char* dir) {
        std::error_code ignored;
        std::filesystem::remove_all(dir, ignored);
    }

    // The timeout is in milliseconds. The download object lives for this call alone, and the work
    // is over when it returns.
    static bool downloadFile(const char* url, const char* localPath, std::int32_t timeout, void* param,
                             PatcherDownloadCallback callback) {
        return PatcherDownload(url, localPath, param, callback, quit())
            .downloadFile(std::chrono::milliseconds(timeout));
    }
    static bool downloadFileResumable(const char* url, const char* localPath, const char* md5, void* param,
                                      PatcherDownloadCallback callback) {
        return PatcherDownload(url, localPath, param, callback, quit()).downloadFileResumable(md5);
    }

    static std::int32_t popMessageBox(const char* message, std::int32_t type) {
        // Shared with the coroutine because a stop lets this method return while the box is still
        // open, and the box may write its answer later. The patcher then gets PatcherAnswer_None.
        const auto answer = std::make_shared<std::atomic<std::int32_t>>(PatcherAnswer_None);
        // Before a stage has been started, no worker thread exists to wait on. The box is then
        // shown without waiting, and the answer stays PatcherAnswer_None.
        if (thePatcher->isSubThreadMode())
            UpdateWorker::runOnMainThread(PopMessageBoxCoroutine(message, MessageBoxType{type}, answer),
                                          quit());
        else
            UpdateMessageBox::Show(message, MessageBoxType{type});
        return *answer;
    }

    static bool needConfirmWirelessDownloading(bool* canDownload) {
        struct Answer {
            std::atomic<bool> needsConfirming = false, canDownload = false;
        };
        // Held jointly with the lambda, which may outlive this call if a stop cuts the wait short.
        // Both values are then still false unless the lambda has already run.
        const auto answer = std::make_shared<Answer>();
        const auto ask = [answer] {
            // The manager fills a plain bool reference, which cannot be bound to the atomic, so
            // the value goes through a local.
            bool can = false;
            answer->needsConfirming = GameUpdateManager::Instance().NeedConfirmWirelessDownloading(can);
            answer->canDownload = can;
        };
        UpdateWorker::runOnMainThread(ask, quit());
        *canDownload = answer->canDownload;
        return answer->needsConfirming;
    }
    static void setConfirmWirelessDownloadingResult(bool canDownload) {
        UpdateWorker::runOnMainThread(
            [=] { GameUpdateManager::Instance().SetConfirmWirelessDownloadingResult(canDownload); }, quit());
    }
};

Patcher& Patcher::instance() {
    // The cleaner is registered once for the process, while the object is made anew by the first
    // call after ClearStaticState.
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register(ClearStaticState);
    return thePatcher ? *thePatcher : thePatcher.emplace();
}

// Release has to come before the reset: until the stage has ended, its callbacks still dereference
// thePatcher from the worker's thread.
void Patcher::ClearStaticState() {
    if (thePatcher) thePatcher->Release();
    thePatcher.reset();
}

Patcher::Patcher() {
    Patcher_init_setTotalProgress(Callbacks::setTotalProgress);
    Patcher_init_setCurrentProgress(Callbacks::setCurrentProgress);
    Patcher_init_setStatusText(Callbacks::setStatusText);
    Patcher_init_setErrorText(Callbacks::setErrorText);
    Patcher_init_forEachFile(Callbacks::forEachFile);
    Patcher_init_deleteDirectory(Callbacks::deleteDirectory);
    Patcher_init_downloadFile(Callbacks::downloadFile);
    Patcher_init_downloadFileResumable(Callbacks::downloadFileResumable);
    Patcher_init_popMessageBox(Callbacks::popMessageBox);
    Patcher_init_needConfirmWirelessDownloading(Callbacks::needConfirmWirelessDownloading);
    Patcher_init_setConfirmWirelessDownloadingResult(Callbacks::setConfirmWirelessDownloadingResult);
}

void Patcher::Init(const PatcherConfig& config) {
    // The record holds bare pointers into these strings. A short string keeps its characters
    // inside the object, so moving it, as a growing vector would, could leave its pointer
    // dangling. The texts last until Init returns, so the pointers hold during Patcher_init.
    std::deque<std::u16string> texts; // which moves none of them as it grows
    const auto wide = [&](const std::string& text) {
        return texts.emplace_back(utf8::toUtf16(text)).c_str();
    };
    // Designated initialisers have to follow the order in which the record declares its fields, so
    // a new field goes in at its declared place.
    PatcherConfigRecord record{.minimumVersion = config.minimumVersion.ver,
                               .resBaseVersion = config.resBaseVersion.ver,
                               .emptyBaseRes = config.emptyBaseRes,
                               .resBaseCanDowngrade = config.resBaseCanDowngrade,
                               .resBasePath = wide(config.resBasePath),
                               .resourcePath = wide(config.resourcePath),
                               .previewResourcePath = wide(config.previewResourcePath),
                               .cachePath = wide(config.cachePath),
                               .stringTableContent = wide(config.stringTableContent),
                               .packprefix = wide(config.packprefix),
                               .packext = wide(config.packext),
                               .project = wide(config.project),
                               .newVersionFromDirInfo = wide(config.newVersionFromDirInfo),
                               .previewMode = config.previewMode,
                               .switchToPreview = config.switchToPreview,
                               .isEvaluation = config.isEvaluation,
                               .isPrologue = config.isPrologue};
    // Both arrays are sized by MAX_ADDRESS_COUNT. An unused address is passed as an empty text,
    // not as a null pointer.
    for (std::size_t i = 0; i < config.addressArray.size(); ++i)
        record.addressArray[i] = wide(config.addressArray[i]);
    Patcher_init(&record);
    Log::info("Patcher init ok");
}

bool Patcher::startLocalUpdate(const std::string& localPackPath, OnError exceptionHandler) {
    // The path is converted and stored in the lambda, because the stage goes on after this returns
    // and the caller's string may be gone by then.
    return startThread(
        [path = utf8::toUtf16(localPackPath)] { return Patcher_localupdate(path.c_str(), 0, 1); },
        std::move(exceptionHandler));
}

bool Patcher::startThread(std::function<std::int32_t()> stage, OnError exceptionHandler) {
    // Set before the thread starts, so that a message box from the stage's first moments already
    // takes the route through the main thread.
    m_isSubThreadMode = true;
    // The worker's stop token is not used here: a native stage learns of a cancel through
    // Patcher_cancelOperation. The number it returns is what getErrorCode later reads from the
    // worker's state.
    return m_worker.start([stage = std::move(stage)](const std::stop_token&) { return stage(); },
                          std::move(exceptionHandler));
}

// Asks and does not wait: the stage may still be running on return, and true says nothing about
// whether there was one.
bool Patcher::cancel() {
    Patcher_cancelOperation();
    return true;
}

void Patcher::OverrideMessageBoxImpl(PopMessageBox popMessageBox) {
    overridePopMessageBoxImpl = std::move(popMessageBox);
}

void Patcher::Release() {
    // Read once at the beginning, so that the two log lines come as a pair although the stage ends
    // between them.
    const bool wasBusy = isBusy();
    if (wasBusy) Log::info("Patcher release start");
    cancel(); // first, so that the stage takes no wait that is cut short for an answer
    // Before the worker is stopped, as the stage may be waiting for the main thread or for the
    // network. A stop source cannot be reset, so later use needs a new Patcher from instance().
    m_quit.request_stop();
    m_worker.stop();
    if (wasBusy) Log::info("Patcher release end");
    // Last, because until the worker has stopped the stage may still be executing native code.
    Patcher_release();
}

} // namespace PatcherSpace
