#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <functional>
#include <iterator>
#include <utility>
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

    // Cheap also among thousands, such as the labels of a font: the gaps are closed only now and then.
    void remove(Id id) {
        const auto found = std::ranges::lower_bound(m_entries, id, {}, &Entry::id);
        if (found == m_entries.end() || found->id != id || found->isRemoved) return;
        found->isRemoved = true;
        ++m_removed;
        if (m_depth > 0) return; // it may be running
        const Callback freed = std::exchange(found->callback, {});
        if (2 * m_removed > m_entries.size()) sweep();
    }

    void clear() {
        for (Entry& entry : m_entries) entry.isRemoved = true;
        m_removed = m_entries.size();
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
            if (!m_entries[i].isRemoved) call(m_entries[i].callback);
    }

    void operator()(Args... args) {
        each([&](Callback& callback) { callback(args...); });
    }

private:
    struct Entry {
        Id id;
        Callback callback;
        bool isRemoved = false;
    };
    void sweep() {
        if (std::exchange(m_removed, 0) == 0) return;
        const auto isThere = [](const Entry& entry) { return !entry.isRemoved; };
        const auto gone = std::stable_partition(m_entries.begin(), m_entries.end(), isThere);
        const std::vector<Entry> freed(std::make_move_iterator(gone),
                                       std::make_move_iterator(m_entries.end()));
        m_entries.erase(gone, m_entries.end()); // only then are they freed: that may remove others
    }

    std::deque<Entry> m_entries; // a deque, because adding must not move the callback that is running
    std::size_t m_removed = 0;   // of them
    Id m_last = 0;
    int m_depth = 0;
};
