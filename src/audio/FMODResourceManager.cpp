/*
 * Maps event paths to banks and loads, counts and unloads those banks through the studio system.
 * An initialisation, direct or read ahead by a job, ends in replace, which builds a new manager
 * from the info and loads the master banks first. The manager, a pending load, the variant and the
 * failure flag are shared state of the main thread; a job gets copies or shared ownership of what
 * it needs. Entry points call catchUp before they use the manager, so that a finished job takes
 * effect at a known moment.
 */
#include "audio/FMODResourceManager.h"

#include "audio/RuntimeManager.h"
#include "engine/Engine.h"
#include "files/AFileWrapper.h"
#include "files/download/FileJobs.h"
#include "host/StopGameCleaner.h"

#include <fmt/format.h>

namespace FMODHelper {

using FMODOmbra::RuntimeManager;
using OmbraEngine::Log;

constinit TypeInfo FMODResourceManager::Type{
    describe<FMODResourceManager, Object>("FMODHelper.FMODResourceManager")};

namespace {

// What a job reads for an initialisation. It belongs to the job until it is done, then to the main thread.
struct BackgroundLoad {
    bool doWarmup;
    Ref<FMODResourceInfo> info; // null: the file was no good
    std::map<std::string, Studio::BankFile> banks;
    // Set last by the job. The main thread reads info and banks after it has seen true here, so
    // the atomic store is what hands them over.
    std::atomic<bool> isDone = false;

    void read(const std::string& infoPath, const std::string& variant);
};

// Signals the end of a job once: when the job says so, or when a stop drops it before it has begun.
struct JobEnd {
    Ref<WaitHandle> handle = make<WaitHandle>();

    // The exchange empties the handle, so the destructor does nothing after an explicit signal.
    // Job and starter share one JobEnd, and it signals from the destructor when the last of them
    // lets go of a job that never ran.
    void signal() {
        if (handle) std::exchange(handle, nullptr)->Set();
    }
    ~JobEnd() { signal(); }
};

// The part of the engine that puts a background load in place when nobody calls.
struct BackgroundLoadPass {
    explicit BackgroundLoadPass(OmbraEngine::Engine& engine) {
        engine.soundPass.add(&FMODResourceManager::catchUp);
    }
};

Ref<FMODResourceManager> bankManager;
// Dropping this pointer voids a running load: the job shares ownership and finishes into an object
// that nobody reads any more.
std::shared_ptr<BackgroundLoad> backgroundLoad;
std::string currentVariant;
bool initFailed = false;

// The variable exists for its initialiser, which registers the cleanup when the program's statics
// are set up.
const bool banksAreCleared = StopGameCleaner::Register(&FMODResourceManager::ClearStaticState);

std::string stringsBankOf(const std::string& masterBankPath) { return masterBankPath + ".strings"; }

// Puts the variant's folder before the file name: "sound/a.bank" in "en" becomes
// "sound/en/a.bank". Without a separator find_last_of gives npos, which plus 1 wraps to 0, so
// "a.bank" becomes "en/a.bank".
std::string inVariant(std::string filePath, const std::string& variant) {
    if (!variant.empty()) filePath.insert(filePath.find_last_of("/\\") + 1, variant + '/');
    return filePath;
}

// Falls back to the plain path when the variant has no such file. With an empty variant both paths
// are equal, and the disk isn't asked.
std::string chooseFile(const std::string& filePath, const std::string& variant) {
    const std::string other = inVariant(filePath, variant);
    return other != filePath && AFileWrapper::exp_af_IsFileExist(other) ? other : filePath;
}

// Null stands for both failures, a file that can't be read and a text that isn't XML; each has
// been logged by then.
Ref<FMODResourceInfo> readInfoFile(const std::string& path) {
    try {
        return FMODResourceInfo::LoadFromXml(AFileWrapper::af_ReadAllText(path));
    } catch (const IOException& failure) {
        Log::error(
            fmt::format("FMODResourceManager failed to load info file from: {}: {}", path, failure.what()));
        return nullptr;
    }
}

// A bank that fails here is left to the main thread, which tries again and tells why.
void BackgroundLoad::read(const std::string& infoPath, const std::string& variant) {
    info = readInfoFile(infoPath);
    if (!info) return;
    const std::string master = info->masterBankPath.value_or("");
    for (const FMODResourceInfo::BankInfo& bank : info->bankInfoList) {
        // Without a warm-up just the master bank and its strings bank are needed at once; the
        // others are read when an event asks for them.
        if (!doWarmup && bank.bankPath != master && bank.bankPath != stringsBankOf(master)) continue;
        const std::string path = chooseFile(bank.filePath, variant);
        // The key is the chosen path, the same that LoadBankNoCache computes. If the variant
        // changes meanwhile and leads to another path, the file read here isn't found there and
        // the bank is loaded from disk.
        if (Studio::BankFile file; Studio::BankFile::read(path, file) == Studio::Result::Ok)
            banks[path] = std::move(file);
    }
}

// Called for the effect of StudioSystem, which throws when the runtime can't start; callers get a
// plain false instead.
bool startRuntime() {
    try {
        RuntimeManager::StudioSystem();
        return true;
    } catch (const HostException& failure) {
        Log::error(fmt::format("FMOD init failed: {}", failure.what()));
        return false;
    }
}

// Releases the runtime only along with a manager. A runtime that InitByInfoFilePathAsync started
// before there was a manager therefore survives and serves the first one.
void releaseManager() {
    backgroundLoad = nullptr;
    if (std::exchange(bankManager, nullptr)) RuntimeManager::ReleaseInstance();
}

} // namespace

// ---- Initialisation

void FMODResourceManager::Init(const FMODResourceInfo* resourceInfo, bool doWarmup) {
    replace(resourceInfo, doWarmup, {});
}

void FMODResourceManager::InitByInfoFilePath(const std::string& resourceInfoPath, bool doWarmup) {
    // A finished load is put in place first, so that its manager remains if the new file turns out
    // unreadable. One still running is voided either way.
    catchUp();
    backgroundLoad = nullptr;
    if (const Ref<FMODResourceInfo> info = readInfoFile(resourceInfoPath)) Init(info.get(), doWarmup);
}

Ref<WaitHandle> FMODResourceManager::InitByInfoFilePathAsync(const std::string& resourceInfoPath,
                                                             bool doWarmup) {
    catchUp();
    if (!startRuntime()) return nullptr;
    OmbraEngine::enginePart<BackgroundLoadPass>();
    backgroundLoad = std::make_shared<BackgroundLoad>();
    backgroundLoad->doWarmup = doWarmup;
    const auto end = std::make_shared<JobEnd>();
    // Taken before the job starts, because signal empties the handle in JobEnd, perhaps before
    // this method returns.
    const Ref<WaitHandle> handle = end->handle;
    // The variant is copied into the job, since the main thread may change currentVariant while
    // the job runs.
    FileJobs::run([load = backgroundLoad, resourceInfoPath, variant = currentVariant, end](std::stop_token) {
        OmbraEngine::guarded("while the sound info is read", [&] { load->read(resourceInfoPath, variant); });
        // This must come before the signal: whoever wakes up and calls into this layer expects
        // catchUp to find the load done.
        load->isDone = true;
        end->signal();
    });
    return handle;
}

// Cheap when there is nothing to do, so it can be called everywhere. A load without info is
// discarded, and the present manager stays.
void FMODResourceManager::catchUp() {
    if (!backgroundLoad || !backgroundLoad->isDone) return;
    // The load is taken out of the global first. That keeps its info alive while replace reads it,
    // although releaseManager clears the global, and makes a nested catchUp return at once.
    const std::shared_ptr<BackgroundLoad> load = std::exchange(backgroundLoad, nullptr);
    if (load->info) replace(load->info.get(), load->doWarmup, std::move(load->banks));
}

void FMODResourceManager::replace(const FMODResourceInfo* resourceInfo, bool doWarmup, BankFiles readAhead) {
    releaseManager();
    // The new manager is in place before the runtime is started. If the start fails, Instance
    // still gives a manager, one without banks or events, and initFailed stops the event lookups.
    bankManager = new FMODResourceManager;
    FMODResourceManager* const manager = bankManager.get();
    if (!startRuntime()) {
        initFailed = true;
        return;
    }
    if (!resourceInfo) throw ArgumentNullException("resourceInfo");

    std::vector<std::string> toWarmUp;
    manager->m_masterBankPath = resourceInfo->masterBankPath.value_or("");
    for (const FMODResourceInfo::BankInfo& bank : resourceInfo->bankInfoList) {
        // If a bank or event path occurs twice, the later entry wins.
        manager->m_bankPathToBankFilePathMap[bank.bankPath] = bank.filePath;
        for (const FMODResourceInfo::EventInfo& event : bank.eventInfoList)
            manager->m_eventPathToEventInfoCacheMap[event.eventPath] = {bank.bankPath, event};
        if (doWarmup) toWarmUp.push_back(bank.bankPath);
    }

    // Must be set before the first load, which takes its files from here.
    manager->m_readAhead = std::move(readAhead);
    manager->loadMasterBanks();
    RuntimeManager::BankLoadedExternally = true;
    // The master banks already have a count from loadMasterBanks. If the info lists them, a
    // warm-up brings them to 2, and the other banks to 1.
    for (const std::string& bankPath : toWarmUp) manager->loadAndCount(bankPath, false);
    // What wasn't used would only hold memory, and a later load should read the disk again.
    manager->m_readAhead.clear();
}

FMODResourceManager* FMODResourceManager::Instance() {
    catchUp();
    return bankManager.get();
}

FMODResourceManager* FMODResourceManager::required() {
    if (FMODResourceManager* manager = Instance()) return manager;
    throw NullReferenceException("FMODResourceManager has not been initialised");
}

bool FMODResourceManager::isInitFailed() {
    catchUp();
    return initFailed;
}

void FMODResourceManager::ClearStaticState() {
    releaseManager();
    currentVariant.clear();
    isSuppressLog = initFailed = false;
}

// ---- Events

FMODResourceManager* FMODResourceManager::managerFor(std::string_view eventPath) {
    // The check also catches up, so bankManager can be read directly below.
    if (isInitFailed()) return nullptr;
    if (bankManager) return bankManager.get();
    Log::warning(fmt::format("load event before init: {}", eventPath));
    return nullptr;
}

Studio::EventDescription* FMODResourceManager::LoadEvent(std::string_view eventPath) {
    // These warnings obey isSuppressLog; those from managerFor and from loading a bank don't.
    const auto fail = [&](std::string_view what, std::string_view why = {}) {
        if (!isSuppressLog) Log::warning(fmt::format("{}: {}{}", what, eventPath, why));
        return nullptr;
    };
    FMODResourceManager* const manager = managerFor(eventPath);
    if (!manager) return nullptr;
    const EventInfoCache* listed = findIgnoringCase(manager->m_eventPathToEventInfoCacheMap, eventPath);
    if (!listed) return fail("invalid event path");
    // The studio finds an event once its bank is loaded. No count is raised here, so
    // UnloadUnusedBanks may unload the bank again if it has neither a count nor an instance.
    if (!manager->LoadBank(listed->bankPath)) return fail("failed to load bank for event");
    const Studio::System* studio = RuntimeManager::studioIfItStarts();
    Studio::EventDescription* event = studio ? studio->findEvent(eventPath) : nullptr;
    if (event) return event;
    return fail("failed to GetEventDescription", !studio ? ", since the studio doesn't start"
                                                 : studio->hasStrings()
                                                     ? fmt::format(", which {} lacks", listed->bankPath)
                                                     : ", since no strings bank is loaded");
}

bool FMODResourceManager::IsEventPathValid(std::string_view eventPath) {
    FMODResourceManager* const manager = managerFor(eventPath);
    return manager && manager->m_eventPathToEventInfoCacheMap.contains(eventPath);
}

std::vector<std::string> FMODResourceManager::GetPlayingEventList() {
    catchUp();
    std::vector<std::string> lines;
    for (const Ref<Studio::Bank>& bank : RuntimeManager::StudioSystem().banks())
        for (const Ref<Studio::EventDescription>& event : bank->events())
            if (event->instanceCount() > 0)
                lines.push_back(fmt::format("{}={}", event->path(), event->instanceCount()));
    return lines;
}

// ---- Loading

Ref<Studio::Bank> FMODResourceManager::load(const std::string& bankPath, bool blocking) {
    // An entry may have a null bank, when it was counted but not loaded, or was unloaded. It is
    // then loaded again and its count kept.
    if (const auto cached = m_bankCacheMap.find(bankPath);
        cached != m_bankCacheMap.end() && cached->second.bank)
        return cached->second.bank;
    const auto file = m_bankPathToBankFilePathMap.find(bankPath);
    if (file == m_bankPathToBankFilePathMap.end()) {
        Log::warning("invalid bank path: " + bankPath);
        return nullptr;
    }
    const Ref<Studio::Bank> bank = LoadBankNoCache(file->second, blocking);
    // A failure isn't stored, so the next request tries again.
    if (bank) m_bankCacheMap[bankPath].bank = bank;
    return bank;
}

Ref<Studio::Bank> FMODResourceManager::LoadBankNoCache(const std::string& bankFilePath, bool blocking) {
    const std::string path = chooseFile(bankFilePath, currentVariant);
    Ref<Studio::Bank> bank;
    // This value reaches the warning when there is no studio to ask.
    Studio::Result result = Studio::Result::NotStarted;
    if (Studio::System* studio = RuntimeManager::studioIfItStarts()) {
        // The extract moves the file out, so it serves one load. Its bytes are in memory already,
        // and blocking plays no part.
        if (auto read = m_readAhead.extract(path)) return studio->load(std::move(read.mapped()));
        const auto mode = blocking ? Studio::LoadMode::Blocking : Studio::LoadMode::NonBlocking;
        result = OrvelMobile::FMODNativeHelper_LoadBankCustom(*studio, path, mode, bank);
    }
    if (!bank) Log::warning(fmt::format("failed to load bank: {} ({})", path, Studio::nameOf(result)));
    return bank;
}

bool FMODResourceManager::IsBankFileExist(const std::string& bankFilePath) const {
    return AFileWrapper::exp_af_IsFileExist(bankFilePath);
}

// The count goes up even if the load fails, so an entry exists from then on.
bool FMODResourceManager::loadAndCount(const std::string& bankPath, bool blocking) {
    ++m_bankCacheMap[bankPath].referenceCount;
    return static_cast<bool>(load(bankPath, blocking));
}

// Those of the two that have no entry in the cache.
void FMODResourceManager::loadMasterBanks() {
    const auto loadOne = [this](const std::string& bankPath, std::string_view complaint) {
        // An existing entry is left alone, loaded or not, so a repeated call adds no count. The
        // bank path must be listed in the info, and so must the strings bank, or load finds no
        // file for it.
        if (!m_bankCacheMap.contains(bankPath) && !loadAndCount(bankPath, true)) Log::error(complaint);
    };
    loadOne(stringsBankOf(m_masterBankPath), "failed to load master string bank");
    loadOne(m_masterBankPath, "failed to load master bank");
}

// ---- Unloading

void FMODResourceManager::BankCache::unloadIfUnused() {
    // With a count of 0 but an instance left, the bank stays loaded until a later call finds it
    // idle. The entry itself remains in the map.
    if (referenceCount == 0 && bank && !bank->hasInstances()) std::exchange(bank, nullptr)->unload();
}

void FMODResourceManager::IncreaseBankReferenceCount(const std::string& bankPath) {
    // For a bank not yet loaded this makes an entry with a null bank and a count of 1; a later
    // load fills in the bank.
    ++required()->m_bankCacheMap[bankPath].referenceCount;
}

void FMODResourceManager::DecreaseBankReferenceCount(const std::string& bankPath, bool) {
    FMODResourceManager* const manager = required();
    BankCache& cache = manager->m_bankCacheMap[bankPath];
    // Stops at 0, so the count never becomes negative.
    if (cache.referenceCount == 0)
        return Log::error("can not decrease reference count when count is zero: " + bankPath);
    --cache.referenceCount;
    cache.unloadIfUnused();
}

void FMODResourceManager::UnloadUnusedBanks() {
    FMODResourceManager* const manager = required();
    for (auto& [bankPath, cache] : manager->m_bankCacheMap) cache.unloadIfUnused();
}

// ---- Variants

const std::string& FMODResourceManager::VariantName() { return currentVariant; }

void FMODResourceManager::ChangeVariantName(std::string variantName) {
    FMODResourceManager* const manager = Instance();
    // Stored even without a manager, so that the next initialisation uses it. It must also precede
    // the reload below, which picks its files by currentVariant.
    const std::string oldVariant = std::exchange(currentVariant, variantName);
    if (!manager || oldVariant == variantName) return;

    bool hasDropped = false;
    for (const auto& [bankPath, filePath] : manager->m_bankPathToBankFilePathMap) {
        // A bank without an entry needs no change, as its next load picks the new file. One that
        // lacks a file in either variant stays loaded: from "en" to "de", "sound/a.bank" is
        // dropped if both "sound/en/a.bank" and "sound/de/a.bank" exist.
        if (!manager->m_bankCacheMap.contains(bankPath) ||
            !manager->IsBankFileExist(inVariant(filePath, oldVariant)) ||
            !manager->IsBankFileExist(inVariant(filePath, variantName)))
            continue;
        // The whole entry goes, so a holder who decreases the count later finds 0 and gets the
        // error in the log.
        const auto dropped = manager->m_bankCacheMap.extract(bankPath);
        if (dropped && dropped.mapped().bank) dropped.mapped().bank->unload();
        hasDropped = true;
    }
    if (hasDropped) manager->loadMasterBanks(); // without them no event would be found
}

} // namespace FMODHelper
