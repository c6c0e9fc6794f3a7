#pragma once

#include "util/object/Ref.h"

#include <array>
#include <utility>

// The last two records that were given, between which a blend runs. They are shared, not copied.
template <class Settings> class SettingsQueue {
public:
    bool isFilled() const { return m_isFilled; }
    void fill(Ref<Settings> from, Ref<Settings> to) {
        m_entries = {std::move(from), std::move(to)};
        m_isFilled = true;
    }

    const Ref<Settings>& from() const { return m_entries[0]; }
    const Ref<Settings>& to() const { return m_entries[1]; }

    void add(Settings* settings) { m_entries[0] = std::exchange(m_entries[1], settings); }
    void replace(Settings* settings, int index) { // nothing outside of 0 and 1
        if (index == 0 || index == 1) m_entries[index] = settings;
    }

private:
    std::array<Ref<Settings>, 2> m_entries;
    bool m_isFilled = false;
};
