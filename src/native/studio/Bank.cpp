/*
 * Builds a bank's events and volume controls from what its file says, and leaves the unloading to
 * the system that indexes them.
 */
#include "native/studio/Bank.h"

#include "native/studio/System.h"

#include <algorithm>
#include <cmath>

namespace Studio {

constinit TypeInfo Bank::Type{describe<Bank, Object>("Studio.Bank")};

void Vca::setVolume(float volume) {
    // NaN keeps the old volume; std::max alone would make it 0.
    if (!std::isnan(volume)) m_volume = std::max(0.0f, volume);
}

Bank::Bank(System& system, BankFile file)
    : m_system(&system),
      m_bytes(file.bytes),
      m_hasStrings(file.hasStrings),
      m_vcas(file.vcas.begin(), file.vcas.end()) {
    for (BankFile::Event& event : file.events)
        m_events.emplace_back(new EventDescription(system, std::move(event)));
}

bool Bank::hasInstances() const {
    return std::ranges::any_of(m_events, [](const auto& event) { return event->instanceCount() > 0; });
}

void Bank::unload() {
    // The system clears m_system, so a second call does nothing.
    if (m_system) m_system->unload(this);
}

} // namespace Studio
