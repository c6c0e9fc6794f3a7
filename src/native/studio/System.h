#pragma once

#include "native/studio/Bank.h"
#include "native/studio/EventInstance.h"
#include "util/TextMap.h"

#include <array>

// The sound studio: banks of events, and their instances in time (docs/sound.md). For one thread.
namespace Studio {

enum class OutputType : std::int32_t { Automatic, NoSound };

struct Format {
    OutputType output = OutputType::Automatic;
    std::int32_t sampleRate = 48000;
    std::uint32_t dspBufferLength = 1024;
    std::int32_t dspBufferCount = 4;
    bool liveUpdate = false; // only recorded
};

// A running studio. Its end unloads its banks; those who hold one of them, an event or an instance are left
// with something that is no longer valid.
class System {
public:
    static constexpr int listenerCount = 8, mostRealChannels = 32;

    static const char* stepThatRefuses(const Format& format); // null: a system can start with it
    explicit System(const Format& format);
    ~System();
    System(const System&) = delete;
    const Format& format() const { return m_format; }

    Ref<Bank> load(BankFile file);
    const std::vector<Ref<Bank>>& banks() const { return m_banks; } // in the order loaded

    // In any letter case, from the bank loaded last that has the path. Null without a strings bank.
    bool hasStrings() const { return m_stringsBanks > 0; }
    EventDescription* findEvent(std::string_view path) const { return find(m_events, path); }
    Vca* findVca(std::string_view path) const { return find(m_vcas, path); }

    // Lets a frame pass, and then calls the callbacks that are due. They may even destroy the system.
    void update(float seconds);
    bool standsStill = false; // then no instance plays on, whatever its own flag says
    std::array<Attributes3D, listenerCount> listeners;

    struct Channels {
        int real = 0, all = 0;
    };
    Channels channels() const;
    float usage() const { return m_usage; }                  // of the last update, in percent of its frame
    std::size_t memory() const { return m_memory; }          // the bytes of the loaded banks' files
    static std::size_t mostMemory() { return s_mostMemory; } // that any system has had

private:
    friend class Bank;
    friend class EventDescription;
    friend class EventInstance;
    template <class T> using Index = TextMap<std::vector<T*>>; // by path, the bank loaded last at the back

    template <class T> T* find(const Index<T>& index, std::string_view path) const {
        const std::vector<T*>* namesakes = hasStrings() ? findIgnoringCase(index, path) : nullptr;
        return namesakes ? namesakes->back() : nullptr;
    }
    void unload(Ref<Bank> bank);

    Format m_format;
    std::vector<Ref<Bank>> m_banks;
    int m_stringsBanks = 0;
    Index<EventDescription> m_events;
    Index<Vca> m_vcas;
    std::vector<Ref<EventInstance>> m_instances; // freed ones leave in the next update
    std::vector<Callback> m_dueCallbacks;
    float m_usage = 0;
    std::size_t m_memory = 0;
    static inline std::size_t s_mostMemory = 0;
};

enum class LoadMode { Blocking, NonBlocking }; // either load is complete when it returns

} // namespace Studio

namespace OrvelMobile {

// Loads a bank from the game's files.
Studio::Result FMODNativeHelper_LoadBankCustom(Studio::System& system, std::string_view path,
                                               Studio::LoadMode mode, Ref<Studio::Bank>& bank);

} // namespace OrvelMobile
