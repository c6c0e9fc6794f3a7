#pragma once

#include "audio/FMODResourceInfo.h"
#include "host/tasks/WaitHandle.h"
#include "native/studio/System.h"

#include <map>

namespace FMODHelper {

// Knows the bank of each event, loads it when the event is asked for, and unloads it when neither a count nor
// an instance keeps it. There is at most one manager; all of this is for the main thread.
class FMODResourceManager final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    // ---- A new manager replaces the old one together with the sound runtime, and loads the master banks; to
    // warm up, all banks, with a count each. A file that can't be read is an error in the log, and no more.
    static void Init(const FMODResourceInfo* resourceInfo, bool doWarmup);
    static void InitByInfoFilePath(const std::string& resourceInfoPath, bool doWarmup);
    // Reads the files on another thread, and signals. Null when the runtime can't start. A later
    // initialisation or ClearStaticState voids the result, but not the signal.
    static Ref<WaitHandle> InitByInfoFilePathAsync(const std::string& resourceInfoPath, bool doWarmup);
    static void catchUp(); // puts that result in place, if it is ready; each call into this layer does so

    static FMODResourceManager* Instance();
    static bool isInitFailed();               // until ClearStaticState
    static inline bool isSuppressLog = false; // LoadEvent keeps quiet about what it doesn't find
    static void ClearStaticState();

    // ---- Events
    static Studio::EventDescription* LoadEvent(std::string_view eventPath); // null, with a warning
    static bool IsEventPathValid(std::string_view eventPath);               // never with a capital letter
    static std::vector<std::string> GetPlayingEventList();                  // "path=instances"

    // ---- Banks. These three throw without a manager.
    static void IncreaseBankReferenceCount(const std::string& bankPath);                 // doesn't load it
    static void DecreaseBankReferenceCount(const std::string& bankPath, bool tryUnload); // it always tries
    static void UnloadUnusedBanks();

    // A variant is a folder beside the banks; its files come first. A change drops the banks that have a file
    // in both variants, with their counts and instances.
    static const std::string& VariantName();
    static void ChangeVariantName(std::string variantName);

    // Null, with a warning, when the bank can't be loaded.
    Ref<Studio::Bank> LoadBank(const std::string& bankPath) { return load(bankPath, true); }
    Ref<Studio::Bank> WarmupBank(const std::string& bankPath) { return load(bankPath, false); }
    Ref<Studio::Bank> LoadBankNoCache(const std::string& bankFilePath, bool blocking);
    bool IsBankFileExist(const std::string& bankFilePath) const;

private:
    struct EventInfoCache {
        std::string bankPath;
        FMODResourceInfo::EventInfo eventInfo;
    };
    struct BankCache {
        Ref<Studio::Bank> bank; // null while it isn't loaded
        std::int32_t referenceCount = 0;

        void unloadIfUnused();
    };
    using BankFiles = std::map<std::string, Studio::BankFile>; // by their paths

    FMODResourceManager() = default;
    static void replace(const FMODResourceInfo* resourceInfo, bool doWarmup, BankFiles readAhead);
    static FMODResourceManager* required();
    static FMODResourceManager* managerFor(std::string_view eventPath); // null: no event can be found
    Ref<Studio::Bank> load(const std::string& bankPath, bool blocking);
    bool loadAndCount(const std::string& bankPath, bool blocking);
    void loadMasterBanks();

    TextMap<std::string> m_bankPathToBankFilePathMap;
    TextMap<EventInfoCache> m_eventPathToEventInfoCacheMap;
    std::string m_masterBankPath;
    TextMap<BankCache> m_bankCacheMap;
    BankFiles m_readAhead; // by the background load, for the initialisation only
};

} // namespace FMODHelper
