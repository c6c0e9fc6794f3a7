#pragma once

#include <cstddef>
#include <functional>
#include <list>
#include <unordered_map>
#include <utility>

// Holds at most `maxCount` values and replaces the one that was not used for longest.
template <class Key, class Value, class Hash = std::hash<Key>, class Equal = std::equal_to<Key>>
class LRUCacheMap {
public:
    explicit LRUCacheMap(std::size_t maxCount) : m_maxCount(maxCount) {}
    LRUCacheMap(const LRUCacheMap&) = delete;

    void Clear() {
        m_map.clear();
        m_order.clear();
    }

    // These three make the value the most recently used one.
    Value* TryGetValue(const Key& key) {
        const auto found = m_map.find(key);
        if (found == m_map.end()) return nullptr;
        m_order.splice(m_order.end(), m_order, found->second.position);
        return &found->second.value;
    }

    bool UpdateValue(const Key& key, Value value) {
        Value* held = TryGetValue(key);
        if (held) *held = std::move(value);
        return held;
    }

    // The value that the map now holds for the key: an earlier one stays unless `updateExist` is set.
    Value& Add(const Key& key, Value value, bool updateExist) {
        if (Value* held = TryGetValue(key)) {
            if (updateExist) *held = std::move(value);
            return *held;
        }
        if (!m_order.empty() && m_order.size() >= m_maxCount) {
            m_map.erase(m_map.find(*m_order.front()));
            m_order.pop_front();
        }
        const auto added = m_map.try_emplace(key, Entry{std::move(value), {}}).first;
        added->second.position = m_order.insert(m_order.end(), &added->first);
        return added->second.value;
    }

private:
    struct Entry {
        Value value;
        typename std::list<const Key*>::iterator position;
    };
    std::unordered_map<Key, Entry, Hash, Equal> m_map;
    std::list<const Key*> m_order; // the least recently used first
    std::size_t m_maxCount;
};
