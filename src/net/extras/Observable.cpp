/*
 * Keeps a list of observers and a changed flag under one lock. setChanged raises the flag;
 * notifyObservers lowers it and tells the observers, so a second call without a new setChanged
 * tells nobody.
 */
#include "net/extras/Observable.h"

#include "util/Exceptions.h"

#include <algorithm>
#include <utility>

namespace KORV {

void Observable::addObserver(std::shared_ptr<Observer> o) {
    if (!o) throw ArgumentNullException("Observer: Add null observer");
    const std::lock_guard lock(m_lock);
    if (std::ranges::find(m_observers, o) == m_observers.end()) m_observers.push_back(std::move(o));
}

void Observable::deleteObserver(const std::shared_ptr<Observer>& o) {
    const std::lock_guard lock(m_lock);
    std::erase(m_observers, o);
}

void Observable::deleteObservers() {
    decltype(m_observers) freed; // after the lock
    const std::lock_guard lock(m_lock);
    freed.swap(m_observers);
}

int Observable::countObservers() const {
    const std::lock_guard lock(m_lock);
    return static_cast<int>(m_observers.size());
}

bool Observable::hasChanged() const {
    const std::lock_guard lock(m_lock);
    return m_hasChanged;
}

void Observable::setChanged() {
    const std::lock_guard lock(m_lock);
    m_hasChanged = true;
}

void Observable::notifyObservers(const std::any& arg) {
    // The copy is told without the lock, so that an observer may add or delete observers in its
    // update. It also keeps them alive; one deleted meanwhile may still be told.
    decltype(m_observers) told;
    {
        const std::lock_guard lock(m_lock);
        if (std::exchange(m_hasChanged, false)) told.assign(m_observers.rbegin(), m_observers.rend());
    }
    for (const auto& observer : told) observer->update(*this, arg);
}

} // namespace KORV
