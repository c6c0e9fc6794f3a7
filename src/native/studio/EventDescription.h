#pragma once

#include "native/studio/BankFile.h"
#include "util/object/TypeInfo.h"

namespace Studio {

class EventInstance;
class System;

// An event of a loaded bank: what its instances are like. Once the bank is unloaded it describes nothing.
class EventDescription final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    bool isValid() const { return m_system; }
    const std::string& path() const { return m_event.path; }
    int length() const { return isValid() ? static_cast<int>(m_event.length.count()) : -1; } // milliseconds
    bool isOneshot() const { return isValid() && !m_event.loops; }
    bool is3D() const { return isValid() && m_event.is3D; }

    Ref<EventInstance> createInstance();                  // a stopped one; null without the bank
    int instanceCount() const { return m_instanceCount; } // of those that haven't been freed

private:
    friend class Bank;
    friend class EventInstance;
    friend class System;

    EventDescription(System& system, BankFile::Event event) : m_system(&system), m_event(std::move(event)) {}

    System* m_system;
    const BankFile::Event m_event;
    int m_instanceCount = 0;
};

} // namespace Studio
