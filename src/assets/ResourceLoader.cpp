/*
 * Opens a bundle file, or packs a text with the files it names into a bundle in memory, reads the
 * header and lets the engine make an AssetBundle from the rest of the stream. An Opened carries
 * the result of the first step, which may run on the loader's worker, to the second on the main
 * thread. A failed one travels on without a stream, so that the callback still comes. Bundles from
 * the threshold on go through a coroutine that holds LargePrefabLock shared. LoadingBundleReqSet
 * and queueOfWorker tell a stop what is still under way.
 */
#include "assets/ResourceLoader.h"

#include "assets/BundlePacking.h"
#include "assets/FileLoader.h"
#include "assets/ResourceLog.h"
#include "engine/Engine.h"
#include "engine/bundles/Bundles.h"
#include "files/AFileWrapper.h"
#include "host/StopGameCleaner.h"
#include "native/Paths.h"

#include <fmt/format.h>

#include <sstream>

using namespace OmbraEngine;

namespace AssetUtility::ResourceLoader {

namespace {

std::vector<Ref<AssetBundleCreateRequest>> LoadingBundleReqSet;
TaskQueue* queueOfWorker = nullptr; // once the worker has been given a load

// Registered this early, it comes last in a stop: the worker may have delivered since the queue was cleared.
const bool registered = StopGameCleaner::Register([] {
    FileLoader::ClearStaticState();
    if (TaskQueue* queue = std::exchange(queueOfWorker, nullptr)) queue->Clear();
    // A coroutine dropped while it loads does not reach its UnlockShadred, so the lock starts
    // afresh.
    LargePrefabLock = {};
});

// A file whose header has been read. Its stream stands at the engine's data; without one it has failed.
struct Opened {
    enum Place { OnDisk, Inflated, PackedFromText };

    std::string path;
    std::shared_ptr<std::istream> stream;
    std::int64_t length = 0; // with the header
    Place place = OnDisk;
    KZAssetBundleHeader header;

    // To be asked before the stream is moved away or read on, since its position tells where the
    // header ends: with 40 of 1000 bytes read, fileLength is 960.
    BundleFileInfo fileInfo() const {
        return {length - stream->tellg(), place == OnDisk,
                place == Inflated && EnableLoadFromStream && !header.keepsBundle()};
    }
};

// ---- Opening, on any thread

bool isText(std::istream& file) {
    char start[2]{};
    // A file shorter than two bytes sets the fail bit, and seekg would then do nothing; clear()
    // lets it go back. The zeros in start make such a file no text.
    file.read(start, 2).clear();
    file.seekg(0);
    return start[0] == '<' && (start[1] == 'b' || start[1] == '?' || start[1] == '!');
}

KZAssetBundleHeader headerOf(std::istream& bundle, std::int64_t length) {
    try {
        return KZAssetBundleHeader::Load(bundle, length);
    } catch (const std::exception& failure) {
        // A text that starts with a blank or a byte order mark is not recognised by isText and
        // ends up here, hence the hint.
        throw FormatException(
            fmt::format("{}\nIf it is a text, it must begin with <b, <? or <!, without a blank "
                        "or a byte order mark before.",
                        failure.what()));
    }
}

std::string packWithItsFiles(const std::string& path, AFileStream& file, const StoredClasses& classes) {
    std::string text(file.Length(), '\0');
    if (!file.read(text.data(), file.Length())) throw EndOfStreamException();
    // Without a separator find_last_of gives npos, and npos + 1 is 0, so the folder is empty;
    // "ui/a.txt" gives "ui/".
    const std::string folder = path.substr(0, path.find_last_of("/\\") + 1);
    return packBundle(text, classes, [&](const std::string& name) {
        const std::optional<std::string> beside = OrvelMobile::inside(folder + name);
        return beside ? AFileWrapper::af_ReadAllBytes(*beside)
                      : throw IOException("not a file of the game: " + name);
    });
}

// Turns a std::exception into a log entry and an Opened without a stream, so that a bad file or a
// missing neighbour ends as a failed load. The classes come in as an argument because the worker
// works with a copy taken on the calling thread.
Opened open(const std::string& path, FileLoader::Stream file, const StoredClasses& classes,
            std::string_view whenBad) {
    Opened opened{path};
    try {
        if (isText(*file)) {
            std::string packed = packWithItsFiles(path, *file, classes);
            opened.length = std::ssize(packed);
            opened.place = Opened::PackedFromText;
            opened.stream = std::make_shared<std::istringstream>(std::move(packed));
        } else {
            opened.length = file->Length();
            opened.place = file->isCompressed() ? Opened::Inflated : Opened::OnDisk;
            opened.stream = std::move(file);
        }
        opened.header = headerOf(*opened.stream, opened.length);
        return opened;
    } catch (const std::exception& failure) {
        Log::error(fmt::format("{}{}\n{}", whenBad, path, failure.what()));
        return {};
    }
}

Opened missing(const std::string& path, bool isAsync) {
    Log::warning("Failed to LoadFile: " + path);
    if (isAsync) Log::warning("Failed to AsyncLoadFile: " + path);
    return {};
}

Opened openHere(const std::string& path, bool isAsync) {
    if (FileLoader::Stream file = FileLoader::LoadFile(path, UncompressToCacheLayer))
        return open(path, std::move(file), enginePart<Bundles>().classes,
                    "failed to load header with path: ");
    return missing(path, isAsync);
}

// ---- Creating, on the main thread

LoadedBundle refused(const std::string& path, const BundleFileInfo& info, std::string_view why) {
    // The name is for the log and follows from where the data lies; the bundle itself comes from
    // LoadFromStream or its asynchronous twin. A packed text is reported as
    // CreateFromMemoryImmediate.
    const char* call = info.createFromFile    ? "LoadFromFile"
                       : info.hasSourceStream ? "LoadFromStream"
                                              : "CreateFromMemoryImmediate";
    Log::warning(fmt::format("AssetBundle.{} return null: {}\n{}", call, path, why));
    return {};
}

LoadedBundle CreateBundleImmediate(const Opened& opened) {
    if (!opened.stream) return {};
    const double start = ResourceLog::now();
    // fileInfo() goes by the stream's position, so it must come before the engine reads on.
    LoadedBundle loaded{nullptr, opened.header, opened.fileInfo()};
    try {
        loaded.bundle = AssetBundle::LoadFromStream(opened.stream, opened.path);
    } catch (const std::exception& failure) {
        loaded = refused(opened.path, loaded.fileInfo, failure.what());
    }
    ResourceLog::Instance().createdAtOnce(opened.path, start);
    return loaded;
}

TaskRoutine AsyncLoadAssetBundleCoroutine(Opened opened, Callback callback) {
    while (!LargePrefabLock.TryLockShadred()) co_yield 0;
    const BundleFileInfo info = opened.fileInfo();
    const Ref<AssetBundleCreateRequest> request =
        AssetBundle::LoadFromStreamAsync(std::move(opened.stream), opened.path);
    LoadingBundleReqSet.push_back(request);
    while (!request->isDone()) co_yield 0;
    // The request and the lock are given up before the callback, which may itself start loads or
    // try for the exclusive lock.
    std::erase(LoadingBundleReqSet, request);
    LargePrefabLock.UnlockShadred();
    if (request->assetBundle)
        callback({request->assetBundle, std::move(opened.header), info});
    else
        callback(refused(opened.path, info, request->failure));
}

std::function<void()> inOneStep(Opened opened, Callback callback) {
    // A failed Opened goes through here too: the callback then gets an empty LoadedBundle.
    return [opened = std::move(opened), callback = std::move(callback)] {
        callback(CreateBundleImmediate(opened));
    };
}

} // namespace

LoadedBundle LoadAssetBundleImmediate(const std::string& path) {
    return CreateBundleImmediate(openHere(path, false));
}

void AsyncLoadAssetBundle(const std::string& path, ResLoadOptions options, Callback callback) {
    TaskQueue::CheckPriority(options.priority);
    TaskQueue& queue = TaskQueue::Instance();
    // The threshold is copied here, as the lambda also runs on the worker. At 0 each file that
    // opened counts as large unless createImmediate is set; at 1000, a file of 1000 bytes does and
    // one of 999 does not.
    const auto isLarge = [options, threshold = CreateImmidiateThreshold](const Opened& opened) {
        return opened.stream && !options.createImmediate && opened.length >= threshold;
    };

    if (options.syncIO) {
        Opened opened = openHere(path, true);
        // While a template loads alone, a small bundle takes the coroutine as well, because that
        // one waits for the lock and inOneStep does not.
        if (!opened.stream)
            queue.ScheduleActionInSubThread(inOneStep({}, std::move(callback)), options.priority);
        else if (isLarge(opened) || LargePrefabLock.IsExclusiveLocked())
            queue.ScheduleCoroutine(AsyncLoadAssetBundleCoroutine(std::move(opened), std::move(callback)));
        else
            queue.ScheduleAction(inOneStep(std::move(opened), std::move(callback)), options.priority);
        return;
    }

    // The callback is only ever moved: what it holds must not end on the worker.
    queueOfWorker = &queue;
    auto onWorker = [&queue, path, options, isLarge, classes = enginePart<Bundles>().classes,
                     callback = std::move(callback)](FileLoader::Stream file) mutable {
        Opened opened =
            file ? open(path, std::move(file), classes, "AsyncLoadFile, failed to load header with path: ")
                 : missing(path, true);
        if (isLarge(opened))
            queue.ScheduleCoroutine(AsyncLoadAssetBundleCoroutine(std::move(opened), std::move(callback)));
        else
            queue.ScheduleActionInSubThread(inOneStep(std::move(opened), std::move(callback)),
                                            options.priority);
    };
    FileLoader::AsyncLoadFile(path, UncompressToCacheLayer, std::move(onWorker));
}

Routine ReleaseLoadingAssetBundles() {
    // The set is emptied before the first wait, so a load that starts or ends meanwhile does not
    // change the list that is walked.
    const auto requests = std::exchange(LoadingBundleReqSet, {});
    for (const Ref<AssetBundleCreateRequest>& request : requests) {
        co_await finished(*request);
        if (request->assetBundle) request->assetBundle->Unload(true);
    }
}

} // namespace AssetUtility::ResourceLoader
