/*
 * Loads banks, finds their events and volume controls by path, and moves the instances on frame by
 * frame. What load adds to the indexes and counters, unload has to take out again. A freed
 * instance stays in m_instances until the next update, which also makes the callbacks that halted
 * instances have queued.
 */
#include "native/studio/System.h"

#include "util/Numbers.h"

#include <algorithm>

namespace Studio {

namespace {

template <class T> void addTo(TextMap<std::vector<T*>>& index, T& entry) {
    index[StringUtility::BetterToLower(entry.path())].push_back(&entry);
}

template <class T> void removeFrom(TextMap<std::vector<T*>>& index, T& entry) {
    const auto namesakes = index.find(StringUtility::BetterToLower(entry.path()));
    std::erase(namesakes->second, &entry);
    // `find` takes the back of a list, so an empty one must not stay.
    if (namesakes->second.empty()) index.erase(namesakes);
}

} // namespace

const char* System::stepThatRefuses(const Format& format) {
    if (format.output != OutputType::Automatic && format.output != OutputType::NoSound)
        return "Set output type";
    if (format.sampleRate < 8000 || format.sampleRate > 192000) return "Set software format";
    if (format.dspBufferLength < 16 || format.dspBufferLength > 16384 || format.dspBufferCount < 2 ||
        format.dspBufferCount > 16)
        return "Set DSP buffer size";
    return nullptr;
}

System::System(const Format& format) : m_format(format) {
    m_format.output = OutputType::NoSound; // there is no device to detect
}

System::~System() {
    while (!m_banks.empty()) unload(m_banks.back());
}

Ref<Bank> System::load(BankFile file) {
    const Ref<Bank> bank = m_banks.emplace_back(new Bank(*this, std::move(file)));
    for (const Ref<EventDescription>& event : bank->m_events) addTo(m_events, *event);
    // The index keeps addresses inside the bank's vector, which therefore must not grow or move
    // its elements after this.
    for (Vca& vca : bank->m_vcas) addTo(m_vcas, vca);
    m_stringsBanks += bank->m_hasStrings;
    m_memory += bank->m_bytes;
    s_mostMemory = std::max(s_mostMemory, m_memory);
    return bank;
}

// By value, because m_banks gives up its reference at the end, and the bank has to last until
// then.
void System::unload(const Ref<Bank> bank) {
    // Asked first: the loop below empties m_events, and the answer would then be false.
    const bool hasInstances = bank->hasInstances();
    for (const Ref<EventDescription>& event : std::exchange(bank->m_events, {})) {
        removeFrom(m_events, *event);
        event->m_system = nullptr;
    }
    if (hasInstances)
        for (const Ref<EventInstance>& instance : m_instances) {
            if (instance->m_description->isValid()) continue;
            // This frees a stopped instance at once but only marks a playing one as released,
            // which halt then stops and frees.
            instance->freeWhenStopped();
            instance->halt();
        }
    for (Vca& vca : bank->m_vcas) removeFrom(m_vcas, vca);
    m_stringsBanks -= bank->m_hasStrings;
    m_memory -= bank->m_bytes;
    bank->m_system = nullptr;
    std::erase(m_banks, bank);
}

void System::update(float seconds) {
    const auto began = std::chrono::steady_clock::now();
    // Whole microseconds, so that fifty frames of 0.02 seconds make a second.
    const std::chrono::microseconds time(roundToInteger<std::int64_t>(std::clamp(seconds * 1e6, 0.0, 1e15)));
    if (!standsStill)
        for (const Ref<EventInstance>& instance : m_instances) instance->advance(time);
    std::erase_if(m_instances, [](const Ref<EventInstance>& instance) { return !instance->isValid(); });
    const std::chrono::duration<float> took = std::chrono::steady_clock::now() - began;
    m_usage = seconds > 0 ? 100 * took.count() / seconds : 0;

    // Nothing may follow this loop, since a callback may destroy the system.
    for (const Callback& callback : std::exchange(m_dueCallbacks, {})) callback(stoppedCallback);
}

System::Channels System::channels() const {
    Channels channels;
    for (const Ref<EventInstance>& instance : m_instances) {
        if (instance->isStopped()) continue;
        ++channels.all;
        // With 40 playing and 3 paused, `all` is 43 and `real` stays at 32.
        if (!instance->isPaused() && channels.real < mostRealChannels) ++channels.real;
    }
    return channels;
}

} // namespace Studio

Studio::Result OrvelMobile::FMODNativeHelper_LoadBankCustom(Studio::System& system, std::string_view path,
                                                            Studio::LoadMode, Ref<Studio::Bank>& bank) {
    Studio::BankFile file;
    const Studio::Result result = Studio::BankFile::read(path, file);
    if (result == Studio::Result::Ok) bank = system.load(std::move(file));
    return result;
}
