#pragma once

#include "engine/Log.h"
#include "util/Restore.h"

#include <unordered_map>
#include <vector>

namespace OmbraEngine {

// The components that a pass of the frame visits, in the order in which they came. Each adds itself and
// leaves, most of them in OnEnable and OnDisable, also in the middle of a visit.
template <class T> class LiveList {
public:
    void add(T& component) {
        closeHoles();
        if (m_places.try_emplace(&component, m_components.size()).second) m_components.push_back(&component);
    }
    void remove(T& component) {
        if (const auto place = m_places.extract(&component)) m_components[place.mapped()] = nullptr;
    }

    // Those added meanwhile wait for the next time. What one of them throws is logged.
    template <class Visit> void each(Visit visit) {
        closeHoles();
        const Restore visiting(m_isVisited, true);
        for (std::size_t i = 0, count = m_components.size(); i < count; ++i)
            if (T* component = m_components[i])
                guarded(component->type().fullName, [&] { visit(*component); });
    }

    // The first for which that is so, else null. Asking must not change the list.
    template <class Is> T* find(Is is) const {
        for (T* component : m_components)
            if (component && is(*component)) return component;
        return nullptr;
    }

    bool empty() const { return m_places.empty(); }
    std::size_t placeCount() const { return m_components.size(); } // with the holes of those that have left

private:
    void closeHoles() {
        if (m_isVisited || m_components.size() <= 2 * m_places.size()) return;
        std::erase(m_components, nullptr);
        for (std::size_t i = 0; i < m_components.size(); ++i) m_places[m_components[i]] = i;
    }

    std::vector<T*> m_components;
    std::unordered_map<T*, std::size_t> m_places;
    bool m_isVisited = false;
};

} // namespace OmbraEngine
