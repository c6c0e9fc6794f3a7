#pragma once

#include "native/studio/EventDescription.h"

namespace Studio {

// A volume control of the mixer.
class Vca {
public:
    explicit Vca(std::string path) : m_path(std::move(path)) {}

    const std::string& path() const { return m_path; }
    float volume() const { return m_volume; }
    void setVolume(float volume); // at least 0

private:
    std::string m_path;
    float m_volume = 1;
};

// A bank that a system has loaded. It is empty once it is unloaded, or its system is gone.
class Bank final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    const std::vector<Ref<EventDescription>>& events() const { return m_events; } // in the file's order
    bool hasInstances() const;
    void unload(); // and frees the instances of its events

private:
    friend class System;

    Bank(System& system, BankFile file);

    System* m_system;
    const std::size_t m_bytes;
    const bool m_hasStrings;
    std::vector<Ref<EventDescription>> m_events;
    std::vector<Vca> m_vcas;
};

} // namespace Studio
