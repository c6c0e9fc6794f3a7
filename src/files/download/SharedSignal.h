#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>

// A Signal that any thread may join and leave. The callbacks run on the thread that sends it, outside of the
// lock, so one that has just been removed may hear it once more.
template <class... Args> class SharedSignal {
public:
    using Callback = std::function<void(Args...)>;
    using Id = std::uint32_t;

    Id add(Callback callback) {
        const std::lock_guard guard(m_lock);
        m_callbacks.emplace(++m_last, std::make_shared<Callback>(std::move(callback)));
        return m_last;
    }

    void remove(Id id) {
        typename Callbacks::node_type freedAfterTheLock;
        const std::lock_guard guard(m_lock);
        freedAfterTheLock = m_callbacks.extract(id);
    }

    void operator()(Args... args) {
        std::unique_lock guard(m_lock);
        const Callbacks listening = m_callbacks;
        guard.unlock();
        for (const auto& [id, callback] : listening) (*callback)(args...);
    }

private:
    using Callbacks = std::map<Id, std::shared_ptr<Callback>>;
    std::mutex m_lock;
    Callbacks m_callbacks;
    Id m_last = 0;
};
