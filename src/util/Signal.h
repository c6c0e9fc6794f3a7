#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <functional>
#include <iterator>
#include <vector>

// Callbacks that hear of something, in the order in which they were added. A callback may add and remove
// others, or itself: one added while the signal is sent hears the next one, one removed hears nothing more.
template <class... Args> class Signal {
public:
    using Callback = std::function<void(Args...)>;
    using Id = std::uint32_t; // never 0, never used twice

    Id add(Callback callback) {
        m_entries.push_back({++m_last, std::move(callback)});
        return m_last;
    }

    void remove(Id id) {
        for (Entry& entry : m_entries)
            if (entry.id == id) entry.id = 0;
        if (m_depth == 0) sweep();
    }

    void clear() {
        for (Entry& entry : m_entries) entry.id = 0;
        if (m_depth == 0) sweep();
    }

    // Calls them all through `call`, which decides what happens to an exception.
    template <class Call> void each(Call&& call) {
        ++m_depth;
        struct End {
            Signal& signal;
            ~End() {
                if (--signal.m_depth == 0) signal.sweep();
            }
        } end{*this};
        for (std::size_t i = 0, n = m_entries.size(); i < n; ++i)
            if (m_entries[i].id) call(m_entries[i].callback);
    }

    void operator()(Args... args) {
        each([&](Callback& callback) { callback(args...); });
    }

private:
    struct Entry {
        Id id;
        Callback callback;
    };
    void sweep() {
        const auto isThere = [](const Entry& entry) { return entry.id != 0; };
        const auto gone = std::stable_partition(m_entries.begin(), m_entries.end(), isThere);
        const std::vector<Entry> freed(std::make_move_iterator(gone),
                                       std::make_move_iterator(m_entries.end()));
        m_entries.erase(gone, m_entries.end()); // only then are they freed: that may remove others
    }

    std::deque<Entry> m_entries; // a deque, because adding must not move the callback that is running
    Id m_last = 0;
    int m_depth = 0;
};
